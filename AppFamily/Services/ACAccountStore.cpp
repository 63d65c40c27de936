#include "AppFamily/Services/ACAccountStore.h"

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit::Services {

static const std::string accountKey = "activeAccount";

std::optional<std::string> ACAccountStore::activeAccount() { return NSUserDefaults::standard()->string(accountKey); }
void ACAccountStore::setActiveAccount(const std::optional<std::string>& name) {
  NSUserDefaults::standard()->set(accountKey, name ? JSON(*name) : JSON());
}

void HMSUIAuthenticateTask::init(Weak<UIViewController> presenting, HMSAuthenticateOptions options) {
  presenting_ = std::move(presenting);
  options_ = std::move(options);
}

void HMSUIAuthenticateTask::performAuthentication() {
  const auto presenting = presenting_.lock();
  if (!presenting) return;
  const auto text = [](const char* key) { return Bundle::main()->localizedString(key); };
  const auto alert = make<UIAlertController>(options_.promptTitle.value_or(text("SIGN_IN_TITLE")), options_.reason,
                                             UIAlertControllerStyle::alert);
  alert->addTextField([&](UITextField& field) {
    field.setPlaceholder(text("SIGN_IN_ACCOUNT"));
    field.setKeyboardType(UIKeyboardType::emailAddress);
  });
  const auto signIn = weakly(alert.get(), [](UIAlertController& alert) {
    const auto name = alert.textFields().front()->text().value_or("");
    if (!name.empty()) ACAccountStore::setActiveAccount(name);
  });
  alert->addAction(make<UIAlertAction>(text("SIGN_IN_CANCEL"), UIAlertActionStyle::cancel));
  alert->addAction(make<UIAlertAction>(text("SIGN_IN_CONFIRM"), UIAlertActionStyle::default_, signIn));
  alert->setPreferredAction(alert->actions().back());
  presenting->present(alert, true);
}

}
