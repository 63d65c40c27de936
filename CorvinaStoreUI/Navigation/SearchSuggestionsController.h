// What the sidebar asks of its search field. An app that suggests something below it brings one of its own; else it is
// a SidebarSearch.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

namespace MercatorKit {
class Action;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class SearchSuggestionsControllerDelegate {
 public:
  virtual ~SearchSuggestionsControllerDelegate() = default;
  virtual void handleSuggestionAction(Ref<Action> action) = 0;
};

class SearchSuggestionsController {
 public:
  virtual ~SearchSuggestionsController() = default;
  virtual Ref<UIView> searchFieldView() = 0;  // takes the focus itself if it is a UIControl
  virtual Ref<SearchSuggestionsControllerDelegate> delegate() const = 0;
  virtual void setDelegate(Weak<SearchSuggestionsControllerDelegate> delegate) = 0;
  virtual Ref<StoreDataProvider> storeDataProvider() const = 0;
  virtual void setStoreDataProvider(Ref<StoreDataProvider> provider) = 0;
  virtual void endSearch() = 0;  // another tab shows, or the listener has left
};

class SearchFieldProvider {
 public:
  virtual ~SearchFieldProvider() = default;
  virtual void makeSearchFieldFirstResponder() = 0;
};

}

}
