/*
 * Tests the touch area and tint of HeaderButton, then the action that SearchButton sends. Both use
 * a recording page in a key window, so tint is inherited and actions land in a list that the test
 * can read.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/SearchButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct HeaderButtonTest : testing::Test {
  HeaderButtonTest() {
    resetSystem();
    window->addSubview(page);
    window->makeKeyAndVisible();
  }
  // Takes the window off the screen, so that it isn't left showing for the next test.
  ~HeaderButtonTest() override { window->setHidden(true); }
  Ref<RecordingPage> page = make<RecordingPage>(CGRect(0, 0, 390, 844));
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(HeaderButtonTest, reachesBeyondItsBoundsAndHasTheTint) {
  const auto button = make<HeaderButton>();
  button->setTitle("See All", UIControl::State::normal);
  button->setFrame({100, 100, 80, 20});
  // One point past the right edge of the 80-point width, with no margin yet.
  EXPECT_FALSE(button->pointInside({81, 10}, nullptr));
  button->setTouchOutsideMargin({10, 10, 10, 10});
  // With 10 points of margin, 89 and -9 lie just inside the grown box, and 91 just outside.
  EXPECT_TRUE(button->pointInside({89, -9}, nullptr));
  EXPECT_FALSE(button->pointInside({91, 10}, nullptr));

  // The tint is set before the button joins the window, then changed, to cover both ways of
  // inheriting it.
  window->setTintColor(UIColor::red());
  page->addSubview(button);
  EXPECT_EQ(button->titleLabel()->textColor(), UIColor::red());
  window->setTintColor(UIColor::black());
  EXPECT_EQ(button->titleLabel()->textColor(), UIColor::black());
}

TEST_F(HeaderButtonTest, opensTheSearchPage) {
  // Runs the same checks on a button made directly and on one made through the factory.
  for (const auto& button :
       {make<SearchButton>(), UIButton::buttonWithType<SearchButton>(UIButton::ButtonType::system)}) {
    button->sizeToFit();
    EXPECT_EQ(button->bounds().size, (CGSize{36, 36}));
    InputDispatcher::shared().tap(button.get());  // nobody is there to run it
    page->addSubview(button);
    button->setFrame({100, 100, 36, 36});
    window->layoutIfNeeded();
    // Nine points left of the button, so this tap counts only through the margin. Exactly one
    // recorded action also proves that the earlier tap, made outside the page, left none.
    InputDispatcher::shared().tap(button.get(), CGPoint{-9, 18});
    ASSERT_EQ(page->runner->actions.size(), 1);
    const auto action = as<FlowAction>(page->runner->actions[0]);
    EXPECT_EQ(action->page(), FlowPage::search);
    EXPECT_EQ(action->presentationContext(), FlowPresentationContext::push);
    EXPECT_EQ(action->animationBehavior(), FlowAnimationBehavior::never);
    // The page is shared by both rounds, so the list is emptied for the next count.
    page->runner->actions.clear();
    button->removeFromSuperview();
  }
}

}
}
