// The strip above the tab bar, or under the pages, that shows what is playing. It moves between the two with the width.
// Time runs from left to right in every language: so do bar, buttons and time of a player.
#pragma once

#include <string>

#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Playback/MiniPlayerHostViewController.h"
#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controls/TargetAction.h"
#include "Platform/UIKit/Controls/UIInteraction.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {
class UIButton;
class UILabel;
class UIProgressView;
}

namespace Host {

// What the strip and the full player share. A button's face is a glyph or a text.
Ref<UIButton> playerButton(const std::string& face, const std::string& textKey, TargetAction action);
void showPlayPause(UIButton& button, bool isPaused);
Ref<UIProgressView> playerProgress();
std::string leftToRight(const std::string& text);

class MiniPlayer : public UIView {
 public:
  static CGFloat heightAboveTabs(const UITraitCollection& traits);  // lower on a phone on its side
  using UIView::init;
  void init(Ref<SamplePlayer> player);
  bool isShown() const { return player_->item()->value().has_value(); }
  void layoutSubviews() override;

 private:
  void show(const std::optional<PlayingItem>& item);
  void openPlayer(), skipForward();

  Ref<SamplePlayer> player_;
  Ref<UIView> line_;
  Ref<UILabel> title_;
  Ref<UIButton> open_, playPause_, forward_;
  Ref<UIProgressView> progress_;
  Combine::AnyCancellable subscription_;
};

class MiniPlayerInteraction : public UIInteraction {  // puts the strip into the view that it is added to
 public:
  void init(Ref<MiniPlayer> miniPlayer) { miniPlayer_ = std::move(miniPlayer); }
  const Ref<MiniPlayer>& miniPlayer() const { return miniPlayer_; }
  void didMove(UIView* to) override;

 private:
  Ref<MiniPlayer> miniPlayer_;
};

// Where the strip stands: in a narrow window above the tabs, in a wide one under the pages.

class TabBarController : public FlowTabBarController, public MiniPlayerHostingViewController {
 public:
  CGFloat additionalBottomInset() const override;  // what the mini player covers
  Ref<UIInteraction> tearDown() override;
  void setUp(Ref<UIInteraction> interaction) override;
  void viewDidLayoutSubviews() override;

 private:
  Ref<MiniPlayerInteraction> miniPlayer_;
};

class MiniPlayerController : public UIViewController, public MiniPlayerControllerProtocol {
 public:
  void setContentInsets(UIEdgeInsets) override {}  // the strip has its own
  Ref<UIInteraction> tearDown() override;
  void setUp(Ref<UIInteraction> interaction) override;
  void viewDidLayoutSubviews() override;

 private:
  Ref<MiniPlayerInteraction> miniPlayer_;
};

}
