/*
 * Builds the lines that a style asks for, fills them from an episode and keeps them in step with
 * playback. apply sets the texts, starts to follow the play state and then subscribes to the
 * captions. Play states arrive in playStateDidChange, which picks the title's font and passes the
 * state on to playStatePublisher_, from which the eyebrow's caption is made. The caption
 * subscriptions are dropped when the view leaves its window and made anew when it enters one.
 */
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

using Element = EpisodeInfoViewElement;
using Style = EpisodeInfoViewStyle;

static bool showsPlayedCheckmark(Style style) {  // in place of the now-playing mark
  return (style == Style::singleShow || style == Style::multiShow) && isFeatureEnabled(Corvina::newPlayButton);
}

void EpisodeInfoView::init(Style style, EpisodeInfoViewCapabilities capabilities, const Ref<BaseObjectGraph>& graph) {
  style_ = style;
  capabilities_ = capabilities;
  storeDataProvider_ = graph->inject<StoreDataProvider>();
  // Keeps the latest state, so a caption subscription that begins later starts from it instead of
  // waiting for the next change.
  playStatePublisher_ = make<Combine::CurrentValueSubject<EpisodePlayState>>(EpisodePlayState());
  UIView::init();
  for (const auto element : componentsOf(style).elements) makeLine(element);
  // Has to follow the loop, as it colours the labels. It uses titleLabel_ unchecked, so every
  // style must list a title.
  setSuperviewSelected(false);
  if (capabilities.hoverable) installHoverGestureRecognizer();
}

void EpisodeInfoView::makeLine(Element element) {
  const auto makeLabel = [&](int numberOfLines) {
    const auto label = make<DynamicTypeLabel>(fontUseCase(element), numberOfLines);
    label->setHidden(true);  // until it has a text
    addSubview(label);
    return label;
  };
  const auto numberOfLines = componentsOf(style_).numberOfLines;
  switch (element) {
    case Element::header:
      // The view has either the indicator or the played checkmark. The indicator gets weak
      // references because this view owns it.
      if (!showsPlayedCheckmark(style_))
        nowPlayingIndicator_ =
            make<Indicator>(weak<InlineNowPlayingIndicatorCoordinating>(this), weak<PlaybackStatusViewProtocol>(this));
      eyebrowView_ = make<EpisodeEyebrowView>(nowPlayingIndicator_ ? nowPlayingIndicator_->view() : nullptr);
      return addSubview(eyebrowView_);
    case Element::title:
      titleLabel_ = makeLabel(numberOfLines);
      if (capabilities_.hoverable)
        titleLabel_->addGestureRecognizer(
            make<UITapGestureRecognizer>(TargetAction(this, &EpisodeInfoView::titleTapped)));
      return;
    case Element::description:
      descriptionLabel_ = makeLabel(numberOfLines);
      return;
    case Element::footer:
      footerLabel_ = makeLabel(1);
  }
}

// The episode

void EpisodeInfoView::apply(const Ref<LegacyEpisodeLockup>& episode) {
  eyebrowBuilder_ = make<EyebrowBuilder>(
      episode, EyebrowBuilder::Options{.context = episode->listContext().value_or(EyebrowBuilder::ListContext()),
                                       .uppercase = true,
                                       .showsSubscriptionBadge = true,
                                       .explicitSymbol = storeDataProvider_->explicitSymbol()});
  configureTitle(*episode);
  configureDescription(*episode);
  configureFooter(episode);
  followPlayState(*episode);
  // Comes after the footer is configured, since it subscribes to the builders as they are now;
  // until then the old subscriptions still belong to the previous episode.
  beginUpdates();
  contentDidChange();
}

void EpisodeInfoView::show(DynamicTypeLabel& label, const std::optional<std::string>& text) {
  const bool isEmpty = text.value_or("").empty();
  label.setText(isEmpty ? std::nullopt : text);
  label.setHidden(isEmpty);
}

void EpisodeInfoView::configureTitle(const LegacyEpisodeLockup& episode) {
  titleAction_ = titleAction(episode);
  show(*titleLabel_, episode.title());
  updateTitleUnderline();
}

void EpisodeInfoView::configureDescription(const LegacyEpisodeLockup& episode) {
  if (!descriptionLabel_) return;
  auto summary = rowText(episode.summary());
  // An empty summary leaves here, before the parsing below reads the episode's own string.
  if (summary->string().empty()) return show(*descriptionLabel_, std::nullopt);
  if (capabilities_.summaryHTMLParsing)
    summary =
        attributedString(episode.summary()->string(),
                         {.font = fontUseCase(Element::description).font(traitCollection()), .isOnOneLine = true});
  descriptionLabel_->setAttributedText(summary);
  descriptionLabel_->setHidden(false);
}

void EpisodeInfoView::configureFooter(const Ref<LegacyEpisodeLockup>& episode) {
  // Cleared before the early returns, so a reused view neither keeps the previous episode nor
  // subscribes to its footer.
  footerBuilder_ = nullptr;
  footerEpisode_ = nullptr;
  if (!footerLabel_) return;
  showInFooter(episode->caption(), *episode);
  if (style_ != Style::chart || !episode->caption()) return;
  footerBuilder_ = make<EyebrowBuilder>(episode);
  footerEpisode_ = episode;
}

void EpisodeInfoView::showInFooter(const std::optional<std::string>& caption, const LegacyEpisodeLockup& episode) {
  // Asks whether there is a length, not whether it's above zero: 0 goes on to durationString.
  // Without one the caption stands alone, and the explicit symbol is left out.
  if (!episode.duration()) return show(*footerLabel_, caption);
  const auto symbol = episode.isExplicit() ? std::optional(storeDataProvider_->explicitSymbol()) : std::nullopt;
  show(*footerLabel_, durationString(*episode.duration(), caption, symbol));
}

void EpisodeInfoView::prepareForReuse() {
  endUpdates();
  CorvinaStoreUI::setHovering(*this, false, false);
}

// Captions

void EpisodeInfoView::beginUpdates() {
  // Makes repeated calls harmless: apply and entering a window both come here, and captions would
  // otherwise arrive twice.
  endUpdates();
  if (eyebrowBuilder_ && eyebrowView_)
    captionUpdates_.push_back(eyebrowBuilder_->captionPublisher(*playStatePublisher_)
                                  .sink([eyebrow = eyebrowView_](const std::optional<std::string>& caption) {
                                    eyebrow->setCaption(caption);
                                  }));
  // Bound weakly, because the view owns the subscription and a strong capture would keep both
  // alive.
  if (footerBuilder_)
    captionUpdates_.push_back(footerBuilder_->captionPublisher().sink(
        weakly(this, [](EpisodeInfoView& self, const std::optional<std::string>& caption) {
          if (self.footerEpisode_) self.showInFooter(caption, *self.footerEpisode_);
        })));
}

void EpisodeInfoView::endUpdates() { captionUpdates_.clear(); }

void EpisodeInfoView::willMoveToWindow(UIWindow* window) {
  UIView::willMoveToWindow(window);
  // Begins before the move, so the captions can be current when the row is seen. They end after
  // it, once there is no window; a move between two windows just renews them.
  if (window) beginUpdates();
}
void EpisodeInfoView::didMoveToWindow() {
  UIView::didMoveToWindow();
  if (!window()) endUpdates();
}

// Play state

void EpisodeInfoView::followPlayState(const LegacyEpisodeLockup& episode) {
  const auto identifier = episodeStateIdentifier(episode);
  if (nowPlayingIndicator_) return nowPlayingIndicator_->observePlayState(identifier);  // tells this view, too
  // The qualifier picks the free function, which the member of the same name would hide.
  playbackStatusObservance_ =
      isFeatureEnabled(Corvina::newPlayButton) ? CorvinaStoreUI::followPlayState(identifier, weak(this)) : nullptr;
  // With nobody reporting a state, the default one replaces what the previous episode left in the
  // font and caption.
  if (!playbackStatusObservance_) setInitialPlayState({});
}

void EpisodeInfoView::setInitialPlayState(const EpisodePlayState& state) {
  performWithoutAnimation([&] { playStateDidChange(state); });
}

void EpisodeInfoView::playStateDidChange(const EpisodePlayState& state) {
  if (eyebrowView_ && showsPlayedCheckmark(style_)) eyebrowView_->setPlayed(state.isEpisodePlayed());
  const auto useCase = state.isNotStarted() ? unplayedEpisodeTitleFontUseCase() : fontUseCase(Element::title);
  // Another font can change how the title wraps, so the lines are shared anew, but only then:
  // NotStarted to Current switches the font, Current to Started doesn't.
  if (titleLabel_->fontUseCase() != useCase) {
    titleLabel_->setFontUseCase(useCase);
    contentDidChange();
  }
  // Sent even if the font stays, as the caption can still change, for instance with the time left.
  playStatePublisher_->send(state);
}

void EpisodeInfoView::inlineNowPlayingIndicatorWillChangeFrom(Indicator&, State from, State to) {
  // Hides the mark before the indicator becomes active, so that it appears in the next step
  // together with its room. eyebrowView_ needs no check here, since the indicator is made along
  // with it.
  if (from == State::inactive && to != State::inactive) eyebrowView_->setShowsNowPlayingMark(false);
}
void EpisodeInfoView::inlineNowPlayingIndicatorChangingFrom(Indicator&, State from, State to) {
  if (from == to) return;
  eyebrowView_->setShowsNowPlayingMark(to != State::inactive);
  eyebrowView_->layoutIfNeeded();  // the caption makes room together with the change
}

// Pointer and selection

void EpisodeInfoView::updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) {
  const bool isOnTitle = isHovering && titleLabel_->bounds().contains(recognizer.location(titleLabel_.get()));
  // Stores the new value and compares the old one, so pointer moves within the title don't redo
  // the underline.
  if (std::exchange(isHoveringOnTitle_, isOnTitle) != isOnTitle) updateTitleUnderline();
}

void EpisodeInfoView::updateTitleUnderline() {
  if (!capabilities_.hoverable) return;
  // Without an action, or with the pointer elsewhere, the label takes no touches and they go to
  // the views behind it.
  const bool isLink = isHoveringOnTitle_ && titleAction_;
  setUnderlined(*titleLabel_, isLink);
  titleLabel_->setUserInteractionEnabled(isLink);
}

void EpisodeInfoView::titleTapped() {
  // The local copy keeps the action alive while it runs, even if a new episode replaces
  // titleAction_ meanwhile.
  if (const auto action = titleAction_) runAction(action, titleLabel_, *this);
}

void EpisodeInfoView::setSuperviewSelected(bool isSelected) {
  const auto secondary = isSelected ? UIColor::white() : UIColor::secondaryLabel();
  titleLabel_->setTextColor(isSelected ? UIColor::white() : UIColor::label());
  if (eyebrowView_) eyebrowView_->setColor(secondary);
  if (descriptionLabel_) descriptionLabel_->setTextColor(secondary);
  if (footerLabel_) footerLabel_->setTextColor(secondary);
  updateTitleUnderline();
}

}
