// A few videos of the catalogue, one below the other: what a host does to have videos in a page of its own. Two more
// play over the whole screen, in the system's player; one of them is lost.
#pragma once

#include <string>
#include <vector>

#include "CorvinaStoreUI/Pages/ScrollViewDelegateCoordinator.h"
#include "CorvinaStoreUI/Video/VideoPlaybackCoordinator.h"
#include "Host/Names.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {
class UIButton;
class UILabel;
}

namespace Host {

class VideosViewController : public UIViewController {
 public:
  void init(JSON contents, Ref<ArtworkLoader> artworkLoader);
  const Ref<VideoPlaybackCoordinator>& coordinator() const { return coordinator_; }
  std::vector<Ref<VideoView>> videos() const;
  Ref<UIScrollView> contentScrollView() override { return scrollView_; }
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  void viewDidAppear(bool animated) override;
  void viewDidDisappear(bool animated) override;

 private:
  struct Row {
    Ref<UILabel> title{}, summary{};
    Ref<VideoTransitionViewContainer> video{};
    CGSize shape{};
  };
  void addRow(const JSON& video);
  void addPlayerButton(const std::string& title, const std::string& url);
  Ref<UILabel> addLabel(const std::string& text, bool isTitle);

  JSON contents_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<UIScrollView> scrollView_;
  Ref<ScrollViewDelegateCoordinator> scrolling_;
  Ref<VideoPlaybackCoordinator> coordinator_;
  std::vector<Row> rows_;
  std::vector<Ref<UIButton>> buttons_;
};

}
