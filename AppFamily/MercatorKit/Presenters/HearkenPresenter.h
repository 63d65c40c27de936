// Listen Now. What begins to play there keeps its place until the page is opened anew: its row is also the button that
// pauses it.
#pragma once

#include <functional>
#include <string>
#include <unordered_set>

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
  void pageWillOpen() override;

 protected:
  void requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler) override;

 private:
  bool isBegun(const ModernShelf::Item& item);
  void keepPlaces(Page& in);

  std::unordered_set<std::string> begun_;  // since the page was opened
  bool isOpening_ = false;
};

}

}
