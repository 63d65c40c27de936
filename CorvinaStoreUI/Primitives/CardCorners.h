// How round cards are, and with them what lies on a card or behind it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

struct CardCorners {
  static constexpr CGFloat picture = 5;  // with its texts beside it
  static constexpr CGFloat plate = 10;  // picture and texts on one ground
  static constexpr CGFloat hero = 14, pill = 15, plan = 14;
  static constexpr CGFloat review = 8, reviewOnMac = 15;
  static constexpr CGFloat category = 8, offer = 12;
};

}
