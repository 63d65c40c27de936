#include "Platform/UIKit/Accessibility/KeyboardFocus.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

using testing::ElementsAre;

namespace {

std::string focused() {
  const auto element = KeyboardFocus::shared().element();
  return element ? element->accessibilityLabel().value_or("unnamed") : "";
}
std::vector<std::string> press(std::initializer_list<Key> keys, std::uint32_t modifiers = 0) {
  std::vector<std::string> passed;
  for (auto key : keys) {
    InputDispatcher::shared().keyPressed({key, "", modifiers});
    RunLoop::main().run(0.2);
    passed.push_back(focused());
  }
  return passed;
}

class KeyboardFocusTest : public testing::Test {
 protected:
  KeyboardFocusTest() {
    resetUIKit();
    pages->setViewControllers({page}, false);
    window->setRootViewController(pages);
    window->makeKeyAndVisible();
    UIApplication::shared()->setPaintHandler([] {});
    RunLoop::main().run(0.1);
  }
  ~KeyboardFocusTest() override { window->setHidden(true); }

  static Ref<UIButton> addButton(const std::string& title, CGRect frame, const Ref<UIView>& to, Block action = {}) {
    const auto button = make<UIButton>(frame);
    button->setTitle(title, UIControl::State::normal);
    button->addAction(make<UIAction>("",
                                     [action](UIAction&) {
                                       if (action) action();
                                     }),
                      UIControl::Event::touchUpInside);
    to->addSubview(button);
    return button;
  }

  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UINavigationController> pages = make<UINavigationController>();
};

}

TEST_F(KeyboardFocusTest, tabGoesRoundAndArrowsGoToTheNearest) {
  const auto list = make<UIScrollView>(CGRect(0, 100, 400, 400));
  list->setContentSize({1000, 400});
  page->view()->addSubview(list);
  addButton("a", {0, 0, 100, 40}, list);
  addButton("b", {120, 0, 100, 40}, list);
  addButton("far b", {700, 0, 100, 40}, list);
  addButton("c", {120, 100, 100, 40}, list);
  addButton("off", {0, 100, 100, 40}, list)->setEnabled(false);
  addButton("last", {130, 520, 100, 40}, page->view());
  EXPECT_THAT(press({Key::down, Key::right}), ElementsAre("", ""));
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab, Key::tab, Key::tab, Key::tab}),
              ElementsAre("a", "b", "far b", "c", "last", "a"));
  EXPECT_GT(list->contentOffset().x, -1);
  EXPECT_THAT(press({Key::tab}, KeyModifiers::shift), ElementsAre("last"));
  EXPECT_THAT(press({Key::up, Key::up, Key::right, Key::left, Key::left, Key::down}),
              ElementsAre("c", "b", "far b", "b", "a", "c"));
  InputDispatcher::shared().tap(page->view().get(), CGPoint{5, 590});
  EXPECT_EQ(focused(), "");
  EXPECT_FALSE(InputDispatcher::shared().keyPressed({Key::enter}));
}

TEST_F(KeyboardFocusTest, comesBackWhenAPageOrAMenuHasGone) {
  const auto next = make<UIViewController>();
  addButton("first", {0, 100, 100, 40}, page->view());
  addButton("open", {0, 200, 100, 40}, page->view(), [&] { pages->pushViewController(next, true); });
  const auto more = addButton("more", {0, 200, 100, 40}, next->view());
  addButton("other", {0, 300, 100, 40}, next->view());
  more->setMenu(make<UIMenu>(
      "", std::vector<Ref<UIMenuElement>>{make<UIAction>("Share", nullptr), make<UIAction>("Follow", nullptr)}));
  more->setShowsMenuAsPrimaryAction(true);
  press({Key::tab, Key::tab, Key::enter});
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "more");
  EXPECT_THAT(press({Key::enter, Key::down, Key::escape}), ElementsAre("Share", "Follow", "more"));
  press({Key::tab});
  pages->popViewController(true);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "open");
}

TEST_F(KeyboardFocusTest, pointerAndKeysChooseFromTheSameMenuAndThenTheFocusIsGone) {
  std::string chosen;
  std::vector<Ref<UIMenuElement>> entries;
  for (const std::string title : {"Share", "Follow", "Hide"})
    entries.push_back(make<UIAction>(title, [&chosen, title](UIAction&) { chosen = title; }));
  addButton("first", {0, 100, 100, 40}, page->view());
  const auto more = addButton("more", {0, 200, 100, 40}, page->view());
  more->setMenu(make<UIMenu>("", entries));
  more->setShowsMenuAsPrimaryAction(true);
  InputDispatcher::shared().tap(more.get());
  RunLoop::main().run(0.2);
  EXPECT_THAT(press({Key::down}), ElementsAre("Share"));
  constexpr CGFloat entryHeight = 45;
  InputDispatcher::shared().pointerMoved({50, 250 + 2.5 * entryHeight});
  EXPECT_EQ(focused(), "Hide");
  EXPECT_THAT(press({Key::up, Key::enter}), ElementsAre("Follow", ""));
  EXPECT_EQ(chosen, "Follow");
}

TEST_F(KeyboardFocusTest, keysBelongToTheTextThatHasTheFocus) {
  const auto field = make<UITextField>(CGRect(0, 100, 200, 30));
  field->setAccessibilityLabel("Search");
  page->view()->addSubview(field);
  addButton("Go", {0, 200, 100, 40}, page->view());
  press({Key::tab});
  InputDispatcher::shared().type("a b");
  press({Key::left, Key::backspace});
  EXPECT_EQ(field->text(), "ab");
  EXPECT_THAT(press({Key::tab}), ElementsAre("Go"));
  EXPECT_FALSE(field->isFirstResponder());
  field->becomeFirstResponder();  // as a page does that begins with it
  RunLoop::main().run(0.2);
  EXPECT_EQ(focused(), "Search");
}
