// An ordinary button for code that takes a tap handler and an icon to any kind of button.
#pragma once

#include <utility>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"
#include "CorvinaStoreUI/Playback/ButtonWithImage.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaStoreUI {

class IconButton : public UIButton, public ButtonWithHandler, public ButtonWithImage {
 public:
  using UIButton::setImage;
  void setHandler(TapHandler handler) override { CorvinaStoreUI::setHandler(*this, std::move(handler)); }
  void setImage(Ref<UIImage> image) override { setImage(std::move(image), State::normal); }
};

}
