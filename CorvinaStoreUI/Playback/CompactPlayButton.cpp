/*
 * Shows a lockup's play action as a tappable symbol: a document, pause or play. The constructor
 * settles the action and, if the episode has an identifier, the state machine to follow. The
 * symbol and the spoken name are both derived from these whenever the body is built, so they
 * agree. A tap hands the action to the nearest runner.
 */
#include "CorvinaStoreUI/Playback/CompactPlayButton.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Controls/Button.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

// The lockup's own action stays if the model isn't an episode or yields no play data. Otherwise
// the episode's trigger action replaces it, but a document found in either source still counts.
CompactPlayButton::CompactPlayButton(const Ref<LegacyLockup>& model, Style style, const Ref<BaseObjectGraph>& graph)
    : style_(std::move(style)), action_(model->playAction()) {
  opensDocument_ = PlayButtonData::from(action_).isDoc();
  const auto episode = as<LegacyEpisodeLockup>(model);
  const auto data = episode ? PlayButtonData::from(*episode) : std::nullopt;
  if (!data) return;
  action_ = data->triggerAction();
  opensDocument_ |= data->isDoc();
  if (const auto identifier = data->episodeIdentifier()) {
    const auto controller = graph->inject<EpisodeStateController<EpisodePlayState>>();
    playStateMachine_ = controller->stateMachine(*identifier);
    controller->refreshState(*identifier);
  }
}

// Pending counts as playing, so the button offers a pause before playback has really begun.
// Without a state machine the answer is no.
bool CompactPlayButton::isPlaying() const {
  return playStateMachine_() &&
         (playStateMachine_->currentState().isEpisodePlaying() || playStateMachine_->currentState().isPending());
}

// Without a runner in the environment a tap does nothing.
void CompactPlayButton::tap() const {
  if (const auto runner = nearestActionRunner_()->runner())
    runner->perform(action_, {}, ActionRunner::Origin::interaction, nullptr);
}

View CompactPlayButton::symbol() const {
  const bool isStandalone = std::holds_alternative<Standalone>(style_);
  const auto side = isStandalone ? PlayControlsStackView::playImageHeight() : 20;
  // Half of what the symbol lacks of 44 points, for each side: a side of 28 would give 8. As a
  // negative inset it widens the area that takes touches but not the frame, so the layout stays as
  // it is.
  const auto reach = isStandalone && !isMac() ? std::max<CGFloat>(44 - side, 0) / 2 : 0;  // for a finger
  const auto name = opensDocument_ ? "doc" : isPlaying() ? "pause" : "play";
  // The palette mode uses both colors, the second for the disc; monochrome uses only the first.
  return Image::systemName(name)
      .resizable()
      .symbolRenderingMode(isStandalone ? SymbolRenderingMode::palette : SymbolRenderingMode::monochrome)
      .foregroundStyle(isStandalone ? Color(Theme::appTintColor()) : Color::white(), Color(UIColor::systemGray5()))
      .symbolVariant(isStandalone ? "circle.fill" : "fill")
      .frame({.width = side, .height = side})
      .contentShape(Rectangle().inset(-reach));
}

std::string CompactPlayButton::name() const {
  return localizedString(opensDocument_ ? "PLAY_BUTTON_OPEN" : isPlaying() ? "PLAY_BUTTON_PAUSE" : "PLAY_BUTTON_PLAY");
}

View CompactPlayButton::body() const {
  if (!action_) return {};
  const auto* overlay = std::get_if<Overlay>(&style_);
  // On artwork the button may grow to fill its place; by itself it stops at the height of the
  // symbol.
  const auto longest = overlay ? std::numeric_limits<CGFloat>::infinity() : PlayControlsStackView::playImageHeight();
  const auto plate = overlay ? RoundedRectangle(overlay->cornerRadius).fill(Color::rgb(0.51, 0.51, 0.51, 0.3)) : View();
  // Captures a copy, since the view's closures can outlive this value.
  const auto tap = [self = *this] { self.tap(); };
  const auto button = Button(tap, symbol())
                          .buttonStyle(BorderlessButtonStyle{})
                          .accessibilityAction(name(), tap);  // a row that is read out as one offers it
  return ZStack({plate, button.layoutPriority(overlay ? 0 : 1).hoverEffect()})
      .frame({.minWidth = 0, .maxWidth = longest, .minHeight = 0, .maxHeight = longest});
}

}
