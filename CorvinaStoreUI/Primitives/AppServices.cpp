/*
 * Keeps one optional set of services for the whole process; setShared replaces it, and shared
 * gives a pointer into it, or null while it is empty.
 */
#include "CorvinaStoreUI/Primitives/AppServices.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::CorvinaStoreUI {

static std::optional<AppServices>& sharedServices() {
  static auto& services = sharedValue(std::optional<AppServices>());
  return services;
}

// The pointer leads into the holder itself, so don't keep it across a call of setShared.
const AppServices* AppServices::shared() { return sharedServices() ? &*sharedServices() : nullptr; }
void AppServices::setShared(std::optional<AppServices> services) { sharedServices() = std::move(services); }

}
