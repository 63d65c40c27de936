/*
 * Checks how a group deals out its lines by reading numberOfLines from three labels after each
 * layout. Two of them hold a text of several lines and the one between them a short one, so that
 * lines left over by one label can be seen to reach the next.
 */
#include "CorvinaStoreUI/Primitives/ZTLineCountLayoutGroup.h"

#include <gmock/gmock.h>

#include <limits>

#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

struct ZTLineCountLayoutGroupTest : testing::Test {
  static Ref<UILabel> label(const std::string& text) {
    const auto label = make<UILabel>(CGRect(0, 0, 200, 20));
    label->setText(text);
    return label;
  }
  const std::string manyLines = std::string(40, 'a') + " " + std::string(40, 'b') + " " + std::string(40, 'c');
  Ref<UILabel> first = label(manyLines), second = label("One line"), third = label(manyLines);
  std::vector<int> limits() const { return {first->numberOfLines(), second->numberOfLines(), third->numberOfLines()}; }
};

TEST_F(ZTLineCountLayoutGroupTest, servesLabelsByPriority) {
  // As unsigned numbers the priorities run -1, 3, 1, so first is served before second and third.
  // Of five lines first takes its limit of 2, second needs just 1 of its 2, and third gets the
  // remaining 2 though it may have 3.
  const auto group = make<ZTLineCountLayoutGroup>(5);
  group->addLabel(third, 3, 1);
  group->addLabel(first, 2, -1);
  group->addLabel(second, 2, 3);
  group->layout();
  EXPECT_THAT(limits(), ElementsAre(2, 1, 2)) << "what one leaves, others get";
  const auto lineHeight = first->font()->lineHeight();
  // Three lines fit into 3.5, which first and second use up; the half line left is no line for
  // third.
  group->layout({200, 3.5 * lineHeight});
  EXPECT_THAT(limits(), ElementsAre(2, 1, 0));
  for (const auto height : {-10.0, std::numeric_limits<double>::quiet_NaN()}) {
    group->layout({200, height});
    EXPECT_THAT(limits(), ElementsAre(0, 0, 0)) << height;
  }
  group->layout({200, std::numeric_limits<double>::max()});
  EXPECT_THAT(limits(), ElementsAre(2, 1, 2));
}

TEST_F(ZTLineCountLayoutGroupTest, keepsToTheTotalWhereLabelsHaveNoLimit) {
  const auto group = make<ZTLineCountLayoutGroup>(2);
  // The highest unsigned number must count as no limit and not as -1; first then takes the whole
  // total of 2.
  const auto noLimit = std::numeric_limits<std::uint64_t>::max();
  group->addLabel(first, noLimit, 2);
  group->addLabel(second, noLimit, 1);
  group->layout();
  EXPECT_EQ(first->numberOfLines(), 2);
  EXPECT_EQ(second->numberOfLines(), 0);
}

TEST_F(ZTLineCountLayoutGroupTest, reportsEqualPriorities) {
  const LogCapture capture;
  const auto group = make<ZTLineCountLayoutGroup>(std::numeric_limits<std::uint64_t>::max());
  group->addLabel(first, 2, 5);
  group->addLabel(second, 2, 5);
  ASSERT_EQ(capture.lines().size(), 1);
  EXPECT_EQ(capture.lines()[0].message, "A label with priority 5 already exists");
  EXPECT_EQ(capture.lines()[0].category, "CorvinaUI");
  // The label with the repeated priority was added all the same, and the one added first still
  // gets its two lines.
  group->layout();
  EXPECT_EQ(first->numberOfLines(), 2);
}

}
}
