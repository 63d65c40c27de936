// The search field on top of the sidebar: what is submitted there is searched for on the search page.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/SearchSuggestionsController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class SidebarSearch : public Object, public SearchSuggestionsController {
 public:
  void init();
  Ref<UIView> searchFieldView() override;
  Ref<SearchSuggestionsControllerDelegate> delegate() const override { return delegate_.lock(); }
  void setDelegate(Weak<SearchSuggestionsControllerDelegate> delegate) override;
  Ref<StoreDataProvider> storeDataProvider() const override { return storeDataProvider_; }
  void setStoreDataProvider(Ref<StoreDataProvider> provider) override;
  void endSearch() override;

 private:
  class Field;
  void search();
  void textDidChange();
  void show(const std::string& term);  // without one, what can be found

  Ref<Field> field_;
  bool hasResults_ = false;
  Weak<SearchSuggestionsControllerDelegate> delegate_;
  Ref<StoreDataProvider> storeDataProvider_;
};

}
