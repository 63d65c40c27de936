#include "CorvinaStoreUI/Playback/CompactPlayButton.h"

#include <limits>
#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Controls/Button.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaStoreUI {

using namespace Vellum;

namespace {

struct PlaybackObservingImage {
  ObservedObject<EpisodeStateMachine<EpisodePlayState>> machine;
  View body() const {
    const auto& state = machine()->currentState();
    return Image::systemName(state.isEpisodePlaying() || state.isPending() ? "pause" : "play").resizable();
  }
};

bool opensDocument(const Ref<Action>& action) {
  const auto play = as<PlayAction>(action);
  const auto offer = play ? play->episodeOffer() : nullptr;
  return offer && offer->mediaType() == EpisodeMediaType::document;
}

}

CompactPlayButton::CompactPlayButton(const Ref<LegacyLockup>& model, Style style, const Ref<BaseObjectGraph>& graph)
    : style_(std::move(style)), action_(model->playAction()) {
  const auto episode = as<LegacyEpisodeLockup>(model);
  const auto data = episode ? PlayButtonData::from(*episode) : std::nullopt;
  if (!data) return;
  action_ = data->triggerAction();
  if (const auto identifier = data->episodeIdentifier()) {
    const auto controller = graph->inject<EpisodeStateController<EpisodePlayState>>();
    playStateMachine_ = controller->stateMachine(*identifier);
    controller->refreshState(*identifier);
  }
}

void CompactPlayButton::tap() const {
  const auto runner = action_ ? nearestActionRunner_()->runner() : nullptr;
  if (runner) runner->perform(action_, {}, ActionRunner::Origin::interaction, nullptr);
}

View CompactPlayButton::symbol() const {
  const View image = playStateMachine_ ? View(PlaybackObservingImage{playStateMachine_})
                                       : View(Image::systemName(opensDocument(action_) ? "doc" : "play").resizable());
  const bool isStandalone = std::holds_alternative<Standalone>(style_);
  const auto side = isStandalone ? PlayControlsStackView::playImageHeight() : 20;
  return image.symbolRenderingMode(isStandalone ? SymbolRenderingMode::palette : SymbolRenderingMode::monochrome)
      .foregroundStyle(isStandalone ? Color(Theme::appTintColor()) : Color::white(), Color(UIColor::systemGray5()))
      .symbolVariant(isStandalone ? "circle.fill" : "fill")
      .frame({.width = side, .height = side});
}

View CompactPlayButton::body() const {
  const auto* overlay = std::get_if<Overlay>(&style_);
  const auto longest = overlay ? std::numeric_limits<CGFloat>::infinity() : PlayControlsStackView::playImageHeight();
  const auto plate = overlay ? RoundedRectangle(overlay->cornerRadius).fill(Color::rgb(0.51, 0.51, 0.51, 0.3)) : View();
  return ZStack({plate, Button([self = *this] { self.tap(); }, symbol())
                            .buttonStyle(BorderlessButtonStyle{})
                            .layoutPriority(overlay ? 0 : 1)
                            .hoverEffect()})
      .frame({.minWidth = 0, .maxWidth = longest, .minHeight = 0, .maxHeight = longest});
}

}
