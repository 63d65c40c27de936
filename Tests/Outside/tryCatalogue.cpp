// Signs in and sends a rating: `tryCatalogue SERVER`
#include <Platform/Foundation/RunLoop.h>

#include <QCoreApplication>
#include <cstdio>
#include <optional>

#include "Catalogue.h"

using namespace Podcasts;

static bool succeeds(const Later<JSONObject>& answer) {
  std::optional<bool> isAnswered;
  answer->then([&](const Result<JSONObject>& document) { isAnswered = bool(document); });
  while (!isAnswered) {
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    RunLoop::main().run(0);
  }
  return *isAnswered;
}

int main(int count, char** arguments) {
  if (count < 2) return std::puts("tryCatalogue SERVER"), 1;
  const QCoreApplication app(count, arguments);
  const auto address = [](const std::string& path) { return *URL::parse("https://catalogue.example/" + path); };
  const auto store = make<Catalogue>(arguments[1], make<Library>());
  if (!succeeds(store->send({{"accountName", "ida"}, {"password", "secret"}}, address("account/session"))))
    return std::puts("Nobody can sign in"), 1;
  ACAccountStore::setActiveAccount("ida");
  if (!succeeds(store->send({{"rating", 4}}, address("reviews/mine/1006"))))
    return std::puts("A rating counts as lost when the store has nothing to say about it"), 1;
}
