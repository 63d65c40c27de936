/*
 * Builds and lays out the full player and keeps it in step with what plays. viewDidLoad() makes
 * the views and subscribes to the player's item; from then on show() writes each item into them
 * and closes the screen when there is none. The buttons act on the player and leave the labels
 * alone. init() has to come before the view loads, since the slider, the buttons and the offer are
 * taken from player_ and offer_.
 */
#include "Host/NowPlayingViewController.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <utility>

#include "AppFamily/CorvinaUI/EpisodeUpsellBannerView.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "Host/MiniPlayer.h"
#include "Host/PlayerOffer.h"
#include "Host/PositionSlider.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {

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
  title_->setAccessibilityTraits(UIAccessibilityTraits::header);
  time_ = label(UIFont::TextStyle::subheadline, UIColor::secondaryLabel());
  time_->setAccessibilityLabel("");  // the slider says it
  position_ = make<PositionSlider>(player_);
  view()->addSubview(position_);
  back_ = playerButton("−" + digitsText(15), "PLAYER_BACK", {this, &NowPlayingViewController::back});
  playPause_ = playerButton("pause.fill", "PLAY_BUTTON_PAUSE", {player_.get(), &SamplePlayer::togglePlaying});
  forward_ = playerButton("+" + digitsText(30), "PLAYER_FORWARD", {this, &NowPlayingViewController::forward});
  close_ = playerButton("chevron.down", "AX_CLOSE_BUTTON", {this, &NowPlayingViewController::close});
  for (const auto& each : {back_, playPause_, forward_, close_}) view()->addSubview(each);
  view()->addSubview(offer_);
  // show() writes into the title, the cover, the slider and the button, so all of them have to
  // exist before the first item can arrive.
  subscription_ = player_->item()->sink(weakly(this, &NowPlayingViewController::show));
  // After a purchase the episode is still the same, so show() would keep the old offer. Emptying
  // offeredWith_ makes the ids differ, and the offer is looked up again.
  const auto offerAnew = [](NowPlayingViewController& self, const std::set<std::string>&) {
    self.offeredWith_ = {};
    if (const auto item = self.player_->item()->value()) self.show(item);
  };
  purchases_ = player_->library()->recentlyEntitledProducts().sink(weakly(this, offerAnew));
}

void NowPlayingViewController::show(const std::optional<PlayingItem>& item) {
  if (!item) return close();
  const auto& episode = item->episode;
  // Compared before the text is set. Only a new title can change the heights, so mere progress
  // costs no layout.
  if (title_->text() != episode.title) view()->setNeedsLayout();
  title_->setText(episode.title);
  showCover(episode.showUuid);
  // exchange() stores the new id and returns the old one, so the lookup runs once for an episode,
  // however often its position is published.
  if (std::exchange(offeredWith_, episode.orrinId) != episode.orrinId)
    offer_->show(episode.orrinId, player_->library()->orrinIdOfShow(episode.showUuid));
  time_->setText(leftToRight(PositionSlider::timeText(*item)));
  // A share of the length: 300 of 1200 seconds gives 0.25.
  position_->setProgress(item->position / episode.duration);
  showPlayPause(*playPause_, item->isPaused);
}

void NowPlayingViewController::showCover(const std::string& show) {
  // Episodes of the same show share a cover, so going from one to the next neither blanks the
  // picture nor asks for it again.
  if (std::exchange(shownCover_, show) == show) return;
  // The old cover goes at once, so that it doesn't stand beside the new title while the next one
  // loads.
  artwork_->setImage(nullptr);
  player_->library()->imageStore()->asyncImage(
      show, {600, 600}, weakly(this, [show](NowPlayingViewController& self, const Ref<UIImage>& cover) {
        // The answer may come after another show has begun; it is then dropped.
        if (self.shownCover_ != show) return;
        self.artwork_->setImage(cover);
        // Without a network the show is forgotten, so the next show() passes the check above. With
        // one, a missing cover counts as final until another show has played.
        if (!cover && !NetworkObserver::isReachable()) self.shownCover_.clear();  // asks again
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
  const auto area = view()->bounds().inset(view()->safeAreaInsets());
  const bool isLow = CorvinaUI::isLow(traitCollection());
  const auto half = area.width() / 2;  // on a phone on its side, the cover stands beside the rest
  const auto beside = leadingRect({area.minX(), area.minY(), half, area.height()}, *view());
  const auto column = isLow ? leadingRect({area.minX() + half, area.minY(), half, area.height()}, *view()) : area;
  // Never below zero: a column 40 wide would give 40 - 48 = -8. The clamp for the cover relies on
  // it too, as its upper bound must not lie under 0.
  const auto left = column.minX() + margin, width = std::max<CGFloat>(0, column.width() - 2 * margin);
  close_->setFrame({column.midX() - side / 2, 8, side, 44});

  // From the buttons upwards; the cover takes the rest.
  auto y = area.maxY() - margin - side;
  // The offer takes the place at the bottom and lifts the buttons. With the area ending at 800, y
  // is 716; an offer 70 high spans 706 to 776, and the buttons move to 638, ending 8 above it.
  if (!offer_->isHidden()) {
    const auto height = EpisodeUpsellBannerView::height(traitCollection());
    offer_->setFrame({left, y + side - height, width, height});
    y -= height + smallGap;
  }
  // Three buttons and two gaps are 212 wide, so the row begins 106 left of the middle.
  auto x = column.midX() - 1.5 * side - gap;
  for (const auto& each : {back_, playPause_, forward_}) {
    each->setFrame({x, y, side, side});
    x += side + gap;
  }
  // Moves y up before placing, so the calls run from the bottom of the screen to its top.
  const auto placeAbove = [&](UIView& view, CGFloat height, CGFloat space) {
    y -= space + height;
    view.setFrame({left, y, width, height});
  };
  placeAbove(*time_, time_->sizeThatFits({width, INFINITY}).height, gap);
  placeAbove(*position_, 4, smallGap);
  const auto titleHeight = title_->sizeThatFits({width, INFINITY}).height;
  // The title gives way when room is short: with y at 200 it gets at most 200 - 60 - 16 = 124.
  placeAbove(*title_, std::clamp<CGFloat>(y - top - gap, 0, titleHeight), gap);
  const auto forCover =
      isLow ? beside.inset({margin, margin, margin, margin}) : CGRect(left, top, width, y - gap - top);
  // A square as large as fits; if the title has used up the room, the height is negative and the
  // cover shrinks to 0.
  const auto cover = std::clamp<CGFloat>(std::min(forCover.width(), forCover.height()), 0, width);
  artwork_->setFrame({forCover.midX() - cover / 2, forCover.midY() - cover / 2, cover, cover});
}

void NowPlayingViewController::back() { player_->skip(-15); }
void NowPlayingViewController::forward() { player_->skip(30); }
void NowPlayingViewController::close() {  // with the offer that may lie over it
  if (const auto presenter = presentingViewController()) presenter->dismiss(true);
}

}
