// Runs the actions that play something. Most of them depend on what the player does with the episode at the moment of
// the tap.
#pragma once

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit::CorvinaStoreUI {

void run(const Ref<PlayAction>& action, const ActionContext& context);
void run(const Ref<PlayPauseAction>& action, const ActionContext& context);
void run(const Ref<PlayPauseQueueAction>& action, const ActionContext& context);
void run(const Ref<LibraryPlayAction>& action, const ActionContext& context);
void run(const Ref<LibraryPlayPauseAction>& action, const ActionContext& context);
void run(const Ref<PlayStationAction>& action, const ActionContext& context);
void run(const Ref<PlayPauseStationAction>& action, const ActionContext& context);
void run(const Ref<PodcastPlayAction>& action, const ActionContext& context);
void run(const Ref<StoreEpisodePlayAction>& action, const ActionContext& context);
void run(const Ref<SeekToTimestampAndPlayAction>& action, const ActionContext& context);
void run(const Ref<ShowLibraryPodcastAction>& action, const ActionContext& context);

}
