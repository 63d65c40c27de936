/*
 * A navigation bar button that follows a show and then offers its download menu. Reports from the
 * presenter are reduced to a FollowButtonState and pass through setFollowState, which decides
 * between ignoring, drawing at once and fading; update alone does the drawing. Clicks go back to
 * the presenter. Until the first report there is no state, and label and identifier allow for
 * that.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"

#include <utility>

#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaStoreUI {

void FollowNavButton::init(FollowButtonPresenter::Data data, Ref<BaseObjectGraph> graph) {
  // Both lookups must come before the graph is moved into the presenter.
  metricsController_ = graph->optional<MetricsController>();
  headerButtonTipProvider_ = graph->inject<HeaderButtonTipProviderProtocol>();
  presenter_ = make<FollowButtonPresenter>(std::move(data), false, std::move(graph));
  GlyphButton::init({}, Glyph::HeaderButtons::follow, {}, Style::filledBackground, Layout::glyphAndTitle,
                    AutolayoutMode::navBar);
  setCustomOverlayHidesBackground(false);
  addTarget({this, &FollowNavButton::onClick}, Event::primaryActionTriggered);
  presenter_->setDelegate(weak(this));  // last: it reports at once
}

void FollowNavButton::followStateDidChange(FollowState state, ZTPodcastEpisodeLimit episodeLimit,
                                           CapacityLevel capacityLevel) {
  setFollowState(FollowButtonState::from(state, episodeLimit, capacityLevel));
}

// The first state is drawn at once, as there is nothing to fade from. Later ones fade, unless they
// would look the same. None is stored but draws nothing, so the state after it again counts as the
// first.
void FollowNavButton::setFollowState(std::optional<FollowButtonState> state) {
  const auto previous = std::exchange(followState_, state);
  if (!state || (previous && state->changesNothingAfter(*previous))) return;
  if (!previous) return update(*state);
  const bool isLoading = state->kind == FollowButtonState::Kind::loading;
  // The closure has its own copy of the state and holds the button weakly, since it may outlive
  // this call.
  updateWithFade(isLoading ? FadeUpdateStyle::rotateAndScale : FadeUpdateStyle::scale,
                 weakly(this, [state = *state](FollowNavButton& self) { self.update(state); }));
}

void FollowNavButton::update(const FollowButtonState& state) {
  using Kind = FollowButtonState::Kind;
  // Loading has no glyph, so the former one stays set beneath the spinner.
  if (const auto glyph = state.glyph()) setGlyph(*glyph);
  setCustomTitle(state.kind == Kind::follow ? std::optional(localizedString("FOLLOW_BUTTON_NAV_TITLE")) : std::nullopt);
  Ref<UIActivityIndicatorView> spinner;
  if (state.kind == Kind::loading) {
    spinner = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
    spinner->setColor(UIColor::tintColor());
    spinner->setUserInteractionEnabled(false);
    spinner->startAnimating();
  }
  // Outside loading the spinner is null, which takes the former overlay away.
  setCustomOverlay(spinner);
  setBadgeSymbolName(state.isPaused() ? std::optional<std::string>("pause.circle.fill") : std::nullopt);
  setShowsMenuAsPrimaryAction(state.isFollowed());
  setContextMenuInteractionEnabled(state.isFollowed());
}

void FollowNavButton::onClick() {
  // Feedback and closing the tip belong to the step from not followed to followed; the call to the
  // presenter below is made in any state.
  if (followState_ && followState_->kind == FollowButtonState::Kind::follow) {
    make<UINotificationFeedbackGenerator>()->notificationOccurred(UINotificationFeedbackGenerator::Type::success);
    const auto controller = PresentationSource(strong(this)).viewController();
    // Another kind of presented controller, or a tip that doesn't close on a tap, is left alone.
    const auto tip = controller ? as<PopoverTipViewController>(controller->presentedViewController()) : nullptr;
    if (tip && tip->dismissesOnButtonTap()) tip->dismiss(true);
  }
  presenter_->follow();
}

Ref<UIContextMenuConfiguration> FollowNavButton::contextMenuInteraction(UIContextMenuInteraction&, CGPoint) {
  return followMenu(strong(this), presenter_);
}

std::optional<std::string> FollowNavButton::accessibilityLabel() const {
  return followState_ ? followState_->accessibilityLabel() : std::nullopt;
}
// Carries the state, so that a UI test can wait for it: while loading it ends in
// [followState=loading]. A hidden state reads as notFollowing.
std::optional<std::string> FollowNavButton::accessibilityIdentifier() const {
  const std::string state = !followState_                                            ? "unknown"
                            : followState_->isFollowed()                             ? "following"
                            : followState_->kind == FollowButtonState::Kind::loading ? "loading"
                                                                                     : "notFollowing";
  return "corvina.followNavButton[followState=" + state + "]";
}

}
