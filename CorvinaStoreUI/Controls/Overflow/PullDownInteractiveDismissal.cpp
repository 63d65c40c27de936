/*
 * Slides the content views down by an eased share of their own heights as a pull proceeds.
 */
#include "CorvinaStoreUI/Controls/Overflow/PullDownInteractiveDismissal.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

void PullDownInteractiveDismissal::update(CGFloat progress) const {
  // Both halves meet at 0.5: 0.25 gives 0.125, 0.5 gives 0.5, 1 gives 1.
  const auto eased = progress < 0.5 ? 2 * progress * progress : (4 - 2 * progress) * progress - 1;
  for (const auto& view : contentViews)
    view->setTransform(CGAffineTransform::translation(0, view->bounds().height() * maxTranslationYMultiplier * eased));
}

void PullDownInteractiveDismissal::reset() const {
  for (const auto& view : contentViews) view->setTransform({});
}

}
