#include "Host/SidebarSearch.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace Host {

using namespace MercatorKit;

class SidebarSearch::Field : public UITextField {
 public:
  std::vector<UIKeyCommand> keyCommands() override { return {{UIKeyCommand::inputEscape, 0, {this, &Field::clear}}}; }
  void clear() {
    setText("");
    resignFirstResponder();
  }
};

void SidebarSearch::init() {
  field_ = make<Field>();
  field_->setPlaceholder(localizedString("SEARCH_SCOPE_STORE"));
  field_->setBorderStyle(UITextField::BorderStyle::bezel);
  field_->addTarget({this, &SidebarSearch::search}, UIControl::Event::primaryActionTriggered);
}

Ref<UIView> SidebarSearch::searchFieldView() { return field_; }
void SidebarSearch::setDelegate(Weak<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate) {
  delegate_ = std::move(delegate);
}
void SidebarSearch::setStoreDataProvider(Ref<StoreDataProvider> provider) { storeDataProvider_ = std::move(provider); }

void SidebarSearch::endSearch() { field_->clear(); }

void SidebarSearch::search() {
  const auto term = field_->text().value_or("");
  const auto delegate = delegate_.lock();
  if (term.empty() || !delegate) return;
  const auto search = make<SearchAction>();
  search->setTerm(term);
  const std::vector<Ref<Action>> actions = {search};
  delegate->handleSuggestionAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::search), actions));
}

}
