/*
 * Carries out actions that the system, a server or another provider has to answer. Where an
 * account is required and none is active, a sign-in alert runs through the same runner and the
 * action ends there. Work that finishes later reports to a callback, which logs the outcome and,
 * for HTTP and OAuth, may go on with a next step. The OAuth handlers take the larger context
 * because they need the library's controllers.
 */
#include "CorvinaStoreUI/Actions/RequestActionHandlers.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/PurchaseControllerProtocol.h"
#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Actions/HttpTemplateController.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Secrets.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

static void promptSignIn(const ActionContext& context) {  // what needed the account isn't tried again
  const auto alert = make<AlertAction>();
  alert->setTitle("");
  alert->setCancelable(true);
  alert->setStyle(AlertActionStyle::authneticateEnableAccountCreation);
  context.runner->handle(alert, context.sender, nullptr);
}

// Works for any action type with `requiresSignedInUser()`. The account store is asked only if the
// action needs an account.
template <class AccountAction> static bool lacksAccount(const AccountAction& action) {
  return action.requiresSignedInUser() && !ACAccountStore::activeAccount();
}

void run(const Ref<ExternalUrlAction>& action, const ActionContext& context) {
  if (lacksAccount(*action)) return promptSignIn(context);
  if (action->isSensitive()) {
    LSApplicationWorkspace::defaultWorkspace().openSensitiveURL(action->url());
  } else {
    UIApplication::shared()->open(action->url());
  }
}

void run(const Ref<OpenExternalAppAction>& action, const ActionContext& context) {
  if (lacksAccount(*action)) return promptSignIn(context);
  // The id is copied, so the callback doesn't depend on the action still being there. A failure
  // may come without an error, in which case the log gets an empty text.
  const auto opened = [bundleId = action->bundleId()](bool success, const Ref<Error>& error) {
    if (success)
      return Loggers::purchases().log(LogType::default_, "Opened external application with bundleId: %s", bundleId);
    Loggers::purchases().error("Failed to open application with bundleId: %{public}s with error: %{public}s", bundleId,
                               error ? error->localizedDescription() : "");
  };
  LSApplicationWorkspace::defaultWorkspace().openApplication(action->bundleId(), opened);
}

void run(const Ref<HttpAction>& action, const ActionContext& context) {
  const auto result = make<Promise<Any>>();
  action->loadOperation(result);
  // Keeps copies of the action and the context, because the answer can come after this handler has
  // returned and the follow-up needs the runner, the sender and the view.
  result->then([action, context](const Result<Any>& answer) {
    // Created at the first answer and never destroyed, so an answer that arrives while the program
    // exits still finds it.
    static const auto& logger = *new Logger("MercatorKit", "Console");  // hides the texts that aren't marked as public
    if (answer) {
      logger.debug("Completed %{public}@, got: %@", action->description(), answer.value());
    } else {
      logger.error("Could not complete %{public}@, reason: %{public}@", action->description(),
                   answer.error()->localizedDescription());
    }
    // Success and failure each have their own next action, and either may be null, which ends the
    // chain. An error with a failure action set, for instance, logs the reason and then performs
    // that action with the first tap's sender and view.
    const auto next = answer ? action->successAction() : action->failureAction();
    if (next) context.runner->perform(next, context.sender, ActionRunner::Origin::followUp, context.view);
  });
}

void run(const Ref<HttpTemplateAction>& action, const ActionContext& context) {
  if (const auto flow = context.runner->flowController())
    make<HttpTemplateController>(context.runner, action, context.sender)->present(*flow);
}

void run(const Ref<OAuthAction>& action, const RootActionContext& context) {
  const auto& logger = Loggers::purchases();
  // The account is checked before the URL, so someone who is signed out gets the prompt even if
  // the action has no URL.
  if (!ACAccountStore::activeAccount()) {
    logger.log(LogType::default_, "User is not signed-in. Presenting HMS Auth sheet and not starting OAuth.");
    return promptSignIn(context);
  }
  const auto url = action->authorizationURL();
  if (!url) return logger.error("Unable to get authorizationURL from OAuthAction.");
  logger.log(LogType::default_, "User is signed-in and authorizationURL is present. Starting OAuthSession.");
  // The library is copied out of the context, which is only a reference here and may be gone when
  // the session ends.
  const auto completion = [url = *url, action, library = context.library](bool success, const Ref<Error>& error) {
    // An error outweighs `success`, so nothing is subscribed to once one is reported.
    if (error)
      return Loggers::purchases().error(
          "OAuthSession Authentication failed for authorizationURL: %s with error: %{public}@", withoutSecrets(url),
          error);
    // Signing in from a show also subscribes to it; without a show id, success needs no further
    // step.
    if (success && action->showOrrinId())
      library->libraryActionController()->subscribe({}, action->showOrrinId(), {}, false, false);
  };
  context.library->purchaseController()->authenticateThirdPartySubscription(*url, action->oAuthOrrinId(), completion);
}

void run(const Ref<ResumeOAuthAction>& action, const RootActionContext& context) {
  // An OAuth redirect can carry an authorization code, so only the logged text passes through
  // `withoutSecrets`; the purchase controller gets the URL whole.
  Loggers::purchases().info("Resuming OAuth session with redirectURL: %s", withoutSecrets(action->redirectURL()));
  context.library->purchaseController()->resumeThirdPartySubscription(action->redirectURL());
}

}
