/*
 * Hosts one content view, stretches it over itself, and makes the nearest navigation bar lay out
 * again together with its page when the preferred height or the display during a search really
 * changes.
 */
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"

#include <utility>

#include "Platform/UIKit/Controllers/UINavigationBar.h"

namespace CorvinaKit {

void UINavigationBarPalette::init(Ref<UIView> contentView) {
  UIView::init();
  setClipsToBounds(true);
  setPreservesSuperviewLayoutMargins(true);
  contentView_ = std::move(contentView);
  if (contentView_) addSubview(contentView_);
}

void UINavigationBarPalette::layoutSubviews() {
  // Content that is placed by constraints is left alone; other content is stretched by hand before
  // the base class lays out.
  if (contentView_ && contentView_->translatesAutoresizingMaskIntoConstraints()) contentView_->setFrame(bounds());
  UIView::layoutSubviews();
}

double UINavigationBarPalette::preferredHeight() const { return preferredHeight_; }
void UINavigationBarPalette::setPreferredHeight(double height) {
  if (std::exchange(preferredHeight_, height) != height) heightMayHaveChanged();
}
bool UINavigationBarPalette::displaysWhenSearchActive() const { return displaysWhenSearchActive_; }
void UINavigationBarPalette::setDisplaysWhenSearchActive(bool displays) {
  if (std::exchange(displaysWhenSearchActive_, displays) != displays) heightMayHaveChanged();
}
void UINavigationBarPalette::heightMayHaveChanged() {
  if (auto bar = nearest<UINavigationBar>(*this)) bar->layOutWithPage();
}

}
