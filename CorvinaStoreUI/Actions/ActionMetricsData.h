// What the app reports of an action: what the action says itself, else a click on it.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

std::vector<MetricsData> metricsData(const Ref<Action>& action, const Any& from,
                                     const Ref<ImpressionsTracker>& impressionsTracker, const Ref<UIView>& view,
                                     const std::optional<ChildAndParentLocation>& locationFields);

}

}
