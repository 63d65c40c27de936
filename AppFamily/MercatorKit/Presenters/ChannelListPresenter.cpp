/*
 * Sets up a shelves page at the library's "channels" address and leaves loading and display to
 * ShelvesPagePresenter; the caller decides only whether the page header shows.
 */
#include "AppFamily/MercatorKit/Presenters/ChannelListPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"

namespace CorvinaKit::MercatorKit {

void ChannelListPresenter::init(Ref<BaseObjectGraph> graph, bool showPageHeader) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("channels"),
                             {.page = {"channels"},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .showsPageHeader = showPageHeader});
}

}
