/*
 * Makes the store's data provider through a replaceable maker that all factories share, and puts
 * it into the configuration as well as returning it. Until a host sets a maker, files in the
 * bundle's Catalogue folder answer. A new maker counts for later calls of makeProvider, not for
 * providers already made.
 */
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Platform/Foundation/Bundle.h"

namespace CorvinaKit::MercatorKit {

static Ref<StoreDataProvider> makeFileProvider(const Ref<ClientConfiguration>&) {
  return make<FileStoreDataProvider>(Bundle::main()->folder() + "/Catalogue");
}

static StoreDataProviderFactory::Maker& providerMaker() {
  static auto& maker = sharedValue(StoreDataProviderFactory::Maker(makeFileProvider));
  return maker;
}

Ref<StoreDataProvider> StoreDataProviderFactory::makeProvider() {
  auto provider = providerMaker()(configuration_);
  if (!provider) fatalError("The host's maker has made no StoreDataProvider");
  configuration_->setStoreDataProvider(provider);
  return provider;
}

// An empty maker brings the file provider back.
void StoreDataProviderFactory::setMaker(Maker maker) { providerMaker() = maker ? std::move(maker) : makeFileProvider; }

}
