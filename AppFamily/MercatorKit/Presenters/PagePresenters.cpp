#include "AppFamily/MercatorKit/Presenters/PagePresenters.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/Offers.h"
#include "AppFamily/MercatorKit/Models/Rows.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/Text.h"

namespace MercatorKit {

using EmptyState = InformationViewCoordinator::EmptyState;
constexpr auto libraryOrigin = InteractionContext::Origin::library;

static std::optional<URL> libraryURL(const std::string& path) { return URL::parse("library://" + path); }
// A slash isn't among the characters let through, so a name stays a single segment of the path; a
// space becomes %20.
static std::string escaped(const std::string& name) { return percentEncoded(name, "-_."); }

// Shared by the library's root page and the show lists. Without a library in the graph there is
// nobody to unfollow with, so there is no extension and nothing can be deleted. The second cast
// turns episodes away, since deleting here means unfollowing a show. deleteItem holds the library
// itself and doesn't need the presenter.
static std::optional<DeletableExtension<ModernShelf>> unfollowing(const BaseObjectGraph& graph) {
  const auto library = graph.optional<LibraryActionControllerProtocol>();
  if (!library) return std::nullopt;
  return DeletableExtension<ModernShelf>{
      .isDeletable = [](const auto& item,
                        const auto&) { return as<LegacyLockup>(item) && !as<LegacyEpisodeLockup>(item); },
      .deleteItem = [library](const auto& item, const auto&, const auto&) { library->unfollow(item->identifier()); }};
}

void RefreshablePagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> url, ShelvesPageTraits traits,
                                    Ref<Page> page) {
  // Made before the base is set up, because didFinishLoading dereferences it, and before url is
  // moved away. A page without an address has nothing to load again, so it gets no controls.
  refreshControls_ =
      make<Combine::CurrentValueSubject<RefreshControls>>(url ? RefreshControls::idle : RefreshControls::none);
  ShelvesPagePresenter::init(std::move(graph), std::move(url), std::move(traits), std::move(page));
}

std::string RefreshablePagePresenter::refreshCommandTitle() const { return localizedString("REFRESH", {}, "Refresh"); }
bool RefreshablePagePresenter::pullsToRefresh() const { return !Platform::current().isMac; }

void RefreshablePagePresenter::didFinishLoading() {
  // Only a running refresh is ended. A page whose controls are none keeps none, and an idle one
  // sends no second idle.
  if (refreshControls_->value() == RefreshControls::refreshing) refreshControls_->send(RefreshControls::idle);
}

void StorePagePresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> pageURL, Ref<Page> page) {
  // Both answers are worked out before page and pageURL are moved from. A page without shelves
  // counts as not ready and isn't passed on, so the presenter starts as if it had been given none.
  const bool isReady = page && !page->shelves().empty();
  // This is a test of the prefix: "/charts" and "/charts/top" both count as charts,
  // "/browse/charts" doesn't.
  const bool showsCharts = pageURL && pageURL->path().starts_with("/charts");
  RefreshablePagePresenter::init(std::move(graph), std::move(pageURL), {.page = {showsCharts ? "charts" : "page"}},
                                 isReady ? std::move(page) : nullptr);
}

void StorePagePresenter::requestPage(const URL& url, std::function<void(const Result<Ref<Page>>&)> handler) {
  using Kind = PageRenderEvent::Kind;
  pageRender()->send({Kind::pageFetchStarted});
  // The handler is wrapped, so the end of the fetch is reported before the page is dealt with. The
  // callback holds the subject and not the presenter, so the event that ends a started fetch is
  // sent even if the presenter has gone by then.
  ShelvesPagePresenter::requestPage(
      url, [handler = std::move(handler), pageRender = pageRender()](const Result<Ref<Page>>& page) {
        pageRender->send({page ? Kind::pageFetchCompleted : Kind::pageFetchFailed, true, page.error()});
        handler(page);
      });
}

void HearkenPresenter::init(Ref<BaseObjectGraph> graph) {
  // Looked up before graph is moved into the base. If the provider has already prepared a page,
  // that page is handed on; without a provider, or before its page has come, the presenter gets
  // null.
  const auto provider = graph->optional<HearkenProvider>();
  ShelvesPagePresenter::init(std::move(graph), libraryURL("listen"),
                             {.page = {"listen"}, .emptyState = EmptyState::library, .hasLargeTitle = true},
                             provider ? provider->page()->value() : nullptr);
}

void ModernLibraryPresenter::init(Ref<BaseObjectGraph> graph) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("library"),
                             {.page = {"library"},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .hasLargeTitle = true,
                              .hidesHeaderSeparators = true});
  editing_ = make<Combine::CurrentValueSubject<bool>>(false);
  const auto isLink =
      weakly(this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item&, const ModernShelf& shelf) {
        return presenter.editing_->value() && shelf.itemPresentation.itemKind == ModernShelf::ItemKind::linkListLibrary;
      });
  selection_ = make<MultiSelectableExtension<ModernShelf>>();
  selection_->claims = selection_->isSelectable = isLink;
  selection_->didSelect = weakly(
      this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& link) { presenter.setShown(link, true); });
  selection_->didDeselect = weakly(
      this, [](ModernLibraryPresenter& presenter, const ModernShelf::Item& link) { presenter.setShown(link, false); });

  // The parameter graph has been moved from by now, hence the call of the method that it hides.
  menu_ = make<TabMenuProvider>(this->graph(), NSUserDefaults::standard(),
                                MediaLibraryStorageController::shouldShowStorageTip(), InterfaceMode::tabBar);
  // Until a page has loaded there is nothing to filter, so a change of the menu then only updates
  // links_.
  const auto publish = [](ModernLibraryPresenter& presenter) {
    if (presenter.pageModel()->value()) presenter.publishContent();
  };
  subscriptions_.push_back(menu_->sections().sink(
      weakly(this, [publish](ModernLibraryPresenter& presenter, const std::vector<TabMenu::Section>& sections) {
        // A menu without a library section leaves links_ as it was.
        for (const auto& section : sections)
          if (section.group == TabMenu::Group::library) presenter.links_ = section.items;
        // While editing, links_ still follows the menu, but publishing can wait: visibleShelves
        // shows all links then, and the end of editing publishes anyway.
        if (!presenter.editing_->value()) publish(presenter);
      })));
  // The subject repeats its current value to a new subscriber, and dropFirst skips that one.
  // Because duplicates are removed first, sending false to a presenter that isn't edited is
  // dropped too.
  subscriptions_.push_back(
      editing_->removeDuplicates().dropFirst().sink(weakly(this, [publish](ModernLibraryPresenter& presenter) {
        // Publishing comes first, since it brings back the hidden links; only then do the
        // positions that selectShownLinks works out match the list.
        publish(presenter);
        presenter.selectShownLinks();
      })));
}

std::optional<DeletableExtension<ModernShelf>> ModernLibraryPresenter::deletableExtension() {
  return unfollowing(*graph());
}

// A link is identified as its tab: "downloadedEpisodes".
bool ModernLibraryPresenter::isShown(const ModernShelf::Item& link) const {
  // A link is hidden only if the menu knows it and says so. With links_ holding shows (shown) and
  // channels (hidden), "channels" gives false, while "shows" and a link the menu has never heard
  // of give true. An empty links_ therefore hides nothing.
  return std::none_of(links_.begin(), links_.end(), [&](const TabMenu::Item& item) {
    return !item.isShown && item.tab.stringValue() == link->identifier();
  });
}

// Called for each tap while editing, so the choice is saved at once and not when editing ends. A
// link that isn't in links_ changes nothing, though the menu is still saved.
void ModernLibraryPresenter::setShown(const ModernShelf::Item& link, bool isShown) {
  for (auto& item : links_)
    if (item.tab.stringValue() == link->identifier()) item.isShown = isShown;
  // The menu gets a copy, so links_ may be replaced by the sink in init without touching what is
  // being saved.
  menu_->save(std::vector(links_));
}

void ModernLibraryPresenter::selectShownLinks() {
  // selectItem is set from outside, by whoever shows the list; until then there is nothing to
  // select in.
  if (!editing_->value() || !selection_->selectItem) return;
  const auto sections = visibleShelves();
  for (std::size_t section = 0; section < sections.size(); ++section)
    for (std::size_t item = 0; item < sections[section].items.size(); ++item) {
      const auto& link = sections[section].items[item];
      // Asks for item before section: the second link of the first shelf is IndexPath(1, 0).
      // Shelves of another kind are passed over but still counted, so the section numbers stay
      // those of the page.
      if (selection_->isSelectable(link, sections[section]) && isShown(link))
        selection_->selectItem(IndexPath(NSInteger(item), NSInteger(section)));
    }
}

std::vector<ModernShelf> ModernLibraryPresenter::visibleShelves() const {
  auto visible = shelves();
  // editing_ is made after the base has been set up, so it may still be null if the base asks for
  // the shelves during init.
  if (editing_ && editing_->value()) return visible;
  for (auto& shelf : visible)
    if (shelf.itemPresentation.itemKind == ModernShelf::ItemKind::linkListLibrary)
      std::erase_if(shelf.items, [&](const ModernShelf::Item& link) { return !isShown(link); });
  // Runs after the links are filtered, so a list whose links are all hidden goes away as a whole.
  // While editing, the early return keeps it, and its links can be chosen again.
  std::erase_if(visible, [](const ModernShelf& shelf) { return shelf.items.empty(); });
  return visible;
}

void HighlightsPresenter::init(Ref<BaseObjectGraph> graph) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("highlights"),
                             {.page = {"highlights"}, .origin = libraryOrigin});
}

void ShowListPresenter::init(Ref<BaseObjectGraph> graph, Kind kind, bool showsPageHeader) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL(caseName(kind)),
                             {.page = {caseName(kind)},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .showsPageHeader = showsPageHeader});
}

std::optional<DeletableExtension<ModernShelf>> ShowListPresenter::deletableExtension() { return unfollowing(*graph()); }

void LibraryShowPresenter::init(Ref<BaseObjectGraph> graph, std::string showUUID) {
  RefreshablePagePresenter::init(std::move(graph), libraryURL("show/" + escaped(showUUID)),
                                 {.page = {"podcast"}, .origin = libraryOrigin});
}

void LibraryShowPresenter::refresh() {
  // Asks for new episodes before the page is loaded again. Without a library the page is still
  // refreshed.
  if (const auto library = graph()->optional<LibraryActionControllerProtocol>()) library->updateAllFeeds();
  RefreshablePagePresenter::refresh();
}

void SeeAllEpisodesPresenter::init(std::string uuid, std::optional<EpisodeUserFilter> filter, bool showsPageHeader,
                                   Ref<BaseObjectGraph> graph) {
  // With a filter named "unplayed" the address ends in /episodes?filter=unplayed; without one the
  // query is left out altogether.
  const auto query = filter ? "?filter=" + escaped(filter->name) : "";
  ShelvesPagePresenter::init(std::move(graph), libraryURL("show/" + escaped(uuid) + "/episodes" + query),
                             {.page = {"seeAllEpisodes"},
                              .origin = libraryOrigin,
                              .showsPageHeader = showsPageHeader,
                              .hidesHeaderSeparators = true});
}

static std::string listPath(const EpisodeListType& type) {  // "episodes/stationShow/<uuid>"
  // The slash is let through here, unlike in escaped, because the description may itself be a path
  // of several segments.
  return "episodes/" + percentEncoded(type.description(), "-_./");
}

// Picks what an empty list says, so that a filter that has emptied it is told from a list without
// episodes: latest gives latest, or unplayedLatest when filtered. Stations and the kinds under
// default say the same either way.
static EmptyState emptyStateOf(EpisodeListType::Kind kind, bool isFiltered) {
  switch (kind) {
    case EpisodeListType::Kind::downloaded:
    case EpisodeListType::Kind::showDownloaded:
      return isFiltered ? EmptyState::unplayedDownloaded : EmptyState::downloaded;
    case EpisodeListType::Kind::bookmarks:
    case EpisodeListType::Kind::saved:
      return isFiltered ? EmptyState::unplayedBookmarks : EmptyState::bookmarks;
    case EpisodeListType::Kind::latest:
      return isFiltered ? EmptyState::unplayedLatest : EmptyState::latest;
    case EpisodeListType::Kind::stationShow:
      return EmptyState::station;
    default:
      return EmptyState::episodes;
  }
}

void ModernEpisodesPresenter::init(EpisodeListType episodeListType, bool showsPageHeader, Ref<BaseObjectGraph> graph) {
  listType_ = std::move(episodeListType);
  const FilterablePresenterFilter all{"all", localizedString("FILTER_ALL_EPISODES", {}, "All Episodes"), true};
  const FilterablePresenterFilter unplayed{"unplayed", localizedString("FILTER_UNPLAYED", {}, "Unplayed")};
  // The filter subjects are made before the base is set up, because didFinishLoading reads them.
  isFilterVisible_ = make<Combine::CurrentValueSubject<bool>>(false);
  filters_ = make<Combine::CurrentValueSubject<std::vector<FilterablePresenterFilter>>>(std::vector{all, unplayed});
  selectedFilter_ = make<Combine::CurrentValueSubject<FilterablePresenterFilter>>(all);
  ShelvesPagePresenter::init(std::move(graph), libraryURL(listPath(listType_)),
                             {.page = {"episodes", EpisodeListSettings{listType_}},
                              .origin = libraryOrigin,
                              .emptyState = emptyStateOf(listType_.kind, false),
                              .showsPageHeader = showsPageHeader,
                              .hidesHeaderSeparators = true});
  // The first value is the one set above, and the base already has its address, so it is dropped
  // to avoid a second load. Choosing the selected filter again doesn't load either.
  filterSubscription_ =
      selectedFilter_->removeDuplicates().dropFirst().sink(weakly(this, &ModernEpisodesPresenter::filterDidChange));
}

void ModernEpisodesPresenter::filterDidChange() {
  const auto filter = selectedFilter_->value();
  // Set before the load, so that an empty result already finds the text for the new filter.
  traits().emptyState = emptyStateOf(listType_.kind, !filter.isDefault);
  pageContent()->send({PageContent<ModernShelf>::DelayedLoading()});
  load(libraryURL(listPath(listType_) + (filter.isDefault ? "" : "?filter=" + escaped(filter.identifier))));
}

void ModernEpisodesPresenter::didFinishLoading() {  // an empty list needs none, unless the filter has emptied it
  // With no episodes at all the bar is hidden under "all" but stays under "unplayed", or there
  // would be no way back. It is sent only when it differs from the last value.
  const bool isVisible = !shelves().empty() || !selectedFilter_->value().isDefault;
  if (isVisible != isFilterVisible_->value()) isFilterVisible_->send(isVisible);
}

void ChannelListPresenter::init(Ref<BaseObjectGraph> graph, bool showPageHeader) {
  ShelvesPagePresenter::init(std::move(graph), libraryURL("channels"),
                             {.page = {"channels"},
                              .origin = libraryOrigin,
                              .emptyState = EmptyState::library,
                              .showsPageHeader = showPageHeader});
}

void ChannelPresenter::init(Ref<BaseObjectGraph> graph, Ref<ChannelDetail> channelDetail) {
  // channelDetail is dereferenced at once, so it must not be null.
  ShelvesPagePresenter::init(std::move(graph), channelDetail->storeUrl(), {.page = {"channel"}});
}

void ModernStationDetailPresenter::init(Ref<BaseObjectGraph> graph, std::optional<URL> stationUrl,
                                        Ref<StationDetail> station, bool isMacIdiom) {
  if (!stationUrl && station) stationUrl = libraryURL("station/" + escaped(station->uuid()));
  ShelvesPagePresenter::init(
      std::move(graph), std::move(stationUrl),
      {.page = {"station"}, .origin = libraryOrigin, .emptyState = EmptyState::station, .hasLargeTitle = isMacIdiom});
}

void LongDescriptionPresenter::init(Ref<BaseObjectGraph> graph, Ref<LongDescription> longDescription) {
  ModernShelf shelf;
  shelf.identifier = "description";
  shelf.itemPresentation.itemKind = ModernShelf::ItemKind::paragraph;
  if (longDescription->paragraph()) shelf.items = {longDescription->paragraph()};
  // The page is built here from what the model already holds, and has no address to be loaded
  // from. Without a paragraph it is left without shelves, so no empty shelf is shown.
  // longDescription must not be null.
  const auto page = make<Page>();
  page->setId("longDescription");
  page->setTitle(longDescription->title());
  if (!shelf.items.empty()) page->setShelves({std::move(shelf)});
  ShelvesPagePresenter::init(std::move(graph), std::nullopt,
                             {.page = {"longDescription"}, .hidesHeaderSeparators = true}, page);
}

}
