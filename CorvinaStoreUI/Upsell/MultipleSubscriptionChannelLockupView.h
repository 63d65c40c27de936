// Channels as a centred grid of round lockups, each of them a button.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Layout/GeometryReader.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyChannelLockup;
}

namespace CorvinaStoreUI {

struct MultipleSubscriptionChannelLockupView {
  Vellum::GeometryProxy parentGeometry{};  // its width decides how many stand in a row
  std::vector<Ref<LegacyChannelLockup>> channels{};
  std::function<void(Ref<LegacyChannelLockup>)> showChannelAction{};
  Grid grid = Grid::c;
  Vellum::Environment<MetricsControllerKey> metricsController{};
  Vellum::Environment<Vellum::DynamicTypeSizeKey> textSize{};
  Vellum::View body() const;

  // How many channels each row holds. A last one isn't left alone where three or more have room.
  static std::vector<int> rowLengths(int channels, int columns);

 private:
  Vellum::View lockup(int index, CGFloat width) const;
};

}

}
