// The rounded field behind what reacts to the pointer: buttons, and views that ask for it with a hover style or a
// pointer interaction.
#pragma once

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class CALayer;
class UIView;

class HoverHighlight {
 public:
  void follow(Ref<UIView> underPointer);  // it, or the nearest view around it that asks; none: the pointer is elsewhere

 private:
  Weak<UIView> view_{};
  Ref<CALayer> field_{};
};

}
