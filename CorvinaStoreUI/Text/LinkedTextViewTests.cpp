/*
 * Taps single characters of a laid-out linked text and checks which actions reach the page, in
 * which order. Both links have the same words, so the test fails if a link is found by its text
 * alone. It also checks that the text stays on one line, that the view is about as wide as its
 * text, and which link addresses lead to an item.
 */
#include "CorvinaStoreUI/Text/LinkedTextView.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(LinkedTextView, runsTheActionBehindTheTappedText) {
  resetSystem();
  const auto window = make<UIWindow>();
  const auto view = make<LinkedTextView>(IdiomSpecificFontUseCase::body());
  window->makeKeyAndVisible();
  const auto page = make<RecordingPage>(window->bounds());
  window->addSubview(page);
  page->addSubview(view);
  view->setFrame({20, 100, 350, 30});
  const auto first = make<Action>(), second = make<Action>();
  view->setText("by Same Name & Same Name", {{"Same Name", first}, {"Same Name", second}});
  window->layoutIfNeeded();

  auto& text = *view->textView();
  const auto tap = [&](NSInteger character) {
    const auto place = text.textLayout()->enclosingRects({character, 1}).at(0);
    InputDispatcher::shared().tap(&text, CGPoint{place.midX(), place.midY()});
  };
  // The two names cover characters 3 to 11 and 15 to 23, so 20 hits the second, 5 the first and 0
  // plain text.
  tap(20);
  tap(5);
  tap(0);
  EXPECT_THAT(page->runner->actions, testing::ElementsAre(second, first));
  EXPECT_EQ(text.textLayout()->lines().size(), 1);
  EXPECT_NEAR(text.frame().width(), text.textLayout()->size().width, 0.5);
  EXPECT_FALSE(view->itemFor(*URL::parse("attr-text://Same%20Name#2")));
  EXPECT_TRUE(view->itemFor(*URL::parse("attr-text://Same%20Name#1")));
  window->setHidden(true);
}

}
}
