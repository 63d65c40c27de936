// The texts of store pages come with fonts of their own.
#pragma once

#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/Names.h"

struct UITraitCollection;

namespace CorvinaStoreUI {

// The same text at another text size; a plain one has no fonts and stays as it is.
Paragraph::Text adjustedForContentSizeCategory(const Paragraph::Text& text, const UITraitCollection& compatibleWith);

}
