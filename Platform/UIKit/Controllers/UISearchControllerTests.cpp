/*
 * Drives a search bar and its controller with taps and keys in a real window, and checks the
 * delegate calls and their order. The fixture connects a recording delegate to the bar and gives
 * the bar a frame by hand. Each test acts, then takes the recorded calls, which empties the record
 * for the next step. Since the bar isn't resized by a parent's layout, layOut has to be called
 * again before a tap that depends on changed frames.
 */
#include "Platform/UIKit/Controllers/UISearchController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

class Log : public Object, public UISearchBarDelegate {
 public:
  bool searchBarShouldBeginEditing(UISearchBar& bar) override {
    calls.push_back("should begin");
    // Taking the focus inside the question makes the field ask a second time before the first
    // answer is given.
    if (takesFocusItself) bar.searchTextField()->becomeFirstResponder();
    return allowsEditing;
  }
  void searchBarTextDidChange(UISearchBar&, const std::string& text) override { calls.push_back("text " + text); }
  void searchBarSearchButtonClicked(UISearchBar&) override { calls.push_back("search"); }
  void searchBarCancelButtonClicked(UISearchBar& bar) override { calls.push_back("cancel " + bar.text()); }
  void searchBarTextDidEndEditing(UISearchBar& bar) override {
    calls.push_back("did end " + bar.text());
    // Ends a search whose text is empty. After Cancel the controller is already inactive, so this
    // call does nothing then.
    if (bar.text().empty()) search->setActive(false);
  }
  void searchBarSelectedScopeButtonIndexDidChange(UISearchBar&, int index) override {
    calls.push_back("scope " + std::to_string(index));
  }
  std::vector<std::string> takeCalls() { return std::exchange(calls, {}); }

  // Not owned; the fixture sets it and keeps the controller alive.
  UISearchController* search = nullptr;
  bool takesFocusItself = false, allowsEditing = true;
  std::vector<std::string> calls;
};

// Looks at direct subviews only and gives the first match, or null.
template <class T> Ref<T> subviewOf(const UIView& view) {
  for (auto& subview : view.subviews())
    if (auto found = as<T>(subview)) return found;
  return nullptr;
}

// The bar comes from the controller and the field from the bar, so the members must stay in this
// order.
class UISearchControllerTest : public testing::Test {
 protected:
  UISearchControllerTest() {
    resetUIKit();
    log->search = search.get();
    bar->setDelegate(weak<UISearchBarDelegate>(log.get()));
    window->addSubview(bar);
    layOut();
    window->makeKeyAndVisible();
    layOut();
  }
  ~UISearchControllerTest() override { resetUIKit(); }
  void layOut() {
    // The height is asked for anew each time, as it depends on whether the scopes are showing.
    bar->setFrame({{}, bar->sizeThatFits({390, 0})});
    RunLoop::main().turn();
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UISearchController> search = make<UISearchController>();
  Ref<UISearchBar> bar = search->searchBar();
  Ref<UITextField> field = bar->searchTextField();
  Ref<Log> log = make<Log>();
  InputDispatcher& input = InputDispatcher::shared();
};

TEST_F(UISearchControllerTest, goesFromTheFirstTapToCancel) {
  input.tap(field.get());
  EXPECT_TRUE(field->isFirstResponder());
  EXPECT_TRUE(search->isActive());
  input.type("ab");
  input.keyPressed({Key::enter});
  EXPECT_TRUE(field->isFirstResponder());
  EXPECT_THAT(log->takeCalls(), ElementsAre("should begin", "text a", "text ab", "search"));

  // The text is still "ab", so the delegate doesn't end the search.
  field->resignFirstResponder();
  EXPECT_TRUE(search->isActive()) << "results stay with their text";
  EXPECT_THAT(log->takeCalls(), ElementsAre("did end ab"));

  input.tap(field.get());
  // The second tap asks the delegate again; that call is of no interest here.
  log->takeCalls();
  // The Cancel button has to be at its visible place before it can be tapped.
  layOut();
  input.tap(subviewOf<UIButton>(*bar).get());
  // The delegate hears of Cancel with the text still there, and of the end of editing after it was
  // cleared.
  EXPECT_THAT(log->takeCalls(), ElementsAre("cancel ab", "did end "));
  EXPECT_FALSE(search->isActive());
  EXPECT_FALSE(field->isFirstResponder());
  EXPECT_EQ(bar->text(), "");
}

TEST_F(UISearchControllerTest, letsTheDelegateDecideAboutTheFocus) {
  log->takesFocusItself = true;
  input.tap(field.get());
  EXPECT_TRUE(search->isActive());
  // One question comes from the tap and one from the delegate's own request for the focus.
  EXPECT_THAT(log->takeCalls(), ElementsAre("should begin", "should begin"));
  field->resignFirstResponder();
  EXPECT_FALSE(search->isActive()) << "the delegate ends a search without text";
  EXPECT_THAT(log->takeCalls(), ElementsAre("did end "));

  // A refused request must leave both the focus and the search as they were.
  log->takesFocusItself = log->allowsEditing = false;
  field->becomeFirstResponder();
  EXPECT_FALSE(field->isFirstResponder());
  EXPECT_FALSE(search->isActive());
}

TEST_F(UISearchControllerTest, showsScopesWhileThereIsUseForThem) {
  bar->setScopeButtonTitles({"Your Library", "Catalogue"});
  EXPECT_EQ(bar->sizeThatFits({}).height, 52);
  search->setActive(true);
  // The activation is automatic unless set otherwise, so the active search adds the row: 52 + 44.
  EXPECT_EQ(bar->sizeThatFits({}).height, 96);
  layOut();
  log->takeCalls();
  auto scopes = subviewOf<UISegmentedControl>(*bar);
  // The control is at most 390 wide, so 300 falls in the second of two halves; 16 is half its
  // height.
  input.tap(scopes.get(), CGPoint{300, 16});
  EXPECT_EQ(bar->selectedScopeButtonIndex(), 1);
  bar->setSelectedScopeButtonIndex(0);
  EXPECT_EQ(scopes->selectedSegmentIndex(), 0);
  // The index set by code has left no call.
  EXPECT_THAT(log->takeCalls(), ElementsAre("scope 1"));

  search->setScopeBarActivation(UISearchController::ScopeBarActivation::manual);
  // The search is still active, but under manual activation that no longer shows the row.
  EXPECT_EQ(bar->sizeThatFits({}).height, 52);
  bar->setShowsScopeBar(true, true);
  EXPECT_EQ(bar->sizeThatFits({}).height, 96);
}

TEST_F(UISearchControllerTest, whatWasTypedIsClearedByOneTap) {
  InputDispatcher::shared().tap(bar->searchTextField().get());
  InputDispatcher::shared().type("moss");
  RunLoop::main().run(1);
  layOut();
  log->takeCalls();
  const auto field = bar->searchTextField();
  // A point 18 from the right edge, at half height, is where the tap is expected to clear the
  // text.
  const CGPoint end{field->bounds().maxX() - 18, field->bounds().midY()};
  InputDispatcher::shared().tap(field.get(), end);
  // Clearing counts as a change of text and takes away neither the focus nor the search.
  EXPECT_THAT(log->takeCalls(), ElementsAre("text "));
  EXPECT_TRUE(field->isFirstResponder());
  EXPECT_TRUE(search->isActive());
  layOut();
  InputDispatcher::shared().tap(field.get(), end);
  EXPECT_THAT(log->takeCalls(), IsEmpty()) << "nothing is left to clear";
}
}

}
