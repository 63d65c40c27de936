/*
 * Builds the library address for one show's episodes, with the filter as a query if there is one,
 * and leaves all loading and publishing to the base presenter.
 */
#include "AppFamily/MercatorKit/Presenters/SeeAllEpisodesPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"

namespace CorvinaKit::MercatorKit {

void SeeAllEpisodesPresenter::init(std::string uuid, std::optional<EpisodeUserFilter> filter, bool showsPageHeader,
                                   Ref<BaseObjectGraph> graph) {
  // The base compares addresses without their query when data changes, so a change to this show's
  // episodes reloads the page under whichever filter it was opened.
  const auto query = filter ? "?filter=" + escaped(filter->name) : "";
  ShelvesPagePresenter::init(std::move(graph), libraryURL("show/" + escaped(uuid) + "/episodes" + query),
                             {.page = {"seeAllEpisodes"},
                              .origin = libraryOrigin,
                              .showsPageHeader = showsPageHeader,
                              .hidesHeaderSeparators = true});
}

}
