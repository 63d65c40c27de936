// Fingers on a touch screen. The interface knows one at a time: the one that does something. While the first only
// rests, as a thumb does that holds the device, the next one takes over.
#pragma once

#include <optional>

#include "Platform/Graphics/CGGeometry.h"

class QTouchEvent;

namespace CorvinaKit::Desktop {

class Fingers {
 public:
  void follow(const QTouchEvent& event);

 private:
  struct Finger {
    int number = 0;
    CGPoint start{};
    bool hasMoved = false;
  };
  std::optional<Finger> followed_{};
};

}
