// Tells developers what happens by short coloured cards at the top of the screen, over everything else.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class CardStackViewController;
class StatusBarOverlayWindow;

class DebugNotificationCenter : public Object {
 public:
  enum class Level { info, warning, error };
  static constexpr TimeInterval untilTapped = -1;
  static Ref<DebugNotificationCenter> shared();
  // Shows nothing unless the defaults say that debug notifications are enabled. A tap closes the card, then acts.
  void post(Level level, const std::string& message, Block tapAction = {}, TimeInterval duration = 3);
  void popAllButNewest();

 private:
  void setUpIfNeeded();

  Ref<StatusBarOverlayWindow> window_;
  Ref<CardStackViewController> viewController_;
};

}
