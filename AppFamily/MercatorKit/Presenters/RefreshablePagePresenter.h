// For pages that can be pulled down to load them again.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class Page;

class RefreshablePagePresenter : public ShelvesPagePresenter, public RefreshablePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits, Ref<Page> page = {});
  // A refresh is an ordinary reload; its end is noticed in didFinishLoading, which sets the
  // controls back.
  void refresh() override { reload(); }
  std::string refreshCommandTitle() const override;
  bool pullsToRefresh() const override;
  const Subject<RefreshControls>& refreshControls() const override { return refreshControls_; }

 protected:
  void didFinishLoading() override;

 private:
  // Assigned in init, so init has to run before anything subscribes or a load finishes. Its first
  // value depends on whether the page has a URL.
  Subject<RefreshControls> refreshControls_;
};

}

}
