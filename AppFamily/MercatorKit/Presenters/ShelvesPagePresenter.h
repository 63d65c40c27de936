#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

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
// numbered, and only the latest one's answer counts. A page that is on screen stays when loading it anew fails. A list
// that comes in several pages is loaded anew as far as it was there, and shown when all of that has come. Only who has
// nothing else to look at sees its first page at once.
class ShelvesPagePresenter : public ModernPagePresenter, public ModernMetricsPagePresenter, public PaginatedPresenter {
 public:
  using EmptyState = InformationViewCoordinator::EmptyState;
  void init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits = {}, Ref<Page> page = {});
  void viewDidLoad() override;  // starts the first load, unless a page was handed over
  void viewWillAppear() override;
  void viewDidAppear() override;
  void viewWillDisappear() override { isSeen_ = false; }
  void appDidBecomeActive() override { lookForNews(); }
  InteractionContext::Page interactionContextPage() const override { return traits_.page; }
  InteractionContext::Origin interactionContextOrigin() const override { return traits_.origin; }
  bool hideAllHeaderSeparators() const override { return traits_.hidesHeaderSeparators; }
  bool followsAccount() const override { return url_.has_value(); }
  void setMetricsController(Ref<MetricsController> controller) override;
  bool sendsPageEventOnPageModel() const override { return true; }
  const Subject<Ref<PageModel>>& pageModel() const override { return pageModel_; }
  bool isLoadingNextPage() const override { return isLoading_; }
  bool hasNextPage() const override { return content_.nextPageUrl.has_value(); }
  void loadNextPage() override;  // appends the shelves of the next page; a shelf that is there already grows

 protected:
  const Ref<BaseObjectGraph>& graph() const { return graph_; }
  const std::vector<ModernShelf>& shelves() const { return content_.shelves; }
  std::optional<URL> urlOnScreen() const;  // none while the page loads, or after that has failed
  ShelvesPageTraits& traits() { return traits_; }
  const Ref<MetricsController>& metricsController() const { return metricsController_; }
  void load();
  void load(std::optional<URL> url);  // another page, or another part of it
  void reload();  // asks the store again, even if an answer is kept
  void publishContent();
  virtual void requestPage(const StoreRequest& request, std::function<void(const Result<Ref<Page>>&)> handler);
  virtual void didFinishLoading() {}
  virtual std::vector<ModernShelf> visibleShelves() const { return content_.shelves; }
  virtual Ref<InformationViewCoordinator> emptyState() const;

 private:
  struct Content {  // what the pages of a list hold together
    Ref<Page> page{};  // the first
    std::vector<ModernShelf> shelves{};
    std::vector<URL> urls{};
    std::optional<URL> nextPageUrl{};
    int pagesWithoutNews = 0;  // in a row, up to now
    bool isRefresh = false;  // this page was asked for anew, and so are those after it
    void append(const std::optional<URL>& url, const Ref<Page>& next);
  };
  bool hasStarted() const;
  void forgetListener();  // nobody is signed in any more: what they saw goes, even if nothing else comes
  void loadFromStart(bool isRefresh);
  void loadPages(const StoreRequest& next, const Content& before, std::size_t count);
  void receive(const Result<Content>& content);
  void publish(const Content& content);
  void nextPageDidFail();
  void lookForNews();  // the app may stay open for days

  Ref<BaseObjectGraph> graph_;
  Ref<StoreDataProvider> provider_;
  ShelvesPageTraits traits_;
  std::optional<URL> url_, shownUrl_;
  Content content_;
  Ref<MetricsController> metricsController_;
  Subject<Ref<PageModel>> pageModel_;
  Combine::AnyCancellable changeSubscription_, accountSubscription_;
  int loadNumber_ = 0;
  Content begun_;  // of a page that has nothing else to show: what came while nobody waited for it
  bool isSeen_ = false, hasAppeared_ = false;
  bool isLoading_ = false, isNextPageAwaited_ = false, hasNextPageFailed_ = false;
};

}

}
