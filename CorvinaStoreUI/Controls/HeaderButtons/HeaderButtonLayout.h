#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIButton;
struct UITraitCollection;

namespace CorvinaStoreUI {

// A centred line of text, cut at its end, with a picture well before it.
void layOutHeaderButton(UIButton& button, UIEdgeInsets contentInsets = {0, 16, 0, 16});
// For its traitCollectionDidChange: the picture changes sides with the reading direction.
void updateHeaderButtonLayout(UIButton& button, const std::optional<UITraitCollection>& previous);

}

}
