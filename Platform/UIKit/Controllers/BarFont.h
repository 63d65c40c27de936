// The font of titles and buttons in bars. It keeps its size, as bars do, but on the Mac it follows the text size.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit {

Ref<UIFont> barFont(UIFontWeight weight = UIFontWeight::regular);

}
