// What runs on top of a layer's model values: animations by key, distances left by view animations, and a fade.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

class CAAnimation;
class CGImage;
struct AnimationBlock;

struct LayerAnimations {
  enum class Motion { none, endless, passing };  // of the latter two, one goes on for ever and one leads somewhere
  struct Keyed {
    std::string key{};
    Ref<CAAnimation> animation{};
    double begin = 0, duration = 0;  // of one round
    double end() const;
  };
  struct Distance {  // the value on screen is the model's plus what remains of the way from `to` back to `from`
    std::string key{};
    CAValue from{}, to{};
    Ref<AnimationBlock> block{};
  };
  struct Fade {
    Ref<CGImage> oldLook{};
    Ref<AnimationBlock> block{};
  };
  std::vector<Keyed> keyed{};
  std::vector<Distance> distances{};
  std::optional<Fade> fade{};
  Ref<AnimationBlock> visibleUntil{};  // the animation during which the layer still shows although it is hidden

  bool isEmpty() const;
  Motion motionAt(double time) const;  // an ended one may go on to show its last value
  void dropEnded(double time, bool isInWindow);  // loose layers keep theirs by key, ready to be copied

  static Motion visibleMotionAt(double time);  // that changes the next frame; forgets what has ended
  static void reset();  // for tests
};

}
