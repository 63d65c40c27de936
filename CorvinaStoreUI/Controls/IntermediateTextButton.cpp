/*
 * Answers baseline questions either from the bounds, as a plain view does, or from the title, as a
 * button does, depending on one flag.
 */
#include "CorvinaStoreUI/Controls/IntermediateTextButton.h"

namespace CorvinaKit::CorvinaStoreUI {

void IntermediateTextButton::setUsesBoundsForBaselineGuide(bool uses) {
  usesBoundsForBaselineGuide_ = uses;
  // Baseline constraints already solved used the old offsets, so a new pass is requested.
  setNeedsUpdateConstraints();
}
CGFloat IntermediateTextButton::firstBaselineFromTop() const {
  return usesBoundsForBaselineGuide_ ? UIView::firstBaselineFromTop() : UIButton::firstBaselineFromTop();
}
CGFloat IntermediateTextButton::lastBaselineFromBottom() const {
  return usesBoundsForBaselineGuide_ ? UIView::lastBaselineFromBottom() : UIButton::lastBaselineFromBottom();
}

}
