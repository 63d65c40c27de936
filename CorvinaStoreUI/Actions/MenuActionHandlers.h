// Runs the actions that offer more about an item: its menu, the ways to share it, its full text.
#pragma once

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit::CorvinaStoreUI {

// All but the last need a view as sender: there they open.
void run(const Ref<EpisodeContextAction>& action, const ActionContext& context);
void run(const Ref<PodcastContextAction>& action, const ActionContext& context);
void run(const Ref<LibraryEpisodeContextAction>& action, const ActionContext& context);
void run(const Ref<LibraryPodcastContextAction>& action, const ActionContext& context);
void run(const Ref<ShareSheetAction>& action, const ActionContext& context);
void run(const Ref<OverflowAction>& action, const ActionContext& context);

}
