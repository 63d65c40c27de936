// The shadow of a view. The alpha of its colour is its opacity.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;

namespace CorvinaStoreUI {

struct Shadow {
  Ref<UIColor> color{};
  CGFloat blurRadius = 0;
  CGSize offset{};
  static const Shadow &large(), &medium(), &artwork(), &hover(), &subtle();
  bool operator==(const Shadow&) const = default;
};

}

}
