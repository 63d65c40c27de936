#pragma once

#include <functional>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class ClientConfiguration;
class StoreDataProvider;

class StoreDataProviderFactory : public Object {
 public:
  using Maker = std::function<Ref<StoreDataProvider>(const Ref<ClientConfiguration>&)>;
  void init(Ref<ClientConfiguration> configuration) { configuration_ = std::move(configuration); }
  Ref<StoreDataProvider> makeProvider();  // also puts it into the configuration
  static void setMaker(Maker maker);  // by default the file provider over Catalogue

 private:
  Ref<ClientConfiguration> configuration_;
};

}
