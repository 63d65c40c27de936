/*
 * Wraps the system player so that it can start on appearing, pauses on disappearing and may
 * dismiss itself at the end.
 */
#include "CorvinaStoreUI/Video/PlayerViewController.h"

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIViewController> PlayerViewController::presentingViewController() const {
  // With the flag set the parent is given as the presenter, so an embedded player has one too.
  return alwaysShowDoneButton_ ? parent() : AVPlayerViewController::presentingViewController();
}

void PlayerViewController::viewDidLoad() {
  AVPlayerViewController::viewDidLoad();
  // Read once, so the player and its item should be set before the view loads; an item that
  // replaces this one later isn't listened to.
  const auto item = player() ? player()->currentItem() : nullptr;
  end_ = NotificationCenter::defaultCenter()
             .publisher(AVPlayerItemDidPlayToEndTimeNotification, item.get())
             .sink(weakly(this, &PlayerViewController::playerItemDidPlayToEnd));
}

void PlayerViewController::viewDidAppear(bool animated) {
  AVPlayerViewController::viewDidAppear(animated);
  if (autoplay_ && player()) player()->play();
}

void PlayerViewController::viewWillDisappear(bool animated) {
  AVPlayerViewController::viewWillDisappear(animated);
  if (player()) player()->pause();
}

void PlayerViewController::playerItemDidPlayToEnd() {
  if (shouldDismissWhenPlaysToEnd_) dismiss(true);
}

}
