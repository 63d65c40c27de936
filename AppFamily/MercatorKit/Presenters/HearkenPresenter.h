// Listen Now.
#pragma once

#include <functional>

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class HearkenPresenter : public ShelvesPagePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph);

 protected:
  void requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) override;
};

}

}
