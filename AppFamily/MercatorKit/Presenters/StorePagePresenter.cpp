/*
 * Opens a store page from an address, a finished page or both, and tells pageRender when each
 * request starts and ends, later pages of a list included.
 */
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Store/Page.h"

namespace CorvinaKit::MercatorKit {

void StorePagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> pageURL, Ref<Page> page) {
  // A page without shelves counts as not loaded and is fetched from its address instead.
  const bool isReady = page && !page->shelves().empty();
  if (!isReady && !pageURL) MCRLog("A page of the store has no address and no shelves", LogType::error);
  // Worked out before pageURL is moved into the base below.
  const bool showsCharts = pageURL && pageURL->path().starts_with("/charts");
  RefreshablePagePresenter::init(std::move(graph), std::move(pageURL), {.page = {showsCharts ? "charts" : "page"}},
                                 isReady ? std::move(page) : nullptr);
}

void StorePagePresenter::requestPage(const StoreRequest& request,
                                     std::function<void(const Result<Ref<Page>>&)> handler) {
  using Kind = PageRenderEvent::Kind;
  pageRender()->send({Kind::pageFetchStarted});
  ShelvesPagePresenter::requestPage(
      request, [handler = std::move(handler), pageRender = pageRender()](const Result<Ref<Page>>& page) {
        // Sent before the handler, so the end of the fetch is reported before anything is
        // published from it.
        pageRender->send({page ? Kind::pageFetchCompleted : Kind::pageFetchFailed, true, page.error()});
        handler(page);
      });
}

}
