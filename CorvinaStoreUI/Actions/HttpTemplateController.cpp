/*
 * Builds the alert for a request template, keeps its OK button in step with the fields and turns
 * the input into the next action. `init` must come before `present`, which makes the buttons, the
 * fields and the first state of OK in that order. Each field carries the index of its parameter as
 * its tag, and the later checks and the final substitution find the parameter through it. OK fills
 * in the template and performs the outcome; Cancel has no handler, so nothing is sent.
 */
#include "CorvinaStoreUI/Actions/HttpTemplateController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"

namespace CorvinaKit::CorvinaStoreUI {

static UIKeyboardType keyboardType(HttpTemplateParameter::Keyboard keyboard) {
  switch (keyboard) {
    case HttpTemplateParameter::Keyboard::default_:
      return UIKeyboardType::default_;
    case HttpTemplateParameter::Keyboard::email:
      return UIKeyboardType::emailAddress;
    case HttpTemplateParameter::Keyboard::phone:
      return UIKeyboardType::phonePad;
    case HttpTemplateParameter::Keyboard::decimal:
      return UIKeyboardType::decimalPad;
  }
  // Reached only by a value outside the enumerators; with no `default` in the switch, the compiler
  // can warn when one is added.
  return UIKeyboardType::default_;
}

void HttpTemplateController::init(Ref<ActionRunner> actionRunner, Ref<HttpTemplateAction> templateAction,
                                  Any actionSender) {
  actionRunner_ = std::move(actionRunner);
  templateAction_ = std::move(templateAction);
  // Read through the member, since the argument has been moved from by now.
  parameters_ = templateAction_->parameters();
  actionSender_ = std::move(actionSender);
}

void HttpTemplateController::present(FlowController& flowController) {
  const auto alert =
      make<UIAlertController>(templateAction_->title(), templateAction_->message(), UIAlertControllerStyle::alert);
  addActions(*alert);
  // The lambda borrows `index`, so it has to run before `addTextField` returns.
  for (std::size_t index = 0; index < parameters_.size(); ++index)
    alert->addTextField([&](UITextField& field) { configure(field, index); });
  // No change has been notified yet, so the first state is set by hand: an empty required field
  // turns OK off from the start.
  updateOKActionEnabled();
  flowController.show({FlowDestination::ViewController{alert}}, {.context = FlowPresentationContext::presentModal}, {});
}

void HttpTemplateController::addActions(UIAlertController& alert) {
  alert.addAction(make<UIAlertAction>(localizedString("ACTION_CANCEL"), UIAlertActionStyle::cancel));
  const auto ok = make<UIAlertAction>(localizedString("ACTION_OK"), UIAlertActionStyle::default_,
                                      [self = strong(this)] { self->submit(); });
  alert.addAction(ok);
  // An alert accepts as preferred only an action it already has, so this follows `addAction`.
  alert.setPreferredAction(ok);
  // Held weakly: OK's handler owns this controller, so a strong reference would close a cycle.
  okAction_ = ok;
}

void HttpTemplateController::configure(UITextField& field, std::size_t index) {
  const auto& parameter = parameters_[index];
  field.setTag(static_cast<NSInteger>(index));
  field.setText("");  // a field that never had a text takes one of any length
  field.setPlaceholder(parameter.placeholder);
  field.setKeyboardType(keyboardType(parameter.keyboard));
  field.setDelegate(weak(this));
  NotificationCenter::defaultCenter().addObserver(this, &HttpTemplateController::updateOKActionEnabled,
                                                  UITextFieldTextDidChangeNotification, &field);
  textFields_.push_back(strong(&field));
}

bool HttpTemplateController::textFieldShouldChangeCharacters(UITextField& field, NSRange in,
                                                             const std::string& replacement) {
  const auto limit = parameters_[static_cast<std::size_t>(field.tag())].maximumLength;
  const auto text = field.text();
  return !limit || !text || utf16Length(replacing(*text, in, replacement)) < *limit;
}

void HttpTemplateController::updateOKActionEnabled() {
  // Only required fields count, and a single space is enough to fill one. A template without
  // parameters leaves OK enabled.
  const bool isComplete = std::ranges::none_of(textFields_, [&](const Ref<UITextField>& field) {
    return parameters_[static_cast<std::size_t>(field->tag())].isRequired && field->text().value_or("").empty();
  });
  if (const auto ok = okAction_.lock()) ok->setEnabled(isComplete);
}

void HttpTemplateController::submit() {
  HttpTemplateSubstitutions substitutions;
  for (const auto& field : textFields_)
    if (const auto text = field->text())
      substitutions.setParameter(*text, parameters_[static_cast<std::size_t>(field->tag())]);
  const auto made = templateAction_->makeAction(substitutions, {});
  if (!made) {  // the reason names a parameter, never what was typed
    MCRLog("Could not create HTTP action, reason: " + made.error()->localizedDescription(), LogType::error);
  }
  // A template that can't be filled falls back to its failure action; without one, the tap ends
  // with the log line.
  const Ref<Action> next = made ? Ref<Action>(made.value()) : templateAction_->failureAction();
  if (next) actionRunner_->perform(next, actionSender_, ActionRunner::Origin::followUp, nullptr);
}

}
