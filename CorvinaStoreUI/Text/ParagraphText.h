// Fits the texts of store pages, which bring fonts of their own, to a text size. Plain ones have no fonts and stay as
// they are.
#pragma once

#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/Names.h"

namespace CorvinaKit {

struct UITraitCollection;

namespace CorvinaStoreUI {

Paragraph::Text adjustedForContentSizeCategory(const Paragraph::Text& text, const UITraitCollection& compatibleWith);

}

}
