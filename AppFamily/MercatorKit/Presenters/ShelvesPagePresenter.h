#pragma once

#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace KestrelEngine {
class BaseObjectGraph;
class PageModel;
}

namespace MercatorKit {

class MetricsController;
class Page;

struct ShelvesPageTraits {  // what the pages differ in
  InteractionContext::Page page{};
  InteractionContext::Origin origin = InteractionContext::Origin::store;
  InformationViewCoordinator::EmptyState emptyState = InformationViewCoordinator::EmptyState::episodes;
  bool showsPageHeader = true, hasLargeTitle = false, hidesHeaderSeparators = false;
};

// Loads a page from its URL and publishes it: header, buttons, model, content, status, in this order. Loads are
// numbered, and only the latest one's answer counts. A page that is on screen stays when loading it anew fails.
class ShelvesPagePresenter : public ModernPagePresenter, public ModernMetricsPagePresenter, public PaginatedPresenter {
 public:
  using EmptyState = InformationViewCoordinator::EmptyState;
  void init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits = {}, Ref<Page> page = {});
  void viewDidLoad() override;  // starts the first load, unless a page was handed over
  InteractionContext::Page interactionContextPage() const override { return traits_.page; }
  InteractionContext::Origin interactionContextOrigin() const override { return traits_.origin; }
  bool hideAllHeaderSeparators() const override { return traits_.hidesHeaderSeparators; }
  void setMetricsController(Ref<MetricsController> controller) override;
  bool sendsPageEventOnPageModel() const override { return true; }
  const Subject<Ref<PageModel>>& pageModel() const override { return pageModel_; }
  bool isLoadingNextPage() const override { return isLoadingNextPage_; }
  bool hasNextPage() const override { return nextPageUrl_.has_value(); }
  void loadNextPage() override;  // appends its shelves; one that is there already grows

 protected:
  const Ref<BaseObjectGraph>& graph() const { return graph_; }
  const std::vector<ModernShelf>& shelves() const { return shelves_; }
  ShelvesPageTraits& traits() { return traits_; }
  const Ref<MetricsController>& metricsController() const { return metricsController_; }
  void load();
  void load(std::optional<URL> url);  // another page, or another part of it
  void reload();  // asks the store again, whatever is kept
  void publishContent();
  virtual void requestPage(const URL& url, std::function<void(const Result<Ref<Page>>&)> handler);
  virtual void didFinishLoading() {}
  virtual std::vector<ModernShelf> visibleShelves() const { return shelves_; }
  virtual Ref<InformationViewCoordinator> emptyState() const;

 private:
  void receive(const Result<Ref<Page>>& page);
  void publish(const Ref<Page>& page);
  void setNextPageUrl(const std::optional<URL>& url);
  void append(const Page& page);

  Ref<BaseObjectGraph> graph_;
  Ref<StoreDataProvider> provider_;
  ShelvesPageTraits traits_;
  std::optional<URL> url_, shownUrl_, nextPageUrl_;
  std::vector<ModernShelf> shelves_;
  std::unordered_set<URL> loadedUrls_;  // since the first page
  Ref<MetricsController> metricsController_;
  Subject<Ref<PageModel>> pageModel_;
  Combine::AnyCancellable changeSubscription_;
  int loadNumber_ = 0;
  bool isLoadingNextPage_ = false, isReloading_ = false;
};

}
