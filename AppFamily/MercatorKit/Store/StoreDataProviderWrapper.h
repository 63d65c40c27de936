#pragma once

#include <optional>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Combine/AnyPublisher.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

class StoreDataCacheProtocol;
class StoreDataProviderFactory;

class RenewingStoreDataProvider {  // asked for at run time
 public:
  virtual ~RenewingStoreDataProvider() = default;
  // Asks the store for the document if what is kept of it is old or gone, and announces it if it has changed.
  virtual void renewIfOld(const URL& url) = 0;
};

// The one the app keeps.
class StoreDataProviderWrapper : public Object, public StoreDataProvider, public RenewingStoreDataProvider {
 public:
  void init(Ref<StoreDataProviderFactory> factory,
            Ref<EpisodeStateController<EpisodeDownloadState>> episodeDownloadStateController,
            Ref<StoreDataCacheProtocol> cache);
  // GETs are cached until something changes them. What is old answers, too, and is renewed behind that.
  Later<JSONObject> load(StoreRequest request) override;
  Later<std::string> loadData(URL url) override { return answerOf(provider_->loadData(std::move(url))); }
  // In the next turn, each once: a host that takes over a library tells of hundreds.
  Combine::AnyPublisher<URL> changes() override { return *changes_; }
  std::optional<MCRBagContract> bagContract() override { return provider_->bagContract(); }
  TimeInterval timeUntilOld() const override { return provider_->timeUntilOld(); }
  Ref<BaseObjectGraph> objectGraph() override { return provider_->objectGraph(); }
  void renewIfOld(const URL& url) override;

 private:
  void announce(const URL& url);
  void forget(const URL& url);
  Later<JSONObject> answer(StoreRequest request);
  Later<JSONObject> ask(StoreRequest request, bool announcesNews = false);

  Ref<StoreDataProvider> provider_;
  Ref<StoreDataCacheProtocol> cache_;
  Ref<Combine::PassthroughSubject<URL>> changes_ = make<Combine::PassthroughSubject<URL>>();
  Combine::AnyCancellable changeSubscription_, accountSubscription_;
  std::unordered_set<URL> changed_;  // in this turn
  int changeCount_ = 0, session_ = 0;  // the second counts who has signed in and out
  std::vector<URL> renewed_;  // just now
};

}
