#include "Platform/UIKit/Collections/UICollectionReusableView.h"

#include <utility>

namespace CorvinaKit {

void UICollectionReusableView::prepareForReuse() {}
void UICollectionReusableView::applyLayoutAttributes(const UICollectionViewLayoutAttributes&) {}

UICollectionViewLayoutAttributes UICollectionReusableView::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  if (auto height = heightFitting(*this); height > 0) preferred.frame.size.height = height;
  return preferred;
}

CGFloat UICollectionReusableView::heightFitting(UIView& content) const {
  return content.systemLayoutSizeFitting({content.bounds().width(), 0}, 1000).height;
}

void UICollectionReusableView::place(const UICollectionViewLayoutAttributes& attributes) {
  auto before = std::exchange(layoutAttributes_, attributes);
  before.sizesItself = attributes.sizesItself;  // whether the layout still asks is no news for the view
  if (hasPlace_ && attributes == before) return;
  bool isFrameNew = !std::exchange(hasPlace_, true) || attributes.frame != before.frame;
  if (attributes.separators != before.separators) setNeedsLayout();
  if (isFrameNew) setFrame(onPixels(attributes.frame).offsetBy(transform().tx, 0));  // what is pulled aside stays so
  applyLayoutAttributes(attributes);
}
// Between pixels it would look soft, and take several times as long to paint. What stands in line does so with its
// leading edge, so that is the one which is rounded.
CGRect UICollectionReusableView::onPixels(const CGRect& frame) const {
  const auto round = [this](CGFloat value) { return roundToViewScale(value, *this); };
  const auto left = isRightToLeft() ? round(frame.maxX()) - round(frame.width()) : round(frame.minX());
  return {{left, round(frame.minY())}, frame.size};
}
void UICollectionReusableView::leavePlace() { hasPlace_ = false; }
const UICollectionViewLayoutAttributes& UICollectionReusableView::layoutAttributes() const { return layoutAttributes_; }

const std::string& UICollectionReusableView::reuseIdentifier() const { return reuseIdentifier_; }
void UICollectionReusableView::setReuseIdentifier(std::string identifier) { reuseIdentifier_ = std::move(identifier); }

}
