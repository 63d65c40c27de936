/*
 * Draws an episode as a row, a preview or a search tile, with extra controls on the Mac. init
 * fixes the style, which decides the views that exist, and apply can then be called for one
 * episode after another. The now playing indicator watches the play state and reports back in two
 * ways: the state itself rebuilds the caption, and a change of its mark makes the caption show or
 * hide it. Clicks, timestamps in the summary and accessibility actions all end in an action taken
 * from, or made for, the current episode.
 */
#include "CorvinaStoreUI/Episodes/EpisodeView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Episodes/EpisodeCellDoubleClickGestureRecognizer.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/MarkedLabel.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

using UseCase = IdiomSpecificFontUseCase;

// The style is stored first, since the artwork's size, the summaries and the Mac controls depend
// on it. Call this once, before apply.
void EpisodeView::init(Style style) {
  style_ = style;
  UIView::init();
  const bool isRow = style != Style::searchTile;
  if (isMac() && isRow) {
    backgroundView_ = make<UIView>();
    backgroundView_->setCornerRadius(6);
    addSubview(backgroundView_);
  }
  artworkView_ = make<LegacyArtworkWithPlaybackStatusView>();
  artworkContainer_ =
      make<ArtworkContainer>(ArtworkContainer::Style::immediatePlaySmall, artworkView_, HoverStyle::episodeCell());
  // Held weakly on both sides, because the view owns the indicator and would otherwise keep itself
  // alive. It must exist before the caption view, which takes in its mark.
  nowPlayingIndicator_ = make<InlineNowPlayingIndicator>(weak<InlineNowPlayingIndicatorCoordinating>(this),
                                                         weak<PlaybackStatusViewProtocol>(this));
  captionView_ = make<EpisodeEyebrowView>(nowPlayingIndicator_->view());
  captionView_->label()->setFontUseCase(UseCase::episodeCaption());
  titleLabel_ = make<DynamicTypeLabel>(UseCase::episodeTitle(), style == Style::preview ? 3 : 2);
  summaryLabel_ = make<MarkedLabel>(UseCase::episodeSummary(), 3, NSLineBreakMode::byTruncatingTail);
  secondSummaryLabel_ = make<MarkedLabel>(UseCase::episodeSummary(), 1, NSLineBreakMode::byTruncatingTail);
  summaryLabel_->setMarkTriggered(weakly(this, [](EpisodeView& self, UIView&, const MarkAttributes& moment) {
    // A mark whose timestamp isn't a number is ignored.
    if (const auto seconds = parseDouble(moment.at("timestamp"))) self.playFrom(*seconds);
  }));
  for (const auto& label : {summaryLabel_, secondSummaryLabel_}) label->setTextColor(UIColor::secondaryLabel());
  addSubviews(*this, {captionView_, titleLabel_, summaryLabel_, secondSummaryLabel_, artworkContainer_});
  if (isMac()) makeMacControls();
}

// Creates either the fade or the duration, never both, and always the context button. So wherever
// there is a duration label there is a button too, which setHovering relies on. On other devices
// all three stay null.
void EpisodeView::makeMacControls() {
  if (style_ == Style::searchTile) {
    textFade_ = make<GradientView>();
    textFade_->setUserInteractionEnabled(false);
    textFade_->setAlpha(0);
    addSubview(textFade_);
  } else {
    durationLabel_ = make<DynamicTypeLabel>(UseCase::episodeDuration(), 1);
    durationLabel_->setTextColor(UIColor::secondaryLabel());
    addSubview(durationLabel_);
  }
  addGestureRecognizer(make<EpisodeCellDoubleClickGestureRecognizer>(TargetAction(this, &EpisodeView::play)));
  contextButton_ = make<UIButton>();
  contextButton_->setImage(UIImage::named("hover-smallMore"), UIControl::State::normal);
  contextButton_->sizeToFit();
  // Hidden by alpha, not by isHidden, which is kept for episodes without a context action.
  contextButton_->setAlpha(0);
  addSubview(contextButton_);
  titleLabel_->addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &EpisodeView::titleTapped)));
  installHoverGestureRecognizer();
}

Ref<ArtworkView> EpisodeView::artworkView() const { return artworkView_; }
CGSize EpisodeView::preferredArtworkSize() const {
  const auto side = artworkSide(traitCollection(), style_);
  return {side, side};
}

// The episode

void EpisodeView::apply(const Ref<LegacyEpisodeLockup>& episode) {
  episode_ = episode;
  artworkContainer_->configure(episode);
  artworkView_->configure(episode);
  titleLabel_->setText(episode->title());
  showSummaries();
  // Takes a copy of the id, so the check holds on to neither the episode nor the view.
  summaryLabel_->setMarkInteractionValidation([id = episode->orrinId()](const MarkAttributes& attributes) {
    return MarkedLabel::timestampMarkHandler(attributes, id);
  });
  // Timestamps in the second summary can't be clicked; only the first label has a handler for
  // them.
  secondSummaryLabel_->setMarkInteractionValidation([](const MarkAttributes&) { return false; });
  if (durationLabel_) {
    // A duration that is absent, zero or negative leaves the label without text, instead of
    // showing a length of nothing.
    const auto duration = episode->duration().value_or(0);
    const auto text = duration > 0 ? Localization::duration(duration) : std::nullopt;
    durationLabel_->setText(text ? std::optional(uppercased(*text)) : std::nullopt);
  }
  if (contextButton_) {
    setAction(*contextButton_, episode->contextAction(), false);
    contextButton_->setHidden(!episode->contextAction());
  }
  nowPlayingIndicator_->observePlayState(episodeStateIdentifier(*episode));  // tells this view, too
  setAlpha(episode->isDisabled() ? contentDisabledAlpha : 1);
  updateTitleUnderline();
  updateBackground();
  setNeedsLayout();
}

// Outside the preview, a transcript takes the summary's place, but only if there is a summary to
// replace: with a transcript alone, the first label stays hidden. The preview always shows the
// summary itself and never a second one.
void EpisodeView::showSummaries() {
  const auto& summary = episode_->summary();
  const bool isFound = style_ != Style::preview;
  const bool showsTranscript = isFound && summary && !summary->isEmpty() && episode_->transcript();
  show(*summaryLabel_, showsTranscript ? episode_->transcript() : summary);
  show(*secondSummaryLabel_, isFound ? episode_->secondSummary() : std::nullopt);
}

// The label is both hidden and emptied, so no text of the last episode stays behind in it. The
// preview keeps the text as a row text; other styles put it on one line in the font for the
// current traits.
void EpisodeView::show(MarkedLabel& label, const std::optional<LanguageAwareString>& text) {
  const bool isEmpty = !text || text->isEmpty();
  label.setHidden(isEmpty);
  if (isEmpty) return label.setText(std::nullopt);
  const auto useCase = summaryFontUseCase(traitCollection(), style_);
  label.setFontUseCase(useCase);
  label.setAttributedText(
      style_ == Style::preview
          ? rowText(text)
          : attributedString(text->string(), {.font = useCase.font(traitCollection()), .isOnOneLine = true}));
}

void EpisodeView::prepareForReuse() { CorvinaStoreUI::setHovering(*this, false, false); }

void EpisodeView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // The guard covers trait changes that come before the first apply.
  if (episode_) showSummaries();  // marked texts keep their font
}

// Play state

void EpisodeView::playStateDidChange(const EpisodePlayState& state) {
  playState_ = state;
  updateCaption();
}

// Some episodes have no caption of their own. If such an episode is the current one, the caption
// says that it is playing or paused; otherwise it stays empty. No caption and an empty one are
// treated alike.
void EpisodeView::updateCaption() {
  EyebrowBuilder::Options options{.uppercase = true};
  if (const auto* app = AppServices::shared())
    options.explicitSymbol = app->libraryDataProvider->storeComponent()->storeDataProvider->explicitSymbol();
  auto caption = make<EyebrowBuilder>(episode_, options)->caption();
  const auto* current = playState_.current();
  if (caption.value_or("").empty() && current)
    caption = uppercased(
        localizedString(current->isPaused ? "EPISODE_CAPTION_NOW_PLAYING_PAUSED" : "EPISODE_CAPTION_NOW_PLAYING"));
  captionView_->setCaption(std::move(caption));
  setNeedsLayout();
}

void EpisodeView::inlineNowPlayingIndicatorChangingFrom(InlineNowPlayingIndicator&, State from, State to) {
  if (from == to) return;
  // Only the step between inactive and the rest matters to the caption; going from playing to
  // paused keeps the mark's room.
  captionView_->setShowsNowPlayingMark(to != State::inactive);
  setNeedsLayout();
  // Lays out the caption at once, so it moves within any animation this call is part of.
  captionView_->layoutIfNeeded();
}

// Pointer and actions

void EpisodeView::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  const auto shown = isHovering ? 1 : 0;
  if (contextButton_) contextButton_->setAlpha(shown);
  if (textFade_) textFade_->setAlpha(shown);
  // The duration makes way only for a button that really appears. Without a context action the
  // button stays hidden, and the duration remains visible under the pointer.
  if (durationLabel_) durationLabel_->setAlpha(isHovering && !contextButton_->isHidden() ? 0 : 1);
  for (const auto& label : {summaryLabel_, secondSummaryLabel_}) label->setActive(isHovering);
}

void EpisodeView::updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) {
  // The location is asked for in the title's own coordinates, to match its bounds.
  const bool isOnTitle = isHovering && titleLabel_->bounds().contains(recognizer.location(titleLabel_.get()));
  // The pointer reports every move, but the underline is redone only when it enters or leaves the
  // title.
  if (std::exchange(isHoveringOnTitle_, isOnTitle) != isOnTitle) updateTitleUnderline();
}

void EpisodeView::updateTitleUnderline() {
  if (!isMac()) return;
  const bool isLink = isHoveringOnTitle_ && episode_->titleAction();
  setUnderlined(*titleLabel_, isLink);
  // Takes clicks only while it reads as a link; otherwise they pass to the views behind, so a
  // double click on a plain title can still play.
  titleLabel_->setUserInteractionEnabled(isLink);
}

void EpisodeView::titleTapped() {
  if (const auto action = episode_->titleAction()) runAction(action, titleLabel_, *this);
}
// Runs on a double click; an episode without a play action does nothing.
void EpisodeView::play() {
  if (const auto action = episode_->playAction()) runAction(action, strong(this), *this);
}
// Starts the current episode at a point in time, with an action made on the spot, as the episode
// only brings one for playing it as a whole.
void EpisodeView::playFrom(double seconds) {
  const auto action = make<SeekToTimestampAndPlayAction>();
  action->setEpisodeId(episode_->orrinId());
  action->setTimestamp(seconds);
  runAction(action, summaryLabel_, *this);
}

std::vector<UIAccessibilityCustomAction> EpisodeView::accessibilityCustomActions() const {
  std::vector<UIAccessibilityCustomAction> actions;
  // Wraps a method of the view as a named action. It reports success each time, even if the method
  // finds nothing to run.
  const auto offer = [&](std::string name, void (EpisodeView::*run)()) {
    actions.push_back({std::move(name), weakly(const_cast<EpisodeView*>(this), [run](EpisodeView& self) {
                         (self.*run)();
                         return true;
                       })});
  };
  // The name follows the play state at the moment of asking: pause while playing, otherwise play.
  if (episode_ && episode_->playAction())
    offer(localizedString(accessibilityIsPlaying() ? "PLAY_BUTTON_PAUSE" : "AX_PLAY_BUTTON_PLAY"),
          &EpisodeView::accessibilityPerformPlayPauseAction);
  if (episode_ && isMac() && episode_->titleAction()) offer(episode_->title().value_or(""), &EpisodeView::titleTapped);
  return actions;
}

// Goes through the play button on the artwork instead of play, so that assistive technology gets
// the same toggle as a tap on the button.
void EpisodeView::accessibilityPerformPlayPauseAction() { artworkContainer_->playButtonTapped(*this); }

}
