// Darkened frosted glass behind what controls a video.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIVisualEffectView;

namespace CorvinaStoreUI {

class VideoControlBackdrop : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  const Ref<UIView>& contentView() const { return contentView_; }
  void layoutSubviews() override;

 private:
  void installBackground();

  Ref<UIVisualEffectView> primaryBackgroundView_{};  // none before the first layout
  Ref<UIView> contentView_{};
};

// Rounds a panel of video controls as its height asks for.
void roundVideoPanel(UIView& panel, CGFloat height);

// White that lights up what lies behind it: tints an image view, fills any other.
void applyVideoGlow(UIView& view, CGFloat alpha);

}

}
