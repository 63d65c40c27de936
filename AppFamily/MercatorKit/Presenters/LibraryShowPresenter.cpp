/*
 * Opens the library page of one show, found by its escaped UUID, and makes a refresh reach the
 * feeds as well.
 */
#include "AppFamily/MercatorKit/Presenters/LibraryShowPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace CorvinaKit::MercatorKit {

void LibraryShowPresenter::init(Ref<BaseObjectGraph> graph, std::string showUUID) {
  RefreshablePagePresenter::init(std::move(graph), libraryURL("show/" + escaped(showUUID)),
                                 {.page = {"podcast"}, .origin = libraryOrigin});
}

void LibraryShowPresenter::refresh() {
  if (const auto library = graph()->optional<LibraryActionControllerProtocol>()) library->updateAllFeeds();
  // Runs with or without a library, so the page itself is refreshed in both cases.
  RefreshablePagePresenter::refresh();
}

}
