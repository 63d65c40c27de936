/*
 * Shows an episode's play state as a progress bar, a time text, or a checkmark with a played text.
 * A reported state is reduced to a PlayState, updateSubviews() chooses the parts and full texts
 * that state and style allow, and the layout pass then fits them into the width, shortening or
 * hiding what is too wide. The full time text and the wish for a bar are stored apart from the
 * subviews, so a later, wider pass can bring them back. Size depends on the style and on whether
 * there is anything to show, not on the texts.
 */
#include "CorvinaStoreUI/Playback/PlaybackStatusView.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/EpisodePlayProgressView.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Options = PlaybackStatusStyleOptions;
constexpr CGFloat horizontalSpacing = 10, verticalSpacing = 6;  // between bar and text

// Whole points keep a label from being a fraction too narrow for its text: 41.3 becomes 42.
CGSize roundedUp(CGSize size) { return {std::ceil(size.width), std::ceil(size.height)}; }
CGFloat lineHeight() { return std::ceil(IdiomSpecificFontUseCase::playbackStatus().font()->lineHeight()); }

}

void PlaybackStatusView::init(std::uint32_t style) {
  style_ = style;
  const auto font = IdiomSpecificFontUseCase::playbackStatus();
  playedDateLabel_ = make<DynamicTypeLabel>(font, 1);
  timeLabel_ = make<DynamicTypeLabel>(font, 1);
  checkmarkImageView_ = make<UIImageView>();
  checkmarkImageView_->setHidden(true);
  progressView_ = make<EpisodePlayProgressView>();
  UIView::init();
  addSubviews(*this, {progressView_, playedDateLabel_, checkmarkImageView_, timeLabel_});
  const auto [height, radius, widest, narrowest] = metrics(effectiveBarStyle_);
  progressView_->setBarHeight(height);
  progressView_->setBarCornerRadius(radius);
  setLayoutMargins({});
  // Applied directly, because setTheme() returns early for an equal theme and would then leave the
  // new subviews without their look.
  theme_ = ThemeOptions::standard();
  applyTheme();
}

// Look

void PlaybackStatusView::setTheme(const ThemeOptions& theme) {
  if (theme == theme_) return;
  theme_ = theme;
  performWithoutAnimation([this] { applyTheme(); });
}

void PlaybackStatusView::applyTheme() {
  progressView_->setProgressColor(theme_.progressColor);
  progressView_->setTrackColor(theme_.trackColor);
  playedDateLabel_->setTextColor(theme_.playedIndicatorsColor);
  playedDateLabel_->setFontUseCase(theme_.textFont);
  checkmarkImageView_->setTintColor(theme_.playedIndicatorsColor);
  checkmarkImageView_->setImage(theme_.episodePlayedIcon);
  timeLabel_->setTextColor(theme_.textColor);
  timeLabel_->setFontUseCase(theme_.textFont);
  setNeedsLayout();
}

void PlaybackStatusView::setStyle(std::uint32_t style) {
  // The exchange stores the new flags and returns the old ones, so the checks below already work
  // with the new style.
  if (std::exchange(style_, style) == style) return;
  updateBarStyle();
  if (!has(Options::duration | Options::timeRemaining)) showTime({});
  if (!has(Options::playedTitle | Options::playedDate)) playedDateLabel_->setHidden(true);
  if (!has(Options::checkmark)) checkmarkImageView_->setHidden(true);
  if (!has(Options::progress)) showBar(false);
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

void PlaybackStatusView::setPreferredBarStyle(ProgressBarStyle style) {
  preferredBarStyle_ = style;
  updateBarStyle();
}

void PlaybackStatusView::updateBarStyle() {
  // The preferred style is kept while progress is switched off, so the bar returns in the same
  // form when the flag does.
  const auto style = has(Options::progress) ? preferredBarStyle_ : ProgressBarStyle::hidden;
  if (std::exchange(effectiveBarStyle_, style) == style) return;
  progressView_->setBarHeight(metrics(style).barHeight);
  progressView_->setBarCornerRadius(metrics(style).cornerRadius);
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

// Play state

void PlaybackStatusView::apply(const LegacyEpisodeLockup& episode) {
  // Forgets the former episode first. Otherwise its state would serve as the previous value, and a
  // new episode that is still preparing would show the old progress.
  setPlayState({PlayState::Undefined{}});
  // Must be set before followPlayState(), which delivers the present state before it returns; an
  // unplayed episode takes its time text from this duration.
  itemDuration_ = episode.duration();
  presenter_ = followPlayState(episodeStateIdentifier(episode), weak(this));
  setNeedsLayout();
}

void PlaybackStatusView::setInitialPlayState(const EpisodePlayState& state) {
  performWithoutAnimation([&] { playStateDidChange(state); });
}

void PlaybackStatusView::playStateDidChange(const EpisodePlayState& state) {
  // A copy, since setPlayState() overwrites the member and the comparison below needs the old
  // value.
  const auto previous = playState_;
  setPlayState(PlayState::from(state, previous));
  // Moving from 25% to 50% doesn't call the handler, but going from partly played to played does.
  // From Undefined each report calls it, even one that leaves the state Undefined.
  const bool isOfNewKind = playState_.value.index() != previous.value.index() ||
                           std::holds_alternative<PlayState::Undefined>(previous.value);
  if (const auto handler = playStateChangeHandler_; handler && isOfNewKind) handler();
}

// The old emptiness and bar are noted before the state changes, and isBarNew_ is set after
// updateSubviews(), which decides on the bar. The next layout pass uses up that flag.
void PlaybackStatusView::setPlayState(PlayState state) {
  if (state == playState_) return;
  const bool wasEmpty = isEmpty(), wasUndefined = std::holds_alternative<PlayState::Undefined>(playState_.value);
  const bool hadBar = showsBar_;
  playState_ = std::move(state);
  updateSubviews();
  isBarNew_ = showsBar_ && !hadBar;
  // The size depends on the state only through isEmpty(), so progress alone never makes the
  // surroundings lay out again.
  if (isEmpty() != wasEmpty) invalidateIntrinsicContentSize();
  const bool isUndefined = std::holds_alternative<PlayState::Undefined>(playState_.value);
  // Without a size there are no old frames to move from, and a change from or to Undefined is a
  // different episode or a first value rather than progress.
  if (!has(Options::animated) || bounds().size == CGSize() || isUndefined || wasUndefined) return;
  if (isBarNew_) progressView_->setClipsToBounds(true);  // while it grows
  // updateSubviews() has already asked for layout, so forcing it inside the block makes the new
  // frames animate.
  animate(
      0.25, [this] { layoutIfNeeded(); },
      weakly(this, [](PlaybackStatusView& self) { self.progressView_->setClipsToBounds(false); }));
}

void PlaybackStatusView::updateSubviews() {
  setNeedsLayout();
  // Called by each case instead of once up front, because a fraction outside 0 to 1 must leave the
  // present display untouched.
  const auto hideAll = [this] {
    playedDateLabel_->setHidden(true);
    checkmarkImageView_->setHidden(true);
    showBar(false);
    showTime({});
  };
  match<void>(
      playState_.value,
      [&](const PlayState::Partial& part) {
        if (part.progress < 0 || part.progress > 1) return;  // the player corrects itself in a moment
        hideAll();
        progressView_->setProgress(float(part.progress));
        showBar(has(Options::progress));
        // At 120 of 120 seconds the bar is full and nothing remains, so no time is shown.
        if (part.remaining > 0 && has(Options::timeRemaining)) showTime(Localization::timeRemaining(part.remaining));
      },
      [&](const PlayState::Played& played) {
        hideAll();
        checkmarkImageView_->setHidden(!has(Options::checkmark));
        if (!has(Options::playedTitle | Options::playedDate)) return;
        playedDateLabel_->setText(cased(playedText(played)));
        playedDateLabel_->setHidden(false);
      },
      [&](const PlayState::Undefined&) { hideAll(); },
      [&](const PlayState::Unplayed&) {
        hideAll();
        // A missing or zero duration gives no text rather than a time of zero.
        if (itemDuration_.value_or(0) > std::numeric_limits<double>::epsilon() && has(Options::duration))
          showTime(Localization::duration(*itemDuration_));
      });
}

PlaybackStatusView::Text PlaybackStatusView::cased(Text text) const {
  return text && has(Options::uppercased) ? uppercased(*text) : text;
}

std::string PlaybackStatusView::playedText(const PlayState::Played& played) const {
  // A known date wins over the plain title, which stands in when the date is missing or not
  // wanted.
  if (has(Options::playedDate) && played.at) return playedOnText(friendlyDisplayString(*played.at));
  return has(Options::playedTitle) ? localizedString("EPISODE_PLAYED_TITLE") : "";
}

// Stores the full text, which layout measures again on each pass even after the label has held a
// shorter one.
void PlaybackStatusView::showTime(Text text) {
  timeText_ = cased(std::move(text));
  timeLabel_->setHidden(!timeText_);
  if (timeText_) timeLabel_->setText(timeText_);
}

// showsBar_ records what the state calls for. Layout may hide the bar for lack of room without
// changing it, so such a bar doesn't count as new later.
void PlaybackStatusView::showBar(bool shows) {
  showsBar_ = shows;
  progressView_->setHidden(!shows);
}

std::optional<std::string> PlaybackStatusView::accessibilityTimeRemainingString() const {
  return std::holds_alternative<PlayState::Undefined>(playState_.value) ? std::nullopt : timeLabel_->text();
}
std::optional<std::string> PlaybackStatusView::accessibilityPlayedDateString() const {
  // The state is checked because the label keeps its old text when it is hidden.
  return std::holds_alternative<PlayState::Played>(playState_.value) ? playedDateLabel_->text() : std::nullopt;
}

// Size

bool PlaybackStatusView::isEmpty() const {
  return std::holds_alternative<PlayState::Undefined>(playState_.value) ||
         (std::holds_alternative<PlayState::Unplayed>(playState_.value) && !has(Options::duration));
}

CGSize PlaybackStatusView::stackedLayoutSize() const {
  const auto bar = metrics(effectiveBarStyle_);
  // A regular bar gives 60 by the line height plus 11: 6 of spacing and 5 of bar.
  return {bar.minimumBarWidth, lineHeight() + verticalSpacing + bar.barHeight};
}

CGSize PlaybackStatusView::sizeThatFits(CGSize size) const {
  if (isEmpty()) return {size.width, 0};
  return has(Options::stacked) ? stackedLayoutSize() : CGSize{size.width, lineHeight()};
}

// The width passes through unchanged unless the style is stacked, so the view states a height but
// no width of its own.
CGSize PlaybackStatusView::intrinsicContentSize() const { return sizeThatFits({noIntrinsicMetric, 0}); }

void PlaybackStatusView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  if (!previous || !hasDifferentTextSize(traitCollection(), previous)) return;
  invalidateIntrinsicContentSize();
  setNeedsLayout();
}

// Layout. Each pass begins with the full text: a window that was narrow may have grown.

void PlaybackStatusView::layoutSubviews() {
  UIView::layoutSubviews();
  match<void>(
      playState_.value, [&](const PlayState::Partial& part) { layoutPartlyPlayed(part.remaining); },
      [&](const PlayState::Played&) { layoutPlayed(); }, [](const PlayState::Undefined&) {},
      [&](const PlayState::Unplayed&) {
        // The short form is used only if the full text is too wide.
        layoutTimeAlone(cased(Localization::duration(itemDuration_.value_or(0), true)));
      });
}

// Measures any text in the label's font without putting it into the label, so layout can compare
// candidates first.
CGSize PlaybackStatusView::timeSize(const Text& text) const {
  if (!text) return {};
  const auto size = measure(*text, timeLabel_->font(), {}, 1, traitCollection());
  return roundedUp({size.width, size.height});
}

// In the middle, whether the view keeps room for a bar below or the font is larger than its height allows.
CGRect PlaybackStatusView::centeredFrame(CGFloat leading, CGSize size) const {
  return leadingRect({{leading, roundToViewScale((bounds().height() - size.height) / 2, *this)}, size}, *this);
}

// Shows the label again if a narrower pass hid it, and leaves timeText_ alone so that the full
// text isn't lost to a short one.
void PlaybackStatusView::placeTime(const Text& text, CGRect frame) {
  timeLabel_->setHidden(!text);
  timeLabel_->setText(text);
  timeLabel_->setFrame(frame);
}

void PlaybackStatusView::placeBar(CGFloat y, CGFloat width) {
  // A narrower pass may have hidden the bar, so call this only when a bar is wanted.
  progressView_->setHidden(false);
  progressView_->setFrame(leadingRect({0, y, width, metrics(effectiveBarStyle_).barHeight}, *this));
}

// Tries the full text beside the bar, then the short text beside it, then the text alone. In 140
// points with a regular bar, a text may be at most 140 - 10 - 60 = 70 wide. If the full text takes
// 80 and the short one 75, the bar goes, and the full text is shown after all, as 80 fits alone.
void PlaybackStatusView::layoutPartlyPlayed(double remaining) {
  if (showsBar_ && has(Options::stacked)) return layoutStacked();
  if (!showsBar_ || !has(Options::abbreviateToFit)) return layoutSideBySide(timeText_, showsBar_);
  const auto fitsBesideBar = [&](const Text& text) {
    return timeSize(text).width + horizontalSpacing + metrics(effectiveBarStyle_).minimumBarWidth <= bounds().width();
  };
  if (fitsBesideBar(timeText_)) return layoutSideBySide(timeText_, true);
  // No full text means no time is wanted, so none may be made up here.
  const auto abbreviated = timeText_ ? cased(Localization::timeRemaining(remaining, false, true)) : std::nullopt;
  if (fitsBesideBar(abbreviated)) return layoutSideBySide(abbreviated, true);
  progressView_->setHidden(true);
  layoutTimeAlone(abbreviated);
}

void PlaybackStatusView::layoutStacked() {
  const auto text = timeSize(timeText_);
  placeTime(timeText_, leadingRect({{}, text}, *this));
  const auto place = [&](CGFloat barLength) { placeBar(text.height + verticalSpacing, barLength); };
  // A new bar first gets width 0 without animation; the placement below then makes it grow if the
  // pass runs inside an animation.
  if (std::exchange(isBarNew_, false)) performWithoutAnimation([&] { place(0); });
  place(metrics(effectiveBarStyle_).minimumBarWidth);
}

void PlaybackStatusView::layoutSideBySide(const Text& text, bool showsBar) {
  const auto bar = showsBar ? metrics(effectiveBarStyle_) : PlaybackStatusBarMetrics{};
  const auto gap = showsBar ? horizontalSpacing : 0, width = bounds().width(), height = bounds().height();
  const auto size = timeSize(text);
  // The text is offered its width plus the gap, but gives way so that the bar keeps its minimum.
  // With a regular bar and a text of 80, a view of 200 gives the text 90 and leaves 100, which is
  // cut to 86 for the bar. A view of 140 gives the text 70 and the bar 60. Without a bar, the text
  // gets its own width or the view's, whichever is smaller.
  const auto textWidth = std::max<CGFloat>(width - std::max(width - size.width - gap, gap + bar.minimumBarWidth), 0);
  const auto barWidth = std::clamp<CGFloat>(width - textWidth - gap, 0, bar.maximumBarWidth);
  const auto place = [&](CGFloat timeLeading, CGFloat barLength) {
    placeTime(text, centeredFrame(timeLeading, {textWidth, size.height}));
    if (showsBar) placeBar((height - bar.barHeight) / 2, barLength);
  };
  if (std::exchange(isBarNew_, false)) performWithoutAnimation([&] { place(0, 0); });  // it grows as the time gives way
  place(gap + barWidth, barWidth);
}

// Without abbreviateToFit the full text is placed even if it is wider than the view. A missing
// full text measures 0 and so takes the first branch, which hides the label and never shows the
// short form in its place.
void PlaybackStatusView::layoutTimeAlone(const Text& abbreviatedText) {
  const auto size = timeSize(timeText_), shorter = timeSize(abbreviatedText);
  const auto width = bounds().width();
  if (!has(Options::abbreviateToFit) || size.width <= width) {
    placeTime(timeText_, centeredFrame(0, size));
  } else if (shorter.width <= width) {
    placeTime(abbreviatedText, centeredFrame(0, shorter));
  } else {
    // Only hidden: the next pass with enough room shows it again through placeTime().
    timeLabel_->setHidden(true);
  }
}

void PlaybackStatusView::layoutPlayed() {
  const FontSource font = IdiomSpecificFontUseCase::playbackStatus();
  CGSize checkmark;
  NSDirectionalEdgeInsets margins;
  if (has(Options::checkmark)) {
    if (const auto image = checkmarkImageView_->image()) checkmark = scaled(font, image->size(), traitCollection());
    margins = DimensionEdgeInsets{.constantLeading = 2, .constantTrailing = 4, .source = font}.value(traitCollection());
  }
  // A checkmark 12 wide puts the text at 2 + 12 + 4 = 18; without one these are all 0 and the text
  // starts at the edge.
  const auto textLeading = margins.leading + checkmark.width + margins.trailing;
  auto text = roundedUp(playedDateLabel_->sizeThatFits(bounds().size));
  // The text is cut to the room left, and to 0 if the checkmark alone fills the view.
  text.width = std::clamp<CGFloat>(bounds().width() - textLeading, 0, text.width);
  playedDateLabel_->setFrame(centeredFrame(textLeading, text));
  // Comes after the label's frame, because the picture's lower edge rests on the text's last
  // baseline.
  checkmarkImageView_->setFrame(
      leadingRect({{margins.leading, playedDateLabel_->lastBaselineMaxY() - checkmark.height}, checkmark}, *this));
}

}
