// Stack labels in a rectangle by their baselines, with spaces between them that follow the text size. Both layouts
// answer the y of the last baseline that they placed, or the top of the rectangle.
#pragma once

#include <vector>

#include "CorvinaStoreUI/Text/Dimension.h"

namespace CorvinaKit {

class UILabel;
class UIView;

namespace CorvinaStoreUI {

struct FixedSpaceLabelLayout {  // from last baseline to last baseline: a second line takes room from the space above
  struct Attributes {
    Ref<UILabel> label{};
    Dimension space{};
    bool hideIfEmpty = false;
    bool hideIfNumberOfLinesIsZero = false;  // in a WrappingLabelLayout
  };
  struct SizingAttributes {  // a label that doesn't exist yet
    FontUseCase useCase = IdiomSpecificFontUseCase::body();
    Dimension space{};
    int numberOfLines = 1;
  };
  std::vector<Attributes> labelAttributes{};
  bool useLanguageAwareScaling = false;
  CGFloat layout(const CGRect& in, const UIView& container) const;  // passes over empty labels that may be left out
};

struct WrappingLabelLayout {  // from last baseline to first baseline
  std::vector<FixedSpaceLabelLayout::Attributes> labelAttributes{};
  CGFloat layout(const CGRect& in, const UIView& container) const;  // hides and shows labels
};

}

}
