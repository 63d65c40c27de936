// The player in full: the cover, the title, and how far the episode has been heard.
#pragma once

#include <optional>
#include <string>

#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {
class UIButton;
class UIImageView;
class UILabel;
}

namespace Host {

class PlayerOffer;
class PositionSlider;

class NowPlayingViewController : public UIViewController, public CorvinaStoreUI::NowPlayingScreen {
 public:
  void init(Ref<SamplePlayer> player, Ref<PlayerOffer> offer);
  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;
  void viewDidLayoutSubviews() override;

 private:
  void show(const std::optional<PlayingItem>& item);
  void showCover(const std::string& show);
  void back(), forward(), close();

  Ref<SamplePlayer> player_;
  Ref<PlayerOffer> offer_;
  OrrinId offeredWith_;  // the episode for which an offer was looked up last
  std::string shownCover_;
  Ref<UIImageView> artwork_;
  Ref<UILabel> title_, time_;
  Ref<PositionSlider> position_;
  Ref<UIButton> playPause_, back_, forward_, close_;
  Combine::AnyCancellable subscription_, purchases_;
};

}
