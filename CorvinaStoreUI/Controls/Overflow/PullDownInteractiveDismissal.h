// Moves a panel a little way with the finger that pulls it down.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

struct PullDownInteractiveDismissal {
  std::vector<Ref<UIView>> contentViews{};
  CGFloat maxTranslationYMultiplier = 0;  // of the height of each
  void update(CGFloat progress) const;  // from 0 to 1
  void reset() const;
};

}

}
