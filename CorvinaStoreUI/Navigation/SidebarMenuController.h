// The list beside the pages: the places of the store, the listener's library and stations, on the Mac below a search
// field. The listener chooses and orders there what the library shows.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/SearchSuggestionsController.h"
#include "CorvinaStoreUI/Navigation/SidebarRows.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UISwipeActionsConfiguration.h"

namespace CorvinaKit {

class UICollectionViewLayout;

namespace MercatorKit {
class EpisodeControllerProtocol;
class LibraryActionControllerProtocol;
}

namespace CorvinaStoreUI {

class SidebarMenuController : public UIViewController,
                              public UICollectionViewDelegate,
                              public UIContextMenuInteractionDelegate,
                              public SearchSuggestionsControllerDelegate,
                              public SearchFieldProvider {
 public:
  void init(Ref<BaseObjectGraph> graph);
  const Ref<SearchSuggestionsController>& searchSuggestionsController() const { return searchSuggestionsController_; }
  void setSearchSuggestionsController(Ref<SearchSuggestionsController> controller);
  const Ref<UICollectionView>& collectionView() const { return collectionView_; }  // null until the view is loaded
  void select(const NavigationTab& tab);  // called when the app shows this tab; its row may come later

  void handleSuggestionAction(Ref<Action> action) override;
  void makeSearchFieldFirstResponder() override;
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  void setEditing(bool editing, bool animated) override;

  bool shouldHighlightItemAt(UICollectionView& view, const IndexPath& indexPath) override;  // headings can't be chosen
  bool shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void didSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void didDeselectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  bool canFocusItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& indexPath) override;
  IndexPath targetIndexPathForMove(UICollectionView& view, const IndexPath& from, const IndexPath& proposed) override;
  Menu contextMenuConfigurationForItemAt(UICollectionView& view, const IndexPath& indexPath, CGPoint point) override;
  Menu contextMenuInteraction(UIContextMenuInteraction& interaction, CGPoint at) override;  // below the last row

 private:
  using Items = std::vector<TabMenu::Item>;
  void configureBar();
  void configureCollectionView();
  Ref<UICollectionViewLayout> makeLayout();
  Ref<TabMenuProvider> makeMenuProvider() const;

  // What the list shows.
  void bindTabMenu();
  void applyTabMenu(const std::vector<TabMenu::Section>& sections);
  SidebarDataSource::SectionSnapshot makeSectionSnapshot(TabMenu::Group group, const Items& items, bool showsHeader);
  std::optional<OutlineItem> itemAt(const IndexPath& indexPath) const;
  std::optional<IndexPath> indexPathOf(const NavigationTab& tab) const;
  void selectRow();  // of the tab that the app shows
  void change(const NavigationTab& tab, bool userInitiated);

  // What the listener changes.
  void setShown(const NavigationTab& tab, bool isShown);
  void didReorder(const SidebarDataSource::Transaction& transaction);
  void leaveHiddenTab();
  UISwipeActionsConfiguration swipeActionsAt(const IndexPath& indexPath);
  UISwipeActionsConfiguration deleteSwipeActions(const OutlineItem& item);
  Ref<Action> makeNewStationAction();
  Ref<Action> createStation(const std::optional<std::string>& title);  // answers what opens its settings

  Ref<BaseObjectGraph> graph_;
  Ref<StoreDataProvider> storeDataProvider_;
  Ref<LibraryActionControllerProtocol> libraryActionController_;
  Ref<EpisodeControllerProtocol> episodeController_;
  Ref<SearchSuggestionsController> searchSuggestionsController_;
  Ref<UICollectionView> collectionView_;
  Ref<SidebarDataSource> dataSource_;
  Ref<Action> newStationAction_;
  NavigationTab shownTab_ = NavigationTab::Kind::listen;  // the tab that the app shows, whether or not it has a row
  Items libraryItems_;  // with the hidden ones, in the listener's order
  Combine::Published<bool> isEditingSidebar_{false};
  Combine::AnyCancellable tabMenu_, departureSubscription_;
  bool animatesChanges_ = false;
  double previousWidth_ = 0;
};

}

}
