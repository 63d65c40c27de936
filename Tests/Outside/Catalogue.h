// The store's pages and pictures, from a server. Those under library:// are the library's.
#pragma once

#include <AppFamily/MercatorKit/Base/Support.h>
#include <AppFamily/MercatorKit/Store/StoreDataProvider.h>

#include <QMetaEnum>
#include <QNetworkAccessManager>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QNetworkReply>
#include <list>

#include "Library.h"

namespace Podcasts {

class Catalogue : public Object, public StoreDataProvider {
 public:
  void init(std::string server, Ref<Library> library) {
    server_ = QUrl(QString::fromStdString(server));
    library_ = std::move(library);
    const auto cookies = QByteArray::fromStdString(NSUserDefaults::standard()->string(cookiesKey).value_or(""));
    networks_.back().cookieJar()->setCookiesFromUrl(QNetworkCookie::parseCookies(cookies), server_);
    account_ = ACAccountStore::changes().sink([this](const auto& account) {
      if (account) return;
      networks_.emplace_back();  // whoever ended the session, the listener or the store
      keepCookies();
    });
  }
  Later<JSONObject> load(StoreRequest request) override {
    const auto answer = make<Promise<JSONObject>>();
    if (request.url.scheme() == "library") {
      answer->resolve(library_->page(request.url));
      return answer;
    }
    fetch(request, [=, library = library_](const Result<std::string>& text) {
      const auto page = text ? parseDocument(text.value(), request.url) : text.error();
      if (page) library->learn(request.url, page.value());
      answer->settle(page);
    });
    return answer;
  }
  Later<std::string> loadData(URL picture) override {
    const auto answer = make<Promise<std::string>>();
    fetch({.url = picture}, [=](const auto& file) { answer->settle(file); });
    return answer;
  }
  Combine::AnyPublisher<URL> changes() override { return *library_->changes(); }  // pages to load again
  std::optional<MCRBagContract> bagContract() override { return {}; }

 private:
  static constexpr qint64 largestAnswer = 16 << 20;  // bytes
  static constexpr auto cookiesKey = "cookies";

  void keepCookies() {  // so that the store still knows who is signed in when the app starts again
    std::string cookies;
    for (const auto& cookie : networks_.back().cookieJar()->cookiesForUrl(server_))
      cookies += cookie.toRawForm().toStdString() + "\n";
    const auto settings = NSUserDefaults::standard();
    if (settings->string(cookiesKey).value_or("") != cookies) settings->set(cookiesKey, cookies);
  }

  // https://catalogue.example/show/a?page=2 is /show/a?page=2 on the server. What lies elsewhere on the web is asked
  // for there, but no page of a store reads the listener's files.
  QUrl addressOf(const URL& url) const {
    const QUrl store(QString::fromStdString("https://" + storeWebHost + "/"));
    const auto asked = store.resolved(QUrl(QString::fromStdString(url.absoluteString())));
    const auto scheme = asked.scheme().toStdString();
    const bool isOnTheWeb = scheme == "https" || scheme == "http";
    if (isOnTheWeb && asked.host() != store.host()) return asked;
    auto address = server_;
    address.setPath(address.path() + asked.path());
    address.setQuery(asked.query());
    return address;
  }
  void fetch(const StoreRequest& request, std::function<void(const Result<std::string>&)> handler) {
    QNetworkRequest sent(addressOf(request.url));
    sent.setTransferTimeout();  // when nothing comes for half a minute
    for (const auto& [name, value] : request.headers) sent.setRawHeader(name.c_str(), value.c_str());
    const bool signsIn = request.method == "POST" && request.url.path() == "/account/session";
    if (signsIn) networks_.emplace_back();  // somebody else's answer may be on its way
    auto* reply =
        networks_.back().sendCustomRequest(sent, request.method.c_str(), QByteArray::fromStdString(request.body));
    QObject::connect(reply, &QNetworkReply::readyRead, [reply] {
      if (reply->bytesAvailable() > largestAnswer) reply->abort();
    });
    const bool isSent = request.method != "GET";
    QObject::connect(reply, &QNetworkReply::finished, [=, this, handler = std::move(handler)] {
      reply->deleteLater();
      keepCookies();
      const bool isFromStore = reply->url().host() == server_.host();  // others have accounts of their own
      if (isFromStore && reply->error() == QNetworkReply::AuthenticationRequiredError)
        return handler(make<SignedOutError>());
      // Its text would bring the whole address into the log, with what somebody searched for.
      const auto* error = QMetaEnum::fromType<QNetworkReply::NetworkError>().valueToKey(reply->error());
      const auto content = reply->readAll().toStdString();
      const auto saysWhy = [&] {  // such as HTTP's 400 with an `error`
        const auto document = parseDocument(content);
        return document && refusalIn(document);
      };
      if (reply->error() && !(isSent && saysWhy())) return handler(make<Error>(error));
      handler(isSent && content.empty() ? "{}" : content);  // the store has taken it, and has nothing to say
    });
  }

  QUrl server_;
  Ref<Library> library_;
  Combine::AnyCancellable account_;
  // One for each listener: what the last one still gets may bring cookies, too.
  std::list<QNetworkAccessManager> networks_ = std::list<QNetworkAccessManager>(1);
};

}
