// How far the episode has been heard. A finger or the arrow keys take it elsewhere.
#pragma once

#include <optional>
#include <string>

#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace CorvinaKit {
class UIPanGestureRecognizer;
}

namespace Host {

class PositionSlider : public UIProgressView, public AdjustableControl {
 public:
  void init(Ref<SamplePlayer> player);
  static std::string timeText(const PlayingItem& item);  // "2:05 / 31:00"; without a known length "2:05"
  double share() const override { return progress(); }
  void setShare(double share) override;
  bool isAccessibilityElement() const override { return true; }
  std::optional<std::string> accessibilityValue() const override;
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;

 private:
  void goToFinger(UIGestureRecognizer* finger);
  void followFinger(UIPanGestureRecognizer* finger);

  Ref<SamplePlayer> player_;
  std::string moved_;  // the episode that played when the finger began to move
};

}
