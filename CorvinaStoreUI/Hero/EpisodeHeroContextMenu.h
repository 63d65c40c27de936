// The signs at the end of an episode's hero that open its menu: saved and downloaded, as far as there is room.
#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeStateIcons.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct EpisodeHeroContextMenu {
  EpisodeHeroContextMenu(Ref<LegacyEpisodeLockup> episode, const Ref<BaseObjectGraph>& asPartOf);
  Vellum::View body() const;

 private:
  Ref<LegacyEpisodeLockup> episode_;
  Ref<EpisodeBookmarkStateView::Machine> bookmarkStateMachine_;
  Ref<EpisodeDownloadStateView::Machine> downloadStateMachine_;
  Vellum::Environment<ObjectGraphKey> graph_{};
};

}
