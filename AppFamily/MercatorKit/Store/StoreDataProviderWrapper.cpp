/*
 * Puts a cache, a time limit and change notices in front of another store provider. GETs are
 * answered from the cache where possible, and an old document is renewed behind its answer; other
 * requests go straight to the provider and drop the page's documents afterwards. changeCount_ and
 * session_ are noted when a request starts and compared when it ends, so that an answer overtaken
 * by a change or by another account isn't kept.
 */
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/DispatchQueue.h"

namespace CorvinaKit::MercatorKit {

void StoreDataProviderWrapper::init(Ref<StoreDataProviderFactory> factory,
                                    Ref<EpisodeStateController<EpisodeDownloadState>>,
                                    Ref<StoreDataCacheProtocol> cache) {
  provider_ = factory->makeProvider();
  cache_ = std::move(cache);
  changeSubscription_ = provider_->changes().sink(weakly(this, [](StoreDataProviderWrapper& wrapper, const URL& url) {
    wrapper.forget(url);
    wrapper.announce(url);
  }));
  accountSubscription_ =
      ACAccountStore::changes().sink(weakly(this, [](StoreDataProviderWrapper& wrapper) { ++wrapper.session_; }));
}

void StoreDataProviderWrapper::announce(const URL& url) {
  // The first URL schedules the sending and later ones just join the set. If A, B and A change in
  // one turn, one block sends A and B once each.
  if (!changed_.insert(url).second || changed_.size() > 1) return;
  DispatchQueue::main().async(weakly(this, [](StoreDataProviderWrapper& wrapper) {
    // The set is emptied before the sending, so a change announced by a listener starts a new
    // batch instead of altering the set being walked.
    for (const auto& each : std::exchange(wrapper.changed_, {})) wrapper.changes_->send(each);
  }));
}

void StoreDataProviderWrapper::forget(const URL& url) {
  ++changeCount_;
  cache_->removeDocuments(url);
}

// Else a page would load for ever or a form be sent for ever, and nobody could try again.
static void failWithoutAnswer(const Later<JSONObject>& answer) {
  constexpr TimeInterval patience = 60;
  const auto end = make<DispatchWorkItem>([answer] { answer->reject(make<Error>("There was no answer in time")); });
  DispatchQueue::main().asyncAfter(patience, end);
  // Any outcome cancels the limit, so that it strikes an answer still open.
  answer->then([end](const auto&) { end->cancel(); });
}

Later<JSONObject> StoreDataProviderWrapper::answer(StoreRequest request) {
  const auto answer = answerOf(provider_->load(std::move(request)));
  failWithoutAnswer(answer);
  // Whom the store no longer knows isn't signed in, unless they have signed in again meanwhile.
  answer->then(
      weakly(this, [session = session_](StoreDataProviderWrapper& wrapper, const Result<JSONObject>& document) {
        if (as<SignedOutError>(document.error()) && session == wrapper.session_) ACAccountStore::sessionDidEnd();
      }));
  return answer;
}

Later<JSONObject> StoreDataProviderWrapper::load(StoreRequest request) {
  if (request.method != "GET") {
    const auto url = request.url;
    const auto answer = this->answer(std::move(request));
    // Forgets on failure, too: a form whose answer timed out may still have reached the store.
    answer->then(weakly(this, [url](StoreDataProviderWrapper& wrapper, const auto&) { wrapper.forget(url); }));
    return answer;
  }
  if (auto cached = request.isRefresh ? std::nullopt : cache_->document(request.url)) {
    const auto answer = make<Promise<JSONObject>>();
    answer->resolve(*std::move(cached));
    renewIfOld(request.url);
    return answer;
  }
  return ask(std::move(request));
}

Later<JSONObject> StoreDataProviderWrapper::ask(StoreRequest request, bool announcesNews) {
  const auto url = request.url;
  const auto answer = this->answer(std::move(request));
  // What was asked for before a change, or by another account, must not be kept after it.
  answer->then(weakly(this, [=, count = changeCount_, session = session_](StoreDataProviderWrapper& wrapper,
                                                                          const Result<JSONObject>& document) {
    if (!document || count != wrapper.changeCount_ || session != wrapper.session_) return;
    const auto before = wrapper.cache_->document(url);
    wrapper.cache_->setDocument(url, document.value());
    // A document that has left the cache meanwhile counts as news, since nothing differs from
    // something.
    if (announcesNews && before != document.value()) wrapper.announce(url);
  }));
  return answer;
}

void StoreDataProviderWrapper::renewIfOld(const URL& url) {
  const auto date = cache_->date(url);
  const auto now = Date::now();  // earlier than the document's if the clock was set back
  const bool isOld = !date || now < *date || now.secondsSince1970 - date->secondsSince1970 > timeUntilOld();
  // One renewal per URL at a time, however often the page is loaded while it runs.
  if (!isOld || std::ranges::find(renewed_, url) != renewed_.end()) return;
  renewed_.push_back(url);
  ask({.url = url, .isRefresh = true}, true)->then(weakly(this, [url](StoreDataProviderWrapper& wrapper, const auto&) {
    // Runs after a failure as well, or the URL would stay listed and not be renewed again.
    std::erase(wrapper.renewed_, url);
  }));
}

}
