// Plays a video over the whole screen, in the system's player.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Media/AVPlayerViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class PlayerViewController : public AVPlayerViewController {
 public:
  bool autoplay() const { return autoplay_; }  // false; each time it appears
  void setAutoplay(bool plays) { autoplay_ = plays; }
  bool shouldDismissWhenPlaysToEnd() const { return shouldDismissWhenPlaysToEnd_; }  // true
  void setShouldDismissWhenPlaysToEnd(bool dismisses) { shouldDismissWhenPlaysToEnd_ = dismisses; }
  bool alwaysShowDoneButton() const { return alwaysShowDoneButton_; }  // false; inside another controller, too
  void setAlwaysShowDoneButton(bool shows) { alwaysShowDoneButton_ = shows; }

  Ref<UIViewController> presentingViewController() const override;
  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;

 private:
  void playerItemDidPlayToEnd();

  bool autoplay_ = false, shouldDismissWhenPlaysToEnd_ = true, alwaysShowDoneButton_ = false;
  Combine::AnyCancellable end_;
};

}
