// The sheet that lists the channels of subscriptions found among the user's purchases. What leaves it is up to the
// actions that it is given.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyChannelLockup;
enum class PageEvent;
}

namespace CorvinaStoreUI {

struct MultipleSubscriptionConfirmationView {
  std::vector<Ref<LegacyChannelLockup>> channels{};
  Block primaryAction{}, dismissAction{};
  std::function<void(Ref<LegacyChannelLockup>)> showChannelAction{};
  Vellum::State<bool> contentFitsScrollView{true};  // otherwise it shines through beneath the buttons
  Vellum::State<bool> isVisible{false};
  Vellum::Environment<MetricsControllerKey> metricsController{};
  Vellum::View body() const;

 private:
  void updateVisibility(PageEvent event, bool isVisible, const char* message) const;
  void forwardAppLifecycleEvent(PageEvent event) const;
};

}

}
