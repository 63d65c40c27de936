/*
 * Arranges the row for its style and carries taps and pointer movements to the presenter. init
 * hands the view to the presenter, which calls setUp at once; from then on the presenter pushes
 * content in through apply and the update methods. Which optional subviews exist depends on the
 * style, so the methods test for them instead of asking for the style. Hovering makes a round
 * trip: the presenter stores it and calls updatePlayButton back, so that a later change of state
 * keeps the right colours.
 */
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"

#include <utility>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/EpisodeStateControlsStackView.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Options = PlaybackStatusStyleOptions;
// What the status shows in each style that has one; the styles add stacking or abbreviation.
constexpr std::uint32_t statusOptions =
    Options::progress | Options::duration | Options::timeRemaining | Options::playedTitle | Options::animated;

Ref<PlaybackStatusView> statusView(std::uint32_t options, PlaybackStatusBarStyle bar,
                                   const PlaybackStatusTheme& theme) {
  const auto view = make<PlaybackStatusView>(options);
  view->setPreferredBarStyle(bar);
  view->setTheme(theme);
  return view;
}

}

void PlayControlsStackView::init(Ref<PlayControlsPresenter> playControlsPresenter,
                                 NSDirectionalEdgeInsets expandedTapAreaInsets) {
  presenter_ = std::move(playControlsPresenter);
  expandedTapAreaInsets_ = expandedTapAreaInsets;
  auto insets = expandedTapAreaInsets;
  // The badges must not reach towards the play controls on their leading side.
  insets.leading = 0;
  // Made before the presenter gets the view, because setUp puts the badges into the row during
  // that call.
  episodeStateControls_ =
      make<EpisodeStateControlsStackView>(presenter_->iconsSet(), presenter_->episodeStateControlsPresenter(), insets);
  UIStackView::init(Axis::horizontal, Alignment::center);
  setContentCompressionResistancePriority(1000, UIAxis::vertical);
  presenter_->setPlayControlsView(weak(this));
  // The row takes touches in the whole expanded area; its parts get the same insets without the
  // side that faces their neighbour.
  setHitTestDirectionalInsets(expandedTapAreaInsets_);
}

CGFloat PlayControlsStackView::playImageHeight() {
  // Measured at the first call and kept for all rows.
  static const auto height = Glyph::PlayControls::play.image()->size().height;
  return height;
}

// Arrangement

void PlayControlsStackView::setUp(PlayControlsStyle style, const Ref<BaseObjectGraph>& graph) {
  switch (style) {
    case PlayControlsStyle::full: {
      // Starts without data, which apply brings with the episode.
      playButton_ = make<PlayButton>(std::nullopt, PlayButton::Theme::standard, graph);
      auto insets = expandedTapAreaInsets_;
      // Keeps the button's touch area from growing towards the badges.
      insets.trailing = 0;
      playButton_->setHitTestDirectionalInsets(insets);
      // The empty view between them takes up the spare width. Returning here leaves out the tap
      // recognizer and the traits below, as the PlayButton takes its own taps.
      return addArrangedSubviews(*this, {playButton_, make<UIView>(), episodeStateControls_});
    }
    case PlayControlsStyle::oldFull:
      setUpOldFull();
      break;
    case PlayControlsStyle::compact: {
      playbackStatusView_ = statusView(statusOptions | Options::stacked,
                                       PlaybackStatusBarStyle::compactHorizontalLayout, PlaybackStatusTheme::muted());
      const auto before = make<UIView>(), after = make<UIView>();
      addArrangedSubviews(*this, {before, playbackStatusView_, after, episodeStateControls_});
      // Equal spacers centre the status in the room beside the badges. The constraint comes after
      // both are in the row, since it needs a common ancestor to become active.
      before->widthAnchor().constraintEqualTo(after->widthAnchor())->setActive(true);
      break;
    }
    case PlayControlsStyle::onlyProgress:
      playbackStatusView_ = statusView(statusOptions | Options::abbreviateToFit,
                                       PlaybackStatusBarStyle::flexibleHorizontalLayout, PlaybackStatusTheme::muted());
      // The badges exist in this style too but stay out of the row, which is why layout and tap
      // handling check their superview.
      addArrangedSubviews(*this, {playbackStatusView_});
      break;
    case PlayControlsStyle::onlyBadges:
      addArrangedSubviews(*this, {episodeStateControls_});
      break;
  }
  if (!oldPlayPauseButton_) setAccessibilityTraits(UIAccessibilityTraits::staticText);  // of a row that can be played
  if (style != PlayControlsStyle::compact)  // they stand in rows that a click selects
    addGestureRecognizer(
        make<UITapGestureRecognizer>(TargetAction(this, &PlayControlsStackView::performPlayPauseAction)));
  if (playbackStatusView_) setCustomSpacing(5, *playbackStatusView_);
}

void PlayControlsStackView::setUpOldFull() {
  oldPlayPauseButton_ = make<UIButton>();
  oldPlayPauseButton_->addInteraction(make<UIPointerInteraction>(weak<UIPointerInteractionDelegate>(this)));
  oldPlayPauseButton_->addTarget({this, &PlayControlsStackView::performPlayPauseAction},
                                 UIControl::Event::primaryActionTriggered);
  oldPlayPauseButton_->imageView()->setContentMode(ContentMode::scaleAspectFit);
  playbackStatusView_ = statusView(statusOptions | Options::abbreviateToFit,
                                   PlaybackStatusBarStyle::flexibleHorizontalLayout, PlaybackStatusTheme::tinted());
  infoLabel_ = make<UILabel>();
  infoLabel_->setTextColor(Theme::appTintColor());
  infoLabel_->setFont(Fonts::subhead());
  infoLabel_->setAdjustsFontForContentSizeCategory(true);
  infoLabel_->setHidden(true);
  addArrangedSubviews(*this, {oldPlayPauseButton_, infoLabel_, playbackStatusView_, episodeStateControls_});
  setCustomSpacing(6, *oldPlayPauseButton_);
  setCustomSpacing(12, *infoLabel_);  // or its text goes on with the duration
  // Gives the button its first image and label, as the presenter calls only once something
  // changes.
  updatePlayButton(PlayButtonState::play, false);
}

// The width is left to the surroundings, while the height is that of the play glyph in every
// style.
CGSize PlayControlsStackView::intrinsicContentSize() const { return {noIntrinsicMetric, playImageHeight()}; }

// The badges are lower than the row, but a finger reaches them in all of its height.
void PlayControlsStackView::layoutSubviews() {
  UIStackView::layoutSubviews();
  if (episodeStateControls_->superview().get() != this) return;
  // Comes after the stack view's own layout, which places the badges. With insets of -3 and -40, a
  // row 28 high takes touches from -3 to 68; badges from 5 to 23 then get -3 - 5 = -8 on top and
  // 23 - 68 = -45 at the bottom.
  const auto row = bounds().inset(hitTestInsets()), badges = episodeStateControls_->frame();
  auto reach = episodeStateControls_->hitTestInsets();
  reach.top = row.minY() - badges.minY();
  reach.bottom = badges.maxY() - row.maxY();
  // Without this stop, each layout would ask for another one of the badges.
  if (reach == episodeStateControls_->hitTestInsets()) return;
  episodeStateControls_->setHitTestInsets(reach);
  episodeStateControls_->setNeedsLayout();
}

void PlayControlsStackView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIStackView::traitCollectionDidChange(previous);
  if (!previous || !hasDifferentTextSize(traitCollection(), previous)) return;
  invalidateIntrinsicContentSize();
  setNeedsUpdateConstraints();
}

// Content

void PlayControlsStackView::apply(const LegacyEpisodeLockup& episode) {
  if (playbackStatusView_) playbackStatusView_->apply(episode);
  if (playButton_) playButton_->setData(PlayButton::Data::from(episode));
  // Reads the presenter's action, which therefore has to be that of this episode already.
  if (oldPlayPauseButton_) oldPlayPauseButton_->setHidden(!presenter_->playPauseAction());
}

void PlayControlsStackView::updatePlayButton(PlayButtonState state, bool isHovering) {
  // Stored before the return, so that accessibilityPlayButtonState is right in styles without this
  // button.
  playButtonState_ = state;
  if (!oldPlayPauseButton_) return;
  const auto tint = Theme::appTintColor();
  // Hovering swaps the colours: white on the tint instead of the tint on a grey fill.
  const Glyph::Color palette =
      isHovering ? Glyph::Color{UIColor::white(), tint} : Glyph::Color{tint, UIColor::systemFill()};
  const auto show = [&](const Glyph& glyph, const Glyph::Color& color, const char* label) {
    oldPlayPauseButton_->setImage(glyph.image(color), UIControl::State::normal);
    oldPlayPauseButton_->setAccessibilityLabel(localizedString(label));
  };
  switch (state) {
    case PlayButtonState::play:
      return show(Glyph::PlayControls::play, palette, "PLAY_BUTTON_PLAY");
    case PlayButtonState::pause:
      return show(Glyph::PlayControls::pause, palette, "PLAY_BUTTON_PAUSE");
    case PlayButtonState::document:
      return show(Glyph::PlayControls::externalMedia, {tint}, "PLAY_BUTTON_OPEN");  // nothing lies behind it
  }
}

void PlayControlsStackView::updatePlaybackStatusTheme(EpisodeCellState cellState, PlayControlsStyle style) {
  if (!playbackStatusView_) return;
  // Selection comes first, whatever the style; otherwise the old full style is tinted and the
  // others are muted.
  playbackStatusView_->setTheme(cellState == EpisodeCellState::selected ? PlaybackStatusTheme::selected()
                                : style == PlayControlsStyle::oldFull   ? PlaybackStatusTheme::tinted()
                                                                        : PlaybackStatusTheme::muted());
}

void PlayControlsStackView::showOpenDocumentLabel(bool isShown) {
  if (!infoLabel_) return;
  if (isShown) infoLabel_->setText(localizedString("EPISODE_OPEN_DOCUMENT"));
  infoLabel_->setHidden(!isShown);
}

// Taps and pointer

void PlayControlsStackView::performPlayPauseAction() {
  // Shared by the old button and the tap recognizer. Without an action nothing happens.
  if (const auto action = presenter_->playPauseAction()) runAction(action, strong(this), *this);
}

bool PlayControlsStackView::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  if (!presenter_->playPauseAction()) return false;  // a tap is the row's
  if (episodeStateControls_->superview().get() != this) return true;
  // The frame is widened by the reach from layoutSubviews, so a tap just above or below the glyphs
  // counts as one on the badges and does not start playback.
  const auto badges = episodeStateControls_->frame().inset(episodeStateControls_->hitTestInsets());
  return !badges.contains(recognizer.location(this));
}

std::optional<UIPointerStyle> PlayControlsStackView::styleFor(UIPointerInteraction&, const UIPointerRegion&) {
  // The interaction is added to this button in setUpOldFull, so the button exists whenever a style
  // is asked for.
  return UIPointerStyle{UIPointerStyle::Effect::lift, make<UITargetedPreview>(oldPlayPauseButton_)};
}
void PlayControlsStackView::willEnter(UIPointerInteraction&, const UIPointerRegion&) {
  presenter_->setHoveringOverPlayButton(true);
}
void PlayControlsStackView::willExit(UIPointerInteraction&, const UIPointerRegion&) {
  presenter_->setHoveringOverPlayButton(false);
}

}
