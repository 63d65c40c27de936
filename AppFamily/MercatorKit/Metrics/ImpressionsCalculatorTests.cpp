#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

ImpressionMetrics metrics(const std::string& id, std::optional<std::string> parent = {}) {
  return {.id = {id}, .parentID = std::move(parent)};
}

struct ImpressionsCalculatorTest : testing::Test {
  ImpressionsCalculatorTest() {
    calculator->setVisible(true);
    calculator->setViewBounds({0, 0, 100, 200});
  }
  std::vector<std::string> report() {
    std::vector<std::string> seen;
    for (const auto& impression : tracker->impressions()) seen.push_back(impression.id.element);
    tracker->removeAllImpressions();
    return seen;
  }
  Ref<ImpressionsTracker> tracker = make<ImpressionsTracker>();
  Ref<ImpressionsCalculator> calculator = make<ImpressionsCalculator>(tracker);
};

TEST_F(ImpressionsCalculatorTest, countsWhatIsHalfInSight) {
  calculator->addElement(metrics("in"), {0, 0, 100, 100});
  calculator->addElement(metrics("half"), {0, 150, 100, 100});
  calculator->addElement(metrics("less"), {0, 151, 100, 100});
  calculator->increaseImpressionableFrame(metrics("shelf"), {0, 190, 100, 100}, true);
  calculator->increaseImpressionableFrame(metrics("shelf"), {0, 290, 100, 900}, true);
  calculator->addElement(metrics("hidden"), {0, 200, 100, 100});
  EXPECT_THAT(report(), ElementsAre("in", "half", "shelf"));
  calculator->setViewBounds({0, 100, 100, 200});
  EXPECT_THAT(report(), ElementsAre("half", "hidden", "less", "shelf"));
  calculator->setVisible(false);
  calculator->setViewBounds({0, 0, 100, 200});
  EXPECT_THAT(report(), ElementsAre());
}

TEST_F(ImpressionsCalculatorTest, aShelfKeepsItsOwnWindow) {
  const CGRect frame{0, 50, 100, 100};
  calculator->addElement(metrics("shelf"), frame);
  const auto child = calculator->childCalculator({"shelf"});
  child->setViewBounds({0, 0, 100, 100});
  for (int i = 0; i < 4; ++i) {
    calculator->addElement(metrics("shelf"), frame);  // for every cell
    ASSERT_EQ(calculator->childCalculator({"shelf"}), child);
    child->addElement(metrics(std::to_string(i), "shelf"), {i * 60.0, 0, 50, 100});
  }
  EXPECT_THAT(report(), ElementsAre("shelf", "0", "1"));
  calculator->changeImpressionableBounds({60, 0, 100, 100}, {"shelf"});
  child->removeElement(metrics("3", "shelf"));  // computed anew
  calculator->changeImpressionableBounds({120, 0, 100, 100}, {"shelf"});
  EXPECT_THAT(report(), ElementsAre("1", "2"));
  calculator->setViewBounds({0, 500, 100, 200});
  calculator->changeImpressionableBounds({0, 0, 100, 100}, {"shelf"});
  EXPECT_THAT(report(), ElementsAre());
  EXPECT_FALSE(calculator->childCalculator({"unknown"}));
}

}
}
