/*
 * Keeps the active account in the user defaults and tells of changes and departures. A session
 * that ends signs the account out but remembers its name, so whether the listener has left is
 * decided when the next account is set. Both publishers send after the defaults are written, so
 * listeners already see the new account.
 */
#include "AppFamily/Services/ACAccountStore.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::Services {

static const std::string accountKey = "activeAccount";

static const auto& subject() {
  // Never deleted, so it outlasts whatever still uses it at exit.
  static const auto& subject = *new auto(make<Combine::PassthroughSubject<std::optional<std::string>>>());
  return subject;
}

static const auto& departed() {
  static const auto& subject = *new auto(make<Combine::PassthroughSubject<std::string>>());
  return subject;
}

static std::optional<std::string>& whoseSessionEnded() {
  static auto& name = CorvinaFoundation::sharedValue(std::optional<std::string>());
  return name;
}

static void change(const std::optional<std::string>& account) {
  NSUserDefaults::standard()->set(accountKey, account ? JSON(*account) : JSON());
}

std::optional<std::string> ACAccountStore::activeAccount() { return NSUserDefaults::standard()->string(accountKey); }

void ACAccountStore::setActiveAccount(const std::optional<std::string>& name) {
  const auto before = activeAccount();
  // Taken out whatever follows, so one ended session leads to one departure at most.
  const auto ended = std::exchange(whoseSessionEnded(), std::nullopt);
  const auto listener = before ? before : ended;
  change(name);
  // After the session of "ida" ends, "Ida" is the same listener returning: a change is sent but no
  // departure.
  const bool isSame = listener && name && lowercasedName(*listener) == lowercasedName(*name);
  if (listener && !isSame) departed()->send(*listener);
  if (before != name) subject()->send(name);
}

void ACAccountStore::sessionDidEnd() {
  const auto listener = activeAccount();
  if (!listener) return;
  whoseSessionEnded() = listener;
  change(std::nullopt);
  subject()->send(std::nullopt);
}

Combine::AnyPublisher<std::optional<std::string>> ACAccountStore::changes() { return *subject(); }
Combine::AnyPublisher<std::string> ACAccountStore::departures() { return *departed(); }

}
