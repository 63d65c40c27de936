/*
 * Checks the row with items whose least and ideal widths are given as numbers. The first test runs
 * a table of rows in a host and compares the resulting frames; the second looks at the height of
 * rows and at the vertical place of their items.
 */
#include "CorvinaStoreUI/Primitives/PriorityFlexibleHStackLayout.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "AppFamily/Testing.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/Vellum/Layout/Stacks.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAreArray;
using namespace Vellum;

struct Item {  // takes any width between its least and its ideal one
  CGFloat least = 0, ideal = 0;
  double priority = 0;
  bool wantsExtraSpace = false;
  CGFloat height = 20;

  Ref<UIView> makeUIView() const {
    auto view = make<UIView>();
    view->setAccessibilityElement(true);
    return view;
  }
  std::optional<CGSize> sizeThatFits(ProposedViewSize proposal, UIView&) const {
    if (proposal.height == height) return CGSize{*proposal.width, height};  // when it is placed: what it gets
    // An offer of 0 gives the least width and no offer the ideal one, which are the two questions
    // the layout asks first.
    return CGSize{std::clamp(proposal.width.value_or(ideal), least, ideal), height};
  }
};

// The spacing of 8 is part of all expected positions below.
View row(const std::vector<Item>& items) {
  Children children;
  for (auto& item : items)
    children.push_back(View(item)
                           .layoutValue<PriorityFlexibleLayoutWantsExtraSpace>(item.wantsExtraSpace)
                           .layoutPriority(item.priority));
  return LayoutView(PriorityFlexibleHStackLayout{8}, std::move(children));
}

// Compares left edges as well as widths, so a gap that is wrongly kept or dropped shows up too.
TEST(PriorityFlexibleHStackLayoutTests, widthsGoByPriority) {
  resetFamily();
  struct Case {
    const char* what;
    CGFloat width;
    std::vector<Item> items;
    std::vector<std::pair<CGFloat, CGFloat>> expected;  // left edge and width
  };
  // With their gaps, the first two need 40 + 30 + 8 = 78 and the three growing ones at least 30 +
  // 16 = 46.
  const std::vector<Item> two{{40, 40, 1}, {30, 30, 0}}, growing{{10, 60, 0}, {10, 100, 2}, {10, 50, 1}};
  // With 186 for the growing ones, 140 are left over: the highest takes 90 to reach 100, the next
  // 40 to reach 50, and the last gets the remaining 10 and ends at 20.
  const Case cases[] = {
      {"the lowest shrinks", 60, two, {{0, 40}, {48, 12}}},
      {"the lowest vanishes, then the next shrinks", 20, two, {{0, 20}, {28, 0}}},
      {"of equal ones the later shrinks", 68, {{40, 40}, {30, 30}}, {{0, 40}, {48, 20}}},
      {"the highest grows first", 106, growing, {{0, 10}, {18, 70}, {96, 10}}},
      {"and then the next", 186, growing, {{0, 20}, {28, 100}, {136, 50}}},
      {"of equal ones the earlier grows", 58, {{10, 40}, {10, 40}}, {{0, 40}, {48, 10}}},
      {"what nobody wants stays empty", 100, two, {{0, 40}, {48, 30}}},
      {"the highest that wants it gets the rest",
       200,
       {{20, 20, 0, true}, {20, 20, 1, true}, {20, 20, 2}},
       {{0, 20}, {28, 144}, {180, 20}}},
  };
  for (auto& [what, width, items, expected] : cases) {
    SCOPED_TRACE(what);
    // The host is higher than the items' 20 on purpose. An offered height of 20 is what an item
    // takes for its placing, and measuring must not look like that.
    TestHost host(row(items), {width, 44});
    std::vector<std::pair<CGFloat, CGFloat>> places;
    // Subviews come in the order of the items, not in that of their priorities.
    for (auto& view : host.view->subviews()) places.emplace_back(view->frame().minX(), view->frame().width());
    EXPECT_THAT(places, ElementsAreArray(expected));
  }
}

TEST(PriorityFlexibleHStackLayoutTests, rowsAreAsHighAsTheirHighestItem) {
  resetFamily();
  auto content = row({{40, 40, 0, false, 44}, {40, 40, 0, false, 20}});
  // The width is the one offered, not the 88 that the items need. The height is that of the higher
  // item.
  EXPECT_EQ(sizeOf(content, {300, 0}), (CGSize{300, 44}));
  EXPECT_EQ(sizeOf(content, {}), (CGSize{10, 44}));  // offered nothing
  EXPECT_EQ(sizeOf(row({}), {300, 0}), (CGSize{300, 0}));

  TestHost host(content, {300, 100});
  // The row of 44 is centred in the 100 of the host, which gives 28, and the item of 20 is centred
  // in the row, which gives 12. Its left edge is the first item's 40 and the gap of 8.
  EXPECT_EQ(host.frames()[1], CGRect(48, 28 + 12, 40, 20));

  // A spacer in a row fills it and has no height of its own.
  EXPECT_EQ(sizeOf(LayoutView(PriorityFlexibleHStackLayout{}, {Spacer(), Item{40, 40}}), {300, 90}), (CGSize{300, 20}));
}

}
}
