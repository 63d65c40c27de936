// Animators that start together, each after its delay, and what follows when all of them have ended.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewPropertyAnimator;

namespace CorvinaStoreUI {

class AnimationGroup : public Object {
 public:
  struct Animator {
    Ref<UIViewPropertyAnimator> propertyAnimator{};
    double startDelay = 0;
  };
  std::vector<Animator> animators{};
  std::vector<Block> completions{};  // run in order on a later turn; more may come until then
  void start();  // once; the group lives until its end without being held
};

}

}
