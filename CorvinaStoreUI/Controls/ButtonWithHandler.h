// Closures for buttons and bar button items, in place of targets.
#pragma once

#include <functional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIBarButtonItem;
class UIButton;
class UIImage;
class UIView;
enum class UIBarButtonSystemItem;

namespace CorvinaStoreUI {

using TapHandler = std::function<void(UIView& tapped)>;

class ButtonWithHandler {  // any view that can be tapped
 public:
  virtual ~ButtonWithHandler() = default;
  virtual void setHandler(TapHandler handler) = 0;  // replaces the earlier one; empty removes it
};

void setHandler(UIButton& button, TapHandler handler);  // likewise; other targets and actions stay

// An empty handler makes an item that does nothing.
Ref<UIBarButtonItem> barButtonItem(UIBarButtonSystemItem systemItem, Block handler);
Ref<UIBarButtonItem> barButtonItem(Ref<UIImage> image, Block handler);
Ref<UIBarButtonItem> barButtonItem(std::string title, Block handler);

}
