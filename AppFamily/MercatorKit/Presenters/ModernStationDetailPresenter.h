/*
 * Declares a station page that remembers whether the library has listed its station, and publishes
 * anew when the size class changes.
 */
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

class StationDetail;

// Its page closes when the station is deleted.
class ModernStationDetailPresenter : public ShelvesPagePresenter, public ExpandablePagePresenter {
 public:
  void init(Ref<BaseObjectGraph> graph, std::optional<URL> stationUrl, Ref<StationDetail> station, bool isMacIdiom);
  void sizeClassDidChange() override { publishContent(); }

 private:
  // Starts as false, so that lists which come before the station was first seen don't close the
  // page.
  bool isThere_ = false;
  Combine::AnyCancellable stations_;
};

}

}
