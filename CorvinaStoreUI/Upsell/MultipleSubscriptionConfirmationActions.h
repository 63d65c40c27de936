// What the buttons do on the sheet that lists the channels of subscriptions found among the user's purchases.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class LegacyChannelLockup;
class MetricsController;
}

namespace CorvinaStoreUI {

class MultipleSubscriptionConfirmationActions : public Object {
 public:
  void init(Ref<BaseObjectGraph> graph, Ref<MetricsController> metricsController);  // the sheet's own
  void setSheet(Weak<UIViewController> sheet) { sheet_ = std::move(sheet); }  // which exists only after its buttons
  void seeAllChannels();
  void decline();
  void show(Ref<LegacyChannelLockup> channel);

  static ClickMetricsEvent clickMetricsEvent(const std::string& actionType, const std::string& target);
  static void setPage(Action& action);  // its click counts for the sheet

 private:
  void close(Block then = {});

  Ref<BaseObjectGraph> graph_;
  Ref<MetricsController> metricsController_;
  Weak<UIViewController> sheet_;
};

}

}
