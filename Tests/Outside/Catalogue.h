// The store's pages and pictures, from a server. Those under library:// are the library's.
#pragma once

#include <AppFamily/MercatorKit/Base/Support.h>
#include <AppFamily/MercatorKit/Store/StoreDataProvider.h>

#include <QNetworkAccessManager>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QNetworkReply>
#include <list>
#include <optional>

#include "Library.h"

namespace Podcasts {

// With the server http://localhost:8000/, https://catalogue.example/show/a is http://localhost:8000/show/a.
inline std::string addressOn(const std::string& server, std::string address) {
  const auto& store = MCRConstants::PodcastStoreUrl;
  return address.starts_with(store) ? address.replace(0, store.size(), server) : address;
}

class Catalogue : public Object, public StoreDataProvider {
 public:
  void init(std::string server, Ref<Library> library) {
    server_ = std::move(server);
    library_ = std::move(library);
    sessions_.emplace_back();
    const auto cookies = QByteArray::fromStdString(NSUserDefaults::standard()->string(cookiesKey()).value_or(""));
    sessions_.back().pages.cookieJar()->setCookiesFromUrl(QNetworkCookie::parseCookies(cookies), urlOf(server_));
    account_ = ACAccountStore::changes().sink([this](const auto& account) {
      if (account) return;
      sessions_.emplace_back();  // whoever ended the last one, the listener or the store
      keepCookies();
    });
  }
  Later<JSONObject> load(StoreRequest request) override {
    const auto answer = make<Promise<JSONObject>>();
    if (request.url.scheme() == "library") {
      answer->resolve(library_->page(request.url));
      return answer;
    }
    if (request.method == "POST" && request.url.path() == "/account/session") sessions_.emplace_back();
    fetch(request, sessions_.back().pages, [=, library = library_](const Result<std::string>& text) {
      const auto page = text ? parseDocument(text.value(), request.url) : text.error();
      if (page) library->learn(request.url, page.value());
      answer->settle(page);
    });
    return answer;
  }
  Later<std::string> loadData(URL picture) override {
    const auto answer = make<Promise<std::string>>();
    const auto settle = [=](const auto& file) { answer->settle(file); };
    const bool isStores = isSafe(urlOf(server_), addressOf(picture));  // which may have it for listeners alone
    fetch({.url = picture}, isStores ? sessions_.back().pictures : pictures_, settle, true);
    return answer;
  }
  Combine::AnyPublisher<URL> changes() override { return *library_->changes(); }  // pages to load again
  std::optional<MCRBagContract> bagContract() override { return {}; }

 private:
  struct Session {  // each has cookies of its own, since answers to the one before may still bring some
    Session() {
      pictures.setCookieJar(pages.cookieJar());
      pages.cookieJar()->setParent(&pages);
    }
    QNetworkAccessManager pages, pictures;  // no page waits for pictures
  };
  std::string cookiesKey() const { return "cookies of " + server_; }
  void keepCookies() {  // so that the store still knows who is signed in when the app starts again
    std::string cookies;
    auto server = urlOf(server_);
    server.setScheme(QStringLiteral("https"));  // which gets all of them
    for (auto cookie : sessions_.back().pages.cookieJar()->cookiesForUrl(server)) {
      if (!cookie.domain().startsWith(u'.')) cookie.setDomain({});  // else all servers below this one would get it
      cookies += cookie.toRawForm().toStdString() + "\n";
    }
    const auto settings = NSUserDefaults::standard();
    if (settings->string(cookiesKey()).value_or("") != cookies) settings->set(cookiesKey(), cookies);
  }

  static QUrl urlOf(const std::string& address) { return QUrl(QString::fromStdString(address)); }
  QUrl addressOf(const URL& url) const {
    return urlOf(server_).resolved(urlOf(addressOn(server_, url.absoluteString())));
  }
  static bool isSafe(const QUrl& from, const QUrl& to) {  // the same server, or the way up from http to https
    const bool isUp = from.scheme() == u"http" && to.scheme() == u"https";
    return from.host() == to.host() && (isUp || (from.scheme() == to.scheme() && from.port() == to.port()));
  }
  // What was sent first says what the answer means, however far the store sends the app on.
  void fetch(const StoreRequest& request, QNetworkAccessManager& network,
             const std::function<void(const Result<std::string>&)>& handler, bool isPicture = false, int steps = 10,
             const std::optional<StoreRequest>& first = {}) {
    const auto address = addressOf(request.url);
    QNetworkRequest sent(address);
    sent.setTransferTimeout();  // when nothing comes for half a minute
    // Qt would take cookies and headers along to other servers or, with HTTP/2, crash where it may not go there.
    sent.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    for (const auto& [name, value] : request.headers) sent.setRawHeader(name.c_str(), value.c_str());
    // Unlike get(), this reads no files of the listener's.
    auto* reply = network.sendCustomRequest(sent, request.method.c_str(), QByteArray::fromStdString(request.body));
    QObject::connect(reply, &QNetworkReply::readyRead, [reply] {
      if (reply->bytesAvailable() > 16 << 20) reply->abort();  // 16 MB
    });
    QObject::connect(reply, &QNetworkReply::finished, [=, this, &network] {
      reply->deleteLater();
      keepCookies();
      auto status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
      const auto target = reply->attribute(QNetworkRequest::RedirectionTargetAttribute).toUrl();
      const auto next = address.resolved(target);
      if (!target.isEmpty() && steps > 0 && (isPicture || isSafe(address, next))) {
        const bool isRepeated = status > 303 || (status < 303 && next.scheme() != address.scheme());
        auto again = isRepeated ? request : StoreRequest{.headers = request.headers};  // or a page says what came of it
        again.url = URL::parse(next.toEncoded().toStdString()).value_or(URL());
        auto& to = isSafe(address, next) ? network : pictures_;
        return fetch(again, to, handler, isPicture, steps - 1, first.value_or(request));
      }
      if (status == 401 && reply->url().host() != urlOf(server_).host()) status = 403;  // it has accounts of its own
      if (reply->error() && status < 400) return handler(make<Error>(reply->errorString().toStdString()));
      handler(httpAnswer(status, reply->readAll().toStdString(), first.value_or(request)));
    });
  }

  std::string server_;
  Ref<Library> library_;
  Combine::AnyCancellable account_;
  std::list<Session> sessions_;  // the last one goes on
  QNetworkAccessManager pictures_;  // which may lie anywhere
};

}
