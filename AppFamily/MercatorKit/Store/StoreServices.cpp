/*
 * Holds the state the store code shares in the process, and the path a document takes through it.
 * ClientConfiguration makes itself current when initialized, and the reporting functions find
 * their diagnostics through it. The factory makes a provider and the wrapper loads through that,
 * keeping documents in StoreDataCache. Changes of the account empty the cache and raise the
 * wrapper's session_, which keeps late answers for the last account out of it.
 */
#include "AppFamily/MercatorKit/Store/StoreServices.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Secrets.h"

namespace CorvinaKit::MercatorKit {

static Ref<StoreDataDiagnostics> currentDiagnostics() {
  const auto configuration = ClientConfiguration::current();
  // Null until a configuration has been initialized; both reporting functions then drop what they
  // are told.
  return configuration ? configuration->diagnostics() : nullptr;
}

void reportIncidents(std::vector<ValidationIncident> incidents, const std::optional<URL>& in) {
  const auto diagnostics = currentDiagnostics();
  if (!diagnostics || incidents.empty()) return;
  for (auto& incident : incidents) {
    // The location must be completed first, as the message takes it over. Location "title" and
    // message "is missing" become "<page> title" and "<page> title: is missing".
    if (in) incident.location = withoutSecrets(*in) + " " + incident.location;
    incident.message = incident.location + ": " + incident.message;
  }
  diagnostics->report(incidents);
}

void reportFailure(const Ref<Error>& error, const URL& of) {
  const auto message = withoutSecrets(of) + ": " + error->localizedDescription();
  // The message needs a new error to carry the URL, and JSONError is made anew as such so that
  // diagnostics can still tell it from other failures.
  const auto told = as<JSONError>(error) ? make<JSONError>(message) : make<Error>(message);
  const auto diagnostics = currentDiagnostics();
  // Without a network failures are to be expected, so they are logged as info.
  if (diagnostics) diagnostics->report(told, NetworkObserver::isReachable() ? LogType::error : LogType::info);
}

static bool& reachable() {
  static auto& value = sharedValue(true);
  return value;
}

static std::vector<Weak<NetworkObserver>>& observers() {
  static auto& value = sharedValue(std::vector<Weak<NetworkObserver>>());
  return value;
}

void NetworkObserver::init() {
  // Sweeps out dead observers whenever one is added, so the list doesn't grow with each that has
  // come and gone.
  std::erase_if(observers(), [](const auto& observer) { return observer.expired(); });
  observers().push_back(weak(this));
}

bool NetworkObserver::isReachable() { return reachable(); }

void NetworkObserver::setReachable(bool isReachable) {
  if (isReachable == reachable()) return;
  reachable() = isReachable;
  // Walks a copy, because a delegate may make another observer, and that changes the list.
  for (const auto& observer : std::vector(observers())) {
    // The strong reference keeps the observer alive while its delegate is told.
    const auto alive = observer.lock();
    if (const auto delegate = alive ? alive->delegate() : nullptr) delegate->reachabilityDidChange(isReachable);
  }
}

static Ref<ClientConfiguration>& currentConfiguration() {
  static auto& configuration = sharedValue(Ref<ClientConfiguration>());
  return configuration;
}

void ClientConfiguration::init(Ref<StoreDataDiagnostics> diagnostics, Ref<MetricsRecorder> metricsRecorder,
                               Ref<NetworkObserver> networkObserver) {
  diagnostics_ = std::move(diagnostics);
  metricsRecorder_ = std::move(metricsRecorder);
  networkObserver_ = std::move(networkObserver);
  // The configuration initialized last is the current one. It is held strongly, so it lives at
  // least until another takes its place.
  currentConfiguration() = strong(this);
}

Ref<ClientConfiguration> ClientConfiguration::current() { return currentConfiguration(); }

static Ref<StoreDataProvider> makeFileProvider(const Ref<ClientConfiguration>&) {
  return make<FileStoreDataProvider>(Bundle::main()->folder() + "/Catalogue");
}

static StoreDataProviderFactory::Maker& providerMaker() {
  static auto& maker = sharedValue(StoreDataProviderFactory::Maker(makeFileProvider));
  return maker;
}

Ref<StoreDataProvider> StoreDataProviderFactory::makeProvider() {
  // The maker runs before the provider is put into the configuration, so it can't look for it
  // there.
  auto provider = providerMaker()(configuration_);
  if (!provider) fatalError("The host's maker has made no StoreDataProvider");
  configuration_->setStoreDataProvider(provider);
  return provider;
}

void StoreDataProviderFactory::setMaker(Maker maker) { providerMaker() = maker ? std::move(maker) : makeFileProvider; }

void StoreDataCache::init() {
  // One weak handler serves both the cleanup and the account changes, and neither keeps the cache
  // alive.
  const auto clear = weakly(this, [](StoreDataCache& cache) { cache.documents_.clear(); });
  cleanup_ = MCRRebootstrapCoordinator::sharedCoordinator().registerCleanupHandler(clear);
  accountSubscription_ = ACAccountStore::changes().sink([clear](const auto&) { clear(); });
}

const StoreDataCache::Document* StoreDataCache::find(const URL& url) const {
  const auto found = std::ranges::find(documents_, url, &Document::url);
  // The pointer holds until documents_ next changes, so the callers copy what they need at once.
  return found == documents_.end() ? nullptr : &*found;
}

std::optional<JSONObject> StoreDataCache::document(const URL& url) const {
  const auto* found = find(url);
  return found ? std::optional(found->content) : std::nullopt;
}

std::optional<Date> StoreDataCache::date(const URL& url) const {
  const auto* found = find(url);
  return found ? std::optional(found->date) : std::nullopt;
}

void StoreDataCache::setDocument(const URL& url, JSONObject document) {
  constexpr std::size_t mostDocuments = 100;
  // A document set again moves to the back with a new date. The front is thus the one stored
  // longest ago, and reading doesn't alter that order.
  std::erase_if(documents_, [&](const Document& present) { return present.url == url; });
  documents_.push_back({url, withoutQuery(url), std::move(document), Date::now()});
  // The 101st document pushes out the front one.
  if (documents_.size() > mostDocuments) documents_.pop_front();
}

void StoreDataCache::removeDocuments(const URL& url) {
  // Compares pages without their query, so a change of /show?id=1 also removes /show and
  // /show?id=2.
  std::erase_if(documents_, [page = withoutQuery(url)](const Document& present) { return present.page == page; });
}

void StoreDataProviderWrapper::init(Ref<StoreDataProviderFactory> factory,
                                    Ref<EpisodeStateController<EpisodeDownloadState>>,
                                    Ref<StoreDataCacheProtocol> cache) {
  provider_ = factory->makeProvider();
  cache_ = std::move(cache);
  // The cached copy goes before the news is told, so that a listener who loads the page again
  // reaches the provider.
  changeSubscription_ = provider_->changes().sink(weakly(this, [](StoreDataProviderWrapper& wrapper, const URL& url) {
    wrapper.forget(url);
    wrapper.announce(url);
  }));
  accountSubscription_ =
      ACAccountStore::changes().sink(weakly(this, [](StoreDataProviderWrapper& wrapper) { ++wrapper.session_; }));
}

void StoreDataProviderWrapper::announce(const URL& url) {
  // A set larger than one means that a block is already waiting to send it.
  if (!changed_.insert(url).second || changed_.size() > 1) return;
  DispatchQueue::main().async(weakly(this, [](StoreDataProviderWrapper& wrapper) {
    for (const auto& each : std::exchange(wrapper.changed_, {})) wrapper.changes_->send(each);
  }));
}

void StoreDataProviderWrapper::forget(const URL& url) {
  // Counts even if nothing was cached, because a request under way may still bring what was true
  // before the change.
  ++changeCount_;
  cache_->removeDocuments(url);
}

// Else a page would load for ever or a form be sent for ever, and nobody could try again.
static void failWithoutAnswer(const Later<JSONObject>& answer) {
  constexpr TimeInterval patience = 60;
  const auto end = make<DispatchWorkItem>([answer] { answer->reject(make<Error>("There was no answer in time")); });
  DispatchQueue::main().asyncAfter(patience, end);
  answer->then([end](const auto&) { end->cancel(); });
}

Later<JSONObject> StoreDataProviderWrapper::answer(StoreRequest request) {
  const auto answer = answerOf(provider_->load(std::move(request)));
  failWithoutAnswer(answer);
  // Whom the store no longer knows isn't signed in, unless they have signed in again meanwhile.
  answer->then(
      weakly(this, [session = session_](StoreDataProviderWrapper& wrapper, const Result<JSONObject>& document) {
        // Ending the session raises session_ through the account's changes, so further failures of
        // requests from that session find another number and do nothing.
        if (as<SignedOutError>(document.error()) && session == wrapper.session_) ACAccountStore::sessionDidEnd();
      }));
  return answer;
}

Later<JSONObject> StoreDataProviderWrapper::load(StoreRequest request) {
  if (request.method != "GET") {
    const auto url = request.url;
    const auto answer = this->answer(std::move(request));
    answer->then(weakly(this, [url](StoreDataProviderWrapper& wrapper, const auto&) { wrapper.forget(url); }));
    return answer;
  }
  // A refresh skips the cache, as renewIfOld would otherwise be answered with the very document it
  // wants to replace.
  if (auto cached = request.isRefresh ? std::nullopt : cache_->document(request.url)) {
    const auto answer = make<Promise<JSONObject>>();
    answer->resolve(*std::move(cached));
    // The caller already has the old document; if the renewal brings another, listeners hear of it
    // through changes().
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
    // If changeCount_ was 4 at the start and a form has made it 5, the answer still reaches its
    // caller but isn't cached.
    if (!document || count != wrapper.changeCount_ || session != wrapper.session_) return;
    const auto before = wrapper.cache_->document(url);
    wrapper.cache_->setDocument(url, document.value());
    if (announcesNews && before != document.value()) wrapper.announce(url);
  }));
  return answer;
}

void StoreDataProviderWrapper::renewIfOld(const URL& url) {
  const auto date = cache_->date(url);
  const auto now = Date::now();  // earlier than the document's if the clock was set back
  // With 300 seconds until old, a document of 300 seconds is still fresh and one of 301 is old. A
  // date in the future counts as old, or it would stay fresh until the clock caught up.
  const bool isOld = !date || now < *date || now.secondsSince1970 - date->secondsSince1970 > timeUntilOld();
  if (!isOld || std::ranges::find(renewed_, url) != renewed_.end()) return;
  // Listed before the request starts, so that another load meanwhile finds it.
  renewed_.push_back(url);
  ask({.url = url, .isRefresh = true}, true)->then(weakly(this, [url](StoreDataProviderWrapper& wrapper, const auto&) {
    std::erase(wrapper.renewed_, url);
  }));
}

}
