/*
 * Checks how a collection view cell turns its configurations and state into subviews, which height
 * it prefers and where its separator line goes. The fixture puts a 200 by 50 cell into a window,
 * and most checks change the cell and then run the window's layout, in which the pending work is
 * done. Text and TextView form a small content configuration: Text makes the view and varies its
 * words with the selection, while TextView takes new values in place.
 */
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
// Declared ahead because the two types need each other: makeContentView needs the whole TextView,
// and take, defined further down, needs the whole Text.
struct Text;
class TextView : public UIView, public UIContentView {  // two lines where it is narrow
 public:
  bool take(const UIContentConfiguration& configuration) override;
  // The width of 100 is the border: 90 gives 40 points, 200 gives 20.
  CGSize sizeThatFits(CGSize size) const override { return {size.width, size.width < 100 ? 40.0 : 20.0}; }
  CGSize intrinsicContentSize() const override { return {100, 20}; }
  std::string text{};
};
struct Text {
  std::string text{};
  Ref<UIView> makeContentView() const {
    auto view = make<TextView>();
    view->text = text;
    return view;
  }
  Text updated(const UICellConfigurationState& state) const { return {state.isSelected ? text + ", selected" : text}; }
};
// Returns false for a configuration of another type and leaves the text as it was.
bool TextView::take(const UIContentConfiguration& configuration) {
  auto value = configuration.as<Text>();
  if (value) text = value->text;
  return value.has_value();
}
// A type that TextView::take refuses, so the cell can't keep its content view when it gets one.
struct Nothing {
  Ref<UIView> makeContentView() const { return make<UIView>(); }
};

class UICollectionViewCellTest : public testing::Test {
 protected:
  UICollectionViewCellTest() {
    resetUIKit();
    window->addSubview(cell);
    window->layoutIfNeeded();
  }
  ~UICollectionViewCellTest() override { resetUIKit(); }
  Ref<UIView> content() { return cell->contentView()->subviews().at(0); }
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 300, 300));
  Ref<UICollectionViewCell> cell = make<UICollectionViewCell>(CGRect(0, 0, 200, 50));
};

TEST_F(UICollectionViewCellTest, itsLookFollowsItsStateOnceALayout) {
  std::vector<UICellConfigurationState> states;
  std::vector<bool> animations;
  cell->setConfigurationUpdateHandler([&](auto&, auto& state) {
    states.push_back(state);
    animations.push_back(UIView::areAnimationsEnabled());
  });
  cell->setContentConfiguration(Text{"Salt"});
  cell->setBackgroundConfiguration(UIBackgroundConfiguration::listPlainCell());
  auto selected = make<UIView>();
  cell->setSelectedBackgroundView(selected);
  window->layoutIfNeeded();
  ASSERT_EQ(states.size(), 1);
  EXPECT_TRUE(selected->isHidden());
  auto kept = as<TextView>(content());

  // The handler runs in the layout below, after this block has ended, yet it must still find
  // animations off. Two changes of state lead to one call.
  UIView::performWithoutAnimation([&] {
    cell->setHighlighted(true);
    cell->setSelected(true);
  });
  EXPECT_EQ(states.size(), 1);
  window->layoutIfNeeded();
  ASSERT_EQ(states.size(), 2);
  EXPECT_TRUE(states[1].isSelected && states[1].isHighlighted);
  EXPECT_EQ(animations, std::vector<bool>({true, false}));
  // The selection went through TextView::take, so the view made for the first configuration is
  // still there.
  EXPECT_EQ(content(), kept);
  EXPECT_EQ(kept->text, "Salt, selected");
  EXPECT_FALSE(selected->isHidden());
  EXPECT_EQ(cell->subviews().at(0)->backgroundColor(), UIColor::tableSelectionColor());

  // This takes effect without a layout pass.
  cell->setContentConfiguration(Nothing());
  EXPECT_NE(content(), kept);
  cell->setContentConfiguration(std::nullopt);
  EXPECT_TRUE(cell->contentView()->subviews().empty());
}

TEST_F(UICollectionViewCellTest, asksItsContentForTheHeight) {
  UICollectionViewLayoutAttributes attributes{.frame = {0, 0, 200, 77}};
  auto height = [&] { return cell->preferredLayoutAttributesFitting(attributes).frame.height(); };
  EXPECT_EQ(height(), 77);  // nothing decides it
  cell->setContentConfiguration(Text{"Salt"});
  EXPECT_EQ(height(), 20);
  // The attributes still say 200, so the 40 comes from the cell's own width of 90.
  cell->setFrame({0, 0, 90, 50});
  EXPECT_EQ(height(), 40);

  cell->setContentConfiguration(std::nullopt);
  auto box = make<UIView>();
  box->setTranslatesAutoresizingMaskIntoConstraints(false);
  cell->contentView()->addSubview(box);
  auto inside = cell->contentView();
  NSLayoutConstraint::activate({box->topAnchor().constraintEqualTo(inside->topAnchor(), 5),
                                box->bottomAnchor().constraintEqualTo(inside->bottomAnchor(), -5),
                                box->heightAnchor().constraintEqualToConstant(30)});
  // Without a configuration the constraints decide: 5 above, 30 for the box and 5 below.
  EXPECT_EQ(height(), 40);
}

TEST_F(UICollectionViewCellTest, drawsTheSeparatorsOfItsPlace) {
  using Visibility = UIListSeparatorConfiguration::Visibility;
  UICollectionViewLayoutAttributes attributes{.frame = {0, 0, 200, 50}};
  attributes.separators = UIListSeparatorConfiguration{.bottomSeparatorInsets = {0, 16, 0, 4}};
  cell->place(attributes);
  window->layoutIfNeeded();
  auto line = cell->subviews().back();
  EXPECT_EQ(line->frame().minX(), 16);
  // The trailing inset counts from the far edge: 200 - 4 = 196.
  EXPECT_EQ(line->frame().maxX(), 196);
  EXPECT_EQ(line->frame().maxY(), 50);
  attributes.separators->bottomSeparatorVisibility = Visibility::hidden;
  cell->place(attributes);
  window->layoutIfNeeded();
  // The line is the view found before, so it is hidden and not replaced.
  EXPECT_TRUE(line->isHidden());
}
}

}
