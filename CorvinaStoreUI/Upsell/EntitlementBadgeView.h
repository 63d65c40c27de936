// The strip that tells subscribers that they see the subscribers' edition of a show.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

class EntitlementBadgeView : public VisualEffectContainerView<UILabel> {
 public:
  static constexpr CGFloat height = 31;  // at every text size
  struct Effects {
    Ref<UIVisualEffect> blur{}, vibrancy{};  // for the two views of the same names
  };
  static Effects effectsOver(const Ref<UIColor>& background);  // which may be none

  void init();
};

}
