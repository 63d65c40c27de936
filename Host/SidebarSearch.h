// The search field on top of the sidebar: what is submitted there is searched for on the search page.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/SearchSuggestionsController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace Host {

class SidebarSearchField : public UIControl {  // takes the focus for the bar inside
 public:
  using UIControl::init;
  void init(Ref<UISearchBar> bar);
  bool becomeFirstResponder() override;
  // The field is as large as the bar wants to be, and needs the bar from init() before it is
  // measured.
  CGSize sizeThatFits(CGSize size) const override { return bar_->sizeThatFits(size); }
  void layoutSubviews() override;

 private:
  Ref<UISearchBar> bar_;
};

// Stands between two sides: a search bar calls it as its UISearchBarDelegate, other code through
// SearchSuggestionsController.
class SidebarSearch : public Object, public CorvinaStoreUI::SearchSuggestionsController, public UISearchBarDelegate {
 public:
  void init();
  Ref<UIView> searchFieldView() override { return field_; }
  // Null when no delegate is set or when it has gone, so callers have to check.
  Ref<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate() const override { return delegate_.lock(); }
  void setDelegate(Weak<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate) override;
  Ref<MercatorKit::StoreDataProvider> storeDataProvider() const override { return storeDataProvider_; }
  void setStoreDataProvider(Ref<MercatorKit::StoreDataProvider> provider) override;
  void endSearch() override;
  // The search bar calls this when the term is submitted, not while it is typed.
  void searchBarSearchButtonClicked(UISearchBar& searchBar) override;

 private:
  Ref<UISearchBar> bar_;
  Ref<SidebarSearchField> field_;
  // Held weakly, so that the search does not keep its delegate alive.
  Weak<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate_;
  Ref<MercatorKit::StoreDataProvider> storeDataProvider_;
};

}
