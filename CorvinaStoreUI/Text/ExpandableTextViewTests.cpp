/*
 * Tests the expandable paragraph in a window, from measuring and layout to taps on the button and
 * on links. The helper show plays the part of the owner: it measures, sets the frame and then the
 * text, in the order that setText relies on. Tests then read the state of the button and the text
 * view, count measurements, or look at what was opened or performed. The page around the view
 * records actions, so a link can be followed up to the action it leads to without playing
 * anything.
 */
#include "CorvinaStoreUI/Text/ExpandableTextView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = Paragraph::Text::Kind;
constexpr CGFloat width = 300;

// Thirty times, which makes "many words " 330 characters long: more than three lines at the width
// used here.
std::string repeated(const std::string& text) {
  std::string result;
  for (int i = 0; i < 30; ++i) result += text;
  return result;
}

struct ExpandableTextViewTest : testing::Test {
  ExpandableTextViewTest() {
    resetSystem();
    window = make<UIWindow>();
    view = make<ExpandableTextView>();
    window->makeKeyAndVisible();
    // The page fills the window and holds the view, so that the view finds the page's runner when
    // it looks for the nearest one.
    page->setFrame(window->bounds());
    window->addSubview(page);
    page->addSubview(view);
  }
  ~ExpandableTextViewTest() override {
    window->setHidden(true);
    resetSystem();
  }

  // As its cell does: the text decides the height, and is set again at that height.
  void show(const Paragraph::Text& text, bool isCollapsed) {
    const auto shown = text.content.attributedString();
    // The 3 has to agree with the view's own default number of lines, or the frame would not fit
    // the collapsed text. It comes before setText, which compares the text with these bounds.
    view->setFrame({{20, 100}, ExpandableTextView::measuredSize(shown, isCollapsed, 3, {}, width)});
    view->setText(text, isCollapsed, true);
    window->layoutIfNeeded();
  }

  // Made in the constructor's body, after resetSystem, and so is the view. The page is already
  // there by then.
  Ref<UIWindow> window;
  Ref<RecordingPage> page = make<RecordingPage>();
  Ref<ExpandableTextView> view;
};

TEST_F(ExpandableTextViewTest, showsTheRestAfterATapOnMore) {
  // Both kinds, because heightOf measures plain and attributed texts in different ways.
  for (const auto kind : {Kind::plain, Kind::attributed}) {
    const Paragraph::Text text{kind, {repeated("many words ")}};
    // Stands in for an owner: it measures the text again without a limit and sets it uncollapsed.
    view->setMoreTapHandler([&] { show(text, false); });
    show(text, true);
    const auto& button = *view->moreButton();
    EXPECT_FALSE(button.isHidden());
    EXPECT_NEAR(view->bounds().height(), 3 * view->textView()->font()->lineHeight(), 1);
    // Compares baselines, not frames: the button's own, counted from the top of the view, with
    // that of the last line of text.
    EXPECT_NEAR(button.frame().minY() + button.firstBaselineFromTop(),
                view->textView()->frame().maxY() - view->textView()->lastBaselineFromBottom(), 0.5);
    InputDispatcher::shared().tap(view->moreButton().get());
    EXPECT_TRUE(button.isHidden());
    EXPECT_FALSE(view->textView()->textLayout()->isTruncated());
    // The new frame has to hold the whole text, with half a point for rounding.
    EXPECT_GE(view->bounds().height(), view->textView()->frame().height() - 0.5);
  }
  // One line needs just the height it was given, so nothing is missing and the button goes away.
  show({Kind::plain, {"Short"}}, true);
  EXPECT_TRUE(view->moreButton()->isHidden());
  EXPECT_FALSE(view->hasMoreButton());
  view->setText(std::nullopt, true, true);
  EXPECT_EQ(view->textView()->text(), std::nullopt);
}

TEST_F(ExpandableTextViewTest, keepsMoreOnTheLineInAnyTextSize) {
  auto& system = UIContentSizeCategoryPreference::system();
  show({Kind::plain, {repeated("many words ")}}, true);
  for (const auto size : {UIContentSizeCategory::extraExtraExtraLarge, UIContentSizeCategory::extraSmall}) {
    system.setPreferredContentSizeCategory(size);
    // The text is not set again here. The new font alone has to bring about a layout that moves
    // the button to the new baseline.
    window->layoutIfNeeded();
    const auto& button = *view->moreButton();
    const auto& text = *view->textView();
    EXPECT_NEAR(button.frame().minY() + button.firstBaselineFromTop(),
                text.frame().maxY() - text.lastBaselineFromBottom(), 0.5);
  }
  // The preference is shared by the whole process, so it goes back to the usual size.
  system.setPreferredContentSizeCategory(UIContentSizeCategory::large);
}

TEST_F(ExpandableTextViewTest, putsMoreWhereTheTextEnds) {
  const auto fadesAt = [&] { return as<FadeInDynamicTypeButton>(view->moreButton())->fadeInPosition(); };
  show({Kind::plain, {repeated("many words ")}}, true);
  EXPECT_EQ(fadesAt(), FadeInDynamicTypeButton::FadeInPosition::left);
  // Beyond 150, the middle of the 300 points, so at the right end of the line. The Hebrew text
  // below expects the other half.
  EXPECT_GT(view->moreButton()->frame().minX(), width / 2);
  show({Kind::plain, {repeated("הרבה מילים ")}}, true);
  EXPECT_EQ(fadesAt(), FadeInDynamicTypeButton::FadeInPosition::right);
  EXPECT_LT(view->moreButton()->frame().maxX(), width / 2);
  show({Kind::plain, {"מילה"}}, true);
  // A single Hebrew word ends its line at the right edge, 300, which holds only if the text view
  // is as wide as the whole view.
  EXPECT_EQ(view->textView()->textLayout()->lines().at(0).usedRect.maxX(), width);
  show({Kind::plain, {"1\n2\n3\n4\n5"}}, true);
  EXPECT_GT(view->moreButton()->frame().minX(), view->textView()->textLayout()->lines().at(2).usedRect.maxX());

  // Two lines at the usual text size, more than three at the largest: then the last one shown is still English.
  auto& system = UIContentSizeCategoryPreference::system();
  const std::string mixed =
      "These few words just fill about two lines of the page, if that\n" + repeated("הרבה מילים ");
  show({Kind::plain, {mixed}}, true);
  // The third line is Hebrew at this size and ends at the left, so the button stands there and
  // fades toward the right.
  EXPECT_EQ(fadesAt(), FadeInDynamicTypeButton::FadeInPosition::right);
  system.setPreferredContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);
  show({Kind::plain, {mixed}}, true);
  EXPECT_EQ(fadesAt(), FadeInDynamicTypeButton::FadeInPosition::left);
  system.setPreferredContentSizeCategory(UIContentSizeCategory::large);
}

TEST_F(ExpandableTextViewTest, isMeasuredOnce) {
  const auto measure = [] {
    const auto before = measurementCount();
    for (const bool isCollapsed : {true, false})
      ExpandableTextView::measuredSize(make<NSAttributedString>(repeated("to measure ")), isCollapsed, 3, {}, width);
    return measurementCount() - before;
  };
  // One measurement collapsed and one expanded, as the line limit makes them different. The second
  // run finds both in the cache.
  EXPECT_EQ(measure(), 2);
  EXPECT_EQ(measure(), 0);
  NotificationCenter::defaultCenter().post(ZTApplicationDidEnterBackgroundNotification);
  // Entering the background empties the cache, so both are measured again.
  EXPECT_EQ(measure(), 2);
}

TEST_F(ExpandableTextViewTest, playsOurOwnMomentsAndOpensAllOtherLinks) {
  const auto opened = [&](const std::string& link, UITextItemInteraction interaction = {}) {
    const auto before = LSApplicationWorkspace::defaultWorkspace().requests().size();
    const bool goesOn = view->textViewShouldInteractWithURL(*view->textView(), *URL::parse(link), {}, interaction);
    // The delegate method lets the text view go on for any interaction but the default one.
    EXPECT_EQ(goesOn, interaction != UITextItemInteraction::invokeDefaultAction);
    // True if a request to open the link went out during the call.
    return LSApplicationWorkspace::defaultWorkspace().requests().size() > before;
  };
  const auto moment = "https://" + storeWebHost + "/show?i=7&t=60";
  // The feature has not been switched on yet, so even a link to a moment opens like any other.
  EXPECT_TRUE(opened(moment));
  FeatureFlags::set("Corvina", "copyLinkWithTimestamp", true);
  // A preview returns early and opens nothing, although the feature is on now.
  EXPECT_FALSE(opened(moment, UITextItemInteraction::preview));
  // Our host but no moment in the link, so there is nothing to seek to.
  EXPECT_TRUE(opened("https://" + storeWebHost + "/show"));
  EXPECT_TRUE(opened("https://elsewhere.example/show?i=7&t=60"));
  // None of the calls so far may have reached the runner. The next one must, and opens nothing.
  EXPECT_THAT(page->runner->actions, testing::IsEmpty());
  EXPECT_FALSE(opened(moment));
  ASSERT_EQ(page->runner->actions.size(), 1);
  const auto steps = as<CompoundAction>(page->runner->actions[0])->actions();
  ASSERT_EQ(steps.size(), 2);
  // From t=60 in the link. The order matters: first seek and play, then present the player.
  EXPECT_EQ(as<SeekToTimestampAndPlayAction>(steps[0])->timestamp(), 60);
  EXPECT_TRUE(as<PresentNowPlayingAction>(steps[1]));
}

}
}
