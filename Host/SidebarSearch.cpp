#include "Host/SidebarSearch.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace Host {

using namespace MercatorKit;

class SidebarSearch::Field : public UITextField {
 public:
  using UITextField::init;
  void init(CGRect frame) override {
    UITextField::init(frame);
    followTextSize();
  }
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    UITextField::traitCollectionDidChange(previous);
    followTextSize();
  }
  std::vector<UIKeyCommand> keyCommands() override { return {{UIKeyCommand::inputEscape, 0, {this, &Field::cancel}}}; }
  void clear() {
    setText("");
    resignFirstResponder();
  }
  void cancel() {
    clear();
    sendActions(UIControl::Event::editingChanged);
  }

 private:
  void followTextSize() { setFont(UIFont::preferredFont(UIFontTextStyle::body, traitCollection())); }  // as the rows
};

void SidebarSearch::init() {
  field_ = make<Field>();
  field_->setPlaceholder(localizedString("SEARCH_SCOPE_STORE"));
  field_->setBorderStyle(UITextField::BorderStyle::bezel);
  field_->addTarget({this, &SidebarSearch::search}, UIControl::Event::primaryActionTriggered);
  field_->addTarget({this, &SidebarSearch::textDidChange}, UIControl::Event::editingChanged);
}

Ref<UIView> SidebarSearch::searchFieldView() { return field_; }
void SidebarSearch::setDelegate(Weak<CorvinaStoreUI::SearchSuggestionsControllerDelegate> delegate) {
  delegate_ = std::move(delegate);
}
void SidebarSearch::setStoreDataProvider(Ref<StoreDataProvider> provider) { storeDataProvider_ = std::move(provider); }

void SidebarSearch::endSearch() {
  hasResults_ = false;
  field_->clear();
}

void SidebarSearch::search() {
  if (const auto term = field_->text().value_or(""); !term.empty()) show(term);
}

void SidebarSearch::textDidChange() {  // without a term, the results go
  if (hasResults_ && field_->text().value_or("").empty()) show("");
}

void SidebarSearch::show(const std::string& term) {
  const auto delegate = delegate_.lock();
  if (!delegate) return;
  hasResults_ = !term.empty();
  const auto search = make<SearchAction>();
  search->setTerm(term);
  const std::vector<Ref<Action>> actions = {search};
  delegate->handleSuggestionAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::search), actions));
}

}
