#include "Platform/UIKit/Collections/CollectionStripView.h"

#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

void CollectionStripView::init(UICollectionView& page, NSInteger section) {
  UIScrollView::init(CGRect());
  page_ = weak(&page);
  section_ = section;
  setClipsToBounds(false);
  setContentInsetAdjustmentBehavior(ContentInsetAdjustmentBehavior::never);
  setDelegate(weak(this));
  content_ = make<UIView>();
  addSubview(content_);
}
NSInteger CollectionStripView::section() const { return section_; }
void CollectionStripView::setSection(NSInteger section) { section_ = section; }
Ref<UIView> CollectionStripView::content() const { return content_; }
bool CollectionStripView::needsReport() const { return needsReport_; }
void CollectionStripView::setNeedsReport(bool needsReport) { needsReport_ = needsReport; }

void CollectionStripView::take(const UICollectionViewStrip& strip) {
  isTaking_ = true;
  const auto onPixels = [this](CGPoint at) {
    return CGPoint{roundToViewScale(at.x, *this), roundToViewScale(at.y, *this)};
  };
  const CGRect frame(onPixels(strip.frame.origin), strip.frame.size);
  if (this->frame() != frame) setFrame(frame);
  CGSize size{strip.contentWidth, strip.frame.height()};
  if (contentSize() != size) setContentSize(size);
  CGRect place({}, size), inside({0, frame.minY()}, size);
  if (content_->frame() != place) content_->setFrame(place);
  if (content_->bounds() != inside) content_->setBounds(inside);
  // The layout may have calculated the same offset from the other end: that is no reason to stop a motion.
  if (const auto offset = onPixels(strip.offset); contentOffset() != offset) setContentOffset(offset);
  setDecelerationRate(strip.decelerationRate);
  isTaking_ = false;
}

void CollectionStripView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  auto page = page_.lock();
  if (page && needsReport_) page->showStrip(*this);
}

void CollectionStripView::scrollViewDidScroll(UIScrollView&) {
  auto page = page_.lock();
  if (isTaking_ || !page) return;
  needsReport_ = true;
  page->collectionViewLayout()->stripDidScroll(section_, contentOffset());
}
CGPoint CollectionStripView::restingPlace(CGPoint near) {
  const auto page = page_.lock();
  return page ? page->collectionViewLayout()->stripStop(section_, near) : near;
}

}
