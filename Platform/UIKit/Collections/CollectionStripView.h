// The band of a section that scrolls sideways. Its cells keep the places that they have on the page, unscrolled.
#pragma once

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

class UICollectionView;
struct UICollectionViewStrip;

class CollectionStripView : public UIScrollView, public virtual UIScrollViewDelegate {
 public:
  using UIScrollView::init;
  void init(UICollectionView& page, NSInteger section);
  NSInteger section() const;
  void setSection(NSInteger);
  void take(const UICollectionViewStrip& strip);
  Ref<UIView> content() const;
  bool needsReport() const;  // appeared, prepared or moved since the last time
  void setNeedsReport(bool);

  void layoutSubviews() override;
  void scrollViewDidScroll(UIScrollView& scrollView) override;

 protected:
  CGPoint restingPlace(CGPoint near) override;

 private:
  Weak<UICollectionView> page_{};
  NSInteger section_ = 0;
  Ref<UIView> content_{};
  bool isTaking_ = false, needsReport_ = true;
};

}
