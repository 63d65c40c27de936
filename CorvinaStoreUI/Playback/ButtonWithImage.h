#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIImage;

namespace CorvinaStoreUI {

class ButtonWithImage {  // any view that can be tapped and shows an icon
 public:
  virtual ~ButtonWithImage() = default;
  virtual void setImage(Ref<UIImage> image) = 0;
};

}
