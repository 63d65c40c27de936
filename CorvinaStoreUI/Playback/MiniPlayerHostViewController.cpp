/*
 * Places a content controller over the whole view and a mini player in front of its lower edge.
 * Both become children in embed(), which runs once the view has loaded and again for new content,
 * while the layout pass gives the player its frame. Interactions are passed through to the player,
 * if there is one.
 */
#include "CorvinaStoreUI/Playback/MiniPlayerHostViewController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "Platform/UIKit/Controls/UIInteraction.h"

namespace CorvinaKit::CorvinaStoreUI {

void MiniPlayerHostViewController::init(Ref<UIViewController> contentViewController,
                                        Ref<MiniPlayerControllerProtocol> miniPlayer) {
  content_ = std::move(contentViewController);
  miniPlayer_ = std::move(miniPlayer);
  UIViewController::init();
}

void MiniPlayerHostViewController::setContentViewController(Ref<UIViewController> controller) {
  const auto old = std::exchange(content_, std::move(controller));
  if (old == content_) return;
  // The old controller may have found another parent by now, and must not be taken away from that
  // one.
  if (old && old->parent().get() == this) ViewControllerContainment::remove(old);
  // Before the view loads, storing the controller is enough, as viewDidLoad() embeds it. embed()
  // needs a content controller that is not null.
  if (isViewLoaded()) embed();
}

void MiniPlayerHostViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  embed();
}

void MiniPlayerHostViewController::embed() {
  content_->setAdditionalSafeAreaInsets({0, 0, playerHeight, 0});
  ViewControllerContainment::add(content_, *this);
  const auto player = as<UIViewController>(miniPlayer_);
  ViewControllerContainment::add(player, *this, CGRect());
  // New content is added above the player that is already there, so the player has to come forward
  // again.
  if (player) view()->bringSubviewToFront(*player->view());
}

void MiniPlayerHostViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  if (!miniPlayer_) return;
  const auto bounds = view()->bounds();
  // The player reaches down through the safe area: with a height of 844 and an inset of 34, it
  // starts at 745 and is 99 high.
  const auto top = bounds.height() - view()->safeAreaInsets().bottom - playerHeight;
  as<UIViewController>(miniPlayer_)->view()->setFrame({0, top, bounds.width(), bounds.height() - top});
  const auto margin = PageSize::of(*view()).margins();
  miniPlayer_->setContentInsets({0, margin, 0, margin});
}

Ref<UIInteraction> MiniPlayerHostViewController::tearDown() { return miniPlayer_ ? miniPlayer_->tearDown() : nullptr; }
void MiniPlayerHostViewController::setUp(Ref<UIInteraction> interaction) {
  // Null is ignored, so the result of a tearDown() without a player can be passed on as it is.
  if (miniPlayer_ && interaction) miniPlayer_->setUp(std::move(interaction));
}

}
