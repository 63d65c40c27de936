/*
 * Turns trouble with the store's data into log entries and debug cards. Both report methods log at
 * once and leave the card to the main queue, whatever thread they are called on. The card of an
 * incident opens an alert when tapped, while that of an error just shows its message.
 */
#include "CorvinaStoreUI/Debug/MercatorDiagnostics.h"

#include <string>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "CorvinaStoreUI/Controls/Presentation/KeyWindowProvider.h"
#include "CorvinaStoreUI/Debug/DebugNotificationCenter.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Looks for the presenter when the card is tapped and not when the incident was reported. Without
// one it logs and gives up.
void showIncidentInfoAlert(const ValidationIncident& incident) {
  const auto provider = keyWindowProvider().lock();
  const auto presenter = provider ? provider->rootViewController() : nullptr;
  if (!presenter) return MCRLog("Could not display incident info alert, no key window", LogType::debug);
  const auto alert = make<UIAlertController>(incident.title, incident.message, UIAlertControllerStyle::alert);
  // Keeps a copy of the location, as the button may be tapped after the incident reference has
  // ended.
  const auto copy = [location = incident.location] { UIPasteboard::general().setString(location); };
  alert->addAction(make<UIAlertAction>("Copy", UIAlertActionStyle::default_, copy));
  alert->addAction(make<UIAlertAction>("OK", UIAlertActionStyle::default_));
  presenter->present(alert, true);
}

void showDiagnosticsCard(DebugNotificationCenter::Level level, const std::string& message,
                         const Block& tapAction = {}) {
  // Copies level, message and action, since the caller's references may be gone when the block
  // runs.
  DispatchQueue::main().async([=] { DebugNotificationCenter::shared()->post(level, message, tapAction); });
}

}

void MercatorDiagnostics::report(const std::vector<ValidationIncident>& incidents) {
  for (const auto& incident : incidents) {
    MCRLog("Validation incident in " + incident.location, LogType::info);
    MetricsLogger("validation").log(incident.message, incident.title);
    // Captures the incident by copy, because the card outlives the loop and the caller's list.
    showDiagnosticsCard(DebugNotificationCenter::Level::warning, incident.message,
                        [incident] { showIncidentInfoAlert(incident); });
  }
}

void MercatorDiagnostics::report(Ref<Error> error, LogType type) {
  const auto message = error->localizedDescription();
  // Decides both the card's level and whether a metrics entry is made: a fault gives an error card
  // and an entry, any type but error and fault a warning card alone.
  const bool isGrave = type == LogType::error || type == LogType::fault;
  MCRLog(message, type);
  const auto* category = as<JSONError>(error) ? "json" : as<JSError>(error) ? "js" : "diagnostics";
  if (isGrave) MetricsLogger(category, LogType::info).log(message);  // the developer has just read it
  showDiagnosticsCard(isGrave ? DebugNotificationCenter::Level::error : DebugNotificationCenter::Level::warning,
                      message);
}

}
