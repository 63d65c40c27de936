/*
 * Pixels are cut to the page's place before and after the shift, and what they then leave
 * uncovered comes into sight.
 */
#include "Platform/UIKit/Screen/ScrolledPage.h"

#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

CGRect ScrolledPage::moved(const CGRect& pixels) const {
  return pixels.intersection(place).offsetBy(right, down).intersection(place);
}

std::vector<CGRect> ScrolledPage::comesIntoSight() const { return placesWithout(moved(place), {place}); }

}
