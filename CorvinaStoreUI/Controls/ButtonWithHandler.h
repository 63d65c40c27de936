// Buttons that are told what to do by a closure, whatever kind of view they are.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIButton;
class UIImage;
class UIView;

namespace CorvinaStoreUI {

using ButtonHandler = std::function<void(UIView& button)>;

class ButtonWithHandler {  // adopted by views
 public:
  virtual ~ButtonWithHandler() = default;
  virtual ButtonHandler handler() const = 0;
  virtual void setHandler(ButtonHandler handler) = 0;  // in place of the last one; may be none
};

class ButtonWithImage {
 public:
  virtual ~ButtonWithImage() = default;
  virtual Ref<UIImage> image() const = 0;
  virtual void setImage(Ref<UIImage> image) = 0;
};

ButtonHandler handlerOf(const UIButton& button);
void setHandler(UIButton& button, ButtonHandler handler);  // leaves targets of others alone

}

}
