#pragma once

#include "CorvinaStoreUI/Text/LabelLayouts.h"

namespace CorvinaKit::CorvinaStoreUI {

// A title and a line below it. Without that line, the title may take its room.
struct CardTextLayout {
  FixedSpaceLabelLayout::Attributes title{};
  Ref<UILabel> subtitle{};
  bool useLanguageAwareScaling = false;
  CGFloat layout(const CGRect& in, const UIView& container) const;  // answers the y of the last baseline
};

}
