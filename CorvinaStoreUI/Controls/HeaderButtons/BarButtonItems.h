// Buttons of navigation bars that run a closure.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIBarButtonItem;
class UIImage;
enum class UIBarButtonSystemItem;

namespace CorvinaStoreUI {

Ref<UIBarButtonItem> barButtonItem(UIBarButtonSystemItem systemItem, Block handler);  // may be none
Ref<UIBarButtonItem> barButtonItem(Ref<UIImage> image, Block handler);
Ref<UIBarButtonItem> barButtonItem(std::string title, Block handler);

}

}
