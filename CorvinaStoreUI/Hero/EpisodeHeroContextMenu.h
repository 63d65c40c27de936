#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeStateIcons.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaStoreUI {

struct EpisodeHeroContextMenu {  // whether the episode is saved and downloaded, as far as there is room; opens its menu
  EpisodeHeroContextMenu(Ref<LegacyEpisodeLockup> episode, const Ref<BaseObjectGraph>& asPartOf);
  Vellum::View body() const;

 private:
  Ref<LegacyEpisodeLockup> episode_;
  Ref<EpisodeBookmarkStateView::Machine> bookmarkStateMachine_;
  Ref<EpisodeDownloadStateView::Machine> downloadStateMachine_;
  Vellum::Environment<ObjectGraphKey> graph_{};
};

}
