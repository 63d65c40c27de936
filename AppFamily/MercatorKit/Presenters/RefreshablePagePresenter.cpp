/*
 * Adds refresh controls to a shelves page: they exist only where there is an address to load
 * again, and return to idle when loading finishes.
 */
#include "AppFamily/MercatorKit/Presenters/RefreshablePagePresenter.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/Page.h"

namespace CorvinaKit::MercatorKit {

void RefreshablePagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits,
                                    Ref<Page> page) {
  // Made before the base init because didFinishLoading dereferences it, and because url is moved
  // away below.
  refreshControls_ =
      make<Combine::CurrentValueSubject<RefreshControls>>(url ? RefreshControls::idle : RefreshControls::none);
  ShelvesPagePresenter::init(std::move(graph), std::move(url), std::move(traits), std::move(page));
}

std::string RefreshablePagePresenter::refreshCommandTitle() const { return localizedString("REFRESH"); }
bool RefreshablePagePresenter::pullsToRefresh() const { return !isMac(); }

void RefreshablePagePresenter::didFinishLoading() {
  // A page without an address stays at none, whatever it loads.
  if (refreshControls_->value() == RefreshControls::refreshing) refreshControls_->send(RefreshControls::idle);
}

}
