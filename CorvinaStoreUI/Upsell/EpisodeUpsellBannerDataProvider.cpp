/*
 * Keeps the services it is given and makes the one metrics controller that the banners share. init
 * has to run before the getters are of use; afterwards only the action runner can be replaced.
 */
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"

#include <utility>

#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeUpsellBannerDataProvider::init(Ref<LibraryActionControllerProtocol> libraryActionController,
                                           Ref<EpisodeStateController<EpisodePlayState>> episodePlayStateController,
                                           Ref<StoreDataProvider> storeDataProvider, Ref<ArtworkLoader> artworkLoader,
                                           Ref<BaseObjectGraph> graph, Ref<ActionRunner> actionRunner) {
  libraryActionController_ = std::move(libraryActionController);
  playStates_ = std::move(episodePlayStateController);
  storeDataProvider_ = std::move(storeDataProvider);
  artworkLoader_ = std::move(artworkLoader);
  actionRunner_ = std::move(actionRunner);
  // The graph is the one argument that isn't kept here; it goes on to the metrics controller.
  metricsController_ = make<MetricsController>(std::move(graph));
  // Set once for the shared controller, not by each banner as it comes and goes.
  metricsController_->impressionsCalculator()->setVisible(true);
  metricsController_->setPageEnterGate(make<ModernMetricsPageEnterGate>(metricsController_));
}

void EpisodeUpsellBannerDataProvider::setActionRunner(Ref<ActionRunner> runner) { actionRunner_ = std::move(runner); }

}
