#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"

namespace CorvinaKit {

class UINavigationItem;
class UISearchController;
class UISegmentedControl;

namespace CorvinaStoreUI {

class MultiViewHostingPalette;

// Puts a search field into a navigation bar, and keeps it and the choice of where to search in step with the presenter.
// On the Mac the field is in the sidebar, and only the choice stands there.
class SearchExtensionHelper : public Object, public UISearchBarDelegate {
 public:
  void init(Ref<SearchExtension> searchExtension, UINavigationItem& navigationItem);
  const Ref<UISearchController>& searchController() const { return searchController_; }
  const Ref<UISegmentedControl>& scopeBar() const { return scopeBar_; }  // on the Mac and with newSearchResults

  bool searchBarShouldBeginEditing(UISearchBar& searchBar) override;
  void searchBarTextDidEndEditing(UISearchBar& searchBar) override;
  void searchBarTextDidChange(UISearchBar& searchBar, const std::string& text) override;
  void searchBarSelectedScopeButtonIndexDidChange(UISearchBar& searchBar, int index) override;
  void searchBarSearchButtonClicked(UISearchBar& searchBar) override;
  void searchBarCancelButtonClicked(UISearchBar& searchBar) override;

 private:
  using Term = SearchExtensionTerm;
  using Scope = SearchExtensionScope;
  void offerScopes(UINavigationItem& navigationItem);
  void update(const std::string& text, Term::Kind kind);
  void select(int scope);
  void scopeBarDidChange();
  void show(const std::optional<Term>& term);
  void show(const std::optional<Scope>& scope);
  void showScopeControl(bool isHidden);
  void showPlaceholder();

  Ref<SearchExtension> extension_;
  Ref<UISearchController> searchController_;
  Ref<UISegmentedControl> scopeBar_;
  Ref<MultiViewHostingPalette> palette_;  // that holds it, if it does
  std::vector<Combine::AnyCancellable> subscriptions_;
};

}

}
