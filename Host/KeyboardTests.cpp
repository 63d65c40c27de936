// What people reach who have only the keyboard.
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "Host/Testing.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

using CorvinaFoundation::Device;
using Names = std::set<std::string>;

// What people reach by itself. From there, Tab leads to the buttons in it.
void forEachWhole(const std::vector<AccessibleElement>& elements,
                  const std::function<void(const AccessibleElement&)>& use) {
  // Goes into an element only if it can't be pressed itself: a pressable row with two buttons
  // counts once, a plain group as its parts.
  for (auto& each : elements)
    if (each.isPressable) {
      use(each);
    } else {
      forEachWhole(each.inner, use);
    }
}

class KeyboardTest : public AppOnDeviceTest {
 protected:
  static void press(const KeyPress& key) {
    InputDispatcher::shared().keyPressed(key);
    // Focus and scrolling need time to settle before the caller looks at them.
    wait(0.15);
  }
  static Ref<UIAccessible> focus() { return KeyboardFocus::shared().element(); }
  static Ref<UIScrollView> list() {  // in which it is a row
    // Null without a focus, and for an element outside of rows.
    const auto row = focus() ? rowAround(AccessibleElement{.source = focus()}.view()) : nullptr;
    return row ? nearest<UIScrollView>(*row) : nullptr;
  }

  // The first element of that exact name, or null. Elements are gathered anew each time, so the
  // result fits the page as it is now.
  static Ref<UIAccessible> find(const std::string& name) {
    const auto all = accessibleElements();
    const auto found = std::ranges::find(all, name, &AccessibleElement::name);
    return found == all.end() ? nullptr : found->source;
  }

  bool note() {  // what has the focus, and what there is; false: it only stands in something
    bool isWhole = false;
    const auto view = as<UIView>(focus());
    const bool isTyping = view && isTypedInto(*view);  // what offers itself beside an empty text goes with it
    forEachWhole(accessibleElements(), [&](auto& each) {
      // Names are added at each stop, since scrolling changes which elements there are.
      if (!isTyping) there.insert(each.name);
      if (each.source != focus()) return;
      reached.insert(each.name);
      isWhole = true;
    });
    return isWhole;
  }
  // Presses a key and tells whether the focus moved on within the same list. If not, the old focus
  // is set again, so the caller can try another direction from there.
  bool goOn(Key key, const Ref<UIScrollView>& in) {
    const auto before = focus();
    const auto column = [](const Ref<UIAccessible>& each) {
      return AccessibleElement{.source = each}.placeNow().midX();
    };
    press({key});
    const bool isOn = focus() != before && list() == in;
    // Down must also stay in its column: a move from a middle of 100 to one of 300 counts as the
    // end of the column and is undone.
    if (isOn && (key != Key::down || std::abs(column(focus()) - column(before)) < 1)) return true;
    KeyboardFocus::shared().set(before);
    return false;
  }
  void goThroughList() {  // column by column
    const auto around = list();
    const AccessibleRow row(as<UIView>(focus()));
    if (!around || !as<UIView>(focus())) return;  // Tab goes from link to link
    if (row.takesSelectionAlong()) {  // there, each row leads to another page
      // Walking along these rows would change the page, so all that the list contains counts as
      // reached.
      forEachWhole(accessibleElements(), [&](auto& each) {
        if (around->contains(*each.view())) reached.insert(each.name);
      });
      return;
    }
    // Tab leads to the chosen row, or to one in sight.
    while (goOn(Key::left, around) || (row.isSelected() && goOn(Key::up, around))) note();
    // Goes down a column, counts the steps and takes as many back up, so that right starts from
    // the row where the column began. Five steps down need five up.
    do {
      note();
      int rows = 0;
      for (; goOn(Key::down, around); ++rows) note();
      for (; rows > 0; --rows) press({Key::up});
    } while (goOn(Key::right, around));
  }
  // Tabs round the page until the first focus returns, and walks through a list wherever a stop is
  // a whole element. The limit ends a round that never closes, and the expectation then fails.
  void goThroughPage() {
    constexpr int most = 100;
    // Starts without a focus, wherever the page before left it.
    KeyboardFocus::shared().drop();
    press({Key::tab});
    const auto first = focus();
    int stops = 0;
    do {
      if (note()) goThroughList();
      // Repeated at each stop, as a view counts only while a tap can hit it.
      findUnnamed(*app->window());
      press({Key::tab});
    } while (focus() != first && ++stops < most);
    EXPECT_LT(stops, most);
  }

  // What takes taps but is no element, nor speaks an element for it.
  void findUnnamed(const UIView& view) {
    if (!isShown(view)) return;
    const auto speaksForIt = [&](const AccessibleElement& each) {
      const auto own = each.view();
      // An element speaks for the views inside it only if it has actions or is an expanded row; a
      // mere group around a view doesn't name it.
      const bool isWhole = own->contains(view) && (!each.actions().empty() || AccessibleRow(own).isExpanded());
      const auto isButton = [&](auto& button) {
        return view.contains(*button.view()) || button.view()->contains(view);
      };
      // Also enough: the element lies within the view, or one of its inner buttons contains the
      // view or lies in it.
      return isWhole || view.contains(*own) || std::ranges::any_of(each.inner, isButton);
    };
    if (takesTaps(view)) {
      bool isNamed = false;
      // The walk can't stop early, so |= keeps a match that was found before.
      forEachWhole(accessibleElements(), [&](auto& each) { isNamed |= speaksForIt(each); });
      if (!isNamed) unnamed.insert(view.description());
    }
    for (auto& subview : view.subviews()) findUnnamed(*subview);
  }
  bool takesTaps(const UIView& view) const {
    const auto place = view.convertToScreen(view.bounds());
    const CGPoint middle{place.midX(), place.midY()};
    const auto* control = dynamic_cast<const UIControl*>(&view);
    const auto isForTaps = [](auto& each) { return each->isEnabled() && as<UITapGestureRecognizer>(each); };
    // A control needs an action for touchUpInside; for other views an enabled tap recognizer will
    // do.
    const bool isTapped = control ? control->isEnabled() && control->hasActions(UIControl::Event::touchUpInside)
                                  : std::ranges::any_of(view.gestureRecognizers(), isForTaps);
    if (!isTapped || dynamic_cast<const UITextView*>(&view)) return false;  // a text has links
    // Only the middle is tried, so a view whose middle is covered or outside the window is passed
    // over.
    const auto hit = app->window()->hitTest(middle, nullptr);
    return hit && view.contains(*hit);  // nothing covers it
  }

  Names there, reached, unnamed;
};

Names without(const Names& some, const Names& others) {
  Names rest;
  // set_difference needs both ranges sorted, which std::set guarantees.
  std::ranges::set_difference(some, others, std::inserter(rest, rest.end()));
  return rest;
}

}

TEST_P(KeyboardTest, reachesWhatCanBeTappedOnEachPage) {
  for (const std::string page :
       {"listen", "browse", "charts", "search", "library", "videos", "latestEpisodes", "channels", "highlights",
        "prototypeUpNextSettings", "genre/science", "room/back-seat", "channel/lantern", "show/soup-weather",
        "episode/why-is-it-wet-2", "gallery/actions"}) {
    // One fixture serves all pages, so names of the page before must go.
    there = reached = unnamed = {};
    // A name that the app doesn't open itself is tried as the path of a link.
    if (!app->open(page)) app->open(*URL::parse("https://catalogue.example/" + page));
    wait(3);
    goThroughPage();
    // Only what is there but wasn't reached fails; names reached beyond that do no harm.
    EXPECT_THAT(without(there, reached), testing::IsEmpty()) << page;
    EXPECT_THAT(unnamed, testing::IsEmpty()) << page;
  }
}

TEST_P(KeyboardTest, comesBackByAllHeadingsThatLeadOn) {
  app->open("listen");
  wait(3);
  // Tabs until the named element has the focus and returns the labels passed outside of lists. The
  // limit of 50 ends it if that element never comes.
  const auto headingsUntil = [&](const std::string& end, std::uint32_t modifiers) {
    constexpr int most = 50;
    Names passed;
    for (int stops = 0; focus() != find(end) && stops < most; ++stops) {
      press({Key::tab, "", modifiers});
      if (focus() && !list()) passed.insert(focus()->accessibilityLabel().value_or(""));
    }
    return passed;
  };
  // Only brings the focus to the starting point, so its result is dropped.
  headingsUntil("Settings", 0);
  const auto forth = headingsUntil("Your Account", 0);
  // Makes sure that headings were passed at all; the comparison below would hold for an empty set
  // too.
  EXPECT_THAT(forth, testing::Contains("New for You"));
  EXPECT_THAT(without(forth, headingsUntil("Settings", KeyModifiers::shift)), testing::IsEmpty());
}

TEST_P(KeyboardTest, downLeadsFromTheSearchOfASidebarToResultsAlone) {
  const auto field = find("Search");
  if (!isTypedInto(*as<UIView>(field))) return;  // it has a page of its own
  KeyboardFocus::shared().set(field);
  // Nothing has been searched for yet, so there are no results and the focus must stay.
  press({Key::down});
  EXPECT_EQ(focus(), field);
  InputDispatcher::shared().type("tin");
  press({Key::enter});
  wait(2);
  press({Key::down});
  EXPECT_EQ(focus(), find("Tin Roof Racket, Channel"));
}

TEST_P(KeyboardTest, sortsStationsFromTheirMenu) {
  // The button may be missing; where it is shown, it is pressed before the menu is opened.
  if (find("Edit")) {
    KeyboardFocus::shared().set(find("Edit"));
    press({Key::enter});
  }
  KeyboardFocus::shared().set(find("Night Shift"));
  wait(0.2);
  press({Key::menu});
  KeyboardFocus::shared().set(find("Move Up"));
  press({Key::enter});
  wait(1);
  // Finds the row anew at each call, as it has moved. A smaller minY is further up.
  const auto top = [](const std::string& name) { return AccessibleElement{.source = find(name)}.placeNow().minY(); };
  EXPECT_LT(top("Night Shift"), top("Morning Walk"));
}

TEST_P(KeyboardTest, leavesAListThatGoesOnWhereItStands) {
  app->open("latestEpisodes");
  wait(3);
  const AccessibleElement row{.source =
                                  find("Two Beats Before, YESTERDAY, Encore, Again, and slightly faster., 12 min")};
  // Noted before the row gets the focus, so scrolling on arrival would show as well as scrolling
  // on leaving.
  const auto top = row.placeNow().minY();
  KeyboardFocus::shared().set(row.source);
  while (list()) press({Key::tab});
  EXPECT_EQ(row.placeNow().minY(), top) << "also where more of the list could come";
}

// Each test runs once per device, with "tablet" or "mac" in its name.
INSTANTIATE_TEST_SUITE_P(, KeyboardTest,
                         testing::Values(std::pair{"tablet", Device::tablet()}, std::pair{"mac", Device::mac()}),
                         [](const auto& device) { return device.param.first; });

}
