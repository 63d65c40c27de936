// What the listener changes in the sidebar: which places of the library it shows, their order, and the stations.
#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"
#include "CorvinaStoreUI/Navigation/TabbedInterfaceController.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

using Group = TabMenu::Group;

void SidebarMenuController::setEditing(bool editing, bool animated) {
  // Read before the base class stores the new value, or the comparison below would find no change.
  const auto wasEditing = isEditing();
  UIViewController::setEditing(editing, animated);
  if (editing == wasEditing) return;
  if (collectionView_) collectionView_->setEditing(editing);
  // The choice is saved first, then a page that was just hidden is left, and only at the end do
  // the rows change.
  if (!editing) {
    if (!libraryItems_.empty()) makeMenuProvider()->save(libraryItems_);  // none: the menu hasn't come yet
    leaveHiddenTab();
  }
  isEditingSidebar_.set(editing);  // brings the hidden rows, or takes them away
}

// Changes only the list in memory; setEditing writes it out when editing ends.
void SidebarMenuController::setShown(const NavigationTab& tab, bool isShown) {
  for (auto& item : libraryItems_)
    if (item.tab == tab) item.isShown = isShown;
}

void SidebarMenuController::leaveHiddenTab() {
  const auto pages = as<TabbedInterfaceController>(splitViewController());
  const auto stack = pages ? pages->selectedNavigationController() : nullptr;
  const auto page = stack ? as<NavigationTabIdentifiable>(stack->topViewController()) : nullptr;
  const auto tab = page ? page->navigationTabIdentifier() : std::nullopt;
  // A page without an identifier gives an empty tab, which equals no item's, so the search ends at
  // end() and the page stays. The same holds for a tab outside the library.
  const auto item = std::ranges::find(libraryItems_, tab, &TabMenu::Item::tab);
  if (item == libraryItems_.end() || item->isShown) return;
  // Takes the first item still shown, in list order. If the open place was hidden and the next two
  // are shown, the first of those two opens; if all are hidden, the listen tab does.
  const auto shown = std::ranges::find(libraryItems_, true, &TabMenu::Item::isShown);
  change(shown == libraryItems_.end() ? NavigationTab::Kind::listen : shown->tab, false);
}

// Order.

IndexPath SidebarMenuController::targetIndexPathForMove(UICollectionView&, const IndexPath& from,
                                                        const IndexPath& proposed) {
  const auto item = itemAt(proposed);
  // Returning the old path sends the row back to where it was. That happens over a row without a
  // tab item, past the known rows, or in another section, so a station can't be dropped into the
  // library.
  return item && item->tabItem() && proposed.section() == from.section() ? proposed : from;
}

void SidebarMenuController::didReorder(const SidebarDataSource::Transaction& transaction) {
  for (const auto& section : transaction.sectionTransactions) {
    // The transaction may list sections in which nothing moved; they need neither saving nor a
    // request.
    if (section.difference.empty()) continue;
    Items items;
    // Takes the order after the move, leaving out rows that stand for no tab.
    for (const auto& row : section.finalSnapshot.items())
      if (row.tabItem()) items.push_back(*row.tabItem());

    if (section.sectionIdentifier == Group::library) {
      // The rows alone can't replace the list, since hidden items have no row outside editing;
      // arranged therefore gets both.
      libraryItems_ = arranged(libraryItems_, items);
      if (isMac(traitCollection())) makeMenuProvider()->save(libraryItems_);  // there is no end of editing there
    } else if (section.sectionIdentifier == Group::stations) {
      std::vector<std::string> stations;
      // Only stations with details have an identifier to send. If none is left, no request is
      // made.
      for (const auto& item : items)
        if (item.tab.stationDetail) stations.push_back(item.tab.stationDetail->uuid());
      if (!stations.empty()) libraryActionController_->reorderStations(stations);
    }
  }
}

// Stations.

UISwipeActionsConfiguration SidebarMenuController::swipeActionsAt(const IndexPath& indexPath) {
  // Rows that aren't stations, and paths without a row, get an empty configuration and so no swipe
  // actions.
  const auto item = itemAt(indexPath);
  const auto isStation = item && item->tabItem() && item->tabItem()->tab.kind == NavigationTab::Kind::station;
  return isStation ? deleteSwipeActions(*item) : UISwipeActionsConfiguration();
}

UISwipeActionsConfiguration SidebarMenuController::deleteSwipeActions(const OutlineItem& item) {
  const auto station = item.tabItem() ? item.tabItem()->tab.stationDetail : nullptr;
  // Captures the station rather than the index path, so the right one is deleted even if the rows
  // have moved in the meantime.
  const auto remove = weakly(this, [station](SidebarMenuController& self) {
    if (station) self.libraryActionController_->deleteStation(station->uuid());
  });
  return {{{.style = UIContextualAction::Style::destructive,
            .title = localizedString("STATION_SWIPE_TO_DELETE_TITLE"),
            .handler = remove}}};
}

Ref<Action> SidebarMenuController::makeNewStationAction() {
  const auto action = make<TextFieldAction>();
  action->setTitle(localizedString("NEW_STATION"));
  action->setOkButtonTitle(localizedString("SAVE_STATION"));
  action->setTextFieldPlaceholder(localizedString("NEW_STATION_TITLE_PLACEHOLDER"));
  action->setCancelable(true);
  action->setAsksForName(true);
  action->setOkClosure(weakly(this, &SidebarMenuController::createStation));
  // Cancelling leads back to the tab that is shown. shownTab_ is read at that moment, not when the
  // action is made.
  action->setCancelClosure(
      weakly(this, [](SidebarMenuController& self) -> Ref<Action> { return make<TabChangeAction>(self.shownTab_); }));
  return action;
}

Ref<Action> SidebarMenuController::createStation(const std::optional<std::string>& title) {
  // A missing and an empty title are treated alike: no station is made and no action follows. The
  // title is dereferenced only after this test has shown that it holds text.
  const auto station = title.value_or("").empty() ? nullptr : libraryActionController_->createStation(*title);
  if (!station) return nullptr;
  const auto settings = make<FlowAction>(FlowPage::stationSettings, station);
  settings->setTitle(localizedString("STATION_SETTINGS"));
  // The settings travel inside the tab change instead of being returned alone, which ties them to
  // the new station's tab.
  return make<TabChangeAction>(NavigationTab(NavigationTab::Kind::station, station),
                               std::vector<Ref<Action>>{settings});
}

}
