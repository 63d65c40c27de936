// What the second mouse button offers on a text: each entry does what its key does.
#pragma once

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIContextMenuConfiguration;
class UIView;

Ref<UIContextMenuConfiguration> editingMenu(const Ref<UIView>& textInput);  // null if no entry is of use now

}
