// Services of the running app, for views that have no object graph to ask.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace MercatorKit {
class EpisodeControllerProtocol;
class LibraryDataProviderProtocol;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class LibraryViewControllerProviderProtocol;

struct AppServices {
  Ref<StoreDataProvider> storeDataProvider{};
  Ref<LibraryDataProviderProtocol> libraryDataProvider{};
  Ref<EpisodeControllerProtocol> episodeController{};
  Ref<LibraryViewControllerProviderProtocol> libraryViewControllerProvider{};

  static const AppServices* shared();  // null until the app has started
  static void setShared(std::optional<AppServices> services);
};

}

}
