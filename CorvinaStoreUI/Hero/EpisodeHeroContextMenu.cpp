/*
 * Shows the bookmark and download signs with an ellipsis, and lays the menu's overlay over them if
 * the episode has a menu. The constructor fetches a state machine for each sign, and body gives
 * these to the small state views and picks the widest row that fits.
 */
#include "CorvinaStoreUI/Hero/EpisodeHeroContextMenu.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Controls/ContextMenuOverlay.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

// episode_ is declared first and so is set first; the machines must use it, as the parameter has
// been moved from. The graph must supply both controllers, whose results are dereferenced
// unchecked.
EpisodeHeroContextMenu::EpisodeHeroContextMenu(Ref<LegacyEpisodeLockup> episode, const Ref<BaseObjectGraph>& asPartOf)
    : episode_(std::move(episode)),
      bookmarkStateMachine_(
          stateMachineFor(*asPartOf->inject<EpisodeStateController<EpisodeBookmarkState>>(), *episode_)),
      downloadStateMachine_(
          stateMachineFor(*asPartOf->inject<EpisodeStateController<EpisodeDownloadState>>(), *episode_)) {}

View EpisodeHeroContextMenu::body() const {
  const View bookmark = EpisodeBookmarkStateView(bookmarkStateMachine_),
             download = EpisodeDownloadStateView(downloadStateMachine_);
  const auto menu = make<CorvinaContextMenuProvider>(episode_, graph_());
  const auto ellipsis = menu->hasMenu() ? View(Image::systemName("ellipsis"))
                                              .font(Font::title3().bold())
                                              .imageScale(UIImageSymbolScale::medium)
                                              .accessibilityHidden(true)  // the menu's button speaks
                                        : View();
  const auto row = [](Children icons) { return HStack(VerticalAlignment::center, 14, std::move(icons)); };
  const auto icons = [=] {
    // Ordered from widest to narrowest: the download sign goes first, then the bookmark, and the
    // ellipsis stays longest.
    return ViewThatFits({row({bookmark, download, ellipsis}), row({bookmark, ellipsis}), row({ellipsis})})
        .foregroundStyle(heroInk(0.5))
        .tint(Color::white())
        .font(Font::body().bold())
        .imageScale(UIImageSymbolScale::small);
  };
  // Negative insets widen the area that opens the menu by heroInset on each side.
  constexpr EdgeInsets reach{-heroInset, -heroInset, -heroInset, -heroInset};
  // Without a menu the state signs still show, but with no ellipsis and nothing to open.
  return menu->hasMenu() ? View(ContextMenuOverlay{menu, reach, icons}) : icons();
}

}
