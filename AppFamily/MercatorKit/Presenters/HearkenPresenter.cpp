#include "AppFamily/MercatorKit/Presenters/HearkenPresenter.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"

namespace CorvinaKit::MercatorKit {

void HearkenPresenter::init(Ref<BaseObjectGraph> graph) {
  const auto provider = graph->optional<HearkenProvider>();
  ShelvesPagePresenter::init(std::move(graph), libraryURL("listen"),
                             {.page = {"listen"}, .emptyState = EmptyState::library, .hasLargeTitle = true},
                             provider ? provider->page()->value() : nullptr);
}

// What the provider has just asked for isn't asked for again.
void HearkenPresenter::requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) {
  const auto provider = graph()->optional<HearkenProvider>();
  const bool isFirst = request.url == libraryURL("listen") && !request.isRefresh;
  if (const auto page = provider && isFirst ? provider->pageUnderWay() : nullptr) return page->then(std::move(handler));
  ShelvesPagePresenter::requestPage(request, std::move(handler));
}

}
