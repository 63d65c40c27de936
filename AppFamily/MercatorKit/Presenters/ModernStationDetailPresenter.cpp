#include "AppFamily/MercatorKit/Presenters/ModernStationDetailPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"

namespace MercatorKit {

void ModernStationDetailPresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> stationUrl,
                                        Ref<StationDetail> station, bool isMacIdiom) {
  if (!stationUrl && station) stationUrl = libraryURL("station/" + escaped(station->uuid()));
  ShelvesPagePresenter::init(
      std::move(graph), std::move(stationUrl),
      {.page = {"station"}, .origin = libraryOrigin, .emptyState = EmptyState::station, .hasLargeTitle = isMacIdiom});
}

}
