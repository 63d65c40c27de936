#include "CorvinaStoreUI/Upsell/UpsellClickEvent.h"

#include <utility>

#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"

namespace CorvinaKit::CorvinaStoreUI {

ClickMetricsEvent upsellClickEvent(const std::string& name, const UpsellInformation& information, JSON fields) {
  const auto type = information.isForConfirmationSheet() ? MetricsPageType::subscriptionFound : MetricsPageType::upsell;
  fields.emplace("pageType", stringValue(type));
  if (information.productId()) fields.emplace("channelOrrinId", *information.productId());
  const auto page = information.pageMetrics().pageFields.value_or(JSON::object());
  for (const auto* key : {"pageId", "pageUrl"})
    if (const auto value = stringAt(page, key)) fields.emplace(key, *value);
  if (const auto* details = page.find("pageDetails")) fields.emplace("pageDetails", *details);
  return {name, std::move(fields)};
}

}
