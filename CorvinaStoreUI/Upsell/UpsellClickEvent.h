#pragma once

#include <string>

#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"

namespace MercatorKit {
class UpsellInformation;
}

namespace CorvinaStoreUI {

// A click on the page of that offer. What the fields say wins over what is known of the page.
ClickMetricsEvent upsellClickEvent(const std::string& name, const UpsellInformation& information, JSON fields = {});

}
