// The store's pages and pictures, from a server. Those under library:// are the library's.
#pragma once

#include <AppFamily/MercatorKit/Base/Support.h>
#include <AppFamily/MercatorKit/Store/StoreDataProvider.h>

#include <QNetworkAccessManager>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QNetworkReply>
#include <list>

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
    beginSession();
    const auto cookies = QByteArray::fromStdString(NSUserDefaults::standard()->string(cookiesKey()).value_or(""));
    sessions_.back().cookieJar()->setCookiesFromUrl(QNetworkCookie::parseCookies(cookies), urlOf(server_));
    account_ = ACAccountStore::changes().sink([this](const auto& account) {
      if (account) return;
      beginSession();  // whoever ended the last one, the listener or the store
      keepCookies();
    });
  }
  Later<JSONObject> load(StoreRequest request) override {
    const auto answer = make<Promise<JSONObject>>();
    if (request.url.scheme() == "library") {
      answer->resolve(library_->page(request.url));
      return answer;
    }
    if (request.method == "POST" && request.url.path() == "/account/session") beginSession();
    fetch(request, sessions_.back(), [=, library = library_](const Result<std::string>& text) {
      const auto page = text ? parseDocument(text.value(), request.url) : text.error();
      if (page) library->learn(request.url, page.value());
      answer->settle(page);
    });
    return answer;
  }
  Later<std::string> loadData(URL picture) override {
    const auto answer = make<Promise<std::string>>();
    fetch({.url = picture}, pictures_, [=](const auto& file) { answer->settle(file); });
    return answer;
  }
  Combine::AnyPublisher<URL> changes() override { return *library_->changes(); }  // pages to load again
  std::optional<MCRBagContract> bagContract() override { return {}; }

 private:
  // Each has cookies of its own, since answers to the one before may still bring some. No server may send its pages on
  // to another: Qt would take the cookies along.
  void beginSession() { sessions_.emplace_back().setRedirectPolicy(QNetworkRequest::SameOriginRedirectPolicy); }
  std::string cookiesKey() const { return "cookies of " + server_; }
  void keepCookies() {  // so that the store still knows who is signed in when the app starts again
    std::string cookies;
    for (auto cookie : sessions_.back().cookieJar()->cookiesForUrl(urlOf(server_))) {
      if (!cookie.domain().startsWith(u'.')) cookie.setDomain({});  // else all servers below this one would get it
      cookies += cookie.toRawForm().toStdString() + "\n";
    }
    const auto settings = NSUserDefaults::standard();
    if (settings->string(cookiesKey()).value_or("") != cookies) settings->set(cookiesKey(), cookies);
  }

  static QUrl urlOf(const std::string& address) { return QUrl(QString::fromStdString(address)); }
  void fetch(const StoreRequest& request, QNetworkAccessManager& network,
             std::function<void(const Result<std::string>&)> handler) {
    QNetworkRequest sent(urlOf(server_).resolved(urlOf(addressOn(server_, request.url.absoluteString()))));
    sent.setTransferTimeout();  // when nothing comes for half a minute
    for (const auto& [name, value] : request.headers) sent.setRawHeader(name.c_str(), value.c_str());
    // Unlike get(), this reads no files of the listener's.
    auto* reply = network.sendCustomRequest(sent, request.method.c_str(), QByteArray::fromStdString(request.body));
    QObject::connect(reply, &QNetworkReply::readyRead, [reply] {
      if (reply->bytesAvailable() > 16 << 20) reply->abort();  // 16 MB
    });
    QObject::connect(reply, &QNetworkReply::finished, [=, this, handler = std::move(handler)] {
      reply->deleteLater();
      keepCookies();
      auto status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
      if (status == 401 && reply->url().host() != urlOf(server_).host()) status = 403;  // it has accounts of its own
      if (reply->error() && status < 400) return handler(make<Error>(reply->errorString().toStdString()));
      handler(httpAnswer(status, reply->readAll().toStdString(), request));
    });
  }

  std::string server_;
  Ref<Library> library_;
  Combine::AnyCancellable account_;
  std::list<QNetworkAccessManager> sessions_;  // the last one goes on
  QNetworkAccessManager pictures_;  // which may lie anywhere
};

}
