/*
 * Prepares incidents and failures and hands them to the current configuration's diagnostics, if
 * there are any. Addresses go through withoutSecrets before they become part of a message.
 */
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"

#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "Platform/Foundation/Secrets.h"

namespace CorvinaKit::MercatorKit {

static Ref<StoreDataDiagnostics> currentDiagnostics() {
  const auto configuration = ClientConfiguration::current();
  return configuration ? configuration->diagnostics() : nullptr;
}

void reportIncidents(std::vector<ValidationIncident> incidents, const std::optional<URL>& in) {
  const auto diagnostics = currentDiagnostics();
  if (!diagnostics || incidents.empty()) return;
  for (auto& incident : incidents) {
    if (in) incident.location = withoutSecrets(*in) + " " + incident.location;
    // The location already has the address here, so the message begins with both, as in "address
    // shelves[0].items[1]: message".
    incident.message = incident.location + ": " + incident.message;
  }
  diagnostics->report(incidents);
}

void reportFailure(const Ref<Error>& error, const URL& of) {
  const auto message = withoutSecrets(of) + ": " + error->localizedDescription();
  // The message is new, so the error must be too; of its class, only whether it was a JSONError is
  // kept.
  const auto told = as<JSONError>(error) ? make<JSONError>(message) : make<Error>(message);
  const auto diagnostics = currentDiagnostics();
  if (diagnostics) diagnostics->report(told, NetworkObserver::isReachable() ? LogType::error : LogType::info);
}

}
