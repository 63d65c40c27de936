/*
 * Writes the caption of an episode's header through the eyebrow builder. Each play state from the
 * base class is reduced to the time left, if there is any, and the caption is built afresh from
 * it. The visible text then takes the case that the style asks for, while the accessibility label
 * is made from the unchanged caption.
 */
#include "CorvinaStoreUI/Headers/EpisodeHeaderSubtitle.h"

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::CorvinaStoreUI {

// Only started and current episodes have time left: a position of 600 in a duration of 1800 leaves
// 1200 seconds, shown as 20 minutes. Other states give none.
static std::optional<double> timeLeftOf(const EpisodePlayState& state) {
  const auto left = [](const auto& playing) { return std::optional(playing.duration - playing.position); };
  return match(
      state.value, [&](const EpisodePlayState::Started& started) { return left(started); },
      [&](const EpisodePlayState::Current& current) { return left(current); },
      [](const auto&) { return std::optional<double>(); });
}

void EpisodeHeaderSubtitle::init(EpisodeHeaderSubtitleTextStyle style, const Ref<BaseObjectGraph>& asPartOf) {
  style_ = style;
  // Read once and kept, because show is not given the object graph.
  explicitSymbol_ = asPartOf->inject<StoreDataProviderProtocol>()->explicitSymbol();
  UIView::init();
}

void EpisodeHeaderSubtitle::show(const Ref<EpisodeHeader>& episodeHeader, const EpisodePlayState* state) {
  const EyebrowBuilder::EpisodeHeaderSubtitle context{state ? timeLeftOf(*state) : std::nullopt};
  const auto caption = make<EyebrowBuilder>(episodeHeader, EyebrowBuilder::Options{.context = context,
                                                                                   .showsSubscriptionBadge = true,
                                                                                   .explicitSymbol = explicitSymbol_})
                           ->caption();
  // Both texts are cleared, or VoiceOver would go on reading the caption of the episode shown
  // before.
  if (!caption) {
    setText(std::nullopt);
    return setAccessibilityLabel(std::nullopt);
  }
  const bool isUppercased = style_ == EpisodeHeaderSubtitleTextStyle::uppercased;
  setText(isUppercased ? uppercased(*caption) : capitalizedFirstLetter(*caption));
  // Taken from the caption before its case is changed, with commas in place of the separators:
  // "Today, Episode 7, 20m left".
  setAccessibilityLabel(replacingAll(*caption, eyebrowSeparatorSymbol, ", "));
}

}
