/*
 * Draws a line in the system's separator colour that takes no touches and states its thickness but
 * leaves its width open.
 */
#include "CorvinaStoreUI/Cells/SeparatorView.h"

#include "AppFamily/KestrelUI/Separator.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void SeparatorView::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  setUserInteractionEnabled(false);
  setBackgroundColor(UIColor::separator());
}

CGSize SeparatorView::intrinsicContentSize() const {
  return {noIntrinsicMetric, Separator::thickness(traitCollection())};
}

}
