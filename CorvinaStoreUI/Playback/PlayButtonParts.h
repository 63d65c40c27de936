// What a play button shows beside its title: the place of its icon, and a small bar.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class SwapView : public UIView {  // one view at a time, in the middle, at its own size
 public:
  const Ref<UIView>& view() const { return view_; }
  void setView(Ref<UIView> view);  // at its place at once, also within an animation
  void layoutSubviews() override;

 private:
  void placeView();

  Ref<UIView> view_{};
};

class SimpleProgressView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  float progress() const { return progress_; }
  void setProgress(float progress);
  Ref<UIColor> progressTintColor() const { return progressTintColor_; }  // none: the tint
  void setProgressTintColor(Ref<UIColor> color);
  Ref<UIColor> trackTintColor() const { return trackTintColor_; }  // none: grey
  void setTrackTintColor(Ref<UIColor> color);
  void tintColorDidChange() override;
  void draw(CGRect rect) override;

 private:
  float progress_ = 0;
  Ref<UIColor> progressTintColor_{}, trackTintColor_{};
};

}
