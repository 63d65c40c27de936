// Any page of the store.
#pragma once

#include <functional>
#include <optional>

#include "AppFamily/MercatorKit/Presenters/RefreshablePagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class Page;

class StorePagePresenter : public RefreshablePagePresenter {
 public:
  // If page has shelves it is shown without a request; otherwise pageURL is needed, or the
  // presenter ends in its failed state.
  void init(Ref<BaseObjectGraph> graph, std::optional<URL> pageURL, Ref<Page> page = {});

 protected:
  // Adds the render events around the base's request, which still does the loading.
  void requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) override;
};

}

}
