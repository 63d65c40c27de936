#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class UIColor;

namespace CorvinaStoreUI {

struct Shadow {  // the colour's alpha is what is seen of it
  Ref<UIColor> color{};
  CGFloat blurRadius = 0;
  CGSize offset{};
  static const Shadow &large(), &medium(), &artwork(), &hover(), &subtle();
  bool operator==(const Shadow&) const = default;
};

}
