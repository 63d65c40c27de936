/*
 * Tests how list configurations react to cell states, and how the content view shares a line with
 * a neighbour. The first test works on values alone, passing a configuration through updated and
 * comparing colours. The second puts a content view and a label into a window with constraints,
 * then gives the same view a shorter configuration, so its second half builds on the first.
 */
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UIBackgroundConfiguration.h"
#include "Platform/UIKit/Collections/UICellConfigurationState.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
const UICellConfigurationState normal{}, selected{.isSelected = true}, highlighted{.isHighlighted = true};

TEST(ListConfigurationTest, coloursFollowTheStateUnlessTheyAreOnesOwn) {
  using Background = UIBackgroundConfiguration;
  auto clear = UIColor::clear(), red = UIColor::systemRed();
  struct Case {
    Background background{};
    Ref<UIColor> chosen{};
  };
  // chosen is the background expected under selection; null for the sidebar cell means that the
  // configuration names no colour of its own there. Unselected, the four are clear.
  for (auto& [background, chosen] : {Case{Background::clear(), clear}, Case{Background::listSidebarHeader(), clear},
                                     Case{Background::listPlainCell(), UIColor::tableSelectionColor()},
                                     Case{Background::listSidebarCell(), nullptr}}) {
    EXPECT_EQ(background.updated(normal).backgroundColor, clear);
    EXPECT_EQ(background.updated(selected).backgroundColor, chosen);
    // Going through a highlight must leave no trace, so updated has to undo what it did before.
    EXPECT_EQ(background.updated(highlighted).updated(normal).backgroundColor, clear);
    auto own = background;
    own.backgroundColor = red;
    EXPECT_EQ(own.updated(selected).backgroundColor, red);
  }

  // Only the tint is set by the caller, so it must stay red while the text, left null, turns white
  // and later null again.
  auto row = UIListContentConfiguration::sidebarCell();
  row.imageProperties.tintColor = red;
  auto chosen = row.updated(selected);
  EXPECT_EQ(chosen.textProperties.color, UIColor::white());
  EXPECT_EQ(chosen.imageProperties.tintColor, red);
  EXPECT_EQ(chosen.updated(normal).textProperties.color, nullptr);
  EXPECT_EQ(UIListContentConfiguration::cell().updated(selected).textProperties.color, nullptr);

  const UICellConfigurationState marked{.isEditing = true, .isSelected = true};  // a mark in the row tells it
  EXPECT_EQ(Background::listSidebarCell().updated(marked).backgroundColor, clear);
  EXPECT_EQ(UIListContentConfiguration::sidebarCell().updated(marked).textProperties.color, nullptr);
}

TEST(ListContentViewTest, givesWayToItsNeighboursAndWraps) {
  resetUIKit();
  auto configuration = UIListContentConfiguration::cell();
  configuration.text = "Every Second Tuesday of the Month";
  configuration.secondaryText = "Ada Winter";
  auto content = make<UIListContentView>(configuration);
  // The height of both texts stacked and unwrapped, kept as the measure for the two comparisons of
  // height below.
  auto line = content->intrinsicContentSize();
  auto window = make<UIWindow>(CGRect(0, 0, 300, 300));
  auto label = make<UILabel>();
  label->setText("Listen Now");
  for (auto& view : std::initializer_list<Ref<UIView>>{content, label}) {
    view->setTranslatesAutoresizingMaskIntoConstraints(false);
    window->addSubview(view);
  }
  // Content and label share the 300 points of the window from edge to edge, and no width is fixed,
  // so the priorities decide which one gives way. No bottom is tied, so the content finds its own
  // height.
  NSLayoutConstraint::activate({content->leadingAnchor().constraintEqualTo(window->leadingAnchor()),
                                label->leadingAnchor().constraintEqualTo(content->trailingAnchor()),
                                label->trailingAnchor().constraintEqualTo(window->trailingAnchor()),
                                content->topAnchor().constraintEqualTo(window->topAnchor())});
  window->layoutIfNeeded();
  EXPECT_EQ(label->bounds().width(), label->intrinsicContentSize().width);
  // The long text wrapped in the width that the label left over, so the row is higher than
  // unwrapped.
  EXPECT_GT(content->bounds().height(), line.height);
  EXPECT_THAT(cutTexts(*window), testing::IsEmpty());

  // Now both texts are short enough for one line, so the row must be lower than the two stacked
  // lines measured at the start.
  configuration.text = "Salt";
  configuration.prefersSideBySideTextAndSecondaryText = true;
  EXPECT_TRUE(content->take(configuration));
  window->layoutIfNeeded();
  EXPECT_LT(content->bounds().height(), line.height);
  EXPECT_GT(content->secondaryTextLabel()->frame().minX(), content->textLabel()->frame().maxX());
  resetUIKit();
}
}

}
