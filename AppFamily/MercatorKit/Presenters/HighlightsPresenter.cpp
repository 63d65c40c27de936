/*
 * Opens a shelves page at the library's "highlights" address, naming no empty state; everything
 * else is left to the base class.
 */
#include "AppFamily/MercatorKit/Presenters/HighlightsPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"

namespace CorvinaKit::MercatorKit {

void HighlightsPresenter::init(Ref<BaseObjectGraph> graph) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("highlights"),
                             {.page = {"highlights"}, .origin = libraryOrigin});
}

}
