// Signs in, sends a rating and starts again: the store knows who is signed in until they sign out, and nobody else
// does. `tryCatalogue SERVER`
#include <AppFamily/MercatorKit/Store/StoreServices.h>  // as older apps do
#include <Platform/Foundation/RunLoop.h>

#include <QCoreApplication>
#include <QTcpServer>
#include <QTcpSocket>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>

#include "Catalogue.h"

using namespace Podcasts;

// Runs a Catalogue through sign-in, refusals and restarts on the given server, then through
// redirects on a small server inside this process. answerTo() waits for an answer by running Qt's
// loop and the library's by turns, and refusal() and succeeds() reduce it to a text or a yes. The
// checks build on each other: signing in leaves cookies in the settings, the next Catalogue reads
// them there, and signing out empties them. The first mistake is printed and ends the run with 1.
template <class T> static Result<T> answerTo(const Later<T>& request) {
  std::optional<Result<T>> answer;
  request->then([&](const Result<T>& result) { answer = result; });
  // An answer that is there at once skips the loop, where waiting for an event might not end.
  while (!answer) {
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    RunLoop::main().run(0);
  }
  return *answer;
}
static std::string refusal(const Later<JSONObject>& request) {
  const auto error = refusalIn(answerTo(request));
  return error ? error->localizedDescription() : "";
}
static bool succeeds(const Later<JSONObject>& request) { return refusal(request).empty(); }
static URL address(const std::string& path) { return *URL::parse("https://catalogue.example/" + path); }

// A store may send the app on to another server for a picture, and up to https. Only the store learns who is signed in.
static const char* mistakeOnTheWay() {
  QTcpServer server;  // at localhost the store, at 127.0.0.1 the other one
  server.listen();
  const auto port = QByteArray::number(server.serverPort());
  QByteArray toldOthers, toldForPicture;
  bool isEncrypted = false;
  QObject::connect(&server, &QTcpServer::newConnection, [&] {
    auto* visitor = server.nextPendingConnection();
    QObject::connect(visitor, &QTcpSocket::readyRead, [&, visitor] {
      const auto request = visitor->readAll();
      const bool isOther = request.contains("Host: 127.0.0.1");
      if (isOther) toldOthers += request;
      if (!isOther && request.startsWith("GET /art")) toldForPicture += request;
      const auto sendOn = [&](const QByteArray& to) {
        visitor->write("HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: " + to + port + "/\r\n\r\n");
      };
      // Has to stand before the other GETs: the 302 for POST /ratings is followed by a GET to this
      // address, and the 204 is its result.
      if (request.startsWith("GET /ratings"))
        visitor->write("HTTP/1.1 204 No Content\r\n\r\n");
      else if (isOther || request.startsWith("POST /account"))
        visitor->write("HTTP/1.1 200 OK\r\nSet-Cookie: session=secret; Path=/\r\nContent-Length: 2\r\n\r\n{}");
      else if (request.startsWith("POST /ratings"))
        visitor->write("HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: /ratings\r\n\r\n");
      else if (request.startsWith("GET"))
        sendOn("http://127.0.0.1:");
      else if (request.startsWith("POST"))
        sendOn("https://localhost:");
      else if (request.startsWith('\x16'))  // as TLS does
        isEncrypted = true, visitor->close();
    });
  });
  const auto store = make<Catalogue>("http://localhost:" + port.toStdString() + "/", make<Library>());
  if (!succeeds(store->send(JSON::object(), address("account/session")))) return "Nobody can sign in";
  // A page isn't followed to another host, so this mustn't add anything to toldOthers. The answer
  // itself doesn't matter.
  answerTo(store->load({.url = address("browse")}));
  // The store is asked with the session's cookies, the other server through pictures_, which
  // doesn't share them.
  if (!answerTo(store->loadData(address("art/a/600x600.png")))) return "Another server has no pictures";
  if (toldOthers.contains("secret")) return "Another server learns who is signed in";
  if (!toldForPicture.contains("secret")) return "The store has no pictures for those alone who are signed in";
  if (!succeeds(store->send(JSON::object(), address("ratings")))) return "What leads to its result counts as refused";
  // A 302 from http to https repeats the POST, and the first byte of TLS sets isEncrypted. The
  // connection is closed then, so the answer isn't looked at.
  answerTo(store->send(JSON::object(), address("reviews/mine/1006")));
  return isEncrypted ? nullptr : "The store can't send the app up to https";
}

int main(int count, char** arguments) {
  if (count < 2) return std::puts("tryCatalogue SERVER"), 1;
  const QCoreApplication app(count, arguments);
  const auto server = std::string(arguments[1]) + "/";
  const auto started = [&] { return make<Catalogue>(server, make<Library>()); };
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
  // The first is resolved against the server. The second keeps its own port 9 and mustn't end up
  // at the store.
  if (!succeeds(first->load({.url = *URL::parse("browse")})) ||
      succeeds(first->load({.url = *URL::parse("http://localhost:9/browse")})))
    return std::puts("Addresses that don't begin with the store's lead astray"), 1;
  QUrl elsewhere(QString::fromStdString(server + "account"));
  elsewhere.setHost(QStringLiteral("127.0.0.1"));
  if (refusal(first->load({.url = *URL::parse(elsewhere.toString().toStdString())})) ==
      make<SignedOutError>()->localizedDescription())
    return std::puts("Whom another server doesn't know is signed out of the store"), 1;
  // Valid JSON, so that reading the file would count as a success.
  std::ofstream("own.json") << "{}";
  if (succeeds(first->load({.url = URL::file(std::filesystem::absolute("own.json"))})))
    return std::puts("A store reads the listener's files"), 1;
  const auto next = started();
  if (!knowsListener(next)) return std::puts("Who is signed in has to sign in at each start"), 1;
  ACAccountStore::setActiveAccount(std::nullopt);
  // The one has gone on to a new session, the other finds in the settings what that session has
  // left there.
  if (knowsListener(next) || knowsListener(started())) return std::puts("Who has signed out is still known"), 1;
  if (const auto* mistake = mistakeOnTheWay()) return std::puts(mistake), 1;
}
