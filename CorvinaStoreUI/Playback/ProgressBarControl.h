// A bar that fills by itself as long as a display link ticks, beside a button of the inline video.
#pragma once

#include <optional>
#include <variant>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class CADisplayLink;

namespace CorvinaStoreUI {

struct IncrementalProgress {
  int initialStep = 0, totalSteps = 10;
};
struct ContinuousProgress {
  double initialDuration = 0, totalDuration = 0;  // seconds
};

class ProgressBarControl : public UIControl {
 public:
  using ProgressType = std::variant<IncrementalProgress, ContinuousProgress>;
  using UIControl::init;
  void init(CGRect frame) override;
  void setVideoControlButton(Ref<UIControl> button);  // at the leading edge; may be none
  void setProgressType(ProgressType type) { progressType_ = type; }
  void setDisplayLink(Ref<CADisplayLink> link);  // ends when the bar leaves its superview
  void updateProgress(CADisplayLink* displayLink);  // its tick
  double continuousProgress() const { return continuousProgress_; }

  void setSelected(bool isSelected) override;  // the button, too
  void didMoveToSuperview() override;
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  Ref<UIControl> videoControlButton_{};
  Ref<UIView> backgroundBar_{}, progressBar_{};
  ProgressType progressType_ = IncrementalProgress{};
  double continuousProgress_ = 0;
  Ref<CADisplayLink> displayLink_{};
  std::optional<double> lastTimestamp_{};
};

}

}
