#include "CorvinaStoreUI/Debug/MercatorDiagnostics.h"

#include "AppFamily/MercatorKit/Base/Support.h"

namespace CorvinaStoreUI {

void MercatorDiagnostics::report(const std::vector<ValidationIncident>& incidents) {
  for (const auto& incident : incidents) {
    MCRLog("Validation incident in " + incident.location, LogType::info);
    MetricsLogger("validation").log(incident.message, incident.title);
  }
}

void MercatorDiagnostics::report(Ref<Error> error, LogType type) {
  const auto message = error->localizedDescription();
  MCRLog(message, type);
  if (type != LogType::error && type != LogType::fault) return;
  MetricsLogger(as<JSONError>(error) ? "json" : as<JSError>(error) ? "js" : "diagnostics").log(message);
}

}
