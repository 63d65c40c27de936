// Runs the actions that change the library: follow, download, subscribe. Whoever sends one, the present state of the
// show or episode decides what it does.
#pragma once

#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit::CorvinaStoreUI {

void run(const Ref<PodcastOfferAction>& action, const ActionContext& context);
void run(const Ref<EpisodeOfferAction>& action, const ActionContext& context);
void run(const Ref<LibraryEpisodeOfferAction>& action, const ActionContext& context);
void run(const Ref<LibraryPodcastOfferAction>& action, const ActionContext& context);
void run(const Ref<LibraryPodcastUnfollowAction>& action, const ActionContext& context);
void run(const Ref<ChannelOfferAction>& action, const ActionContext& context);  // its completion always runs

}
