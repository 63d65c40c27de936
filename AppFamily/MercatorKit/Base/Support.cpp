/*
 * Holds small shared services: a log, the current build type and a coordinator that runs cleanup
 * handlers after a storefront change. The coordinator refers to its handlers weakly, so each works
 * only as long as somebody keeps the object that registering returned. A change during a delay is
 * held back until the last delay ends.
 */
#include "AppFamily/MercatorKit/Base/Support.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

void MCRLog(std::string_view message, LogType type) {
  static const auto& logger = *new Logger("MercatorKit", "Console");
  // The message is an argument and not the format, so a percent sign in it is printed as it is.
  logger.log(type, "%{public}@", message);
}

std::string MetricsLogger::joinedValues(std::initializer_list<std::string> values) { return joined(values, ", "); }

std::string& MCRBuildTypeGetCurrent() {
  static auto& type = sharedValue(std::string("release"));
  return type;
}

bool MCRBuildTypeIsAnyOf(std::initializer_list<std::string> types) {
  return std::find(types.begin(), types.end(), MCRBuildTypeGetCurrent()) != types.end();
}

class MCRRebootstrapCoordinator::Registration : public Object {
 public:
  void init(Block handler) { handler_ = std::move(handler); }
  void run() const { handler_(); }

 private:
  Block handler_;
};

MCRRebootstrapCoordinator& MCRRebootstrapCoordinator::sharedCoordinator() {
  static auto& coordinator = sharedValue(MCRRebootstrapCoordinator());
  return coordinator;
}

Ref<Object> MCRRebootstrapCoordinator::registerCleanupHandler(Block handler) {
  std::erase_if(registrations_, [](const auto& registration) { return registration.expired(); });
  const auto registration = make<Registration>(std::move(handler));
  registrations_.push_back(registration);
  return registration;
}

void MCRRebootstrapCoordinator::simulateStorefrontChange() {
  isChangePending_ = delays_ > 0;
  if (isChangePending_) return;
  // A handler added during the loop waits for the next change, and one released during it is
  // skipped by lock.
  for (const auto& registration : std::vector(registrations_))  // handlers may register others
    if (const auto alive = registration.lock()) alive->run();
}

void MCRRebootstrapCoordinator::beginDelayingNotifications() { ++delays_; }

void MCRRebootstrapCoordinator::endDelayingNotifications() {
  if (delays_ > 0) --delays_;
  // With two delays and two changes, the first end leaves delays_ at 1 and the second runs the
  // handlers once.
  if (delays_ == 0 && isChangePending_) simulateStorefrontChange();
}

}
