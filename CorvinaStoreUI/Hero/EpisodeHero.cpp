/*
 * Builds the card from the episode: background and show title, a text area, a row with the play
 * button and the menu's signs, and an optional badge. body puts these together and reads the
 * environment for the object graph. With the tap-to-play feature on, the text area becomes a
 * button that runs the episode's title action; otherwise its taps are left to the card.
 */
#include "CorvinaStoreUI/Hero/EpisodeHero.h"

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Hero/EpisodeHeroContextMenu.h"
#include "CorvinaStoreUI/Hero/EpisodeHeroTextArea.h"
#include "CorvinaStoreUI/Hero/HeroCard.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

std::optional<std::string> EpisodeHero::borderString() const {
  // All three must hold to drop the badge: the feature is on, the listener is entitled and the
  // show is of the paid type. In other cases the builder decides, and may also give none.
  if (isFeatureEnabled(Corvina::episodeHeroHideSubBadgeForPaidShowWhenEntitled) &&
      episode_->episodeEntitlementState() == ZTEpisodeEntitlementState::entitled &&
      episode_->showDisplayType() == DisplayType::paid)
    return {};
  const auto badge = make<EyebrowBuilder>(episode_)->subscriptionBadge();
  return badge ? std::optional(uppercased(*badge)) : std::nullopt;
}

void EpisodeHero::performTitleAction() const {
  // The runner is looked up at the tap, not when the view is built; without one the tap does
  // nothing.
  if (const auto runner = nearestActionRunner_()->runner())
    runner->perform(episode_->titleAction(), {}, ActionRunner::Origin::interaction, nullptr);
}

// The button's closure keeps a copy of this struct, and with it the episode, so it does not depend
// on the instance that built the view.
View EpisodeHero::textArea() const {
  const auto texts = View(EpisodeHeroTextArea{episode_}).accessibilityElement(AccessibilityChildBehavior::combine);
  if (!episode_->titleAction() || !isFeatureEnabled(Corvina::episodeHeroTapToPlayTest)) return texts;
  // A button, since a tap beside one is the card's.
  return Button([self = *this] { self.performTitleAction(); }, texts.contentShape(Rectangle()))
      .buttonStyle(PlainButtonStyle());
}

View EpisodeHero::body() const {
  // The higher priority gives the play button its width first; the menu then drops signs to fit
  // what remains.
  const auto buttons = heroButtonRow(heroPlayButton(PlayButtonData::from(*episode_), graph_()).layoutPriority(1),
                                     EpisodeHeroContextMenu(episode_, graph_()));
  return heroCard(HeroBackgroundVariant(*episode_), episode_->showTitle().value_or(""),
                  VStack(HorizontalAlignment::leading, heroSpacing, {textArea(), buttons}), borderString());
}

ShelfCell EpisodeHero::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  auto cell = heroShelfCell();
  cell.contextMenuFlag = true;
  return cell;
}

InteractionContext::View EpisodeHero::interactionContextView(const ModernShelf::ItemPresentation&,
                                                             const Ref<LegacyEpisodeLockup>& episode) {
  // Having a hearken reason is enough to change the context, whatever the reason says.
  return episode->hearkenReason() ? InteractionContext::View::hearkenHero : InteractionContext::View::episodeHero;
}

}
