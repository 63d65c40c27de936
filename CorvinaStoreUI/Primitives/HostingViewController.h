// What the containers of the interface ask of the controllers that host pages and the mini player.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIInteraction;
class UIViewController;

namespace CorvinaStoreUI {

class HostingViewController {
 public:
  virtual ~HostingViewController() = default;
  virtual Ref<UIViewController> contentViewController() const = 0;
  virtual void setContentViewController(Ref<UIViewController> controller) = 0;
};

class NowPlayingScreen {  // adopted by the host's player, which stays open while pages change below it
 public:
  virtual ~NowPlayingScreen() = default;
};

class MiniPlayerHostingViewController {  // the mini player's interaction moves between hosts
 public:
  virtual ~MiniPlayerHostingViewController() = default;
  virtual Ref<UIInteraction> tearDown() = 0;
  virtual void setUp(Ref<UIInteraction> interaction) = 0;
};

}

}
