/*
 * Reduces what a presenter reports to the few states a follow button can show, and derives the
 * glyph and spoken label from them. Buttons keep the last state and compare it with the next to
 * decide whether to redraw. The menu is built apart from this, from the presenter itself.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowButtonState.h"

#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

// The order decides: a limit that rules out automatic downloads gives off even if the show is
// paused. With downloads allowed and a capacity level other than enough, an unpaused show still
// counts as paused.
FollowButtonState FollowButtonState::from(const FollowState& state, ZTPodcastEpisodeLimit episodeLimit,
                                          CapacityLevel capacityLevel) {
  if (state.kind == FollowState::Kind::notFollowed) return {Kind::follow};
  if (state.kind == FollowState::Kind::inProgress) return {Kind::loading};
  if (!episodeLimit.allowsAutomaticDownloads()) return {Kind::followed, AutoDownload::off};
  const bool isPaused = state.isPaused || capacityLevel != CapacityLevel::enough;
  return {Kind::followed, isPaused ? AutoDownload::paused : AutoDownload::on};
}

bool FollowButtonState::changesNothingAfter(const FollowButtonState& state) const {
  if (kind == Kind::hidden || kind == Kind::loading) return false;
  // The download state counts only once followed: followed and on after followed and paused is a
  // change, while follow after follow is none.
  return kind == state.kind && (!isFollowed() || autoDownload == state.autoDownload);
}

std::optional<Glyph> FollowButtonState::glyph() const {
  if (kind == Kind::follow) return Glyph::HeaderButtons::follow;
  if (!isFollowed()) return {};
  // Off and paused share the download glyph; buttons tell them apart by a pause badge.
  return autoDownload == AutoDownload::on ? Glyph::HeaderButtons::followed : Glyph::HeaderButtons::download;
}

std::optional<std::string> FollowButtonState::accessibilityLabel() const {
  switch (kind) {
    case Kind::follow:
      return localizedString("PRODUCT_FOLLOW_BUTTON_TITLE");
    case Kind::loading:
      return localizedString("PRODUCT_FOLLOWING_INTERMEDIATE");
    case Kind::followed:
      return localizedString(autoDownload == AutoDownload::off ? "AX_DOWNLOAD_BUTTON" : "PRODUCT_FOLLOWING");
    default:
      return {};
  }
}

// Holds both weakly, so a waiting menu keeps neither alive. They are locked when the menu is
// built, and if either is gone there is no menu.
Ref<UIContextMenuConfiguration> followMenu(const Ref<UIView>& openedFrom, const Ref<FollowButtonPresenter>& presenter) {
  return make<UIContextMenuConfiguration>(
      "", nullptr,
      [view = Weak<UIView>(openedFrom),
       presenter = Weak<FollowButtonPresenter>(presenter)](const auto&) -> Ref<UIMenu> {
        const auto from = view.lock();
        const auto shown = presenter.lock();
        return from && shown ? shown->menu({}, PresentationSource(from)) : nullptr;
      });
}

}
