/*
 * Asks a question as an alert or an action sheet and runs the handler of the chosen action once it
 * has gone. Changes to actions pass through actionsDidChange, which does nothing until loadView
 * has made the view and then calls it itself. Buttons, Return and a cancel that finds a suitable
 * action all meet in tap, which accepts one answer per showing. viewWillAppear opens it for an
 * answer, and viewDidDisappear drops the handlers left over.
 */
#include "Platform/UIKit/Controllers/UIAlertController.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Controllers/AlertPresentationController.h"
#include "Platform/UIKit/Controllers/AlertView.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit {

void UIAlertAction::init(std::optional<std::string> title, UIAlertActionStyle style, Block handler) {
  title_ = std::move(title);
  style_ = style;
  handler_ = std::move(handler);
}
std::optional<std::string> UIAlertAction::title() const { return title_; }
UIAlertActionStyle UIAlertAction::style() const { return style_; }
bool UIAlertAction::isEnabled() const { return isEnabled_; }
void UIAlertAction::setEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  if (didChange_) didChange_();
}
bool UIAlertAction::isChecked() const { return isChecked_; }
void UIAlertAction::setChecked(bool isChecked) {
  isChecked_ = isChecked;
  if (didChange_) didChange_();
}
// Leaves the action without a handler, so it can run once at most and its captures go with it.
Block UIAlertAction::takeHandler() { return std::exchange(handler_, nullptr); }
void UIAlertAction::setChangeHandler(Block handler) { didChange_ = std::move(handler); }

void UIAlertController::init(std::optional<std::string> title, std::optional<std::string> message,
                             UIAlertControllerStyle style) {
  UIViewController::init();
  setTitle(std::move(title));
  message_ = std::move(message);
  style_ = style;
  setModalPresentationStyle(UIModalPresentationStyle::custom);
  // As its own delegate it is asked for the presentation controller below; the reference is weak
  // because a strong one would keep it alive for good.
  setTransitioningDelegate(weak<UIViewControllerTransitioningDelegate>(this));
}
UIAlertControllerStyle UIAlertController::preferredStyle() const { return style_; }

void UIAlertController::addAction(Ref<UIAlertAction> action) {
  // The controller owns the action, so the way back has to be weak.
  action->setChangeHandler(weakly(this, &UIAlertController::actionsDidChange));
  actions_.push_back(std::move(action));
  actionsDidChange();
}
const std::vector<Ref<UIAlertAction>>& UIAlertController::actions() const { return actions_; }
void UIAlertController::setPreferredAction(Ref<UIAlertAction> action) {
  preferredAction_ = std::move(action);
  actionsDidChange();
}
void UIAlertController::addTextField(std::function<void(UITextField&)> configure) {
  auto field = make<UITextField>();
  field->setBorderStyle(UITextField::BorderStyle::bezel);
  performAsCurrent([&] { field->setFont(AlertView::font(UIFontTextStyle::body)); });
  field->addTarget(TargetAction(this, &UIAlertController::pressReturn), UIControl::Event::primaryActionTriggered);
  // Runs after the defaults are set, so the caller can override them.
  if (configure) configure(*field);
  textFields_.push_back(field);
  if (alertView_) alertView_->setTextFields(textFields_);
}
const std::vector<Ref<UITextField>>& UIAlertController::textFields() const { return textFields_; }

// What it shows.

void UIAlertController::loadView() {
  alertView_ = make<AlertView>(title(), message_);
  alertView_->chosen = weakly(this, &UIAlertController::tap);
  alertView_->setTextFields(textFields_);
  setView(alertView_);
  actionsDidChange();
}
void UIAlertController::actionsDidChange() {
  if (!alertView_) return;
  auto shown = actions_;
  // Cancel goes last and the others keep their order: Cancel, A, B is shown as A, B, Cancel. Only
  // the copy is sorted; actions() still gives the order of adding.
  std::stable_partition(shown.begin(), shown.end(),
                        [](auto& action) { return action->style() != UIAlertActionStyle::cancel; });
  alertView_->setActions(shown, preferredAction_);
  preferredContentSizeDidChange(*this);
}
CGSize UIAlertController::preferredContentSize() const {
  return alertView_ ? alertView_->sizeThatFits({AlertView::standardWidth, 0}) : CGSize();
}

// How it comes and goes.

Ref<UIPopoverPresentationController> UIAlertController::popoverPresentationController() {
  if (!popover_ && style_ == UIAlertControllerStyle::actionSheet)
    popover_ = make<AlertPresentationController>(strong<UIViewController>(this), nullptr);
  return popover_;
}
Ref<UIPresentationController> UIAlertController::presentationControllerForPresented(Ref<UIViewController> presented,
                                                                                    Ref<UIViewController> presenting,
                                                                                    Ref<UIViewController>) {
  // A sheet's controller may have been fetched and set up before presenting, so that same one is
  // used.
  if (auto own = popoverPresentationController()) return own;
  return make<AlertPresentationController>(presented, presenting);
}

void UIAlertController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  // Without this, an alert presented a second time would ignore every tap.
  isAnswered_ = false;
  // The first text field gets the keys; without one, or if it declines, the alert itself does, so
  // that Return reaches handle.
  if (textFields_.empty() || !textFields_.front()->becomeFirstResponder()) becomeFirstResponder();
  announce(title().value_or(""), message_);
}
void UIAlertController::viewDidDisappear(bool animated) {
  UIViewController::viewDidDisappear(animated);
  // A handler may well capture this alert, which would then hold itself through its action.
  for (auto& action : actions_) action->takeHandler();
}

// Answers.

void UIAlertController::tap(UIAlertAction& action) {
  // The enabled check comes first, so a tap on a disabled action does not use up the one answer.
  if (!action.isEnabled() || std::exchange(isAnswered_, true)) return;
  // The handler is taken out now, before viewDidDisappear would discard it, and called when the
  // dismissal is over, so it can present something else at once.
  dismiss(true, [self = strong(this), handler = action.takeHandler()] {
    if (handler) handler();
  });
}
// An alert with actions stays when tapped beside; a sheet, or an alert with no action, goes.
void UIAlertController::tapBeside() {
  if (style_ == UIAlertControllerStyle::actionSheet || actions_.empty()) cancel();
}
// Tries the cancel action, then the only button of an alert, and last a plain dismissal with no
// handler. An alert with just a destructive "Remove" passes none of these and stays.
void UIAlertController::cancel() {
  auto cancel = std::find_if(actions_.begin(), actions_.end(),
                             [](auto& action) { return action->style() == UIAlertActionStyle::cancel; });
  if (cancel != actions_.end()) return tap(**cancel);
  if (onlyConfirms()) return tap(*actions_.front());
  if (style_ == UIAlertControllerStyle::actionSheet || actions_.empty()) dismiss(true);
}
// With two actions and none preferred, Return does nothing.
void UIAlertController::pressReturn() {
  if (preferredAction_ || onlyConfirms()) tap(preferredAction_ ? *preferredAction_ : *actions_.front());
}
// A destructive action is left out, so neither Return nor a cancel can set it off just because it
// stands alone.
bool UIAlertController::onlyConfirms() const {
  return style_ == UIAlertControllerStyle::alert && actions_.size() == 1 &&
         actions_.front()->style() != UIAlertActionStyle::destructive;
}
bool UIAlertController::canBecomeFirstResponder() const { return true; }
// Typed text is swallowed when no field has the focus.
void UIAlertController::insertText(const std::string&) {}
void UIAlertController::deleteBackward() {}
bool UIAlertController::handle(const KeyPress& press) {
  // A key held down is claimed but does not answer, so a Return still pressed from earlier cannot
  // close a new alert.
  if (press.key == Key::enter && !press.isRepeated) pressReturn();
  return press.key == Key::enter;
}

}
