// A list of the library's shows.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class ShowListPresenter : public ShelvesPagePresenter {
 public:
  // The text for each case becomes part of an address, so a new case needs a library page that
  // answers to it, and a renamed one may need its page renamed.
  enum class Kind { recentlyUpdated, recentlyAdded, shows };
  void init(Ref<BaseObjectGraph> graph, Kind kind, bool showsPageHeader);
  std::optional<DeletableExtension<ModernShelf>> deletableExtension() override;
};

}

}
