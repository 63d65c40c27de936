/*
 * Builds a scrolling page of videos from a JSON list, with a title above and a summary below each,
 * and buttons at the end that open a video through the flow controller. viewDidLoad() makes the
 * scroll view and the coordinators first, since the rows are added to them.
 * viewDidLayoutSubviews() stacks rows and buttons from the top and then has the playback
 * coordinator look again. Playing by itself is resumed when the page appears and paused when it
 * goes.
 */
#include "Host/VideosViewController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIScreen.h"

namespace Host {

void VideosViewController::init(JSON contents, Ref<ArtworkLoader> artworkLoader) {
  contents_ = std::move(contents);
  artworkLoader_ = std::move(artworkLoader);
  UIViewController::init();
  setTitle(localizedString("VIDEOS"));
}

void VideosViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(Theme::backgroundColor());
  scrollView_ = make<UIScrollView>();
  scrollView_->setAlwaysBounceVertical(true);
  // Refers back weakly, as the controller owns the coordinator.
  coordinator_ = make<VideoPlaybackCoordinator>(weak<UIViewController>(this));
  scrolling_ = make<ScrollViewDelegateCoordinator>();
  scrolling_->add(coordinator_);
  // A scroll view has a single delegate, and scrolling_ takes that place on behalf of
  // coordinator_. The reference is weak, so the member has to keep it alive.
  scrollView_->setDelegate(weak<UIScrollViewDelegate>(scrolling_.get()));
  view()->addSubview(scrollView_);
  const auto videos = arrayAt(contents_, "videos").value_or(JSON::array());
  for (const auto& video : videos) addRow(video);
  // std::prev below needs at least one video; with an empty or missing list there are no buttons
  // either.
  if (videos.empty()) return;
  addPlayerButton(localizedString("WATCH_WHOLE_SCREEN"), stringAt(*std::prev(videos.end()), "url").value_or(""));
  addPlayerButton(localizedString("WATCH_WHAT_IS_LOST"), "https://catalogue.example/video/lost.webm");
}

Ref<UILabel> VideosViewController::addLabel(const std::string& text, bool isTitle) {
  auto label = make<UILabel>();
  label->setText(text);
  label->setFont(UIFont::preferredFont(isTitle ? UIFont::TextStyle::headline : UIFont::TextStyle::subheadline));
  label->setAdjustsFontForContentSizeCategory(true);
  label->setTextColor(isTitle ? Theme::primaryTextColor() : Theme::secondaryTextColor());
  // Zero means no limit on lines; the layout asks for the height at the width it gives.
  label->setNumberOfLines(0);
  scrollView_->addSubview(label);
  return label;
}

void VideosViewController::addRow(const JSON& video) {
  // A missing width or height is replaced on its own: a width of 4 alone gives 4 by 9.
  const CGSize shape{numberAt(video, "width").value_or(16), numberAt(video, "height").value_or(9)};
  // A flag counts as set when it is the number 1, so a missing one is off.
  const auto view =
      make<VideoView>(VideoConfiguration{.aspectRatio = IdiomSpecificAspectRatio{shape.width, shape.height},
                                         .allowsAutoPlay = numberAt(video, "startsByItself") == 1,
                                         .looping = numberAt(video, "loops") == 1});
  view->setPlaybackId(stringAt(video, "name").value_or(""));
  view->setAccessibilityLabel(stringAt(video, "title"));
  view->videoPlayerView()->setVideoUrl(URL::parse(stringAt(video, "url").value_or("")));
  const ArtworkLoaderConfig picture{
      .urlTemplate = stringAt(video, "picture").value_or(""), .size = shape, .scale = UIScreen::main()->scale()};
  if (artworkLoader_) artworkLoader_->fetchArtwork(picture, MCRResourceLoadReason::onScreen, true, view, true);
  Row row{.title = addLabel(stringAt(video, "title").value_or(""), true),
          .summary = addLabel(stringAt(video, "summary").value_or(""), false),
          .video = make<VideoTransitionViewContainer>(view),
          .shape = shape};
  row.video->addSubview(view);
  scrollView_->addSubview(row.video);
  row.title->setAccessibilityLabel("");  // the video says it
  rows_.push_back(std::move(row));
  coordinator_->add(view);
}

void VideosViewController::addPlayerButton(const std::string& title, const std::string& url) {
  const auto button = UIButton::buttonWithType(UIButton::ButtonType::system);
  button->setTitle(title, UIControl::State::normal);
  // The address is parsed once, when the button is made. If that fails, or no flow controller is
  // there, a tap does nothing.
  button->addAction(make<UIAction>(title,
                                   [url = URL::parse(url)](UIAction&) {
                                     const auto flow = RootFlowController::shared();
                                     if (flow && url) flow->show({FlowDestination::Video{*url}}, {}, {});
                                   }),
                    UIControl::Event::touchUpInside);
  scrollView_->addSubview(button);
  buttons_.push_back(button);
}

std::vector<Ref<VideoView>> VideosViewController::videos() const {
  std::vector<Ref<VideoView>> videos;
  for (const auto& row : rows_) videos.push_back(row.video->view());
  return videos;
}

void VideosViewController::viewDidLayoutSubviews() {
  constexpr CGFloat margin = 20, spacing = 10, rowSpacing = 36, widest = 640, tallestPart = 0.7;
  UIViewController::viewDidLayoutSubviews();
  const auto area = view()->bounds();
  const auto seen = view()->safeAreaLayoutGuide()->layoutFrame();
  scrollView_->setFrame(area);
  // A seen width of 390 gives 350, and one of 1000 gives 640.
  const auto width = std::min(seen.width() - 2 * margin, widest);
  CGFloat y = margin;
  // Centres the view in the safe area and moves y on, so the order of calls is the order on the
  // page.
  const auto place = [&](UIView& view, CGSize size, CGFloat below) {
    view.setFrame({seen.midX() - size.width / 2, y, size.width, size.height});
    y += size.height + below;
  };
  for (const auto& row : rows_) {
    // At a seen height of 800 a video may be 560 high; the lower limit of 1 keeps the height above
    // zero when the safe area has none.
    const auto fitting = IdiomSpecificAspectRatio{row.shape.width, row.shape.height}.fittingSize(
        width, std::max<CGFloat>(seen.height() * tallestPart, 1));
    place(*row.title, {width, row.title->sizeThatFits({width, 0}).height}, spacing);
    place(*row.video, fitting, spacing);
    place(*row.summary, {width, row.summary->sizeThatFits({width, 0}).height}, rowSpacing);
  }
  for (const auto& button : buttons_) {
    const auto size = button->sizeThatFits({width, 0});
    // At least 44 high to be easy to hit, and no wider than the column.
    place(*button, {std::min(size.width, width), std::max<CGFloat>(size.height, 44)}, 0);
  }
  scrollView_->setContentSize({area.width(), y + margin});
  // Comes after the frames are set, as they decide which videos are in view.
  coordinator_->updatePlaybackQueue();
  coordinator_->updateActiveVideo();
}

void VideosViewController::viewDidAppear(bool animated) {
  UIViewController::viewDidAppear(animated);
  coordinator_->resumeAutoPlay();
}

void VideosViewController::viewDidDisappear(bool animated) {
  UIViewController::viewDidDisappear(animated);
  coordinator_->pauseAutoPlay();
}

}
