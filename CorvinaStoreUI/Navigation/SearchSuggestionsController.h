// What the sidebar and the app that starts it agree on for the search field: the app brings the field and what is
// suggested below it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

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

class SearchSuggestionsController {  // the host's
 public:
  virtual ~SearchSuggestionsController() = default;
  virtual Ref<UIView> searchFieldView() = 0;  // takes the focus itself if it is a UIControl
  virtual Ref<SearchSuggestionsControllerDelegate> delegate() const = 0;
  virtual void setDelegate(Weak<SearchSuggestionsControllerDelegate> delegate) = 0;
  virtual Ref<StoreDataProvider> storeDataProvider() const = 0;
  virtual void setStoreDataProvider(Ref<StoreDataProvider> provider) = 0;
  virtual void endSearch() = 0;  // another tab shows
};

class SearchFieldProvider {
 public:
  virtual ~SearchFieldProvider() = default;
  virtual void makeSearchFieldFirstResponder() = 0;
};

}
