/*
 * Shows a search field with a Cancel button and an optional row of scopes, and passes what the
 * user does to a delegate and to the search controller. Focus in the field makes the controller
 * active, and the controller answers through searchControllerDidChange, which leads to update.
 * There the button, the scope row and the wanted height are brought in line with the controller's
 * state. Whether a search is active is not stored here but asked of the controller each time;
 * without one the bar counts as inactive.
 */
#include "Platform/UIKit/Controllers/UISearchBar.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/SearchField.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"

namespace CorvinaKit {

bool UISearchBarDelegate::searchBarShouldBeginEditing(UISearchBar&) { return true; }
void UISearchBarDelegate::searchBarTextDidChange(UISearchBar&, const std::string&) {}
void UISearchBarDelegate::searchBarSearchButtonClicked(UISearchBar&) {}
void UISearchBarDelegate::searchBarCancelButtonClicked(UISearchBar&) {}
void UISearchBarDelegate::searchBarTextDidEndEditing(UISearchBar&) {}
void UISearchBarDelegate::searchBarSelectedScopeButtonIndexDidChange(UISearchBar&, int) {}

namespace {
constexpr CGFloat fieldRow = 52, scopeRow = 44, fieldHeight = 36, scopeHeight = 32, roundness = 10;
constexpr CGFloat fieldGap = 12, searchTextSize = 17;
constexpr double buttonFadeDuration = 0.25;
}

void UISearchBar::init(CGRect frame) {
  UIView::init(frame);
  // The Cancel button waits outside the bounds while no search is active, so it must be cut off
  // there.
  setClipsToBounds(true);
  setPreservesSuperviewLayoutMargins(true);

  capsule_ = make<UIView>();
  capsule_->setBackgroundColor(UIColor::tertiarySystemFill());
  capsule_->setCornerRadius(roundness, CGCornerCurve::continuous);
  capsule_->setClipsToBounds(true);
  field_ = make<SearchField>();
  field_->setFont(UIFont::systemFont(searchTextSize));
  field_->setAccessibilityLabel(systemText("Search"));  // the placeholder only says where
  field_->setReturnKeyType(UIReturnKeyType::done);
  field_->setDelegate(weak<UITextFieldDelegate>(this));
  field_->addTarget({this, &UISearchBar::textDidChange}, UIControl::Event::editingChanged);
  field_->addTarget({this, &UISearchBar::searchButtonClicked}, UIControl::Event::primaryActionTriggered);
  capsule_->addSubview(field_);

  auto look = UIButtonConfiguration::plain();
  look.title = systemText("Cancel");
  look.contentInsets = {};
  look.titleTextAttributesTransformer = [](auto& style) { style.font = UIFont::systemFont(searchTextSize); };
  cancelButton_ = make<UIButton>(look);
  cancelButton_->setHitTestInsets({-8, -8, -8, -8});
  cancelButton_->addTarget({this, &UISearchBar::cancel}, UIControl::Event::touchUpInside);
  // No search is active yet; update makes the button visible later.
  cancelButton_->setAlpha(0);
  addSubview(capsule_);
  addSubview(cancelButton_);
}

// What the user does

bool UISearchBar::textFieldShouldBeginEditing(UITextField&) {
  // Without a delegate, editing is allowed.
  auto delegate = this->delegate();
  return !delegate || delegate->searchBarShouldBeginEditing(*this);
}
void UISearchBar::textFieldDidBeginEditing(UITextField&) {
  // setActive asks for the focus in turn, but returns early when the state is unchanged, so the
  // two don't call each other forever.
  if (auto controller = controller_.lock()) controller->setActive(true);
}
void UISearchBar::textFieldDidEndEditing(UITextField&) {
  // The controller is left active here: losing the focus alone doesn't end a search.
  if (auto delegate = this->delegate()) delegate->searchBarTextDidEndEditing(*this);
}
void UISearchBar::textDidChange() {
  if (auto delegate = this->delegate()) delegate->searchBarTextDidChange(*this, text());
}
void UISearchBar::searchButtonClicked() {
  if (auto delegate = this->delegate()) delegate->searchBarSearchButtonClicked(*this);
}
void UISearchBar::cancel() {
  // The delegate comes first because deactivating clears the text, which it may still want to
  // read.
  if (auto delegate = this->delegate()) delegate->searchBarCancelButtonClicked(*this);
  if (auto controller = controller_.lock()) controller->setActive(false);
}
void UISearchBar::scopeDidChange() {
  // Only the scope bar calls this, so there is one to ask.
  selectedScope_ = scopeBar_->selectedSegmentIndex();
  if (auto delegate = this->delegate()) delegate->searchBarSelectedScopeButtonIndexDidChange(*this, selectedScope_);
}

// What it shows

bool UISearchBar::isActive() const {
  auto controller = controller_.lock();
  return controller && controller->isActive();
}
bool UISearchBar::wantsScopeBar() const {
  auto controller = controller_.lock();
  bool isAutomatic =
      controller && controller->scopeBarActivation() == UISearchController::ScopeBarActivation::automatic;
  // Titles are needed in either case. The row then shows if it was asked for, or by itself during
  // a search if the controller's activation is automatic.
  return !scopeTitles_.empty() && (showsScopeBar_ || (isAutomatic && isActive()));
}

void UISearchBar::setSearchController(Weak<UISearchController> controller) { controller_ = std::move(controller); }
void UISearchBar::searchControllerDidChange(bool animated) { update(animated); }

void UISearchBar::update(bool animated) {
  auto change = [this] {
    cancelButton_->setAlpha(isActive() ? 1 : 0);
    setNeedsLayout();
    const bool wantsScopeBar = this->wantsScopeBar();
    // The flag is stored before the size is invalidated, since intrinsicContentSize reads it. The
    // size is only invalidated if the row really came or went.
    if (std::exchange(hasScopeBar_, wantsScopeBar) != wantsScopeBar) invalidateIntrinsicContentSize();
    if (scopeBar_) scopeBar_->setAlpha(hasScopeBar_ ? 1 : 0);
    // Layout has to happen inside the change so that the new frames are animated along with the
    // alpha. Without a window it can wait for the next pass.
    if (window()) layoutIfNeeded();
  };
  if (animated && window()) {
    animate(buttonFadeDuration, change);
  } else {
    change();
  }
}

CGSize UISearchBar::intrinsicContentSize() const {
  // The height is 52 without scopes and 52 + 44 = 96 with them.
  return {noIntrinsicMetric, fieldRow + (hasScopeBar_ ? scopeRow : 0)};
}
CGSize UISearchBar::sizeThatFits(CGSize size) const { return {size.width, intrinsicContentSize().height}; }

void UISearchBar::layoutSubviews() {
  UIView::layoutSubviews();
  auto margins = directionalLayoutMargins();
  auto width = std::max<CGFloat>(bounds().width() - margins.leading - margins.trailing, 0);
  // The scope row keeps its full height, and the field's row takes what is left. A bar squeezed to
  // 86 with scopes leaves 42 for the field, and one below 44 leaves 0.
  auto rowOfField = std::max<CGFloat>(bounds().height() - (hasScopeBar_ ? scopeRow : 0), 0);
  auto cancel = cancelButton_->sizeThatFits({});
  auto capsuleWidth = std::max<CGFloat>(width - (isActive() ? cancel.width + fieldGap : 0), 0);
  // The 16 points of space around the capsule are kept until it has shrunk to nothing. A row of 52
  // gives a height of 36 and a top of 8; a row of 34 gives 18 and again 8; from 16 down the height
  // is 0.
  auto height = std::clamp<CGFloat>(rowOfField - (fieldRow - fieldHeight), 0, fieldHeight);
  auto top = (std::min(rowOfField, fieldRow) - height) / 2;

  capsule_->setFrame(leadingRect({margins.leading, top, capsuleWidth, height}, *this));
  // The text keeps its size and fades.
  field_->setFrame({0, (height - fieldHeight) / 2, capsuleWidth, fieldHeight});
  // The text is gone before the capsule is: alpha is 1 at the full height of 36, 0.5 at 27 and 0
  // from 18 down.
  field_->setAlpha(std::clamp<CGFloat>(2 * height / fieldHeight - 1, 0, 1));
  // Away, it waits beyond the edge from which it comes in.
  auto cancelStart = margins.leading + (isActive() ? width - cancel.width : width + margins.trailing);
  // The button is centred on the capsule, so it moves along when the bar is squeezed.
  cancelButton_->setFrame(
      leadingRect({cancelStart, top + (height - cancel.height) / 2, cancel.width, cancel.height}, *this));
  // The scopes sit 4 points above the middle of their row: at a bar height of 96 they reach from
  // 54 to 86.
  if (scopeBar_)
    scopeBar_->setFrame(
        leadingRect({margins.leading, rowOfField + (scopeRow - scopeHeight) / 2 - 4, width, scopeHeight}, *this));
}

// Properties

Ref<UISearchBarDelegate> UISearchBar::delegate() const { return delegate_.lock(); }
void UISearchBar::setDelegate(Weak<UISearchBarDelegate> delegate) { delegate_ = std::move(delegate); }
std::string UISearchBar::text() const { return field_->text().value_or(""); }
void UISearchBar::setText(std::string text) { field_->setText(std::move(text)); }
std::optional<std::string> UISearchBar::placeholder() const { return field_->placeholder(); }
void UISearchBar::setPlaceholder(std::optional<std::string> placeholder) {
  field_->setPlaceholder(std::move(placeholder));
}
Ref<UITextField> UISearchBar::searchTextField() const { return field_; }

void UISearchBar::setScopeButtonTitles(std::vector<std::string> titles) {
  // Equal titles keep the present control instead of building a new one.
  if (titles == scopeTitles_) return;
  scopeTitles_ = std::move(titles);
  if (scopeBar_) scopeBar_->removeFromSuperview();
  scopeBar_ = scopeTitles_.empty() ? nullptr : make<UISegmentedControl>(scopeTitles_);
  if (scopeBar_) {
    // The selection is kept in the bar, so it outlives the control and can be set before there are
    // titles.
    scopeBar_->setSelectedSegmentIndex(selectedScope_);
    scopeBar_->addTarget({this, &UISearchBar::scopeDidChange}, UIControl::Event::valueChanged);
    addSubview(scopeBar_);
  }
  // The new control needs its alpha and place, and the bar's height may have changed.
  update(false);
}
int UISearchBar::selectedScopeButtonIndex() const { return selectedScope_; }
// A selection made by code isn't reported to the delegate; only one made by the user is.
void UISearchBar::setSelectedScopeButtonIndex(int index) {
  selectedScope_ = index;
  if (scopeBar_) scopeBar_->setSelectedSegmentIndex(index);
}
void UISearchBar::setShowsScopeBar(bool shows, bool animated) {
  showsScopeBar_ = shows;
  update(animated);
}

}
