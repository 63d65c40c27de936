#include "CorvinaStoreUI/Cells/SeparatorView.h"

#include "AppFamily/KestrelUI/Separator.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {

void SeparatorView::init(CGRect frame) {
  UIView::init(frame);
  setUserInteractionEnabled(false);
  setLayoutMargins({});
  setEdgesInsettingLayoutMarginsFromSafeArea(UIRectEdge::none);
  line_ = make<UIView>();
  line_->setBackgroundColor(UIColor::separator());
  addSubview(line_);
}

CGSize SeparatorView::sizeThatFits(CGSize size) const { return {size.width, Separator::thickness(traitCollection())}; }
CGSize SeparatorView::intrinsicContentSize() const { return sizeThatFits({noIntrinsicMetric, 0}); }

void SeparatorView::layoutSubviews() {
  UIView::layoutSubviews();
  line_->setFrame(Separator{}.frame(bounds().inset(layoutMargins()), traitCollection()));
}

}
