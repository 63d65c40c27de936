/*
 * Sends what is submitted in the search field to the delegate, as a change to the search tab with
 * a search inside, and takes the results away when the field is emptied. The field reports through
 * two control events: primaryActionTriggered leads to search(), editingChanged to textDidChange().
 * Both end in show(), which notes in hasResults_ whether a term was sent last. Emptying by Escape
 * or the clear button takes this path too, while endSearch() resets without telling the delegate.
 */
#include "Host/SidebarSearch.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {

using namespace MercatorKit;

class SidebarSearch::Field : public UITextField {
 public:
  using UITextField::init;
  void init(CGRect frame) override {
    UITextField::init(frame);
    glass_ = make<UIImageView>(UIImage::systemNamed("magnifyingglass"));
    glass_->setTintColor(UIColor::secondaryLabel());
    glass_->setContentMode(ContentMode::center);
    clearButton_ = UIButton::buttonWithType(UIButton::ButtonType::system);
    clearButton_->setImage(UIImage::systemNamed("xmark.circle.fill"), State::normal);
    clearButton_->setTintColor(UIColor::secondaryLabel());
    clearButton_->setAccessibilityLabel(systemText("Clear text"));
    clearButton_->addTarget({this, &Field::startAgain}, Event::touchUpInside);
    addSubview(glass_);
    addSubview(clearButton_);
    // layoutSubviews() decides whether the clear button shows, so an edit has to ask for a layout.
    addTarget({this, &Field::setNeedsLayout}, Event::editingChanged);
    // Uses glass_, so it comes after the views are made.
    followTextSize();
  }
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    UITextField::traitCollectionDidChange(previous);
    followTextSize();
  }
  void layoutSubviews() override {
    UITextField::layoutSubviews();
    const auto side = bounds().height();
    glass_->setFrame(leadingRect({0, 0, side, side}, *this));
    clearButton_->setFrame(leadingRect({bounds().width() - side, 0, side, side}, *this));
    clearButton_->setHidden(text().value_or("").empty());
  }
  std::vector<UIKeyCommand> keyCommands() override { return {{UIKeyCommand::inputEscape, 0, {this, &Field::cancel}}}; }
  // Sends no editingChanged, so that endSearch() stays silent; cancel() adds it.
  void clear() {
    setText("");
    setNeedsLayout();
    resignFirstResponder();
  }

 protected:
  CGRect textArea() const override {
    const auto [width, height] = bounds().size;
    // Leaves a square at both ends: a field of 200 by 30 has its text from 30 to 170. A field
    // narrower than two squares gets a width of 0.
    return leadingRect({height, 0, std::max<CGFloat>(width - 2 * height, 0), height}, *this);
  }

 private:
  void followTextSize() {  // as the rows
    setFont(UIFont::preferredFont(UIFontTextStyle::body, traitCollection()));
    glass_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration::withFont(font()));
  }
  void cancel() {
    clear();
    // Goes out once the text is empty, as textDidChange() looks for that.
    sendActions(Event::editingChanged);
  }
  void startAgain() {
    cancel();
    // cancel() gave up the focus, and here typing is to go on.
    becomeFirstResponder();
  }

  Ref<UIImageView> glass_;
  Ref<UIButton> clearButton_;
};

void SidebarSearch::init() {
  field_ = make<Field>();
  field_->setPlaceholder(localizedString("TAB_SEARCH"));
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
  // Before a search there are no results to take away, so emptying the field sends nothing.
  if (hasResults_ && field_->text().value_or("").empty()) show("");
}

void SidebarSearch::show(const std::string& term) {
  const auto delegate = delegate_.lock();
  // Without a delegate hasResults_ keeps its value, as nothing is sent.
  if (!delegate) return;
  hasResults_ = !term.empty();
  const auto search = make<SearchAction>();
  search->setTerm(term);
  const std::vector<Ref<Action>> actions = {search};
  delegate->handleSuggestionAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::search), actions));
}

}
