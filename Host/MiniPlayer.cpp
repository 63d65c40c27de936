/*
 * Shows the playing episode in a strip and lets it move between two hosts. The strip listens to
 * the player's item: a new value updates title, button and progress, and a change between
 * something and nothing also makes the host lay itself out again. An interaction carries the
 * strip; tearDown() takes it from one controller and setUp() gives it to the other, which then
 * sets its frame. The helpers at the top make the buttons and the progress bar.
 */
#include "Host/MiniPlayer.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace Host {

// The face is first looked up as a system image, as with "pause.fill". If there is none, as with
// "+30", it becomes the title.
Ref<UIButton> playerButton(const std::string& face, const std::string& textKey, TargetAction action) {
  const auto button = UIButton::buttonWithType(UIButton::ButtonType::system);
  if (const auto glyph = UIImage::systemNamed(face)) {
    button->setImage(glyph, UIControl::State::normal);
  } else {
    button->setTitle(leftToRight(face), UIControl::State::normal);
  }
  button->setAccessibilityLabel(localizedString(textKey));
  button->addTarget(std::move(action), UIControl::Event::touchUpInside);
  return button;
}

// The button shows what a tap will do, not the present state, so paused gives the play glyph. The
// label changes along with it, or a screen reader would name the wrong action.
void showPlayPause(UIButton& button, bool isPaused) {
  button.setImage(UIImage::systemNamed(isPaused ? "play.fill" : "pause.fill"), UIControl::State::normal);
  button.setAccessibilityLabel(localizedString(isPaused ? "PLAY_BUTTON_PLAY" : "PLAY_BUTTON_PAUSE"));
}

Ref<UIProgressView> playerProgress() {
  const auto progress = make<UIProgressView>();
  progress->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceLeftToRight);
  return progress;
}

// Puts the invisible left-to-right mark in front, which keeps the plus of "+30" before its digits
// within right-to-left text.
std::string leftToRight(const std::string& text) { return "\u200E" + text; }

void MiniPlayer::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  UIView::init();
  setBackgroundColor(UIColor::secondarySystemBackground());
  line_ = make<UIView>();
  line_->setBackgroundColor(UIColor::separator());
  title_ = make<UILabel>();
  title_->setFont(UIFont::preferredFont(UIFont::TextStyle::body));
  title_->setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);
  title_->setAdjustsFontForContentSizeCategory(true);
  open_ = make<UIButton>();
  open_->addTarget({this, &MiniPlayer::openPlayer}, UIControl::Event::touchUpInside);
  playPause_ = playerButton("pause.fill", "PLAY_BUTTON_PAUSE", {player_.get(), &SamplePlayer::togglePlaying});
  // The number shown here and the one in skipForward() have to agree.
  forward_ = playerButton("+" + digitsText(30), "PLAYER_FORWARD", {this, &MiniPlayer::skipForward});
  progress_ = playerProgress();
  // The order counts: open_ comes after title_ and so lies over it and receives the taps on the
  // text.
  addSubviews(*this, {line_, progress_, title_, open_, playPause_, forward_});
  // Subscribed last, since show() uses the views made above.
  subscription_ = player_->item()->sink(weakly(this, &MiniPlayer::show));
}

// Both the frame of the strip and the inset of the pages take their height from here; if they
// differed, the strip would cover content or leave a gap.
CGFloat MiniPlayer::heightAboveTabs(const UITraitCollection& traits) {
  constexpr CGFloat onLowPages = 44;
  return isLow(traits) ? onLowPages : MiniPlayerHostViewController::playerHeight;
}

void MiniPlayer::openPlayer() { player_->presentNowPlaying(true); }
void MiniPlayer::skipForward() { player_->skip(30); }

void MiniPlayer::show(const std::optional<PlayingItem>& item) {
  // True only if the visibility is out of step: hidden with an item, or visible without one. Mere
  // changes of position therefore don't make the host lay out its views.
  if (isHidden() == item.has_value()) {
    setHidden(!item);
    if (superview()) superview()->setNeedsLayout();
  }
  if (!item) return;
  title_->setText(item->episode.title);
  open_->setAccessibilityLabel(item->episode.title);
  showPlayPause(*playPause_, item->isPaused);
  // The share that has been heard: 600 of 1500 seconds give 0.4.
  progress_->setProgress(item->position / item->episode.duration);
}

void MiniPlayer::layoutSubviews() {
  UIView::layoutSubviews();
  constexpr CGFloat side = 44, besideFace = 8;  // what a button shows ends with the page
  const auto size = bounds().size;
  // Leaves out the bottom inset, so the content is centred above it while the background reaches
  // the edge.
  const auto height = size.height - safeAreaInsets().bottom, top = (height - side) / 2;
  const auto margin = safeAreaInsets().left + PageSize::of(*this).margins();  // that of the pages
  line_->setFrame({0, 0, size.width, 0.5});
  progress_->setFrame({0, height - 2, size.width, 2});
  // With a width of 390 and a margin of 16, the pair starts at 294 and ends at 382, 8 past the
  // margin, and the title runs from 16 to 278. leadingRect() places the pair as a whole for the
  // reading direction; inside it play/pause stays left of forward.
  const auto buttons = leadingRect({size.width - margin - 2 * side + besideFace, top, 2 * side, side}, *this);
  playPause_->setFrame({buttons.minX(), top, side, side});
  forward_->setFrame({buttons.minX() + side, top, side, side});
  const auto textWidth = std::max<CGFloat>(0, size.width - 2 * margin - 2 * side - 8);
  title_->setFrame(leadingRect({margin, 0, textWidth, height}, *this));
  // Reaches from the page's edge to the end of the title, so a tap in the margin opens the player
  // too.
  open_->setFrame(leadingRect({0, 0, margin + textWidth, height}, *this));
}

void MiniPlayerInteraction::didMove(UIView* to) {
  UIInteraction::didMove(to);
  if (to) {
    to->addSubview(miniPlayer_);
  } else {
    miniPlayer_->removeFromSuperview();
  }
}

// Takes the mini player off its host, for another one to take it over.
static Ref<UIInteraction> release(Ref<MiniPlayerInteraction>& miniPlayer) {
  // The member is cleared before the removal, so a layout or an inset asked for meanwhile already
  // finds no strip here. Without a strip the result is null.
  const auto released = std::exchange(miniPlayer, nullptr);
  if (released && released->view()) released->view()->removeInteraction(released);
  return released;
}

CGFloat TabBarController::additionalBottomInset() const {
  return miniPlayer_ && miniPlayer_->miniPlayer()->isShown() ? MiniPlayer::heightAboveTabs(traitCollection()) : 0;
}
Ref<UIInteraction> TabBarController::tearDown() { return release(miniPlayer_); }
void TabBarController::setUp(Ref<UIInteraction> interaction) {
  miniPlayer_ = as<MiniPlayerInteraction>(interaction);
  if (miniPlayer_) view()->addInteraction(miniPlayer_);
}

// The base class goes first, because the strip stands on the tab bar's frame: with the bar at 326
// and a height of 44, it starts at 282.
void TabBarController::viewDidLayoutSubviews() {
  FlowTabBarController::viewDidLayoutSubviews();
  if (!miniPlayer_) return;
  const auto height = MiniPlayer::heightAboveTabs(traitCollection());
  miniPlayer_->miniPlayer()->setFrame({0, tabBar()->frame().minY() - height, view()->bounds().width(), height});
  view()->bringSubviewToFront(*miniPlayer_->miniPlayer());
}

Ref<UIInteraction> MiniPlayerController::tearDown() { return release(miniPlayer_); }
void MiniPlayerController::setUp(Ref<UIInteraction> interaction) {
  miniPlayer_ = as<MiniPlayerInteraction>(interaction);
  if (miniPlayer_) view()->addInteraction(miniPlayer_);
}

// The strip fills this view. show() asks the superview for a layout whenever the strip appears or
// goes, which brings the switch for touches below up to date.
void MiniPlayerController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  if (miniPlayer_) miniPlayer_->miniPlayer()->setFrame(view()->bounds());
  view()->setUserInteractionEnabled(miniPlayer_ &&
                                    miniPlayer_->miniPlayer()->isShown());  // else what lies below is hit
}

}
