// All episodes of a show in the library.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class SeeAllEpisodesPresenter : public ShelvesPagePresenter {
 public:
  // Has to run before the view loads, because the base takes its graph, address and traits from
  // here. No filter means an address without a query.
  void init(std::string uuid, std::optional<EpisodeUserFilter> filter, bool showsPageHeader,
            Ref<BaseObjectGraph> graph);
};

}

}
