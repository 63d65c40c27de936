#pragma once

#include <string>

#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"

namespace CorvinaKit {

namespace MercatorKit {
class UpsellInformation;
}

namespace CorvinaStoreUI {

// The event for a click on an offer's page. `fields` win over what is known of the page.
ClickMetricsEvent upsellClickEvent(const std::string& name, const UpsellInformation& information, JSON fields = {});

}

}
