/*
 * Maps the class names that documents use as types to the functions that make those models. The
 * table is built on first use from lists of classes, each entered under its own typeName, and
 * isn't changed afterwards. modelMaker looks up one name in it and modelTypes lists its keys, so
 * both agree on what is known. A new model class becomes known by joining one of the lists.
 */
#include "AppFamily/MercatorKit/Base/ModelTypes.h"

#include <map>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Models/Brick.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/EditorialCard.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/Showcase.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::MercatorKit {

using Types = std::map<std::string, ModelMaker, std::less<>>;
// Expands to one pair for each class, such as typeName and newModel of Brick, so a name and its
// maker can't drift apart.
template <class... Models> static Types types() { return {{typeName<Models>(), newModel<Models>}...}; }

static const Types& knownTypes() {
  // The table is made once, even when threads race for it, and is never destroyed, so lookups
  // still work while other statics are torn down at exit.
  static const auto& known = *new auto([] {
    auto all = types<Brick, EditorialCard, Showcase, LegacyLockup, LegacyChannelLockup, LegacyEpisodeLockup,
                     LibraryEpisodeLockup>();
    // merge moves over the entries whose name isn't there yet. If a class stood in two lists, the
    // first entry would stay and nothing would fail.
    all.merge(types<ChannelDetail, LongDescription, Page, PodcastDetail, ReviewsPage, StationDetail,
                    UpsellInformation>());  // the data that a FlowAction takes along
    all.merge(types<Action, FlowAction, StationEpisodeDetailsFlowAction, StationShowEpisodesFlowAction, PopoverAction,
                    NavigateBackAction, DismissAction, PopToRootAction, TabChangeAction, SearchAction,
                    ShowLibraryPodcastAction, PresentNowPlayingAction, UpsellDismissingAction, MenuAction>());
    all.merge(types<CompoundAction, SheetAction, AlertAction, ShareSheetAction>());
    all.merge(types<PlayAction, PlayPauseAction, PlayPauseQueueAction, LibraryPlayAction, LibraryPlayPauseAction,
                    PlayStationAction, PlayPauseStationAction, PodcastPlayAction, StoreEpisodePlayAction,
                    SeekToTimestampAndPlayAction>());
    all.merge(types<PodcastOfferAction, EpisodeOfferAction, LibraryEpisodeOfferAction, LibraryPodcastOfferAction,
                    LibraryPodcastUnfollowAction, ChannelOfferAction, EpisodeContextAction, PodcastContextAction,
                    LibraryEpisodeContextAction, LibraryPodcastContextAction>());
    all.merge(types<ExternalUrlAction, OpenExternalAppAction, OAuthAction, ResumeOAuthAction, HttpAction,
                    HttpTemplateAction>());
    return all;
  }());
  return known;
}

ModelMaker modelMaker(std::string_view type) {
  // std::less<> in Types lets find compare the string_view as it is, without making a std::string
  // of it.
  const auto found = knownTypes().find(type);
  return found == knownTypes().end() ? nullptr : found->second;
}

std::vector<std::string> modelTypes() {
  std::vector<std::string> names;
  for (const auto& [name, maker] : knownTypes()) names.push_back(name);
  return names;
}

}
