/*
 * Fills the list beside the pages from the published tab menu and keeps its selection in step with
 * the page on screen. Sections arrive through the subscription made in bindTabMenu, and
 * applyTabMenu turns them into one snapshot per group for the data source. Choosing runs the other
 * way: a tap starts a TabChangeAction, and select() records the tab shown in shownTab_. Selected
 * rows mean the shown tab normally but the checked library items while editing, so code that
 * touches the selection looks at isEditing(). init() must come before the view loads, as loading
 * uses what it stores.
 */
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Navigation/SearchFieldHeaderView.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit::CorvinaStoreUI {

using Group = TabMenu::Group;
using Tab = NavigationTab::Kind;

namespace {
class SidebarList : public UICollectionView {
  std::vector<UIKeyCommand> keyCommands() override { return {}; }  // those that scroll are for the page beside it
};
}

void SidebarMenuController::init(Ref<BaseObjectGraph> graph) {
  graph_ = std::move(graph);
  libraryActionController_ = graph_->inject<LibraryActionControllerProtocol>();
  storeDataProvider_ = graph_->inject<StoreDataProviderProtocol>();
  episodeController_ = graph_->inject<EpisodeControllerProtocol>();
  newStationAction_ = makeNewStationAction();
  // The search controller is read when an account leaves and not captured now, because
  // setSearchSuggestionsController can set, replace or clear it later.
  departureSubscription_ = ACAccountStore::departures().sink(weakly(this, [](SidebarMenuController& self) {
    const auto& search = self.searchSuggestionsController_;
    if (search) search->endSearch();  // nobody reads what the one before has typed
  }));
  UIViewController::init();
}

// The order matters: bindTabMenu applies its first snapshot to dataSource_, which
// configureCollectionView creates.
void SidebarMenuController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::clear());
  configureBar();
  configureCollectionView();
  bindTabMenu();
}

void SidebarMenuController::configureBar() {
  const auto stack = navigationController();
  if (stack) setAutomationSemantics(*stack->navigationBar(), AutomationSemantics::tabContainer());
  if (isMac(traitCollection())) {
    if (stack) stack->setNavigationBarHidden(true, false);
    view()->addInteraction(make<UIContextMenuInteraction>(weak(this)));
    return;
  }
  if (stack) stack->navigationBar()->setPrefersLargeTitles(!title().value_or("").empty());  // an app may have no name
  editButtonItem()->setAccessibilityIdentifier("editButton");
  navigationItem()->setRightBarButtonItem(editButtonItem());
}

void SidebarMenuController::configureCollectionView() {
  collectionView_ = make<SidebarList>(view()->bounds(), makeLayout());
  collectionView_->setBackgroundColor(UIColor::clear());
  collectionView_->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth |
                                       UIView::AutoresizingMask::flexibleHeight);
  collectionView_->setDelegate(weak(this));
  collectionView_->setAlwaysBounceVertical(true);
  // While editing, a selected row is a checked library item, so several must be selectable
  // together; otherwise checking one would uncheck another.
  collectionView_->setAllowsMultipleSelectionDuringEditing(true);
  collectionView_->setEditing(isEditing());
  if (isMac(traitCollection())) collectionView_->setContentInset({.top = 6});  // the search field stands free
  view()->addSubview(collectionView_);

  dataSource_ = make<SidebarDataSource>(collectionView_, makeSidebarRows());
  const UICollectionView::SupplementaryRegistration<SearchFieldHeaderView> searchHeader(
      UICollectionElementKindSectionHeader,
      weakly(this, [](SidebarMenuController& self, SearchFieldHeaderView& header) {
        // The field is fetched whenever a header is configured, so it belongs to the controller
        // set at that moment. It becomes the header's content view because
        // makeSearchFieldFirstResponder looks for it there.
        const auto& search = self.searchSuggestionsController_;
        const auto field = search ? search->searchFieldView() : nullptr;
        header.setContentView(field);
        if (field) header.addSubview(field);
      }));
  dataSource_->setSupplementaryViewProvider(
      [searchHeader](UICollectionView& view, const std::string& kind,
                     const IndexPath& indexPath) -> Ref<UICollectionReusableView> {
        if (kind != UICollectionElementKindSectionHeader) return nullptr;
        return view.dequeueConfiguredReusableSupplementary(searchHeader, indexPath);
      });
  dataSource_->setReorderingHandlers(
      {.canReorderItem = isReorderable, .didReorder = weakly(this, &SidebarMenuController::didReorder)});
}

Ref<UICollectionViewLayout> SidebarMenuController::makeLayout() {
  const auto swipeActions = weakly(this, [](SidebarMenuController& self, const IndexPath& indexPath) {
    return std::optional(self.swipeActionsAt(indexPath));
  });
  return make<UICollectionViewCompositionalLayout>([swipeActions](NSInteger section,
                                                                  const NSCollectionLayoutEnvironment& environment) {
    const auto isTopOfMac = section == 0 && isMac(environment.traitCollection);
    UICollectionLayoutListConfiguration list(UICollectionLayoutListConfiguration::Appearance::sidebar);
    list.trailingSwipeActionsConfigurationProvider = swipeActions;
    // The first row is drawn as a heading in this mode, so the condition has to agree with
    // showsHeader in applyTabMenu. On the tablet section 0 starts with a plain tab and is left
    // out; on the Mac it starts with a heading like the others.
    if (section != 0 || isTopOfMac)
      list.headerMode = UICollectionLayoutListConfiguration::HeaderMode::firstItemInSection;
    auto rows = NSCollectionLayoutSection::list(list, environment);
    using Dimension = NSCollectionLayoutDimension;
    if (isTopOfMac)
      rows.boundarySupplementaryItems = {{.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(44)},
                                          .elementKind = UICollectionElementKindSectionHeader}};  // the search field
    return std::optional(rows);
  });
}

void SidebarMenuController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  const auto splitView = splitViewController();
  if (!splitView || !isMac(traitCollection())) return;
  const auto width = splitView->primaryColumnWidth();
  // Layout passes are frequent, so the width is saved just when it differs from the last one.
  // previousWidth_ starts at 0: widths of 260, 260 and 300 in turn are saved at the first and
  // third pass.
  if (std::exchange(previousWidth_, width) != width) setSidebarColumnWidth(*NSUserDefaults::standard(), width);
}

// The search.

void SidebarMenuController::setSearchSuggestionsController(Ref<SearchSuggestionsController> controller) {
  searchSuggestionsController_ = std::move(controller);
  if (!searchSuggestionsController_) return;
  searchSuggestionsController_->setDelegate(weak(this));
  searchSuggestionsController_->setStoreDataProvider(storeDataProvider_);
}

void SidebarMenuController::handleSuggestionAction(Ref<Action> action) {
  runAction(std::move(action), strong(this), *view());
}

// Reaches the field through the header on screen, so this does nothing before the view is loaded
// or where the layout makes no such header, as on the tablet.
void SidebarMenuController::makeSearchFieldFirstResponder() {
  if (!collectionView_) return;
  const auto headers = collectionView_->visibleSupplementaryViews(UICollectionElementKindSectionHeader);
  const auto header = headers.empty() ? nullptr : as<SearchFieldHeaderView>(headers.front());
  const auto field = header ? as<UIControl>(header->contentView()) : nullptr;
  if (!field || !field->becomeFirstResponder()) return;
  if (const auto text = as<UITextField>(field)) text->setSelectedRange(text->fullRange());  // typing replaces it
}

// What the list shows.

Ref<TabMenuProvider> SidebarMenuController::makeMenuProvider() const {
  return make<TabMenuProvider>(graph_, NSUserDefaults::standard(),
                               MediaLibraryStorageController::shouldShowStorageTip(), InterfaceMode::sidebar);
}

void SidebarMenuController::bindTabMenu() {
  // The groups go in first, empty and in their fixed order. applyTabMenu then fills them one at a
  // time, so a section keeps the index of its group even without rows.
  SidebarDataSource::Snapshot groups;
  groups.appendSections(allCases<Group>());
  dataSource_->apply(std::move(groups), false);
  // The edit flag is combined in to get a new pass when it changes; its value is dropped, as
  // applyTabMenu asks isEditing(). The debounce merges changes less than 10 ms apart, so a new
  // menu and a new flag together rebuild the list once.
  tabMenu_ =
      makeMenuProvider()
          ->sections()
          .combineLatest(isEditingSidebar_.publisher().removeDuplicates())
          .debounce(0.01)
          .sink(weakly(this, [](SidebarMenuController& self, const auto& menu) { self.applyTabMenu(menu.first); }));
}

void SidebarMenuController::applyTabMenu(const std::vector<TabMenu::Section>& sections) {
  for (const auto& [group, delivered] : sections) {
    auto items = delivered;
    if (group == Group::library) {
      // A delivery with another cause, such as a new station, must not undo the edit in progress.
      // The order and the flags in libraryItems_ are therefore laid over the delivered items; an
      // item that isn't found there keeps its delivered flag.
      if (isEditing()) {  // what the listener has changed so far isn't saved yet
        items = arranged(items, libraryItems_);
        for (auto& item : items)
          if (const auto own = std::ranges::find(libraryItems_, item.tab, &TabMenu::Item::tab);
              own != libraryItems_.end())
            item.isShown = own->isShown;
      }
      libraryItems_ = items;
    }
    const auto isOnMac = isMac(traitCollection());
    // The main group has a heading on the Mac alone, the library has one everywhere. The stations
    // lose theirs just on the Mac when there are none; elsewhere the New Station row still stands
    // under it.
    const auto showsHeader = group == Group::main ? isOnMac : group != Group::stations || !isOnMac || !items.empty();
    auto rows = makeSectionSnapshot(group, items, showsHeader);
    // Stays true once set. In the first pass, groups delivered before the stations appear without
    // animation; the stations and all later snapshots are animated.
    animatesChanges_ |= group == Group::stations;
    dataSource_->apply(std::move(rows), group, animatesChanges_);
  }
  const auto isThere = std::ranges::any_of(sections, [&](const TabMenu::Section& section) {
    return std::ranges::find(section.items, shownTab_, &TabMenu::Item::tab) != section.items.end();
  });
  // A station's page is the one kind that is left in this way. Top charts have no row either, but
  // there selectRow just clears the selection.
  if (shownTab_.stationDetail && !isThere) change(Tab::listen, false);  // it has been deleted
  if (!isEditing()) return selectRow();
  // The checks are set again after the snapshots, because rows new to the list come unselected.
  for (const auto& item : libraryItems_)
    if (const auto row = item.isShown ? indexPathOf(item.tab) : std::nullopt)
      collectionView_->selectItem(*row, false, UICollectionView::ScrollPosition::none);
}

// Builds the rows of one group without applying them. It must run before the group's new snapshot
// is applied, as it compares with the rows and the open state that the data source still has.
SidebarDataSource::SectionSnapshot SidebarMenuController::makeSectionSnapshot(Group group, const Items& items,
                                                                              bool showsHeader) {
  std::vector<OutlineItem> rows, changed;
  // Hidden items get a row during editing so that they can be checked again: of six library items
  // with two hidden, four have rows normally and six while editing.
  for (const auto& item : items)
    if (item.isShown || isEditing()) rows.push_back({item});
  if (group == Group::stations && !isMac(traitCollection()))
    rows.push_back({TabMenu::ActionItem{.glyph = Glyph::Sidebar::newStation,
                                        .title = localizedString("NEW_STATION"),
                                        .action = newStationAction_,
                                        .accessibilityIdentifier = "action.newStation"}});
  // Equal items may still look different, and the data source finds its changes by equality, so it
  // would keep the old cell. Rows that are in both states but look different are collected in
  // their new version, to be reloaded.
  const std::unordered_set<OutlineItem> present(rows.begin(), rows.end());
  for (const auto& old : dataSource_->snapshot().itemIdentifiers(group))
    if (const auto row = present.find(old); row != present.end() && !looksLike(*row, old)) changed.push_back(*row);

  SidebarDataSource::SectionSnapshot snapshot;
  if (showsHeader) {
    const OutlineItem header{group};
    // A heading that isn't in the list yet, such as that of the stations on the Mac before the
    // first one comes, counts as open.
    const auto shown = dataSource_->indexPath(header);
    // While the list is edited, no arrow could open the group.
    const auto wasClosed = shown && dataSource_->isExpanded(*shown) == false && !isEditing();
    snapshot.append({header});
    snapshot.append(rows, header);
    if (!wasClosed) snapshot.expand({header});
  } else {
    snapshot.append(rows);
  }
  snapshot.reloadItems(changed);
  return snapshot;
}

std::optional<OutlineItem> SidebarMenuController::itemAt(const IndexPath& indexPath) const {
  return dataSource_->itemIdentifier(indexPath);
}

std::optional<IndexPath> SidebarMenuController::indexPathOf(const NavigationTab& tab) const {
  const auto item = TabMenu::item(tab, InterfaceMode::sidebar);
  return item ? dataSource_->indexPath({*item}) : std::nullopt;
}

// Choosing a tab.

void SidebarMenuController::select(const NavigationTab& tab) {
  if (tab != Tab::search && searchSuggestionsController_) searchSuggestionsController_->endSearch();
  // Recorded even if the tab has no row yet, as with a station just made; applyTabMenu or
  // willDisplay selects the row once it is there.
  shownTab_ = tab;
  if (!isEditing()) selectRow();  // while the list is edited, rows are selected that the library shows
}

void SidebarMenuController::selectRow() {
  // select() can come before the view is loaded, when dataSource_, which indexPathOf needs,
  // doesn't exist either.
  if (!collectionView_) return;
  if (const auto row = indexPathOf(shownTab_)) {
    collectionView_->selectItem(*row, false, UICollectionView::ScrollPosition::none);
  } else {
    collectionView_->deselectAllItems(false);
  }
}

// A row in a closed group can't be selected, so that is made up for when the row of the shown tab
// comes on screen. During editing it is left alone, since a selection would look like a check.
void SidebarMenuController::willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                                        const IndexPath& indexPath) {
  const auto item = itemAt(indexPath);
  const auto isShownTab = item && item->tabItem() && item->tabItem()->tab == shownTab_;
  if (isShownTab && !isEditing() && !cell->isSelected())  // its group was closed
    view.selectItem(indexPath, false, UICollectionView::ScrollPosition::none);
}

// Selects and stores nothing itself; that follows in select(), once the app shows the tab.
// userInitiated is true for a chosen row and false when applyTabMenu leaves a deleted station.
void SidebarMenuController::change(const NavigationTab& tab, bool userInitiated) {
  runAction(make<TabChangeAction>(tab, std::vector<Ref<Action>>(), userInitiated), strong(this), *collectionView_);
}

bool SidebarMenuController::shouldHighlightItemAt(UICollectionView&, const IndexPath& indexPath) {
  const auto item = itemAt(indexPath);
  // While editing, choosing means checking, so just tabs of the library qualify. Action rows work
  // outside editing, and headings or paths without an item answer false.
  if (const auto* tab = item ? item->tabItem() : nullptr) return !isEditing() || isInLibrary(tab->tab);
  return item && std::holds_alternative<TabMenu::ActionItem>(item->content) && !isEditing();
}

bool SidebarMenuController::shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) {
  if (!shouldHighlightItemAt(view, indexPath)) return false;
  // An action runs here, so that the tab before stays selected.
  const auto item = itemAt(indexPath);
  const auto* row = std::get_if<TabMenu::ActionItem>(&item->content);
  if (row) runAction(row->action, strong(this), view);
  return !row;
}

// UIKit calls this for what the listener selects and not for selectItem(), so selectRow and
// applyTabMenu start no tab change.
void SidebarMenuController::didSelectItemAt(UICollectionView&, const IndexPath& indexPath) {
  const auto item = itemAt(indexPath);
  if (!item || !item->tabItem()) return;
  const auto& tab = item->tabItem()->tab;
  if (isEditing()) return setShown(tab, true);
  change(tab, true);
}

void SidebarMenuController::didDeselectItemAt(UICollectionView&, const IndexPath& indexPath) {
  const auto item = itemAt(indexPath);
  if (isEditing() && item && item->tabItem()) setShown(item->tabItem()->tab, false);
}

bool SidebarMenuController::canFocusItemAt(UICollectionView&, const IndexPath& indexPath) {
  const auto item = itemAt(indexPath);
  // Headings may take the focus though they can't be chosen, so the arrow keys can move through
  // them to the next group.
  return item && !std::holds_alternative<TabMenu::ActionItem>(item->content);
}

// Menus. Their actions are made when they open.

static Ref<UIContextMenuConfiguration> menuOf(std::function<Ref<Action>()> action, Weak<UIResponder> target) {
  return make<UIContextMenuConfiguration>("", nullptr,
                                          [action = std::move(action), target = std::move(target)](const auto&) {
                                            const auto made = action();
                                            return made ? made->createMenu(target) : nullptr;
                                          });
}

SidebarMenuController::Menu SidebarMenuController::contextMenuConfigurationForItemAt(UICollectionView&,
                                                                                     const IndexPath& indexPath,
                                                                                     CGPoint) {
  const auto item = itemAt(indexPath);
  if (!item) return nullptr;
  const auto isStations = item->content == OutlineItem{Group::stations}.content;
  if (isStations && isMac(traitCollection()))
    return menuOf([episodes = episodeController_] { return episodes->stationsAction(); }, weak(this));
  const auto station = item->tabItem() ? item->tabItem()->tab.stationDetail : nullptr;
  if (!station) return nullptr;
  // The station is captured and not its index path, which could stand for another row after a new
  // delivery.
  return menuOf([episodes = episodeController_, station] { return episodes->stationAction(station); }, weak(this));
}

// Compares the click with the lower edge of the last visible row, both in the list's coordinates.
// If that row ends at 300, a click at 300 or higher up gives nothing and one at 301 the stations'
// menu. Without visible rows there is no menu.
SidebarMenuController::Menu SidebarMenuController::contextMenuInteraction(UIContextMenuInteraction&, CGPoint at) {
  auto rows = collectionView_ ? collectionView_->indexPathsForVisibleItems() : std::vector<IndexPath>();
  const auto last = std::ranges::max_element(rows);
  const auto row = last == rows.end() ? std::nullopt : collectionView_->layoutAttributesForItem(*last);
  if (!row || row->frame.maxY() >= collectionView_->convertFrom(at, view().get()).y) return nullptr;
  return menuOf([episodes = episodeController_] { return episodes->stationsAction(); }, weak(this));
}

}
