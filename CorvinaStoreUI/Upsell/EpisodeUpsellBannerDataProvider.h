// What the banners beside the player, which offer the channel of the playing show, have in common.
#pragma once

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
// A declaration is enough here, as these classes appear only inside Ref; code that calls into one
// includes its header.
class BaseObjectGraph;
}
namespace MercatorKit {
class ActionRunner;
class ArtworkLoader;
class LibraryActionControllerProtocol;
class MetricsController;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

// Made once and handed around, so that banners use the same services and report to the same
// metrics controller.
class EpisodeUpsellBannerDataProvider : public Object {
 public:
  // Until this has run, the getters return empty Refs. The action runner may be left out and set
  // later.
  void init(Ref<LibraryActionControllerProtocol> libraryActionController,
            Ref<EpisodeStateController<EpisodePlayState>> episodePlayStateController,
            Ref<StoreDataProvider> storeDataProvider, Ref<ArtworkLoader> artworkLoader, Ref<BaseObjectGraph> graph,
            Ref<ActionRunner> actionRunner = {});
  // The getters return references to the members, which last only as long as the provider; copy
  // the Ref to keep a service longer.
  const Ref<LibraryActionControllerProtocol>& libraryActionController() const { return libraryActionController_; }
  const Ref<EpisodeStateController<EpisodePlayState>>& episodePlayStateController() const { return playStates_; }
  const Ref<StoreDataProvider>& storeDataProvider() const { return storeDataProvider_; }
  const Ref<ArtworkLoader>& artworkLoader() const { return artworkLoader_; }
  const Ref<MetricsController>& metricsController() const { return metricsController_; }  // shared by all banners
  const Ref<ActionRunner>& actionRunner() const { return actionRunner_; }  // the host's
  // Whoever asks afterwards gets the new runner, while a Ref copied earlier still holds the old
  // one.
  void setActionRunner(Ref<ActionRunner> runner);

 private:
  Ref<LibraryActionControllerProtocol> libraryActionController_;
  Ref<EpisodeStateController<EpisodePlayState>> playStates_;
  Ref<StoreDataProvider> storeDataProvider_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<ActionRunner> actionRunner_;
  // Not passed in but made by init from the graph.
  Ref<MetricsController> metricsController_;
};

}

}
