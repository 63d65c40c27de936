/*
 * Gives a rectangle that is worked out at each call from the owning view's bounds and an insets
 * function or, lacking either, is the stored frame.
 */
#include "Platform/UIKit/Layout/UILayoutGuide.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void UILayoutGuide::init(Weak<UIView> owner, Insets insets) {
  owner_ = std::move(owner);
  insets_ = std::move(insets);
}

UIEdgeInsets UILayoutGuide::insets() const {
  auto owner = owningView();
  return owner && insets_ ? insets_(*owner) : UIEdgeInsets();
}

CGRect UILayoutGuide::layoutFrame() const {
  auto owner = owningView();
  return owner && insets_ ? owner->bounds().inset(insets()) : frame_;
}

}
