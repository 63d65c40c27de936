// Signs in, sends a rating and starts again: the store knows who is signed in until they sign out.
// `tryCatalogue SERVER`
#include <Platform/Foundation/RunLoop.h>

#include <QCoreApplication>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>

#include "Catalogue.h"

using namespace Podcasts;

static std::string refusal(const Later<JSONObject>& answer) {
  std::optional<std::string> reason;
  answer->then([&](const Result<JSONObject>& document) {
    const auto error = refusalIn(document);
    reason = error ? error->localizedDescription() : "";
  });
  while (!reason) {
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    RunLoop::main().run(0);
  }
  return *reason;
}
static bool succeeds(const Later<JSONObject>& answer) { return refusal(answer).empty(); }

int main(int count, char** arguments) {
  if (count < 2) return std::puts("tryCatalogue SERVER"), 1;
  const QCoreApplication app(count, arguments);
  const auto address = [](const std::string& path) { return *URL::parse("https://catalogue.example/" + path); };
  const auto started = [&] { return make<Catalogue>(arguments[1], make<Library>()); };
  const auto knowsListener = [&](const Ref<Catalogue>& store) {
    return succeeds(store->load({.url = address("account")}));
  };
  const auto first = started();
  if (!succeeds(first->send({{"accountName", "ida"}, {"password", "secret"}}, address("account/session"))))
    return std::puts("Nobody can sign in"), 1;
  ACAccountStore::setActiveAccount("ida");
  if (!succeeds(first->send({{"rating", 4}}, address("reviews/mine/1006"))))
    return std::puts("A rating counts as lost when the store has nothing to say about it"), 1;
  if (refusal(first->send({{"body", std::string(7000, 'a')}}, address("reviews/mine/1006"))) !=
      "A review has at most 6000 characters.")
    return std::puts("Nobody learns why the store refuses a review"), 1;
  if (!succeeds(first->load({.url = *URL::parse("browse")})) ||
      succeeds(first->load({.url = *URL::parse("http://localhost:9/browse")})))
    return std::puts("Addresses that don't begin with the store's lead astray"), 1;
  QUrl elsewhere(QString::fromUtf8(arguments[1]) + QStringLiteral("/account"));
  elsewhere.setHost(QStringLiteral("127.0.0.1"));
  if (refusal(first->load({.url = *URL::parse(elsewhere.toString().toStdString())})) ==
      make<SignedOutError>()->localizedDescription())
    return std::puts("Whom another server doesn't know is signed out of the store"), 1;
  std::ofstream("own.json") << "{}";
  if (succeeds(first->load({.url = URL::file(std::filesystem::absolute("own.json"))})))
    return std::puts("A store reads the listener's files"), 1;
  const auto next = started();
  if (!knowsListener(next)) return std::puts("Who is signed in has to sign in at each start"), 1;
  ACAccountStore::setActiveAccount(std::nullopt);
  if (knowsListener(next) || knowsListener(started())) return std::puts("Who has signed out is still known"), 1;
}
