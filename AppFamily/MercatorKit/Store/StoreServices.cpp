#include "AppFamily/MercatorKit/Store/StoreServices.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Platform/Foundation/Bundle.h"

namespace MercatorKit {

static Ref<StoreDataDiagnostics> currentDiagnostics() {
  const auto configuration = ClientConfiguration::current();
  return configuration ? configuration->diagnostics() : nullptr;
}

void reportIncidents(std::vector<ValidationIncident> incidents, const std::optional<URL>& in) {
  const auto diagnostics = currentDiagnostics();
  if (!diagnostics || incidents.empty()) return;
  for (auto& incident : incidents) {
    if (in) incident.location = withoutQuery(*in).absoluteString() + " " + incident.location;
    incident.message = incident.location + ": " + incident.message;
  }
  diagnostics->report(incidents);
}

void reportFailure(const Ref<Error>& error, const URL& of) {
  const auto message = withoutQuery(of).absoluteString() + ": " + error->localizedDescription();
  const auto told = as<JSONError>(error) ? make<JSONError>(message) : make<Error>(message);
  const auto diagnostics = currentDiagnostics();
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
  std::erase_if(observers(), [](const auto& observer) { return observer.expired(); });
  observers().push_back(weak(this));
}

bool NetworkObserver::isReachable() { return reachable(); }

void NetworkObserver::setReachable(bool isReachable) {
  if (isReachable == reachable()) return;
  reachable() = isReachable;
  for (const auto& observer : std::vector(observers())) {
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
  auto provider = providerMaker()(configuration_);
  configuration_->setStoreDataProvider(provider);
  return provider;
}

void StoreDataProviderFactory::setMaker(Maker maker) { providerMaker() = maker ? std::move(maker) : makeFileProvider; }

void StoreDataCache::init() {
  cleanup_ = MCRRebootstrapCoordinator::sharedCoordinator().registerCleanupHandler(
      weakly(this, [](StoreDataCache& cache) { cache.documents_.clear(); }));
}

std::optional<JSONObject> StoreDataCache::document(const URL& url) const {
  const auto documents = documents_.find(withoutQuery(url));
  if (documents == documents_.end()) return std::nullopt;
  const auto found = documents->second.find(url);
  return found == documents->second.end() ? std::nullopt : std::optional(found->second);
}

void StoreDataCache::setDocument(const URL& url, JSONObject document) {
  documents_[withoutQuery(url)].insert_or_assign(url, std::move(document));
}

void StoreDataCache::removeDocuments(const URL& url) { documents_.erase(withoutQuery(url)); }

void StoreDataProviderWrapper::init(Ref<StoreDataProviderFactory> factory,
                                    Ref<EpisodeStateController<EpisodeDownloadState>>,
                                    Ref<StoreDataCacheProtocol> cache) {
  provider_ = factory->makeProvider();
  cache_ = std::move(cache);
  changeSubscription_ = provider_->changes().sink(weakly(this, [](StoreDataProviderWrapper& wrapper, const URL& url) {
    ++wrapper.changeCount_;
    wrapper.cache_->removeDocuments(url);
  }));
}

Later<JSONObject> StoreDataProviderWrapper::load(StoreRequest request) {
  if (request.method != "GET") return provider_->load(std::move(request));
  if (auto cached = request.isRefresh ? std::nullopt : cache_->document(request.url)) {
    const auto answer = make<Promise<JSONObject>>();
    answer->resolve(*std::move(cached));
    return answer;
  }
  const auto url = request.url;
  const auto answer = provider_->load(std::move(request));
  // What was loaded before a change must not be kept after it.
  answer->then(
      weakly(this, [url, count = changeCount_](StoreDataProviderWrapper& wrapper, const Result<JSONObject>& document) {
        if (document && count == wrapper.changeCount_) wrapper.cache_->setDocument(url, document.value());
      }));
  return answer;
}

}
