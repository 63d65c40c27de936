/*
 * Turns dialog actions into something on the screen. Sheets, alerts and questions become a
 * UIAlertController that the context's runner shows, toasts and loading displays present
 * themselves, and a sign-in goes through the runner's flow controller. What the listener chooses
 * goes back to that runner with the sender and view of the first action, so the next action starts
 * from the same place. The buttons are tapped long after run() has returned, so their closures
 * hold what they need themselves.
 */
#include "CorvinaStoreUI/Actions/DialogActionHandlers.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDLoadingController.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The button keeps the action and the whole context, runner included, for as long as it lives. The
// choice is performed as an interaction. The button is returned so that a caller can go on to mark
// it.
Ref<UIAlertAction> addButton(UIAlertController& alert, const Ref<Action>& action, UIAlertActionStyle style,
                             const ActionContext& context) {
  const auto button = make<UIAlertAction>(action->title(), style, [action, context] {
    context.runner->perform(action, context.sender, ActionRunner::Origin::interaction, context.view);
  });
  alert.addAction(button);
  return button;
}

// The title is given as a key for the localized text, not as the text itself. Without a handler
// the button does nothing beyond closing the alert.
Ref<UIAlertAction> addCancel(UIAlertController& alert, const std::string& titleKey, Block handler = {}) {
  const auto cancel = make<UIAlertAction>(localizedString(titleKey), UIAlertActionStyle::cancel, std::move(handler));
  alert.addAction(cancel);
  return cancel;
}

// Keeps the answer disabled while the field holds nothing but whitespace. An empty text counts as
// such too, since all_of is true of no characters: "" and two spaces disable the button, and "  N"
// enables it.
void waitForName(UITextField& field, UIAlertAction& answer) {
  // The field keeps this closure through the action added below, so a strong reference to the
  // field would make it keep itself alive.
  const auto update = [field = weak(&field), answer = weak(&answer)] {
    const auto text = field.lock()->text().value_or("");
    if (const auto button = answer.lock()) button->setEnabled(!std::ranges::all_of(codePoints(text), isWhitespace));
  };
  // No editing event comes for the text that the field starts with, so the button's first state
  // has to be set here.
  update();
  field.addAction(make<UIAction>("", [update](UIAction&) { update(); }), UIControl::Event::editingChanged);
}

void showAlert(const AlertAction& action, const ActionContext& context) {
  const auto alert = make<UIAlertController>(action.title(), action.message(), UIAlertControllerStyle::alert);
  const auto buttons = action.buttonActions().value_or(std::vector<Ref<Action>>());
  // Without buttons the only one is OK. With buttons, a cancelable alert puts Cancel before them,
  // as in "Sure? [Cancel, Yes]", and one that isn't cancelable gets just its own buttons and no
  // preferred one.
  if (action.isCancelable() || buttons.empty())  // there has to be a way back
    alert->setPreferredAction(addCancel(*alert, buttons.empty() ? "ACTION_OK" : "ACTION_CANCEL"));
  for (const auto& each : buttons) addButton(*alert, each, UIAlertActionStyle::default_, context);
  context.runner->show(alert);
}

void showToast(const AlertAction& action) {
  const auto image = action.artwork() ? BundleImage::image(*action.artwork()) : nullptr;
  // As a template the image gives only its shape and is drawn in the tint colour. Without artwork,
  // or if no image is found for it, the toast has no glyph.
  const auto glyph = image ? image->withRenderingMode(UIImageRenderingMode::alwaysTemplate) : nullptr;
  make<HUDViewController>(HUDType::custom(action.title().value_or(""), action.message(), glyph))->present();
}

// The reason is shown on the account's page. A runner without a flow controller has nowhere to
// open that page, so nothing happens.
void askToSignIn(const ActionContext& context, std::optional<std::string> reason = {}) {
  const auto flow = context.runner->flowController();
  if (!flow) return;
  const FlowPresentationHints aboveWhatAsks{.context = FlowPresentationContext::presentSheetOverNowPlaying};
  flow->show({FlowDestination::Account{std::move(reason)}}, aboveWhatAsks, {});
}

}

void run(const Ref<SheetAction>& action, const ActionContext& context) {
  const auto sheet =
      make<UIAlertController>(action->sheetTitle(), action->message(), UIAlertControllerStyle::actionSheet);
  for (const auto& each : action->actions()) {
    // The style is a set of flags, so one action can be both destructive and checked: the first
    // flag picks the button's style, the second only adds the mark.
    const auto look = each->presentationStyle();
    const bool isDestructive = look & ActionPresentationStyle::destructive;
    addButton(*sheet, each, isDestructive ? UIAlertActionStyle::destructive : UIAlertActionStyle::default_, context)
        ->setChecked(look & ActionPresentationStyle::checked);
  }
  // A sheet without actions gets a cancel button even if it isn't cancelable, because it would
  // have no button at all.
  if (action->isCancelable() || action->actions().empty())
    sheet->setPreferredAction(addCancel(*sheet, "ACTION_CANCEL"));

  const auto popover = sheet->popoverPresentationController();
  // The popover points at what was tapped, a bar button or a view. Any other sender, or none,
  // leaves it without an anchor.
  if (const auto item = context.sender.as<UIBarButtonItem>()) {
    popover->setBarButtonItem(item);
    popover->setIgnoresBarButtonItemSiblings(true);
  } else if (const auto view = context.sender.as<UIView>()) {
    popover->setSourceView(view);
    // The rectangle is in the source view's own coordinates, hence its bounds and not its frame.
    popover->setSourceRect(view->bounds());
  }
  context.runner->show(sheet);
}

void run(const Ref<AlertAction>& action, const ActionContext& context) {
  switch (action->style()) {
    case AlertActionStyle::default_:
      return showAlert(*action, context);
    case AlertActionStyle::toast:
      return showToast(*action);
    case AlertActionStyle::authenticate:
      return askToSignIn(context, action->title());
    case AlertActionStyle::authneticateEnableAccountCreation:
      return askToSignIn(context);
  }
}

void run(const Ref<TextFieldAction>& action, const ActionContext& context) {
  if (!action->okClosure()) return;  // nobody waits for the text
  const auto alert = make<UIAlertController>(action->title(), action->message(), UIAlertControllerStyle::alert);
  alert->addTextField([&](UITextField& field) {
    if (action->textFieldPlaceholder()) field.setPlaceholder(action->textFieldPlaceholder());
    if (action->textFieldContent()) field.setText(action->textFieldContent());
    // Each keyboard style other than the default one brings up the keyboard for addresses.
    const bool isURL = action->keyboardStyle() != TextFieldAction::KeyboardStyle::default_;
    field.setKeyboardType(isURL ? UIKeyboardType::URL : UIKeyboardType::default_);
  });

  // The alert may outlive the page that it came from.
  const auto runNext = [runner = weak(context.runner.get()), sender = context.sender,
                        view = context.view](const Ref<Action>& next) {
    // Nothing follows if the runner has gone in the meantime, or if the closure answers no action.
    const auto alive = runner.lock();
    if (alive && next) alive->handle(next, sender, view);
  };
  const auto field = alert->textFields().front();
  const auto ok = make<UIAlertAction>(action->okButtonTitle(), UIAlertActionStyle::default_, [action, field, runNext] {
    // The text is read at the moment of the tap, but the closure runs in a later turn of the main
    // queue, once the tap itself has been dealt with.
    DispatchQueue::main().async([action, field, runNext, text = field->text().value_or("")] {
      field->resignFirstResponder();
      const auto ended = action->okClosure();
      // An empty text is passed on as no answer, and the action that the closure gives back for it
      // is dropped. Spaces alone are not empty here and count as an answer.
      if (text.empty()) {
        ended(std::nullopt);
      } else {
        runNext(ended(text));
      }
    });
  });
  alert->addAction(ok);
  alert->setPreferredAction(ok);
  if (action->asksForName()) waitForName(*field, *ok);
  if (action->isCancelable()) {
    addCancel(*alert, "ACTION_CANCEL", [action, runNext] {
      if (const auto cancelled = action->cancelClosure()) runNext(cancelled());
    });
  }
  context.runner->show(alert);
}

void run(const Ref<LoadingAction>& action, const ActionContext&) {
  const auto updateHandler = action->updateHandler();
  // The display has no button, so it is shown only if a handler can end it or a delay does.
  if (!updateHandler && !action->config().dismissalDelay) return;  // nothing would ever take it away
  const auto loading = make<HUDLoadingController>(action->config());
  // The handler gets the token before the display is presented, so it has it in hand by the time
  // anything shows.
  if (updateHandler) updateHandler(loading->viewToken());
  loading->present();
}

}
