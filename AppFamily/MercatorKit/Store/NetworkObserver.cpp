/*
 * Keeps one shared flag, which starts as true, and a list of weak references to observers. Setting
 * a different value stores it first and then calls the delegates, so one that asks isReachable
 * meanwhile gets the new value.
 */
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"

#include <vector>

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::MercatorKit {

static bool& reachable() {
  static auto& value = sharedValue(true);
  return value;
}

static std::vector<Weak<NetworkObserver>>& observers() {
  static auto& value = sharedValue(std::vector<Weak<NetworkObserver>>());
  return value;
}

void NetworkObserver::init() {
  std::erase_if(observers(), [](const auto& observer) { return observer.expired(); });
  observers().push_back(weak(this));
}

bool NetworkObserver::isReachable() { return reachable(); }

void NetworkObserver::setReachable(bool isReachable) {
  if (isReachable == reachable()) return;
  reachable() = isReachable;
  // Walks a copy, since a delegate that creates an observer changes the list through init.
  for (const auto& observer : std::vector(observers())) {
    const auto alive = observer.lock();
    if (const auto delegate = alive ? alive->delegate() : nullptr) delegate->reachabilityDidChange(isReachable);
  }
}

}
