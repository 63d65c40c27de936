#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"

namespace MercatorKit {

const MetricsFieldsContext MetricsFieldsContext::empty{};
const std::string MetricsFieldsContext::orrinIdStringKey = "orrinIdString";
const MetricsEventType MetricsEventType::impressions{"impressions", {"impressions"}};

}
