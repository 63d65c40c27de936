/*
 * Brings a list of shelves from its address to the screen. A start goes through loadFromStart and
 * loadPages, which gathers up to as many pages as were there before; receive then publishes them,
 * keeps what is on screen or shows the failure. Later pages take the shorter way from loadNextPage
 * into content_ and publishContent, leaving header and model alone. Both ways share loadNumber_,
 * by which an overtaken answer is dropped, and isLoading_, which holds back a second request for
 * the next page. init has to come first, since it makes the model's subject and the subscriptions.
 */
#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/EmptyModel.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/DispatchQueue.h"

namespace CorvinaKit::MercatorKit {

using PageState = PageContent<ModernShelf>;

// Where a shelf goes on, it grows; what has been there already isn't repeated. Pages without anything new may come, but
// not for ever: whoever shows the end of the list asks for the next one at once.
void ShelvesPagePresenter::Content::append(const std::optional<URL>& url, const Ref<Page>& next) {
  // Counted in a row: after three pages without a new item the list ends, while one new item sets
  // the count back to 0.
  constexpr int mostPagesWithoutNews = 3;
  bool hasNews = false;
  if (!page) page = next;
  if (url) urls.push_back(*url);
  for (const auto& shelf : next->shelves()) {
    const auto present = std::ranges::find(shelves, shelf.identifier, &ModernShelf::identifier);
    if (present == shelves.end()) {
      shelves.push_back(shelf);
      // A new shelf without items is kept but isn't news, or a store sending fresh empty shelves
      // could keep the list going for ever.
      hasNews |= !shelf.items.empty();
    } else if (present->itemPresentation.itemKind == shelf.itemPresentation.itemKind) {
      // Only a shelf of the same item kind grows; one with a known identifier and another kind is
      // left out. The set also takes in what is added here, so an item that comes twice in the new
      // page is added once.
      std::unordered_set<std::string> identifiers;
      for (const auto& item : present->items) identifiers.insert(item->identifier());
      for (const auto& item : shelf.items) {
        if (!identifiers.insert(item->identifier()).second) continue;
        present->items.push_back(item);
        hasNews = true;
      }
    }
  }
  pagesWithoutNews = hasNews ? 0 : pagesWithoutNews + 1;
  nextPageUrl = next->nextPageUrl();
  if (!nextPageUrl) return;
  // The address just loaded is in urls already, so a page that names itself as the next one ends
  // the list too.
  if (std::ranges::find(urls, *nextPageUrl) != urls.end()) {
    reportIncidents({{"Repeated page", "The next page has been loaded before", "nextPageUrl"}}, url);
  } else if (pagesWithoutNews >= mostPagesWithoutNews) {
    reportIncidents({{"Empty pages", "The last pages have brought nothing new", "nextPageUrl"}}, url);
  } else {
    return;
  }
  nextPageUrl.reset();
}

void ShelvesPagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits,
                                Ref<Page> page) {
  ModernPagePresenter::init();
  graph_ = std::move(graph);
  provider_ = graph_->inject<StoreDataProviderProtocol>();
  url_ = std::move(url);
  traits_ = std::move(traits);
  pageModel_ = make<Combine::CurrentValueSubject<Ref<PageModel>>>(nullptr);
  // The query is left out of the comparison, so a change reported for an address reaches its
  // filtered variants, and a change to any later page reloads the list. hasStarted comes first
  // because it makes sure that url_ has a value.
  changeSubscription_ = provider_->changes().sink(weakly(this, [](ShelvesPagePresenter& presenter, const URL& url) {
    const auto isIt = [&](const URL& loaded) { return withoutQuery(loaded) == withoutQuery(url); };
    if (presenter.hasStarted() && (isIt(*presenter.url_) || std::ranges::any_of(presenter.content_.urls, isIt)))
      presenter.load();
  }));
  accountSubscription_ = ACAccountStore::changes().receiveOnMain().sink(
      weakly(this, [](ShelvesPagePresenter& presenter, const std::optional<std::string>& account) {
        if (!presenter.hasStarted()) return;
        // Signing out clears the screen before the load, because a failed load would otherwise
        // leave the former listener's page standing.
        if (!account) presenter.forgetListener();
        presenter.load();
      }));
  // A page handed over is published at once and gives pageModel_ a value, which keeps viewDidLoad
  // from loading it again.
  if (!page) return;
  Content content;
  content.append(url_, page);
  publish(content);
}

void ShelvesPagePresenter::viewDidLoad() {
  if (!pageModel_->value()) load();
}

// Before the first load or page there is nothing to renew: changes of data or account are ignored,
// and viewDidLoad will fetch the current state anyway.
bool ShelvesPagePresenter::hasStarted() const { return url_ && (loadNumber_ > 0 || pageModel_->value()); }

void ShelvesPagePresenter::forgetListener() {
  content_ = {.urls = std::move(content_.urls)};  // the page will be as long as it was
  const bool hasLargeTitle = std::holds_alternative<PageHeader::LargeTitle>(pageHeader()->value().value);
  pageHeader()->send(hasLargeTitle ? PageHeader{PageHeader::LargeTitle()} : PageHeader());  // it stays as large
  headerButtonItems()->send({});
  pageContent()->send({PageState::Loading()});
}

void ShelvesPagePresenter::viewWillAppear() {
  isSeen_ = true;
  // begun_ holds a page only if a longer load is still under way with nothing on screen. Raising
  // the number drops its outstanding answer, which would otherwise replace what is shown now.
  if (!begun_.page) return;
  ++loadNumber_;  // the rest comes once somebody gets there
  receive(std::exchange(begun_, {}));
}

void ShelvesPagePresenter::viewDidAppear() {
  const bool isBack = std::exchange(hasAppeared_, true);
  // A copy, so that the pointer to the failure stays valid whatever is sent to the subject.
  const auto state = pageContent()->value().value;
  const auto* failed = std::get_if<PageState::Failed>(&state);
  if (isBack && failed && as<SignedOutError>(failed->error)) return reload();  // it may need no account any more
  lookForNews();
}

void ShelvesPagePresenter::lookForNews() {
  // A page that was handed over and not loaded since has the number 0 and isn't renewed here.
  const auto url = loadNumber_ > 0 && !isLoading_ ? urlOnScreen() : std::nullopt;
  if (const auto store = url ? as<RenewingStoreDataProvider>(provider_) : nullptr) store->renewIfOld(*url);
}

void ShelvesPagePresenter::setMetricsController(Ref<MetricsController> controller) {
  metricsController_ = std::move(controller);
}

void ShelvesPagePresenter::load(std::optional<URL> url) {
  url_ = std::move(url);
  load();
}

void ShelvesPagePresenter::load() { loadFromStart(false); }
void ShelvesPagePresenter::reload() { loadFromStart(true); }

void ShelvesPagePresenter::loadFromStart(bool isRefresh) {
  if (std::holds_alternative<PageState::Failed>(pageContent()->value().value))
    pageContent()->send({PageState::Loading()});
  // Ends in the failed state, since without an address nothing can count as being on screen.
  if (!url_) return receive(make<Error>("The page has no address"));
  isLoading_ = true;
  begun_ = {};
  ++loadNumber_;
  // The same address is loaded to its former length: with three pages in urls, up to three are
  // fetched. Another address starts with one.
  loadPages({.url = *url_, .isRefresh = isRefresh}, {.isRefresh = isRefresh},
            url_ == shownUrl_ ? content_.urls.size() : 1);
}

void ShelvesPagePresenter::loadPages(const StoreRequest& next, const Content& before, std::size_t count) {
  requestPage(next,
              weakly(this, [=, number = loadNumber_](ShelvesPagePresenter& presenter, const Result<Ref<Page>>& page) {
                // A newer load has taken over, and it will call receive itself.
                if (number != presenter.loadNumber_) return;
                const bool isBlank = !presenter.urlOnScreen();
                const auto begun = std::exchange(presenter.begun_, {});
                // If page 1 has come and page 2 fails, page 1 is shown with its next address kept,
                // so the rest can be asked for later.
                if (!page) return presenter.receive(begun.page ? begun : Result<Content>(page.error()));
                auto content = before;
                content.append(next.url, page.value());
                // With count 3, a visible page that is still blank is published after the first
                // answer; one with old content waits for the third, so that it doesn't shrink
                // under the reader.
                const bool isEnough = content.urls.size() >= count || (isBlank && presenter.isSeen_);
                if (isEnough || !content.nextPageUrl) return presenter.receive(content);
                if (isBlank) presenter.begun_ = content;
                presenter.loadPages({.url = *content.nextPageUrl, .isRefresh = next.isRefresh}, content, count);
              }));
}

void ShelvesPagePresenter::requestPage(const StoreRequest& request,
                                       std::function<void(const Result<Ref<Page>>&)> handler) {
  provider_->loadPage(request.url, request.isRefresh)->then(std::move(handler));
}

std::optional<URL> ShelvesPagePresenter::urlOnScreen() const {
  const auto& state = pageContent()->value().value;
  const bool isOnScreen =
      std::holds_alternative<PageState::Loaded>(state) || std::holds_alternative<PageState::Information>(state);
  return isOnScreen ? shownUrl_ : std::nullopt;
}

void ShelvesPagePresenter::receive(const Result<Content>& content) {
  // Has to be cleared before loadNextPage below, which returns at once while something loads.
  isLoading_ = false;
  const bool isShown = url_ && url_ == urlOnScreen();
  if (content) {
    publish(content.value());
  } else if (!isShown) {
    const auto retry = weakly(this, &ShelvesPagePresenter::reload);  // what failed may have been kept
    pageContent()->send({PageState::Failed{content.error(), retry}});
    launchStatus()->send({ExtendedLaunchStatus::Kind::failed, content.error()});
  } else if (isNextPageAwaited_) {
    // The failed load had raised the number, so the answer to the earlier request for the next
    // page was dropped and the loading shelf would wait for ever.
    loadNextPage();  // whose answer no longer counted
  }
  didFinishLoading();
}

static PageHeader headerOf(const Page& page, const ShelvesPageTraits& traits) {
  // The first match wins: no header, then the large one a shelf asks for, then the large title,
  // then the plain one.
  if (!traits.showsPageHeader) return {PageHeader::None()};
  const auto& shelves = page.shelves();
  if (std::any_of(shelves.begin(), shelves.end(), std::mem_fn(&ModernShelf::showsPageHeader)))
    return {PageHeader::Uber{page.title(), page.uberStyle()}};
  if (traits.hasLargeTitle || page.flowPage() == FlowPage::topLevelPage) return {PageHeader::LargeTitle{page.title()}};
  return {PageHeader::PlainTitle{page.title()}};
}

void ShelvesPagePresenter::publish(const Content& content) {
  // Set before anything is sent, so that a subscriber who asks for shelves or the next page in
  // turn gets the new state.
  content_ = content;
  shownUrl_ = url_;
  isNextPageAwaited_ = hasNextPageFailed_ = false;
  const auto page = content.page;
  pageHeader()->send(headerOf(*page, traits_));
  headerButtonItems()->send(page->headerButtonItems());
  pageModel_->send(page);
  publishContent();
  launchStatus()->send({ExtendedLaunchStatus::Kind::loaded});
}

static ModernShelf loadingShelf() {
  ModernShelf shelf;
  shelf.identifier = "nextPage";
  shelf.items = {make<EmptyModel>()};
  return shelf;
}

void ShelvesPagePresenter::publishContent() {
  auto shelves = visibleShelves();
  // The loading shelf also keeps a list without visible shelves from showing the empty state while
  // more may come.
  if (hasNextPage() && !hasNextPageFailed_) shelves.push_back(loadingShelf());
  if (shelves.empty()) {
    pageContent()->send({PageState::Information{emptyState()}});
  } else {
    const bool isLibrary = traits_.origin == InteractionContext::Origin::library;
    pageContent()->send({PageState::Loaded{
        std::move(shelves), isLibrary ? PageRenderContentTypes::library : PageRenderContentTypes::store}});
  }
}

Ref<InformationViewCoordinator> ShelvesPagePresenter::emptyState() const {
  return make<InformationViewCoordinator>(traits_.emptyState, graph_->optional<LibraryActionControllerProtocol>());
}

void ShelvesPagePresenter::loadNextPage() {
  // The number isn't raised here: a load from the start may overtake this request, but not the
  // other way round.
  if (!hasNextPage() || isLoading_) return;
  isLoading_ = isNextPageAwaited_ = true;
  // A new attempt after a failure puts the loading shelf back.
  if (std::exchange(hasNextPageFailed_, false)) publishContent();
  const StoreRequest next{.url = *content_.nextPageUrl, .isRefresh = content_.isRefresh};
  requestPage(next, weakly(this, [number = loadNumber_, url = next.url](ShelvesPagePresenter& presenter,
                                                                        const Result<Ref<Page>>& page) {
                if (number != presenter.loadNumber_) return;
                presenter.isNextPageAwaited_ = false;
                if (!page) return presenter.nextPageDidFail();
                // Cleared before publishing, because whoever sees the end of the list may ask for
                // the next page during that call.
                presenter.isLoading_ = false;
                presenter.content_.append(url, page.value());
                presenter.publishContent();
              }));
}

// The end of the page moves up, and whoever watches that asks again at once. That would never end.
void ShelvesPagePresenter::nextPageDidFail() {
  constexpr TimeInterval pause = 0.5;
  hasNextPageFailed_ = true;
  publishContent();
  // isLoading_ stays set for the half second, so requests made by the shrinking list come to
  // nothing. The number is checked so that the pause doesn't end the loading of a newer start.
  DispatchQueue::main().asyncAfter(pause, weakly(this, [number = loadNumber_](ShelvesPagePresenter& presenter) {
                                     if (number == presenter.loadNumber_) presenter.isLoading_ = false;
                                   }));
}

}
