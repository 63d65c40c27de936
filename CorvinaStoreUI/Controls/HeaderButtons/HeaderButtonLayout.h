#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

class UIButton;

namespace CorvinaStoreUI {

// A centred line of text, cut at its end, with a picture well before it.
void layOutHeaderButton(UIButton& button, UIEdgeInsets contentInsets = {0, 16, 0, 16});

}
