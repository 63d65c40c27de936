/*
 * Drives the keyboard's focus through a real window of 400 by 600 points with a navigation
 * controller. press() sends keys, lets the run loop turn and answers the label that has the focus
 * after each of them, so most tests compare sequences of names. The fixture makes the window and
 * an empty page; buttons are added by frame, and Shelves fills a collection view whose sizes are
 * fixed, so that offsets can be worked out. Between keys the tests scroll, remove or cover views
 * and then check where the focus went and whether the page moved.
 */
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElement.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Accessibility/FocusRing.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Controllers/SearchField.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {

// An empty string stands for no focus, or for one whose view isn't there at the moment; an element
// without a label gives "unnamed".
std::string focused() {
  const auto element = KeyboardFocus::shared().element();
  return element ? element->accessibilityLabel().value_or("unnamed") : "";
}
std::vector<std::string> press(std::initializer_list<Key> keys, std::uint32_t modifiers = 0) {
  std::vector<std::string> passed;
  for (auto key : keys) {
    InputDispatcher::shared().keyPressed({key, "", modifiers});
    // Longer than the 0.1 seconds that KeyboardFocus waits before it looks again, so the label
    // read next is the settled one.
    RunLoop::main().run(0.2);
    passed.push_back(focused());
  }
  return passed;
}

class Cell : public UICollectionViewCell {
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    // Makes the cell 50 points high whatever the layout estimated, which the test with estimated
    // rows relies on.
    auto preferred = attributes;
    preferred.frame.size.height = 50;
    return preferred;
  }
};

// A shelf of two rows that scrolls sideways, a long list, and another shelf far below.
class Shelves : public Object, public UICollectionViewDataSource {
 public:
  using Dimension = NSCollectionLayoutDimension;
  // With 50 rows the first shelf takes 0 to 100, row i of the list begins at 100 + 50 * i, and the
  // last shelf takes 2600 to 2700. Offsets in the tests follow from this.
  static constexpr int list = 1;
  static NSCollectionLayoutSection layOut(NSInteger section, const NSCollectionLayoutEnvironment&) {
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(50)};
    if (section == list) return NSCollectionLayoutSection(row);
    // Two rows make a column of 150 by 100, so items 0 and 1 stand above each other, 2 and 3
    // beside them. Eight items make four columns, 600 points in a view of 400.
    NSCollectionLayoutSection rows(
        NSCollectionLayoutGroup::vertical({Dimension::absolute(150), Dimension::absolute(100)}, row, 2));
    rows.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    return rows;
  }

  NSInteger numberOfSections(UICollectionView&) override { return 3; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return section == list ? rows : 8; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    const std::string names[] = {"shelf", "list", "last"};
    return view.dequeueConfiguredReusableCell(cells_, path, names[path.section()]);
  }
  // Tests change this and then call reloadData().
  int rows = 50;

 private:
  UICollectionView::CellRegistration<Cell, std::string> cells_{
      [](Cell& cell, const IndexPath& path, const std::string& section) {
        cell.setAccessibilityElement(true);
        cell.setAccessibilityLabel(section + " " + std::to_string(path.item()));
        // Cells are used again for other items, and one that has its button keeps it.
        if (!cell.contentView()->subviews().empty()) return;
        // Lies inside the row at x 100 to 140 and y 30 to 45; taps meant for the row itself go to
        // {300, 10}.
        const auto more = make<UIButton>(CGRect(100, 30, 40, 15));
        more->setTitle("more", UIControl::State::normal);
        cell.contentView()->addSubview(more);
      }};
};

class KeyboardFocusTest : public testing::Test {
 protected:
  KeyboardFocusTest() {
    // The members declared below are made before this body runs; the window is given its pages and
    // shown after the reset.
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
                                       // Buttons may be added without an action, and an empty
                                       // Block must not be called.
                                       if (action) action();
                                     }),
                      UIControl::Event::touchUpInside);
    to->addSubview(button);
    return button;
  }

  Ref<UICollectionView> addShelves(CGFloat y = 50) const {
    const auto list =
        make<UICollectionView>(CGRect(0, y, 400, 400), make<UICollectionViewCompositionalLayout>(Shelves::layOut));
    list->setDataSource(shelves);
    page->view()->addSubview(list);
    return list;
  }

  Ref<Shelves> shelves = make<Shelves>();
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UINavigationController> pages = make<UINavigationController>();
};

}

// Tab follows the order on the page and wraps round, while arrows go by position, also out of the
// list and back into it.
TEST_F(KeyboardFocusTest, tabGoesRoundAndArrowsGoToTheNearest) {
  const auto list = make<UIScrollView>(CGRect(0, 100, 400, 400));
  list->setContentSize({1000, 400});
  page->view()->addSubview(list);
  addButton("a", {0, 0, 100, 40}, list);
  addButton("b", {120, 0, 100, 40}, list);
  addButton("far b", {700, 0, 100, 40}, list);
  addButton("c", {120, 100, 100, 40}, list);
  // Disabled, so neither Tab nor Down stops here: from "a" Down leads to "c", though this one
  // stands straight below.
  addButton("off", {0, 100, 100, 40}, list)->setEnabled(false);
  addButton("last", {130, 520, 100, 40}, page->view());
  // Before the first Tab there is no focus, and arrows don't start one.
  EXPECT_THAT(press({Key::down, Key::right}), ElementsAre("", ""));
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab, Key::tab, Key::tab, Key::tab}),
              ElementsAre("a", "b", "far b", "c", "last", "a"));
  EXPECT_GT(list->contentOffset().x, -1);
  EXPECT_THAT(press({Key::tab}, KeyModifiers::shift), ElementsAre("last"));
  // "last" at 520 leads up to "c" at 100 and "b" at 0, then right to "far b" at 700, which the
  // list must scroll to, and back.
  EXPECT_THAT(press({Key::up, Key::up, Key::right, Key::left, Key::left, Key::down}),
              ElementsAre("c", "b", "far b", "b", "a", "c"));
  // A tap on an empty spot ends the focus, after which Return is left to others.
  InputDispatcher::shared().tap(page->view().get(), CGPoint{5, 590});
  EXPECT_EQ(focused(), "");
  EXPECT_FALSE(InputDispatcher::shared().keyPressed({Key::enter}));
}

// A page that is pushed gets the focus, Escape gives it back to the button of the menu, and going
// back returns to the button that opened the page.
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
  // A menu opened by a key starts at its first entry, so one Down is enough for "Follow".
  EXPECT_THAT(press({Key::enter, Key::down, Key::escape}), ElementsAre("Share", "Follow", "more"));
  // Moves to "other" first, so that the way back is tested from an element other than the one
  // where the page began.
  press({Key::tab});
  pages->popViewController(true);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "open");
}

// Holding Space presses "open" once. The repeats count as handled while the new page is empty and
// also after it has a button, which they must not press.
TEST_F(KeyboardFocusTest, aKeyThatIsHeldIsNotForThePageThatItOpens) {
  const auto next = make<UIViewController>();
  const auto list = make<UIScrollView>(CGRect(0, 0, 400, 600));
  page->view()->addSubview(list);
  KeyboardFocus::shared().set(
      addButton("open", {0, 200, 100, 40}, list, [&] { pages->pushViewController(next, true); }));
  // Without the bar there is no back button, so the new page has nothing to focus until "loaded"
  // is added.
  pages->setNavigationBarHidden(true, false);
  // Fifty events 0.02 seconds apart make one second. The button comes with the 41st, which leaves
  // 0.2 seconds for the focus to find it.
  for (int repeats = 0; repeats < 50; ++repeats) {
    if (repeats == 40) addButton("loaded", {0, 100, 100, 40}, next->view());
    EXPECT_TRUE(KeyboardFocus::shared().handle({.key = Key::text, .text = " ", .isRepeated = repeats > 0})) << repeats;
    RunLoop::main().run(0.02);
  }
  EXPECT_EQ(focused(), "loaded");
}

// The entry that was pressed goes with its menu, and so does the page behind it. The focus has to
// go to the page that took its place, not to the button in the window that comes earlier.
TEST_F(KeyboardFocusTest, goesOnToThePageThatAMenuOpens) {
  const auto next = make<UIViewController>();
  addButton("beside the pages", {0, 0, 100, 40}, window);
  addButton("first", {0, 200, 100, 40}, next->view());
  const auto more = addButton("more", {0, 200, 100, 40}, page->view());
  const auto open = make<UIAction>("Settings", [&](UIAction&) { pages->pushViewController(next, true); });
  more->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{open}));
  more->setShowsMenuAsPrimaryAction(true);
  KeyboardFocus::shared().set(more);
  EXPECT_THAT(press({Key::enter}), ElementsAre("Settings"));
  press({Key::enter});
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "first");
}

// Each page keeps its own place in the history: going back twice leads to "b1" and then to "b0",
// not to the first button of either page.
TEST_F(KeyboardFocusTest, backLeadsToWhereThePageWasLeft) {
  std::vector<Ref<UIViewController>> all{page, make<UIViewController>(), make<UIViewController>()};
  for (std::size_t i = 0; i < all.size(); ++i) {
    addButton("a" + std::to_string(i), {0, 100, 100, 40}, all[i]->view());
    addButton("b" + std::to_string(i), {0, 200, 100, 40}, all[i]->view(),
              [this, &all, i] { pages->pushViewController(all[i + 1], true); });
  }
  press({Key::tab, Key::tab, Key::enter});
  RunLoop::main().run(1);
  press({Key::tab, Key::enter});
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "a2");
  for (const std::string left : {"b1", "b0"}) {
    press({Key::tab});
    // press() gives the back button the focus before it presses it, so the place to return to
    // can't be the last focus on the page below.
    KeyboardFocus::shared().press(pages->navigationBar()->backButton());  // as a screen reader does
    RunLoop::main().run(1);
    EXPECT_EQ(focused(), left);
  }
}

// The focus belongs to the item, not to the cell or the position, as long as the item exists.
// After that, what stands in its position takes over.
TEST_F(KeyboardFocusTest, staysWithTheRowNotWithTheViewThatShowedIt) {
  const auto list =
      make<UICollectionView>(CGRect(0, 50, 400, 400), make<UICollectionViewCompositionalLayout>(Shelves::layOut));
  page->view()->addSubview(list);
  const UICollectionView::CellRegistration<UICollectionViewCell, int> rows{
      [](UICollectionViewCell& cell, const IndexPath&, int row) {
        cell.setAccessibilityElement(true);
        cell.setAccessibilityLabel(std::to_string(row));
      }};
  using Rows = UICollectionViewDiffableDataSource<int, int>;
  const auto source = make<Rows>(list, [&](UICollectionView& view, const IndexPath& path, int row) {
    return view.dequeueConfiguredReusableCell(rows, path, row);
  });
  const auto show = [&](const std::vector<int>& items) {
    Rows::Snapshot snapshot;
    // The first section stays empty, so the rows are laid out as the plain list and not as a
    // shelf.
    snapshot.appendSections({0, Shelves::list});
    snapshot.appendItems(items, Shelves::list);
    source->apply(snapshot);
    RunLoop::main().run(1);
  };
  show({1, 2, 3, 4});
  EXPECT_THAT(press({Key::tab, Key::down}), ElementsAre("1", "2"));
  // Item 2 moves from the second position to the fourth and takes the focus with it.
  show({3, 4, 1, 2});
  EXPECT_EQ(focused(), "2");
  // Item 2 is gone. It stood fourth, and 5 is fourth now.
  show({3, 4, 1, 5, 6, 7});
  EXPECT_EQ(focused(), "5");
}

// If the element to return to was removed while a sheet lay over it, the page starts from its
// beginning. If there was no focus when the sheet came, none is left after it.
TEST_F(KeyboardFocusTest, startsAgainWhenAPageHasGoneAndSoHasWhatOpenedIt) {
  addButton("first", {0, 100, 100, 40}, page->view());
  const auto open = addButton("open", {0, 200, 100, 40}, page->view());
  addButton("beside", {0, 300, 100, 40}, page->view());
  press({Key::tab, Key::tab});
  auto sheet = make<UIViewController>();
  addButton("buy", {0, 300, 100, 40}, sheet->view());
  pages->present(sheet, true);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "buy");
  open->removeFromSuperview();
  // Gives up the test's own reference, so that the controller can go when it is dismissed.
  sheet = nullptr;
  pages->dismiss(true);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "first");

  // drop() also clears the history, so there is nothing to go back to when this second sheet
  // closes.
  KeyboardFocus::shared().drop();
  sheet = make<UIViewController>();
  addButton("buy", {0, 300, 100, 40}, sheet->view());
  pages->present(std::exchange(sheet, nullptr), true);
  RunLoop::main().run(1);
  EXPECT_THAT(press({Key::tab}), ElementsAre("buy"));
  pages->dismiss(true);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "") << "the pointer opened it";
  EXPECT_THAT(press({Key::enter, Key::tab}), ElementsAre("", "first"));
}

// While its page is in front and empty, the focus waits and doesn't jump to the back button. What
// appears then gets it.
TEST_F(KeyboardFocusTest, waitsForAPageThatLoadsAgain) {
  const auto next = make<UIViewController>();
  pages->pushViewController(next, false);
  auto retry = addButton("Try Again", {0, 300, 100, 40}, next->view());
  KeyboardFocus::shared().set(retry);
  const auto load = [&](const Block& show) {
    // 0.3 seconds cover the pause before the search, so an empty answer means that it ran and
    // decided to wait.
    retry->removeFromSuperview();
    RunLoop::main().run(0.3);
    EXPECT_EQ(focused(), "") << "not at the button that leads back";
    show();
    RunLoop::main().run(0.3);
    return focused();
  };
  EXPECT_EQ(load([&] { retry = addButton("Try Again", {0, 300, 100, 40}, next->view()); }), "Try Again");
  // One of the new buttons stands at 300, just where the old one was, yet the one at 100 is
  // expected: the remembered place is cleared while the page is empty.
  EXPECT_EQ(load([&] {
              for (const CGFloat y : {100, 300})
                addButton("at " + std::to_string(int(y)), {0, y, 100, 40}, next->view());
            }),
            "at 100");
  next->view()->subviews().front()->removeFromSuperview();
  next->view()->subviews().front()->removeFromSuperview();
  RunLoop::main().run(0.3);
  // Waiting doesn't lead to the back button, but Tab does. The element itself is compared, so the
  // label of the button doesn't matter.
  press({Key::tab});
  EXPECT_EQ(KeyboardFocus::shared().element(), Ref<UIAccessible>(pages->navigationBar()->backButton()));
}

// The same view is moved to another controller and back, as addSubview() takes it from its former
// parent. The focus stays with it although the page around it has gone.
TEST_F(KeyboardFocusTest, staysWithAVideoThatHasFilledTheScreen) {
  addButton("first", {0, 100, 100, 40}, page->view());
  const auto video = addButton("video", {0, 200, 100, 40}, page->view());
  const auto screen = make<UIViewController>();
  screen->view()->addSubview(video);
  pages->present(screen, false);
  KeyboardFocus::shared().set(video);
  pages->dismiss(false);
  page->view()->addSubview(video);
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "video");
}

// A menu that the pointer opened can be used with keys, and the two may take turns. As nothing had
// the focus before, nothing has it when the menu closes.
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
  // Two and a half entries are 112.5 points, which puts the pointer at 362.5, in the third entry.
  // Up goes on from there to the second.
  InputDispatcher::shared().pointerMoved({50, 250 + 2.5 * entryHeight});
  EXPECT_EQ(focused(), "Hide");
  EXPECT_THAT(press({Key::up, Key::enter}), ElementsAre("Follow", ""));
  EXPECT_EQ(chosen, "Follow");
}

// A focused text field takes the keys itself, Tab still leaves it, and a field that the page
// chooses gets the focus.
TEST_F(KeyboardFocusTest, keysBelongToTheTextThatHasTheFocus) {
  const auto field = make<UITextField>(CGRect(0, 100, 200, 30));
  field->setAccessibilityLabel("Search");
  page->view()->addSubview(field);
  addButton("Go", {0, 200, 100, 40}, page->view());
  press({Key::tab});
  InputDispatcher::shared().type("a b");
  // Left puts the caret before the "b", so Backspace removes the space: "a b" becomes "ab".
  press({Key::left, Key::backspace});
  EXPECT_EQ(field->text(), "ab");
  EXPECT_THAT(press({Key::tab}), ElementsAre("Go"));
  EXPECT_FALSE(field->isFirstResponder());
  field->becomeFirstResponder();  // as a page does that begins with it
  RunLoop::main().run(0.2);
  EXPECT_EQ(focused(), "Search");

  const auto form = make<UIScrollView>(CGRect(0, 300, 400, 200));
  form->setContentSize({400, 1000});
  page->view()->addSubview(form);
  std::vector<Ref<UITextField>> fields;
  // The second field, at 190, is in sight after the scroll; the focus must not go over to it while
  // somebody types in the first.
  for (const CGFloat y : {0, 190}) form->addSubview(fields.emplace_back(make<UITextField>(CGRect(0, y, 200, 30))));
  KeyboardFocus::shared().set(fields.front());
  press({Key::pageDown});
  RunLoop::main().run(1);
  EXPECT_GT(form->contentOffset().y, 100);
  InputDispatcher::shared().type("c");
  EXPECT_EQ(fields.front()->text(), "c") << "who scrolls goes on typing there";
}

// Tab treats the fifty rows as one stop, followed by the button in the focused row, while arrows
// walk from row to row.
TEST_F(KeyboardFocusTest, aListIsOneStopAndArrowsGoThroughIt) {
  const auto list = addShelves();
  addButton("below", {0, 500, 100, 40}, page->view());
  RunLoop::main().run(0.2);
  // Down, Right and Up go round two columns: 0 and 1 in the first, 3 and 2 in the second.
  EXPECT_THAT(press({Key::tab, Key::down, Key::right, Key::up, Key::tab, Key::right, Key::left}),
              ElementsAre("shelf 0", "shelf 1", "shelf 3", "shelf 2", "more", "shelf 2", "shelf 0"));
  EXPECT_THAT(press({Key::tab, Key::tab, Key::down, Key::tab, Key::tab, Key::tab, Key::tab}),
              ElementsAre("more", "list 0", "list 1", "more", "last 0", "more", "below"))
      << "what follows a list comes into sight";
  // Backwards the list is entered at a row in sight, not at its first: row 43 begins at 2250,
  // which is the top of the view when "last 0", ending at 2650, just fits into its 400 points.
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab}, KeyModifiers::shift), ElementsAre("last 0", "list 43", "shelf 0"));

  constexpr CGFloat lessThanAShelf = 70, lastShelf = 2600, row = 50;
  list->setFrame({0, 50, 400, lessThanAShelf});
  RunLoop::main().run(0.2);
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab, Key::tab}), ElementsAre("more", "list 0", "more", "last 0"));
  // 2600 + 50 - 70 = 2580: the row is brought just inside the lower edge, and 20 points above it
  // remain in sight.
  EXPECT_EQ(list->contentOffset().y, lastShelf + row - lessThanAShelf) << "what stands above it stays in sight";
}

// The list has no view for a row that is far away, so there is no element, but the path remains.
// Scrolling back finds the row again, and a key goes on from what is in sight.
TEST_F(KeyboardFocusTest, staysWithARowThatIsScrolledFarAway) {
  const auto list = addShelves();
  RunLoop::main().run(0.2);
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab, Key::down, Key::tab}),
              ElementsAre("shelf 0", "more", "list 0", "list 1", "more"));
  const auto scrollTo = [&](CGFloat y) {
    list->setContentOffset({0, y});
    RunLoop::main().run(1);
    return focused();
  };
  EXPECT_EQ(scrollTo(2000), "") << "it belongs to no other row";
  for (int pages = 0; pages < 2; ++pages) {
    // Without a visible focus Space isn't for it and goes on to scroll the page.
    InputDispatcher::shared().type(" ");
    RunLoop::main().run(1);
  }
  EXPECT_EQ(focused(), "") << "who reads on with Space presses nothing";
  EXPECT_EQ(scrollTo(0), "more");
  scrollTo(2000);
  // The button of row 1 was last seen 180 points below the top of the list. At offset 2000 that
  // place is 2180, where the button of row 41 stands (2150 + 30). Return only goes there, and Down
  // leads to row 42.
  EXPECT_THAT(press({Key::enter, Key::down}), ElementsAre("more", "list 42")) << "keys go on from what is in sight";
  EXPECT_EQ(list->contentOffset().y, 2000);
  // Leaves rows 0 and 1, so row 42 no longer exists, which is different from being far away.
  shelves->rows = 2;
  list->reloadData();
  RunLoop::main().run(1);
  EXPECT_NE(focused(), "") << "its row has gone, another one has the focus";
}

// Scrolling by code or by a finger must not be undone by the focus, while scrolling by keys takes
// the focus along, with regard to a bar that covers the top.
TEST_F(KeyboardFocusTest, thePageScrollsOnlyForWhoScrolls) {
  const auto list = addShelves();
  RunLoop::main().run(0.2);
  // Keeps as much room as the bar below covers: both are 60 points high and begin at the top of
  // the list.
  list->setContentInset({.top = 60});
  page->view()->addSubview(make<UIView>(CGRect(0, 50, 400, 60)));  // a bar
  press({Key::tab});
  for (const CGFloat y : {2000, 80, 20}) {  // the lower row comes first, and takes the view
    list->setContentOffset({0, y});
    RunLoop::main().run(1);
    EXPECT_EQ(list->contentOffset().y, y);
  }
  // At offset 20 the bar covers the content down to 80, so "shelf 0", which ends at 50, can't be
  // seen. It keeps the focus until a key comes.
  EXPECT_EQ(focused(), "shelf 0");

  list->setContentOffset({0, -60});
  // With three rows the content is 100 + 150 + 100 = 350 high, so End moves the page just from -60
  // to -50; with fifty it is 2700 high.
  for (const int rows : {3, 50}) {  // the page moves a little, or far
    shelves->rows = rows;
    list->reloadData();
    // End picks item 5, not 7: the third column, 300 to 450, shows 100 of its 150 points, and the
    // fourth begins at 450, outside.
    for (const auto& [key, expected] : {std::pair{Key::end, "last 5"}, {Key::home, "shelf 0"}}) {
      press({key});
      RunLoop::main().run(1);
      EXPECT_EQ(focused(), expected) << rows;
    }
  }
  press({Key::end});
  RunLoop::main().run(1);
  list->setContentOffset({0, -60});
  EXPECT_THAT(press({Key::home}), ElementsAre("shelf 0")) << "also where the page is there already";
  for (const std::string expected : {"list 4", "list 10"}) {  // of the row before that one, a part is covered
    press({Key::pageDown});
    RunLoop::main().run(1);
    EXPECT_EQ(focused(), expected) << "who scrolls by keys takes it along";
  }
  // The bar now covers the content down to 560. Row 9 begins at 550 and is partly hidden, so row
  // 10, at 600, is the first that is free.
  EXPECT_EQ(list->contentOffset().y, 500);

  // Leads to row 14, which begins at 800. With a height of 200 and the old offset of 500, the view
  // would end at 700, so the list has to move with the focus.
  press({Key::down, Key::down, Key::down, Key::down});
  list->setFrame({0, 50, 600, 200});
  RunLoop::main().run(0.2);
  EXPECT_THAT(press({Key::down}), ElementsAre("list 15")) << "it stays in sight when the device is turned";

  list->setFrame({0, 50, 400, 400});
  // Turns the row into a mere container, so that its button is the stop. Scrolling by keys must
  // then lead to a row that is a stop itself.
  const auto row = list->cellForItem(IndexPath(15, Shelves::list));
  row->setAccessibilityElement(false);
  row->setAccessibilityLabel(std::nullopt);
  KeyboardFocus::shared().set(row->contentView()->subviews().front());
  press({Key::pageDown});
  RunLoop::main().run(1);
  EXPECT_EQ(focused(), "list 21") << "not at a button in it, as it was at a row's only one";

  addButton("below", {0, 500, 100, 40}, page->view());
  // A drag counts as use of the pointer, which makes KeyboardFocus forget the list that keys had
  // sent. Shift and Tab therefore start anew and don't stop the list.
  InputDispatcher::shared().drag(window.get(), {300, 400}, {300, 200});
  EXPECT_THAT(press({Key::tab}, KeyModifiers::shift), ElementsAre("below"));
  EXPECT_TRUE(list->isMoving()) << "a finger has sent it since";
}

// Runs the same keys once with a second between them and once with 0.05, so that each comes while
// the list still moves. Focus, place and offset have to be the same in the end.
TEST_F(KeyboardFocusTest, keysThatComeQuicklyLeadWhereSlowOnesDo) {
  struct LateClock : RunLoopClock {
    Time late, time{};
    explicit LateClock(Time by) : late(by) {}
    Time now() const override { return time; }
    // Lets time jump to the awaited moment and a little beyond, so each wait ends late by a fixed
    // span, without real waiting.
    void wait(std::optional<Time> until) override { time = std::max(time, until.value_or(time)) + late; }
    void wake() override {}
    bool isTurnedByHand() const override { return true; }
  };
  const auto layOut = [](NSInteger section, const NSCollectionLayoutEnvironment& environment) {
    auto shelf = Shelves::layOut(section, environment);
    shelf.contentInsets = {0, 30, 0, 30};
    if (section != Shelves::list) return shelf;
    NSCollectionLayoutItem row;  // higher than it is taken for
    // Estimated at 20 but 50 in the end, so positions further down shift as cells are measured,
    // even while a scroll is under way.
    row.layoutSize = {Shelves::Dimension::fractionalWidth(1), Shelves::Dimension::estimated(20)};
    return NSCollectionLayoutSection(row);
  };
  shelves->rows = 300;
  const auto lastly = [&](const std::vector<Key>& keys, double pause) {
    const auto list =
        make<UICollectionView>(CGRect(0, 50, 400, 400), make<UICollectionViewCompositionalLayout>(layOut));
    list->setDataSource(shelves);
    page->view()->addSubview(list);
    RunLoop::main().run(0.2);
    KeyboardFocus::shared().set(list->cellForItem(IndexPath(0, Shelves::list)));
    for (const auto key : keys) {
      InputDispatcher::shared().keyPressed({key});
      RunLoop::main().run(pause);
    }
    // Gives the last scroll time to end before the result is read, whichever pause was used.
    RunLoop::main().run(2);
    const AccessibleElement element{.source = KeyboardFocus::shared().element()};
    const auto result = std::tuple(focused(), element.placeNow().origin, list->contentOffset().y);
    // The next run adds a list of its own, which should be the sole one on the page.
    list->removeFromSuperview();
    return result;
  };
  const std::vector<std::vector<Key>> cases{{Key::pageDown, Key::pageDown, Key::pageDown, Key::down, Key::down},
                                            {Key::pageDown, Key::pageUp, Key::up},
                                            {Key::pageDown, Key::pageDown, Key::down, Key::pageDown, Key::up},
                                            {Key::end, Key::up},
                                            {Key::end, Key::pageUp, Key::pageUp, Key::up},
                                            {Key::end, Key::home, Key::down},
                                            {Key::up, Key::right, Key::left},
                                            {Key::up, Key::right, Key::home}};
  for (std::size_t i = 0; i < cases.size(); ++i) {
    SCOPED_TRACE(i);
    // The slow run is the reference, so no positions need to be written down here.
    const auto expected = lastly(cases[i], 1);
    EXPECT_EQ(lastly(cases[i], 0.05), expected);
  }
  for (const int late : {10, 35}) {
    RunLoop::main().setClock(std::make_unique<LateClock>(std::chrono::milliseconds(late)));
    // Item 3, not 5 as without insets: moved by 30, the third column begins at 330 and shows 70 of
    // its 150 points, less than half.
    EXPECT_EQ(std::get<0>(lastly({Key::end}, 1)), "last 3") << "whose frames are late by " << late;
    EXPECT_EQ(std::get<0>(lastly({Key::end, Key::home}, 1)), "shelf 0") << late;
  }
}

// Revealing has to look again after the layout. The row is first at 700, and as soon as the list
// scrolls it jumps to 1500, so the offset worked out first wouldn't show it.
TEST_F(KeyboardFocusTest, followsWhatMovesWhileItComesIntoSight) {
  struct List : UIScrollView {
    Ref<UIView> row;
    void layoutSubviews() override {  // what stands above turns out to be higher
      UIScrollView::layoutSubviews();
      if (row && contentOffset().y > 0) row->setFrame({0, 1500, 200, 40});
    }
  };
  const auto list = make<List>();
  list->setFrame({0, 100, 400, 400});
  list->setContentSize({400, 2000});
  page->view()->addSubview(list);
  list->row = addButton("row", {0, 700, 200, 40}, list);
  EXPECT_THAT(press({Key::tab}), ElementsAre("row"));
  EXPECT_TRUE(AccessibleElement{.source = list->row}.isSeen());
}

// With the mac idiom, arrows move the selection of the list along with the focus. After a scroll,
// the first arrow selects a row in sight instead of counting on from the old one.
TEST_F(KeyboardFocusTest, aSelectionThatFollowsTheArrowsGoesOnFromWhatIsInSight) {
  window->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::mac});
  const auto list = addShelves();
  RunLoop::main().run(0.2);
  const auto selected = [&](Key key) {
    press({key});
    RunLoop::main().run(1);
    const auto paths = list->indexPathsForSelectedItems();
    // -1 also stands for several selected rows, so each check proves that the row is selected
    // alone.
    return paths.size() == 1 && paths.front().section() == Shelves::list ? paths.front().item() : -1;
  };
  InputDispatcher::shared().tap(list->cellForItem(IndexPath(0, Shelves::list)).get(), CGPoint{300, 10});
  EXPECT_EQ(selected(Key::down), 1);
  // Scrolling by keys moves the focus to row 5 but leaves row 1 selected; the next Down selects
  // row 6.
  EXPECT_EQ(selected(Key::pageDown), 1);
  EXPECT_EQ(focused(), "list 5") << "the uppermost, as it left there";
  EXPECT_EQ(selected(Key::down), 6);
  list->setContentOffset({0, 1100});
  RunLoop::main().run(0.2);
  // Row 6 is out of sight at 1100, so this key comes back to row 21 and selects that. The one
  // after it takes a step.
  EXPECT_EQ(selected(Key::down), 21) << "the wheel was turned";
  EXPECT_EQ(selected(Key::down), 22);
  EXPECT_EQ(list->contentOffset().y, 1100);
  InputDispatcher::shared().tap(list->cellForItem(IndexPath(25, Shelves::list)).get(), CGPoint{300, 10});
  list->setContentOffset({0, 300});
  RunLoop::main().run(0.2);
  // Row 25 begins at 1350, 250 points below the top at offset 1100. At offset 300 the same
  // distance is 550, where row 9 begins.
  EXPECT_EQ(selected(Key::down), 9) << "after a click, too";
  list->setAllowsMultipleSelection(true);
  // Now 9 and 10 are both selected; Down from 9 has to leave 10 alone.
  list->selectItem(IndexPath(10, Shelves::list), false, UICollectionView::ScrollPosition::none);
  EXPECT_EQ(selected(Key::down), 10) << "alone, of several";
  InputDispatcher::shared().tap(list->cellForItem(IndexPath(10, Shelves::list)).get(), CGPoint{300, 10});
  page->present(make<UIViewController>(), false);
  RunLoop::main().run(0.2);
  EXPECT_THAT(press({Key::down}), ElementsAre("")) << "keys aren't for a row behind a sheet";
}

// Return must not press what can't be seen. In such cases the first Return moves the focus into
// sight and the second presses; otherwise the first presses and the page stays.
TEST_F(KeyboardFocusTest, onlyWhatIsInSightIsPressed) {
  struct Receiver : Object, UICollectionViewDelegate {
    int chosen = 0;
    void didSelectItemAt(UICollectionView&, const IndexPath&) override { ++chosen; }
  };
  const auto receiver = make<Receiver>();
  const auto list = addShelves();
  list->setDelegate(receiver);
  const auto cover = make<UIView>();
  page->view()->addSubview(cover);
  const auto scrollTo = [&](CGFloat y) { return [&, y] { list->setContentOffset({0, y}); }; };
  // The row takes 200 to 250 in the list. The card is the upper item of the second column, at x
  // 150 to 300 and y 0 to 50.
  const IndexPath row(2, Shelves::list), card(2, 0);
  struct Case {
    std::string name;
    IndexPath focused;
    Block scroll;
    bool isPressed;
  };
  // The offsets leave a known part of an item 50 points high: at 246 the row shows 4 points, at
  // 220 it shows 30, and at 40 the card shows 10. Of these, 30 is enough for a press.
  for (const auto& [name, path, scroll, isPressed] : std::vector<Case>{
           {"four points", row, scrollTo(246), false},
           {"more than half of it", row, scrollTo(220), true},
           {"where room is kept for a bar that isn't there", row, [&] { list->setContentInset({.bottom = 200}); },
            true},
           {"a strip of a card", card, scrollTo(40), false},
           {"under a bar", row,
            [&] {
              // The list begins at 50 on the page, so the row is at 250 to 300 there, behind the
              // cover from 240 to 450.
              cover->setFrame({0, 240, 400, 210});
            },
            false},
           {"under a wide margin", card,
            [&] {
              // The card is scrolled to the left edge, where its 150 points lie behind the 160 of
              // the cover.
              cover->setFrame({0, 50, 160, 100});
              list->scrollToItem(card, UICollectionView::ScrollPosition::left, false);
            },
            false},
           {"on a page that still moves", row,
            [&] {
              for (int pages = 0; pages < 3; ++pages) InputDispatcher::shared().keyPressed({Key::pageDown});
              RunLoop::main().run(0.1);
            },
            false},
       }) {
    // Undoes what the case before has covered, inset or scrolled, before the item is given the
    // focus.
    cover->setFrame({});
    list->setContentInset({});
    list->setContentOffset({});
    RunLoop::main().run(0.2);
    KeyboardFocus::shared().set(list->cellForItem(path));
    scroll();
    // Shorter than the pause before findAgain(), so Return arrives before the focus has been
    // looked after.
    RunLoop::main().run(0.02);
    const auto offset = list->contentOffset();
    receiver->chosen = 0;
    press({Key::enter});
    EXPECT_EQ(receiver->chosen > 0, isPressed) << name;
    if (isPressed) {
      // A press on something partly visible must not scroll it into full view.
      EXPECT_EQ(list->contentOffset(), offset) << name;
    } else {
      press({Key::enter});
      EXPECT_EQ(receiver->chosen, 1) << name << ": the focus went to something else, which is pressed now";
    }
  }
}

// At offset 1000 the view shows 1000 to 1400, where nothing can have the focus. Return then has
// nowhere to go and leaves it at "above", and Tab steps on to "below", 2900 points down.
TEST_F(KeyboardFocusTest, tabLeadsOnFromALongTextWithoutLinks) {
  const auto list = make<UIScrollView>(CGRect(0, 100, 400, 400));
  list->setContentSize({400, 3000});
  page->view()->addSubview(list);
  addButton("above", {0, 0, 100, 40}, list);
  addButton("below", {0, 2900, 100, 40}, list);
  press({Key::tab});
  list->setContentOffset({0, 1000});
  EXPECT_THAT(press({Key::enter, Key::tab}), ElementsAre("above", "below"));
}

// Items that the delegate refuses aren't stops, here the last shelf. Tab goes from the list
// straight to what follows it, without scrolling there.
TEST_F(KeyboardFocusTest, tabDoesNotGoToWhatIsStillLoadingAtTheEndOfAList) {
  struct Receiver : Object, UICollectionViewDelegate {
    int scrolls = 0;
    void scrollViewDidScroll(UIScrollView&) override { ++scrolls; }
    bool canFocusItemAt(UICollectionView&, const IndexPath& path) override { return path.section() <= Shelves::list; }
    bool shouldHighlightItemAt(UICollectionView& view, const IndexPath& path) override {
      return canFocusItemAt(view, path);
    }
  };
  const auto receiver = make<Receiver>();
  const auto list = addShelves();
  list->setDelegate(receiver);
  addButton("below", {0, 500, 100, 40}, page->view());
  RunLoop::main().run(0.2);
  // Scrolls during the first layout don't count.
  receiver->scrolls = 0;
  EXPECT_THAT(press({Key::tab, Key::tab, Key::tab, Key::tab, Key::tab}),
              ElementsAre("shelf 0", "more", "list 0", "more", "below"));
  EXPECT_EQ(receiver->scrolls, 0) << "that would load more";
}

// When an element goes, the one that now stands at its place gets the focus, not the next in
// order.
TEST_F(KeyboardFocusTest, whatTakesThePlaceOfAnElementHasTheFocus) {
  const auto first = addButton("first", {0, 100, 100, 40}, page->view());
  const auto gone = addButton("gone", {0, 200, 100, 40}, page->view());
  const auto next = addButton("next", {0, 240, 100, 40}, page->view());
  press({Key::tab, Key::tab});
  gone->removeFromSuperview();
  next->setFrame({0, 200, 100, 40});
  RunLoop::main().run(0.3);
  EXPECT_EQ(focused(), "next");
  addButton("instead", {0, 200, 100, 40}, page->view());
  addButton("last", {0, 300, 100, 40}, page->view());
  next->setHidden(true);
  // The key comes before findAgain() has run, so the step itself looks for the substitute. It
  // finds "instead" at 200 and goes one on from it, to "last".
  EXPECT_THAT(press({Key::tab}), ElementsAre("last")) << "also where a key comes first";
}

// Places are followed behind an open menu too. The two buttons change places while it is open, so
// the place noted before would lead to "other".
TEST_F(KeyboardFocusTest, whatAMenuReplacesIsLookedForWhereItStoodLast) {
  const auto rate = addButton("rate", {0, 100, 100, 40}, page->view());
  const auto other = addButton("other", {0, 300, 100, 40}, page->view());
  const auto replace = [&](UIAction&) {
    rate->removeFromSuperview();
    // Uses the frame at the time of the choice, 300, where the focus has to look for the
    // substitute.
    addButton("rated", rate->frame(), page->view());
  };
  rate->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("5 stars", replace)}));
  rate->setShowsMenuAsPrimaryAction(true);
  press({Key::tab, Key::enter});
  rate->setFrame({0, 300, 100, 40});  // the device is turned
  other->setFrame({0, 100, 100, 40});
  RunLoop::main().run(0.3);
  EXPECT_THAT(press({Key::enter}), ElementsAre("rated"));
}

// A button that disables itself when pressed keeps the focus, although a disabled one is passed
// over by Tab. Once it is removed, the focus goes on.
TEST_F(KeyboardFocusTest, aButtonThatIsBusyKeepsTheFocus) {
  // Declared apart from its value, as the action refers to the button that is only being made.
  Ref<UIButton> buy;
  buy = addButton("Subscribe", {0, 100, 100, 40}, page->view(), [&] { buy->setEnabled(false); });
  addButton("Learn More", {0, 200, 100, 40}, page->view());
  press({Key::tab, Key::enter});
  RunLoop::main().run(0.3);
  EXPECT_EQ(focused(), "Subscribe");
  buy->removeFromSuperview();
  RunLoop::main().run(0.3);
  EXPECT_EQ(focused(), "Learn More");
}

// Arrows between a list and what is outside go by the part of the list that is on screen, so
// things beside it or behind a bar aren't above or below.
TEST_F(KeyboardFocusTest, whatStandsBesideAListIsNotBelowIt) {
  const auto list = make<UIScrollView>(CGRect(200, 0, 200, 600));
  page->view()->addSubview(list);
  addButton("row", {0, 100, 200, 40}, list);
  addButton("aside", {0, 300, 150, 40}, page->view());
  // The list fills the whole height at the right, so "aside" isn't below it, and at 300 it isn't
  // level with the row at 100 either.
  EXPECT_THAT(press({Key::tab, Key::down, Key::left}), ElementsAre("row", "row", "row"));
  EXPECT_THAT(press({Key::tab, Key::up}), ElementsAre("aside", "aside")) << "nor is the list above that";

  list->setFrame({200, 0, 200, 240});
  list->setContentSize({200, 1000});
  const auto tall = addButton("tall", {0, 150, 200, 200}, list);
  // "tall" reaches from 150 to 350, but the list ends at 240, above "aside", which begins at 300.
  // From 200 to 240, as tried next, the visible part is level.
  EXPECT_THAT(press({Key::right}), ElementsAre("aside")) << "its part there is out of sight";
  KeyboardFocus::shared().set(addButton("above", {0, 200, 150, 40}, page->view()));
  EXPECT_THAT(press({Key::right}), ElementsAre("tall"));

  list->setFrame({0, 0, 400, 600});
  tall->setFrame({0, 540, 200, 80});
  KeyboardFocus::shared().set(addButton("bar", {0, 560, 400, 40}, page->view()));
  // "tall" ends at 620, beyond the bar's 600, but its list lies behind the bar, not below it.
  EXPECT_THAT(press({Key::down}), ElementsAre("bar")) << "the list behind it isn't below it";
}

// Home shows 0 to 400 and End 2600 to 3000, where there are just texts. The focus goes to the
// nearest button unseen, and the next key reveals that one rather than stepping past it.
TEST_F(KeyboardFocusTest, whereHomeAndEndShowOnlyTextsTheNextKeyLeadsToWhatIsNear) {
  const auto list = make<UIScrollView>(CGRect(0, 50, 400, 400));
  list->setContentSize({400, 3000});
  page->view()->addSubview(list);
  addButton("first", {0, 500, 400, 40}, list);
  KeyboardFocus::shared().set(addButton("middle", {0, 1500, 400, 40}, list));
  addButton("last", {0, 2500, 400, 40}, list);
  for (const auto& [key, way, name] :
       {std::tuple(Key::home, Key::down, "first"), {Key::end, Key::up, "last"}, {Key::home, Key::tab, "first"}}) {
    press({key});
    RunLoop::main().run(1);
    // Taken before the second key, so the check after it is about the very same element.
    const AccessibleElement near{.source = KeyboardFocus::shared().element()};
    EXPECT_FALSE(near.isSeen()) << "the page stays at its end";
    EXPECT_THAT(press({way}), ElementsAre(name));
    EXPECT_TRUE(near.isSeen());
  }
}

// Right scrolls in search of another stop. One key gives up after 5 * 120 = 600 points, far from
// the end of the 3000, and the shelf has to be put back to 0.
TEST_F(KeyboardFocusTest, aShelfThatOnlyGoesOnWithTextsStaysWhereItIs) {
  const auto shelf = make<UIScrollView>(CGRect(0, 100, 400, 100));
  shelf->setContentSize({3000, 100});
  page->view()->addSubview(shelf);
  addButton("card", {0, 0, 300, 100}, shelf);
  EXPECT_THAT(press({Key::tab, Key::right}), ElementsAre("card", "card"));
  RunLoop::main().run(1);
  EXPECT_EQ(shelf->contentOffset().x, 0);
}

// No ring is shown around what fills the screen, nor around something that is mostly covered,
// though the focus is there.
TEST_F(KeyboardFocusTest, aRingMarksTheElementUnlessThatFillsTheScreen) {
  const auto isMarked = [] {
    return std::ranges::any_of(UIApplication::shared()->windows(),
                               [](auto& each) { return as<FocusRing>(each) && !each->isHidden(); });
  };
  // The bounds of the screen are converted to the page, so the button covers the screen wherever
  // the page begins.
  addButton("video", page->view()->convertFrom(UIScreen::main()->bounds(), nullptr), page->view());
  addButton("Pause", {0, 300, 100, 40}, page->view());
  press({Key::tab});
  EXPECT_EQ(focused(), "video");
  EXPECT_FALSE(isMarked());
  press({Key::tab});
  EXPECT_TRUE(isMarked());
  const auto list = make<UIScrollView>(CGRect(0, 0, 400, 400));
  list->setContentSize({400, 800});
  page->view()->addSubview(list);
  page->view()->addSubview(make<UIView>(CGRect(0, 350, 400, 50)));
  KeyboardFocus::shared().set(addButton("row", {0, 390, 400, 50}, list));
  // Moves the row to 355 to 405. The list cuts it at 400, and the bar from 350 to 400 hides the
  // rest.
  list->setContentOffset({0, 35});
  RunLoop::main().run(0.2);
  EXPECT_FALSE(isMarked()) << "the bar that lies over it isn't meant";
}

// The button ends at 360, just at the right edge of the form. The ring has to reach beyond that
// edge, or its line would run across the button.
TEST_F(KeyboardFocusTest, aRingHidesNothingOfWhatTouchesTheEdgeOfAForm) {
  const auto form = make<UIScrollView>(CGRect(20, 100, 360, 200));
  page->view()->addSubview(form);
  const auto stars = addButton("Rating", {200, 50, 160, 30}, form);
  press({Key::tab});
  const auto windows = UIApplication::shared()->windows();
  const auto ring = std::ranges::find_if(windows, [](auto& each) { return as<FocusRing>(each) != nullptr; });
  ASSERT_NE(ring, windows.end());
  // The line is added after the edge, so it is the last subview.
  const auto line = (*ring)->subviews().back();
  const auto inside = line->frame().insetBy(line->layer()->borderWidth(), line->layer()->borderWidth());
  // Joining a rectangle to another leaves that one unchanged just when it contains the first, so
  // this checks that the button lies wholly inside the line.
  EXPECT_EQ(inside.united(stars->convertToScreen(stars->bounds())), inside);
}

// Left and Right belong to a scale before they move the focus. Two steps lead from 0.5 to 0.6, so
// each is 0.05.
TEST_F(KeyboardFocusTest, arrowsMoveAlongAScaleAndSayWhereItIs) {
  struct Scale : UIControl, AdjustableControl {
    double place = 0.5;
    double share() const override { return place; }
    void setShare(double share) override { place = share; }
    std::optional<std::string> accessibilityValue() const override { return std::to_string(std::lround(100 * place)); }
  };
  const auto scale = make<Scale>();
  scale->setFrame({0, 100, 200, 40});
  scale->setAccessibilityLabel("Volume");
  page->view()->addSubview(scale);
  press({Key::tab, Key::right, Key::right, Key::enter});
  EXPECT_NEAR(scale->place, 0.6, 1e-6);
  // The value is rounded from 100 * 0.6, so what is announced last is "60".
  EXPECT_EQ(UIAccessibility::posted().back().text, "60");
}

// Down in a search field goes to the rows that are offered, past the button that stands between
// them.
TEST_F(KeyboardFocusTest, downLeadsFromASearchToWhatItFinds) {
  const auto field = make<SearchField>(CGRect(0, 100, 400, 40));
  field->setAccessibilityLabel("Search");
  page->view()->addSubview(field);
  const auto list = addShelves(160);
  // At 145 to 155, between the field, which ends at 140, and the list, which begins at 160, so it
  // is the nearest element below.
  addButton("Filter", {0, 145, 100, 10}, page->view());
  press({Key::tab});
  InputDispatcher::shared().type("a");
  EXPECT_THAT(press({Key::down}), ElementsAre("shelf 0"));
  // Row 18, 1000 to 1050, shows just 15 points here; row 19 begins at 1050 and is the first in
  // full sight. Going there must not scroll the list.
  list->setContentOffset({0, 1035});
  RunLoop::main().run(0.2);
  KeyboardFocus::shared().set(field);
  EXPECT_THAT(press({Key::down}), ElementsAre("list 19"));
  EXPECT_EQ(list->contentOffset().y, 1035);
}

}
