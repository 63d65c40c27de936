/*
 * Turns what is typed into the sidebar's field into a change to the search tab, with a search
 * action to follow. Submitting the field leads to search, and each edit leads to textDidChange;
 * both go through show, which hands the action to the delegate. hasResults_ remembers whether a
 * term was last shown, and so decides whether emptying the field has to navigate. init must run
 * first, since the other methods use the field unchecked.
 */
#include "CorvinaStoreUI/Navigation/SidebarSearch.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/SearchField.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"

namespace CorvinaKit::CorvinaStoreUI {

class SidebarSearch::Field : public SearchField {  // its text is as large as that of the rows
 public:
  using SearchField::init;
  void init(CGRect frame) override {
    SearchField::init(frame);
    clearButton()->setTintColor(UIColor::secondaryLabel());
    followTextSize();
  }
  // The font is resolved for the traits of the moment, so it has to be fetched again when they
  // change.
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    SearchField::traitCollectionDidChange(previous);
    followTextSize();
  }
  std::vector<UIKeyCommand> keyCommands() override { return {{UIKeyCommand::inputEscape, 0, {this, &Field::cancel}}}; }
  // Setting text in code doesn't send editingChanged in UIKit, so it is sent by hand, and only
  // after the text is empty, because textDidChange reads the field.
  void cancel() {
    setText("");
    resignFirstResponder();
    sendActions(Event::editingChanged);
  }
  bool handle(const KeyPress& press) override {
    return isForPage ? SearchField::handle(press) : UITextField::handle(press);
  }
  bool isForPage = false;  // the one beside it is that of the search

 private:
  void followTextSize() { setFont(UIFont::preferredFont(UIFontTextStyle::body, traitCollection())); }
};

void SidebarSearch::init() {
  field_ = make<Field>();
  field_->setPlaceholder(localizedString("TAB_SEARCH"));
  field_->setBorderStyle(UITextField::BorderStyle::bezel);
  field_->addTarget({this, &SidebarSearch::search}, UIControl::Event::primaryActionTriggered);
  field_->addTarget({this, &SidebarSearch::textDidChange}, UIControl::Event::editingChanged);
}

Ref<UIView> SidebarSearch::searchFieldView() { return field_; }
void SidebarSearch::setDelegate(Weak<SearchSuggestionsControllerDelegate> delegate) { delegate_ = std::move(delegate); }
void SidebarSearch::setStoreDataProvider(Ref<StoreDataProvider> provider) { storeDataProvider_ = std::move(provider); }

void SidebarSearch::endSearch() {
  // Must be cleared before cancel, whose event reaches textDidChange: with hasResults_ still true,
  // ending a search would show the search page again.
  hasResults_ = field_->isForPage = false;
  field_->cancel();
}

void SidebarSearch::search() {
  if (const auto term = field_->text().value_or(""); !term.empty()) show(term);
}

void SidebarSearch::textDidChange() {  // without a term, the results go
  // After "jazz" was submitted, cutting it to "ja" changes nothing; deleting the rest calls show
  // with an empty term, which clears hasResults_, so this happens once per search.
  if (hasResults_ && field_->text().value_or("").empty()) show("");
}

void SidebarSearch::show(const std::string& term) {
  const auto delegate = delegate_.lock();
  // Without a delegate nothing is marked as shown, so the flags keep matching the page.
  if (!delegate) return;
  field_->isForPage = true;
  hasResults_ = !term.empty();
  const auto search = make<SearchAction>();
  search->setTerm(term);
  const std::vector<Ref<Action>> actions = {search};
  delegate->handleSuggestionAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::search), actions));
}

}
