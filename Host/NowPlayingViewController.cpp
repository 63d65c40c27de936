#include "Host/NowPlayingViewController.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <utility>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "Host/MiniPlayer.h"
#include "Host/PlayerOffer.h"
#include "Platform/Foundation/Format.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {

static std::string timeText(double seconds) {  // "2:05", "1:02:05"
  const auto whole = std::int64_t(std::max(0., seconds)), hours = whole / 3600, minutes = whole / 60 % 60;
  return hours > 0 ? formatted("%d:%02d:%02d", hours, minutes, whole % 60) : formatted("%d:%02d", minutes, whole % 60);
}

void NowPlayingViewController::init(Ref<SamplePlayer> player, Ref<PlayerOffer> offer) {
  player_ = std::move(player);
  offer_ = std::move(offer);
  UIViewController::init();
}

void NowPlayingViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::systemBackground());
  const auto label = [&](UIFont::TextStyle style, const Ref<UIColor>& color) {
    const auto made = make<UILabel>();
    made->setFont(UIFont::preferredFont(style));
    made->setAdjustsFontForContentSizeCategory(true);
    made->setTextColor(color);
    made->setTextAlignment(NSTextAlignment::center);
    made->setNumberOfLines(0);
    view()->addSubview(made);
    return made;
  };
  artwork_ = make<UIImageView>();
  artwork_->setContentMode(UIView::ContentMode::scaleAspectFit);
  artwork_->setTintColor(UIColor::secondaryLabel());
  artwork_->setCornerRadius(10, CGCornerCurve::continuous);
  artwork_->setClipsToBounds(true);
  view()->addSubview(artwork_);
  title_ = label(UIFont::TextStyle::title2, UIColor::label());
  time_ = label(UIFont::TextStyle::subheadline, UIColor::secondaryLabel());
  progress_ = playerProgress();
  progress_->setHitTestInsets({-20, 0, -20, 0});
  const TargetAction seek(this, &NowPlayingViewController::seek);
  progress_->addGestureRecognizer(make<UITapGestureRecognizer>(seek));
  progress_->addGestureRecognizer(make<UIPanGestureRecognizer>(seek));
  view()->addSubview(progress_);
  back_ = playerButton("−15", "Back 15 seconds", {this, &NowPlayingViewController::back});
  playPause_ = playerButton("pause.fill", "Pause", {player_.get(), &SamplePlayer::togglePlaying});
  forward_ = playerButton("+30", "Skip 30 seconds", {this, &NowPlayingViewController::forward});
  close_ = playerButton("chevron.down", "Close", {this, &NowPlayingViewController::close});
  for (const auto& each : {back_, playPause_, forward_, close_}) view()->addSubview(each);
  view()->addSubview(offer_);
  subscription_ = player_->item()->sink(weakly(this, &NowPlayingViewController::show));
  const auto offerAnew = [](NowPlayingViewController& self, const std::set<std::string>&) {
    self.offeredWith_ = {};
    if (const auto item = self.player_->item()->value()) self.show(item);
  };
  purchases_ = player_->library()->recentlyEntitledProducts().sink(weakly(this, offerAnew));
}

void NowPlayingViewController::show(const std::optional<PlayingItem>& item) {
  if (!item) return close();
  const auto& episode = item->episode;
  if (title_->text() != episode.title) view()->setNeedsLayout();
  title_->setText(episode.title);
  showCover(episode.showUuid);
  if (std::exchange(offeredWith_, episode.orrinId) != episode.orrinId)
    offer_->show(episode.orrinId, player_->library()->orrinIdOfShow(episode.showUuid));
  const auto length = episode.knownDuration();
  time_->setText(leftToRight(timeText(item->position) + (length > 0 ? " / " + timeText(length) : "")));
  progress_->setProgress(item->position / episode.duration);
  showPlayPause(*playPause_, item->isPaused);
}

void NowPlayingViewController::showCover(const std::string& show) {
  if (std::exchange(shownCover_, show) == show) return;
  artwork_->setImage(nullptr);
  player_->library()->imageStore()->asyncImage(
      show, {600, 600}, weakly(this, [show](NowPlayingViewController& self, const Ref<UIImage>& cover) {
        if (self.shownCover_ == show) self.artwork_->setImage(cover);
      }));
}

void NowPlayingViewController::viewDidAppear(bool animated) {
  UIViewController::viewDidAppear(animated);
  offer_->setPlayerVisible(true);
}
void NowPlayingViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  offer_->setPlayerVisible(false);
}

void NowPlayingViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  constexpr CGFloat margin = 24, side = 60, gap = 16, smallGap = 8, top = 60;
  const auto size = view()->bounds().size;
  const auto width = std::max<CGFloat>(0, size.width - 2 * margin);
  close_->setFrame({size.width / 2 - side / 2, 8, side, 44});

  // From the buttons upwards; the cover takes the rest.
  auto y = size.height - margin - view()->safeAreaInsets().bottom - side;
  if (!offer_->isHidden()) {
    offer_->setFrame({margin, y + side - PlayerOffer::height, width, PlayerOffer::height});
    y -= PlayerOffer::height + smallGap;
  }
  auto x = size.width / 2 - 1.5 * side - gap;
  for (const auto& each : {back_, playPause_, forward_}) {
    each->setFrame({x, y, side, side});
    x += side + gap;
  }
  const auto placeAbove = [&](UIView& view, CGFloat height, CGFloat space) {
    y -= space + height;
    view.setFrame({margin, y, width, height});
  };
  placeAbove(*time_, time_->sizeThatFits({width, INFINITY}).height, gap);
  placeAbove(*progress_, 4, smallGap);
  const auto titleHeight = title_->sizeThatFits({width, INFINITY}).height;
  placeAbove(*title_, std::clamp<CGFloat>(y - top - gap, 0, titleHeight), gap);
  const auto picture = std::clamp<CGFloat>(y - top - gap, 0, width);
  artwork_->setFrame({(size.width - picture) / 2, top + (y - gap - top - picture) / 2, picture, picture});
}

void NowPlayingViewController::back() { player_->skip(-15); }
void NowPlayingViewController::forward() { player_->skip(30); }
void NowPlayingViewController::seek(UIGestureRecognizer* finger) {
  const auto& item = player_->item()->value();
  if (!item || item->episode.knownDuration() == 0) return;
  const auto part = std::clamp(finger->location(progress_.get()).x / progress_->bounds().width(), 0.0, 1.0);
  player_->skip(part * item->episode.duration - item->position);
}
void NowPlayingViewController::close() {  // with the offer that may lie over it
  if (const auto presenter = presentingViewController()) presenter->dismiss(true);
}

}
