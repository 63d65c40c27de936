// A line one pixel thick.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit::CorvinaStoreUI {

class SeparatorView : public UICollectionReusableView {
 public:
  static constexpr const char* elementKind = "Separator";  // between the rows of a shelf
  using UICollectionReusableView::init;
  void init(CGRect frame) override;
  CGSize intrinsicContentSize() const override;
};

}
