#include "CorvinaStoreUI/Primitives/ImpressMetricsModifier.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Testing.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

class ImpressMetricsModifierTests : public testing::Test {
 protected:
  void SetUp() override {
    resetFamily();
    controller = make<MetricsController>(make<BaseObjectGraph>());
    controller->impressionsCalculator()->setViewBounds({0, 0, 100, 100});
    controller->impressionsCalculator()->setVisible(true);
    lockup->setImpressionMetrics(ImpressionMetrics{.id = {"orbit"}});
  }
  Vellum::View row(Ref<MetricsController> reportingTo) const {
    return Vellum::box(300, 300).modifier(impressMetrics(lockup, 3, reportingTo));
  }
  std::vector<ImpressionMetrics> seen() const { return controller->impressionsTracker()->impressions(); }

  Ref<MetricsController> controller;
  Ref<LegacyLockup> lockup = make<LegacyLockup>();
};

TEST_F(ImpressMetricsModifierTests, aLockupCountsWhileItIsOnScreen) {
  Vellum::TestHost host(row(controller));
  ASSERT_THAT(seen(), SizeIs(1));
  EXPECT_EQ(seen()[0].fields["impressionIndex"], 3);
  host.show(row(controller));
  host.show({});
  controller->impressionsTracker()->removeAllImpressions();
  controller->impressionsCalculator()->setViewBounds({0, 0, 90, 90});
  EXPECT_THAT(seen(), IsEmpty());

  lockup->setImpressionMetrics(ImpressionMetrics{.id = {"renamed"}});  // asked for anew at each appearance
  host.show(row(controller));
  ASSERT_THAT(seen(), SizeIs(1));
  EXPECT_EQ(seen()[0].id.element, "renamed");
}

TEST_F(ImpressMetricsModifierTests, withoutControllerOrMetricsNothingIsRecorded) {
  Vellum::TestHost host(row(nullptr));
  host.show({});
  lockup->setImpressionMetrics({});
  host.show(row(controller));
  host.show({});
  EXPECT_THAT(seen(), IsEmpty());
}

}
}
