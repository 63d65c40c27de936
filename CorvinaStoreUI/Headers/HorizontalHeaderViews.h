// What the wide headers of shows and episodes are built from.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class DynamicTypeButton;
class DynamicTypeLabel;

constexpr CGFloat widestHorizontalHeaderArtwork = 0.4;  // of the header; the texts need the rest

Ref<DynamicTypeLabel> makeHorizontalHeaderTitle();
Ref<DynamicTypeButton> makeHorizontalHeaderLink();  // in the font of the title, below which it stands
// The action may be null.
void setLink(DynamicTypeButton& link, std::optional<std::string> title, const Ref<Action>& action);
Ref<IntermediateTextButton> makeHorizontalHeaderButton(MacButton::Symbol glyph);  // which only the Mac shows

}

}
