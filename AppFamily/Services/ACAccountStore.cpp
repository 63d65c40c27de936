#include "AppFamily/Services/ACAccountStore.h"

#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::Services {

static const std::string accountKey = "activeAccount";

static const auto& subject() {
  static const auto& subject = *new auto(make<Combine::PassthroughSubject<std::optional<std::string>>>());
  return subject;
}

std::optional<std::string> ACAccountStore::activeAccount() { return NSUserDefaults::standard()->string(accountKey); }
void ACAccountStore::setActiveAccount(const std::optional<std::string>& name) {
  if (name == activeAccount()) return;
  NSUserDefaults::standard()->set(accountKey, name ? JSON(*name) : JSON());
  subject()->send(name);
}
Combine::AnyPublisher<std::optional<std::string>> ACAccountStore::changes() { return *subject(); }

}
