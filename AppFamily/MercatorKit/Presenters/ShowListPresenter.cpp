/*
 * Sets up a library page for one kind of show list; the text for the kind serves both as the
 * address and as the page's name in the interaction context.
 */
#include "AppFamily/MercatorKit/Presenters/ShowListPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::MercatorKit {

void ShowListPresenter::init(Ref<BaseObjectGraph> graph, Kind kind, bool showsPageHeader) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL(caseName(kind)),
                             {.page = {caseName(kind)},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .showsPageHeader = showsPageHeader});
}

// Needs the graph, so it can be asked only after init.
std::optional<DeletableExtension<ModernShelf>> ShowListPresenter::deletableExtension() { return unfollowing(*graph()); }

}
