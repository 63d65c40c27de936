#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreServices.h"

namespace MercatorKit {

using Content = PageContent<ModernShelf>;

void ShelvesPagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits,
                                Ref<Page> page) {
  ModernPagePresenter::init();
  graph_ = std::move(graph);
  provider_ = graph_->inject<StoreDataProviderProtocol>();
  url_ = std::move(url);
  traits_ = std::move(traits);
  pageModel_ = make<Combine::CurrentValueSubject<Ref<PageModel>>>(nullptr);
  changeSubscription_ = provider_->changes().sink(weakly(this, [](ShelvesPagePresenter& presenter, const URL& url) {
    const bool hasStarted = presenter.loadNumber_ > 0 || presenter.pageModel_->value();
    if (hasStarted && presenter.url_ && withoutQuery(url) == withoutQuery(*presenter.url_)) presenter.load();
  }));
  if (page) publish(page);
}

void ShelvesPagePresenter::viewDidLoad() {
  if (!pageModel_->value()) load();
}

void ShelvesPagePresenter::setMetricsController(Ref<MetricsController> controller) {
  metricsController_ = std::move(controller);
}

void ShelvesPagePresenter::load(std::optional<URL> url) {
  url_ = std::move(url);
  load();
}

void ShelvesPagePresenter::load() {
  if (!url_) return receive(make<Error>("The page has no address"));
  isLoadingNextPage_ = false;
  requestPage(*url_,
              weakly(this, [number = ++loadNumber_](ShelvesPagePresenter& presenter, const Result<Ref<Page>>& page) {
                if (number == presenter.loadNumber_) presenter.receive(page);
              }));
}

void ShelvesPagePresenter::reload() {
  isReloading_ = true;
  load();
  isReloading_ = false;
}

void ShelvesPagePresenter::requestPage(const URL& url, std::function<void(const Result<Ref<Page>>&)> handler) {
  provider_->loadPage(url, isReloading_)->then(std::move(handler));
}

void ShelvesPagePresenter::receive(const Result<Ref<Page>>& page) {
  const auto& content = pageContent()->value().value;
  const bool isShown = url_ == shownUrl_ && (std::holds_alternative<Content::Loaded>(content) ||
                                             std::holds_alternative<Content::Information>(content));
  if (page) {
    publish(page.value());
  } else if (!isShown) {
    pageContent()->send({Content::Failed{page.error(), weakly(this, [](ShelvesPagePresenter& presenter) {
                                           presenter.pageContent()->send({Content::Loading()});
                                           presenter.load();
                                         })}});
    launchStatus()->send({ExtendedLaunchStatus::Kind::failed, page.error()});
  }
  didFinishLoading();
}

static PageHeader headerOf(const Page& page, const ShelvesPageTraits& traits) {
  if (!traits.showsPageHeader) return {PageHeader::None()};
  const auto& shelves = page.shelves();
  if (std::any_of(shelves.begin(), shelves.end(), std::mem_fn(&ModernShelf::showsPageHeader)))
    return {PageHeader::Uber{page.title(), page.uberStyle()}};
  if (traits.hasLargeTitle || page.flowPage() == FlowPage::topLevelPage) return {PageHeader::LargeTitle{page.title()}};
  return {PageHeader::PlainTitle{page.title()}};
}

void ShelvesPagePresenter::publish(const Ref<Page>& page) {
  shelves_ = page->shelves();
  shownUrl_ = url_;
  loadedUrls_.clear();
  if (url_) loadedUrls_.insert(*url_);
  setNextPageUrl(page->nextPageUrl());
  pageHeader()->send(headerOf(*page, traits_));
  headerButtonItems()->send(page->headerButtonItems());
  pageModel_->send(page);
  publishContent();
  launchStatus()->send({ExtendedLaunchStatus::Kind::loaded});
}

void ShelvesPagePresenter::publishContent() {
  auto shelves = visibleShelves();
  if (shelves.empty()) {
    pageContent()->send({Content::Information{emptyState()}});
  } else {
    const bool isLibrary = traits_.origin == InteractionContext::Origin::library;
    pageContent()->send({Content::Loaded{std::move(shelves),
                                         isLibrary ? PageRenderContentTypes::library : PageRenderContentTypes::store}});
  }
}

Ref<InformationViewCoordinator> ShelvesPagePresenter::emptyState() const {
  return make<InformationViewCoordinator>(traits_.emptyState, graph_->optional<LibraryActionControllerProtocol>());
}

void ShelvesPagePresenter::setNextPageUrl(const std::optional<URL>& url) {
  const bool isRepeated = url && !loadedUrls_.insert(*url).second;
  nextPageUrl_ = isRepeated ? std::nullopt : url;
  if (isRepeated) reportIncidents({{"Repeated page", "The next page has been loaded before", "nextPageUrl"}});
}

void ShelvesPagePresenter::loadNextPage() {
  if (!nextPageUrl_ || isLoadingNextPage_) return;
  isLoadingNextPage_ = true;
  requestPage(*nextPageUrl_,
              weakly(this, [number = loadNumber_](ShelvesPagePresenter& presenter, const Result<Ref<Page>>& page) {
                if (number != presenter.loadNumber_) return;
                presenter.isLoadingNextPage_ = false;
                if (page) presenter.append(*page.value());
              }));
}

void ShelvesPagePresenter::append(const Page& page) {
  for (const auto& shelf : page.shelves()) {
    const auto present = std::find_if(shelves_.begin(), shelves_.end(),
                                      [&](const ModernShelf& each) { return each.identifier == shelf.identifier; });
    if (present == shelves_.end()) {
      shelves_.push_back(shelf);
    } else if (present->itemPresentation.itemKind == shelf.itemPresentation.itemKind) {
      std::unordered_set<std::string> identifiers;
      for (const auto& item : present->items) identifiers.insert(item->identifier());
      for (const auto& item : shelf.items)
        if (identifiers.insert(item->identifier()).second) present->items.push_back(item);
    }
  }
  setNextPageUrl(page.nextPageUrl());
  publishContent();
}

}
