// The symbols of the interface, drawn on a grid of 20 units.
#pragma once

#include <string>

#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit {

struct SymbolShape {
  CGSize box{};
  CGPath whole{};  // painted in one colour, with the sign cut out of its disc
  CGPath sign{}, enclosure{};  // for two: the sign, and the ring or disc behind it, if any
  bool followsReadingDirection = false;
};

// Null when neither the name nor its beginning is known. What follows the beginning says what is done to the shape:
// "play.fill", "xmark.circle.fill", "bookmark.slash".
const SymbolShape* symbolShape(const std::string& name, UIFontWeight weight);

}
