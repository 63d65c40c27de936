// How far the episode has been heard. A finger or the arrow keys take it elsewhere.
#pragma once

#include <optional>
#include <string>

#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace CorvinaKit {
class UIGestureRecognizer;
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

 private:
  void followFinger(UIGestureRecognizer* finger);

  Ref<SamplePlayer> player_;
};

}
