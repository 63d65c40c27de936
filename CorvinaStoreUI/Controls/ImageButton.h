/*
 * Lets an ordinary button serve code that knows just the handler and image interfaces, by passing
 * their calls on to the free handler functions and to the image of the normal state.
 */
#pragma once

#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaStoreUI {

// A plain button that fits wherever a ButtonWithImage is asked for.
class ImageButton : public UIButton, public ButtonWithHandler, public ButtonWithImage {
 public:
  using UIButton::image, UIButton::setImage;
  ButtonHandler handler() const override { return handlerOf(*this); }
  // The namespace has to be spelled out: without it the name would find this member, which takes
  // one argument.
  void setHandler(ButtonHandler handler) override { CorvinaStoreUI::setHandler(*this, std::move(handler)); }
  Ref<UIImage> image() const override { return image(State::normal); }
  // Calls the overload with a state, which the using declaration above keeps visible beside this
  // override.
  void setImage(Ref<UIImage> image) override { setImage(std::move(image), State::normal); }
};

}
