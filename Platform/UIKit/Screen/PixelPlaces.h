// Rectangles of whole pixels, several of which make up a part of the screen.
#pragma once

#include <vector>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

CGFloat areaOf(const CGRect& place);
bool placesOverlap(const CGRect& a, const CGRect& b);
bool covers(const CGRect& outer, const CGRect& inner);
std::vector<CGRect> placesWithout(const CGRect& block, const std::vector<CGRect>& places);  // what is left of them
std::vector<CGRect> placesWithin(const CGRect& frame, const std::vector<CGRect>& places);
void addApart(CGRect place, std::vector<CGRect>& places);  // joined with those that it touches: no two overlap

// The same places, but for some more pixels, in the parts that cost least to paint. No block is painted in part.
std::vector<CGRect> joinedForPainting(const std::vector<CGRect>& places, const std::vector<CGRect>& blocks);

}
