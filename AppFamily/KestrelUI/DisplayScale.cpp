/*
 * Picks a scale to divide by: traits with 0 or less give way to the main screen.
 */
#include "AppFamily/KestrelUI/DisplayScale.h"

#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::KestrelUI {

CGFloat safeDisplayScale(const UITraitCollection& traits) {
  return traits.displayScale > 0 ? traits.displayScale : UIScreen::main()->scale();
}

}
