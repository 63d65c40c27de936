#include "Host/SidebarSearch.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"

namespace Host {

using namespace MercatorKit;

void SidebarSearchField::init(Ref<UISearchBar> bar) {
  bar_ = std::move(bar);
  UIControl::init();
  addSubview(bar_);
}
bool SidebarSearchField::becomeFirstResponder() { return bar_->searchTextField()->becomeFirstResponder(); }
void SidebarSearchField::layoutSubviews() {
  UIControl::layoutSubviews();
  bar_->setFrame(bounds());
}

void SidebarSearch::init() {
  bar_ = make<UISearchBar>();
  bar_->setPlaceholder(localizedString("SEARCH_SCOPE_STORE"));
  bar_->setDelegate(weak(this));
  field_ = make<SidebarSearchField>(bar_);
}

void SidebarSearch::setDelegate(Weak<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate) {
  delegate_ = std::move(delegate);
}
void SidebarSearch::setStoreDataProvider(Ref<StoreDataProvider> provider) { storeDataProvider_ = std::move(provider); }

void SidebarSearch::endSearch() {
  bar_->setText("");
  bar_->searchTextField()->resignFirstResponder();
}

void SidebarSearch::searchBarSearchButtonClicked(UISearchBar& searchBar) {
  const auto delegate = delegate_.lock();
  if (searchBar.text().empty() || !delegate) return;
  const auto search = make<SearchAction>();
  search->setTerm(searchBar.text());
  const std::vector<Ref<Action>> actions = {search};
  delegate->handleSuggestionAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::search), actions));
}

}
