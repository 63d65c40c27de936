/*
 * Opens the page of a station, by its address or else by one built from its uuid, and watches the
 * library's list of stations to ask for dismissal. Without a library in the graph nothing is
 * watched.
 */
#include "AppFamily/MercatorKit/Presenters/ModernStationDetailPresenter.h"

#include <algorithm>
#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace CorvinaKit::MercatorKit {

void ModernStationDetailPresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> stationUrl,
                                        Ref<StationDetail> station, bool isMacIdiom) {
  if (!stationUrl && station) stationUrl = libraryURL("station/" + escaped(station->uuid()));
  ShelvesPagePresenter::init(
      std::move(graph), stationUrl,
      {.page = {"station"}, .origin = libraryOrigin, .emptyState = EmptyState::station, .hasLargeTitle = isMacIdiom});
  const auto library = this->graph()->optional<LibraryActionControllerProtocol>();
  if (!library) return;
  stations_ = library->stations()->sink(weakly(
      this, [stationUrl](ModernStationDetailPresenter& presenter, const std::vector<Ref<StationDetail>>& stations) {
        const bool isThere = std::ranges::any_of(
            stations, [&](const auto& each) { return libraryURL("station/" + escaped(each->uuid())) == stationUrl; });
        // The exchange stores the new answer and yields the old one, so only a step from there to
        // gone closes the page: absent, present, absent asks once, at the third list.
        if (std::exchange(presenter.isThere_, isThere) && !isThere) presenter.dismissalRequest()->send(true);
      }));
}

}
