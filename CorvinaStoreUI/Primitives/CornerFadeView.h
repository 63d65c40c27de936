// A mask for text that ends beside a control: it leaves out the control's place in one bottom corner and fades the text
// that leads there.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class CornerFadeView : public UIView {
 public:
  enum class Alignment { bottomLeft, bottomRight };
  using UIView::init;
  void init(CGRect frame) override;
  Alignment alignment() const { return alignment_; }  // bottomRight
  void setAlignment(Alignment alignment);
  CGSize safetyCutoutSize() const { return safetyCutoutSize_; }  // of the control
  void setSafetyCutoutSize(CGSize size);
  CGFloat fadeLength() const { return fadeLength_; }
  void setFadeLength(CGFloat length);
  CGPoint pinnedCorner() const;
  CGRect safetyCutoutRect() const, fadeRect() const;
  void draw(CGRect rect) override;

 private:
  Alignment alignment_ = Alignment::bottomRight;
  CGSize safetyCutoutSize_{};
  CGFloat fadeLength_ = 0;
};

}
