// The motion of bars that bounce without hearing the sound, as while it plays on another device.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PelletBundle.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CAKeyframeAnimation;

namespace CorvinaStoreUI {

class BouncyBarsAsset : public Object {
 public:
  enum class Variant { variantA, variantB, variantC };
  struct Animations {
    Ref<CAKeyframeAnimation> height{}, width{}, corner{};
  };
  [[nodiscard]] bool init();  // false, and logged, if the file can't be read
  [[nodiscard]] bool init(const URL& url);
  // None, and logged, if it lacks them.
  std::optional<Animations> cannedAnimations(Variant variant, int barIndex) const;
  Ref<CAKeyframeAnimation> keyframeAnimation(Variant variant, int barIndex) const;  // as it is in the file

  CGFloat maxWidthExpansion = 0.5;  // how much wider a bar is at its highest
  CGFloat barWidth = 2, displayHeight = 16;  // at its lowest; at its highest

 private:
  bool take(const Result<PelletBundle>& loaded);

  PelletBundle pelletBundle_{};
};

}

}
