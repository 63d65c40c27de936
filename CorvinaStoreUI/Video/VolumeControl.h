// A small panel that shows the volume. A tap makes it a slider, which closes again soon after its last use.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaKit {

class Timer;
class UIImageView;
class UIPanGestureRecognizer;
class UITapGestureRecognizer;
struct Notification;

namespace CorvinaStoreUI {

class VideoControlBackdrop;
class VolumeControl;

class VolumeControlDelegate {
 public:
  virtual ~VolumeControlDelegate() = default;
  // Called for each level that setVolume takes, whether from the user or the system, and also if
  // it equals the last one.
  virtual void volumeControlDidChangeVolume(VolumeControl& control) = 0;
};

// Closed, it takes taps on its panel; open, it takes pans that start at the knob. All changes of
// state go through setExpanded, and all later changes of the level through setVolume.
class VolumeControl : public UIControl, public AdjustableControl, public UIGestureRecognizerDelegate {
 public:
  void init();
  ~VolumeControl() override;
  void setDelegate(Weak<VolumeControlDelegate> delegate) { delegate_ = std::move(delegate); }
  CGFloat volumeLevel() const { return volumeLevel_; }  // 0…1
  bool isExpanded() const { return isExpanded_; }
  const Ref<UIImageView>& currentVolumeGlyph() const { return currentVolumeGlyph_; }
  const Ref<UIView>& volumeKnob() const { return volumeKnob_; }
  const Ref<UIView>& volumeBarFill() const { return volumeBarFill_; }
  double share() const override { return volumeLevel_; }
  // Changes the system's volume too, and opens the panel so that the change can be seen.
  void setShare(double share) override;
  std::optional<std::string> accessibilityValue() const override;
  std::optional<CGPath> accessibilityPath() const override;  // as wide as it is now
  bool accessibilityActivate() override;  // opens and closes it
  CGSize sizeThatFits(CGSize size) const override;  // of the slider, also while it is closed
  void layoutSubviews() override;
  bool gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) override;

 private:
  void setExpanded(bool isExpanded);
  // Pass true for levels chosen here, false for those the system has reported.
  void setVolume(CGFloat level, bool updatesSystem);
  void updateVolumeGlyph();
  // Relies on the frames set by layoutSubviews; with the panel closed the bar's width is 0, and so
  // is the fill's.
  void updateIndicator();
  void didSlide();
  void didTap();
  void restartCollapseTimer();
  void volumeChanged(const Notification& notification);

  Weak<VolumeControlDelegate> delegate_{};
  Ref<UIImageView> currentVolumeGlyph_{};
  Ref<VideoControlBackdrop> backdrop_{};
  // These lie in the backdrop's content view, so their frames are in its coordinates, not in those
  // of the control.
  Ref<UIView> volumeBar_{}, volumeBarFill_{}, volumeKnob_{};
  Ref<UIPanGestureRecognizer> panGestureRecognizer_{};
  Ref<UITapGestureRecognizer> tapGestureRecognizer_{};
  CGFloat volumeLevel_ = 0;
  // While isDragging_ is set, no collapse timer is started.
  bool isDragging_ = false, isExpanded_ = false;
  // Runs once; its block holds the control weakly.
  Ref<Timer> volumeTimer_{};
};

}

}
