/*
 * Lets a custom title view steer the bar it sits in: each setter stores its value and then tells
 * the nearest bar, and without a bar the value merely waits in the view.
 */
#include "Platform/UIKit/Controllers/UINavigationBarTitleView.h"

#include <utility>

#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit {

namespace {
Ref<UINavigationBar> barOf(const UINavigationBarTitleView& view) {
  return nearest<UINavigationBar>(const_cast<UINavigationBarTitleView&>(view));
}
}

bool UINavigationBarTitleView::hidesStandardTitle() const { return hidesStandardTitle_; }
void UINavigationBarTitleView::setHidesStandardTitle(bool hides) {
  hidesStandardTitle_ = hides;
  if (auto bar = barOf(*this)) bar->updateOpacities();
}
double UINavigationBarTitleView::backButtonAlpha() const { return backButtonAlpha_; }
void UINavigationBarTitleView::setBackButtonAlpha(double alpha) {
  backButtonAlpha_ = alpha;
  if (auto bar = barOf(*this)) bar->itemDidChange();
}
// Converts the button's bounds into this view's coordinates; empty while there is no bar above or
// the bar has no back button.
std::optional<CGRect> UINavigationBarTitleView::backButtonRect() const {
  auto bar = barOf(*this);
  auto button = bar ? bar->backButton() : nullptr;
  return button ? std::optional(convertFrom(button->bounds(), button.get())) : std::nullopt;
}
void UINavigationBarTitleView::contentDidChange() {}

}
