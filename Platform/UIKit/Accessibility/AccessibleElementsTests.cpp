/*
 * Builds small view trees in a window of 400 by 600 points and compares what accessibleElements()
 * gives for them with short strings. heard() asks for the list and has told() turn each element
 * into text, while element() looks one up by name so that a test can press it or ask for its
 * place. Both ask anew at each call, so a test can change a view and look again at once. The
 * fixture holds the window, its page and the titles of the buttons pressed so far.
 */
#include "Platform/UIKit/Accessibility/AccessibleElements.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Controls/UITextView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {

// Calls itself for what stands inside, so each level has its own star: "Episode, 12 min [Play*]*"
// is a row that can be pressed, with a button in it that can be pressed, too.
std::string told(const AccessibleElement& element) {  // "Title [Play]*": what can be pressed has a star
  std::string inner;
  for (auto& each : element.inner) inner += (inner.empty() ? "" : ", ") + told(each);
  return element.name + (inner.empty() ? "" : " [" + inner + "]") + (element.isPressable ? "*" : "");
}
std::vector<std::string> heard() {
  std::vector<std::string> result;
  for (auto& each : accessibleElements()) result.push_back(told(each));
  return result;
}
// Searches level by level: what stands inside an element is put at the end of the list, so an
// outer element wins over an inner one of the same name. If none has the name, an empty element
// comes back rather than an error.
AccessibleElement element(const std::string& name) {
  auto all = accessibleElements();
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (all[i].name == name) return all[i];
    // A copy, as the insertion below may move the vector's storage, and a reference into all[i]
    // would then point nowhere.
    const auto inner = all[i].inner;
    all.insert(all.end(), inner.begin(), inner.end());
  }
  return {};
}

class AccessibleElementsTest : public testing::Test {
 protected:
  AccessibleElementsTest() {
    resetUIKit();
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~AccessibleElementsTest() override { window->setHidden(true); }

  // The frame is in the coordinates of the view that is given, or of the page's view if there is
  // none.
  template <class View> Ref<View> add(const Ref<View>& view, CGRect frame, const Ref<UIView>& to = nullptr) {
    view->setFrame(frame);
    (to ? to : page->view())->addSubview(view);
    return view;
  }
  Ref<UILabel> addLabel(const std::string& text, CGRect frame, const Ref<UIView>& to = nullptr) {
    const auto label = add(make<UILabel>(), frame, to);
    label->setText(text);
    return label;
  }
  Ref<UIButton> addButton(const std::string& title, CGRect frame, const Ref<UIView>& to = nullptr) {
    const auto button = add(make<UIButton>(), frame, to);
    button->setTitle(title, UIControl::State::normal);
    // The action holds a plain pointer to the fixture, so it may run only while the test does.
    button->addAction(make<UIAction>("", [this, title](UIAction&) { pressed.push_back(title); }),
                      UIControl::Event::touchUpInside);
    return button;
  }

  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<UIViewController> page = make<UIViewController>();
  std::vector<std::string> pressed;
};

// One list of cells for every section; the same cell object is handed out each time that its row
// is asked for. chosen stays -1 until a row is selected.
class Rows : public Object, public UITableViewDataSource, public UITableViewDelegate {
 public:
  std::vector<Ref<UITableViewCell>> cells{};
  int chosen = -1;
  NSInteger numberOfRowsInSection(UITableView&, NSInteger) override { return NSInteger(cells.size()); }
  Ref<UITableViewCell> cellForRowAt(UITableView&, const IndexPath& path) override { return cells[path.row()]; }
  void didSelectRowAt(UITableView&, const IndexPath& path) override { chosen = int(path.row()); }
};

}

// Lines come from where things are on screen, not from the order of adding. The shelf starts at
// 100, so "first" spans 100 to 120 and "second" 104 to 124: they overlap, make one line and are
// read from left to right. "under it" is at 140 and gets its own line.
TEST_F(AccessibleElementsTest, readsLineByLineWhatCanBeSeenAndHasAName) {
  addLabel("below", {10, 300, 100, 20});
  const auto shelf = add(make<UIView>(), {0, 100, 400, 150});
  addLabel("second", {200, 4, 100, 20}, shelf);
  addLabel("first", {10, 0, 100, 20}, shelf);
  addLabel("under it", {10, 40, 100, 20}, shelf);
  addLabel("beside the shelf\xEF\xBF\xBC ", {10, 10, 100, 20});
  addLabel("hidden", {10, 0, 100, 20})->setHidden(true);
  // A label with nothing but this character has no name and is left out. At the end of "beside the
  // shelf" the same character and the space after it are dropped.
  addLabel("\xEF\xBF\xBC", {10, 0, 100, 20});
  EXPECT_THAT(heard(), ElementsAre("beside the shelf", "first", "second", "under it", "below"));
  // Only the two that share a line change places; the order of the lines stays.
  page->view()->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  shelf->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  EXPECT_THAT(heard(), ElementsAre("beside the shelf", "second", "first", "under it", "below"));
}

// The text of the left card is at 100 + 60 = 160, that of the right one at 100 + 10 = 110. Ordered
// by texts, "second" would come first; both cards start at 100, so the left one does.
TEST_F(AccessibleElementsTest, whatIsReadAsOneLiesWhereItIsNotItsTexts) {
  for (const auto& [text, x, y] : {std::tuple("first", 0, 60), {"second", 200, 10}}) {
    const auto card = add(make<UIView>(), {CGFloat(x), 100, 190, 150});
    card->setAccessibilityElement(true);
    addLabel(text, {10, CGFloat(y), 100, 20}, card);
  }
  EXPECT_THAT(heard(), ElementsAre("first", "second"));
}

// The tile starts at 0, yet its "Subscribe" at 240 has to wait for the text at 100 beside the
// picture. Picture and text have the same name, which is heard once.
TEST_F(AccessibleElementsTest, whatStandsBelowAPictureIsReadAfterTheTextsBesideThat) {
  const auto tile = add(make<UIView>(), {0, 0, 190, 300});
  const auto picture = addLabel("The Lighthouse Log", {0, 0, 190, 200}, tile);
  picture->setAccessibilityTraits(UIAccessibilityTraits::image);
  addLabel("Subscribe", {10, 240, 100, 20}, tile);
  addLabel("The Lighthouse Log", {200, 100, 190, 20});
  EXPECT_THAT(heard(), ElementsAre("The Lighthouse Log", "Subscribe"));
}

// Only the sign is replaced; the dot and the day stay as they are written.
TEST_F(AccessibleElementsTest, theSignForExplicitContentIsAWord) {
  addLabel("🄴 · TUESDAY", {0, 0, 200, 20});
  EXPECT_THAT(heard(), ElementsAre("Explicit · TUESDAY"));
}

// Three kinds of row: one that is chosen and has a button of its own, one whose switch has the
// row's name and so isn't listed inside it, and one that can't be selected and therefore has no
// star.
TEST_F(AccessibleElementsTest, aRowIsOneElementThatHoldsItsButtons) {
  const auto rows = make<Rows>();
  for (auto title : {"Episode", "Downloads", "Version"}) {
    rows->cells.push_back(make<UITableViewCell>(UITableViewCell::Style::value1));
    rows->cells.back()->textLabel()->setText(title);
  }
  const auto button = make<UIButton>();
  button->setTitle("Play", UIControl::State::normal);
  button->sizeToFit();
  rows->cells[0]->detailTextLabel()->setText("12 min");
  rows->cells[0]->setAccessoryView(button);
  const auto toggle = make<UISwitch>();
  toggle->setAccessibilityLabel("Downloads");
  rows->cells[1]->setAccessoryView(toggle);
  rows->cells[2]->setSelectionStyle(UITableViewCell::SelectionStyle::none);
  const auto table = make<UITableView>(CGRect(), UITableView::Style::plain);
  add(table, {0, 0, 400, 600});
  // The table gets weak references, so the test itself has to hold rows until its end.
  table->setDataSource(weak(rows.get()));
  table->setDelegate(weak(rows.get()));
  window->layoutIfNeeded();
  EXPECT_THAT(heard(), ElementsAre("Episode, 12 min [Play*]*", "Downloads*", "Version"));
  element("Episode, 12 min").press();
  EXPECT_EQ(rows->chosen, 0);
  // The press on this row goes to the switch, where that on the first row went to the delegate.
  element("Downloads").press();
  EXPECT_TRUE(toggle->isOn());
}

// The row has no label of its own and takes its name from the button that is switched off. The tap
// recognizer on the view between them doesn't make the row pressable: there is no star after the
// bracket.
TEST_F(AccessibleElementsTest, aButtonThatTakesNoTapsIsAWordOfItsRow) {
  const auto row = add(make<UIView>(), {0, 100, 390, 80});
  row->setAccessibilityElement(true);
  const auto controls = make<UIView>(CGRect(0, 40, 390, 40));
  row->addSubview(controls);
  controls->addGestureRecognizer(make<UITapGestureRecognizer>());
  // x decides all three: at 0 stands "Play", which takes taps, at 200 "Downloaded", which doesn't.
  for (const CGFloat x : {0, 200}) {
    const auto button = make<UIButton>(CGRect(x, 0, 100, 40));
    button->setTitle(x > 0 ? "Downloaded" : "Play", UIControl::State::normal);
    button->setUserInteractionEnabled(x == 0);
    controls->addSubview(button);
  }
  EXPECT_THAT(heard(), ElementsAre("Downloaded [Play*]"));
}

// An action is left out if it can be reached or is known already: the row's "Play" is the button
// inside it, the button's "Play" is its own press, and "1 star" is the value that the rating has
// now.
TEST_F(AccessibleElementsTest, offersAsActionsWhatCannotBeFoundOtherwise) {
  const auto row = add(make<UIView>(), {0, 100, 390, 80});
  row->setAccessibilityElement(true);
  addLabel("Episode", {0, 0, 100, 20}, row);
  const auto play = addButton("Play", {0, 40, 100, 40}, row);
  const auto action = [](const std::string& name) { return UIAccessibilityCustomAction{name, [] { return true; }}; };
  row->setAccessibilityCustomActions({action("Play"), action("Save")});
  play->setAccessibilityCustomActions({action("Play")});
  const auto stars = add(make<UIControl>(), {0, 300, 100, 40});
  stars->setAccessibilityLabel("Rating");
  stars->setAccessibilityValue("1 star");
  stars->setAccessibilityCustomActions({action("no stars"), action("1 star"), action("2 stars")});
  const auto offered = [](const std::string& name) {
    std::vector<std::string> names;
    for (const auto& each : element(name).actions()) names.push_back(each.name);
    return names;
  };
  EXPECT_THAT(heard(), ElementsAre("Episode [Play*]", "Rating*"));
  EXPECT_THAT(offered("Episode"), ElementsAre("Save"));
  EXPECT_THAT(offered("Play"), testing::IsEmpty());
  EXPECT_THAT(offered("Rating"), ElementsAre("2 stars", "no stars"));
  // A press on the control, which has no action for taps, brings up its remaining choices, and
  // they alone are heard.
  element("Rating").press();
  window->layoutIfNeeded();
  EXPECT_THAT(heard(), ElementsAre("2 stars*", "no stars*"));
}

// In the first row picture and text agree, so the title is said once; in the second they differ
// and both are joined.
TEST_F(AccessibleElementsTest, whatIsWrittenIsNotSaidAgain) {
  const auto addPicture = [&](const std::string& title, const Ref<UIView>& to) {
    const auto picture = add(make<UIView>(), {0, 0, 40, 40}, to);
    picture->setAccessibilityElement(true);
    picture->setAccessibilityTraits(UIAccessibilityTraits::image);
    picture->setAccessibilityLabel(title);
  };
  for (const auto& [title, y] : {std::pair{"Soup Weather", 100}, {"Moss, Mostly", 200}}) {
    const auto row = add(make<UIView>(), {0, CGFloat(y), 390, 80});
    row->setAccessibilityElement(true);
    addPicture("Soup Weather", row);
    addLabel(title, {50, 0, 100, 20}, row);
  }
  addLabel("SHOWS", {0, 300, 100, 20});
  addLabel("See All", {0, 330, 100, 20});
  // It spans 290 to 350 and so starts above "SHOWS" at 300, which is why it is read first. The
  // label with its own name is dropped, the other one stays.
  addButton("See All", {0, 290, 100, 60});  // over both lines
  EXPECT_THAT(heard(), ElementsAre("Soup Weather", "Soup Weather, Moss, Mostly", "See All*", "SHOWS"));
}

// Each step adds a layer to those before. The tip lets touches pass, so the button behind it is
// still heard; the sheet silences both, and the menu silences the sheet.
TEST_F(AccessibleElementsTest, whatLiesBehindAMenuOrASheetIsSilent) {
  const auto source = addButton("Show", {10, 100, 100, 40});
  const auto present = [&](const std::string& text, UIModalPresentationStyle style, bool isTip) {
    const auto next = make<UIViewController>();
    addLabel(text, {0, 0, 50, 20}, next->view());
    next->setModalPresentationStyle(style);
    if (const auto popover = isTip ? next->popoverPresentationController() : nullptr) {
      popover->setSourceView(source);
      popover->setPassesTouches(true);
    }
    // Goes up to the controller presented last, since the new one has to lie on top of it.
    auto top = page;
    while (top->presentedViewController()) top = top->presentedViewController();
    top->present(next, false);
  };
  present("Tip", UIModalPresentationStyle::popover, true);
  EXPECT_THAT(heard(), testing::UnorderedElementsAre("Show*", "Tip"));
  present("Sheet", UIModalPresentationStyle::formSheet, false);
  EXPECT_THAT(heard(), ElementsAre("Sheet"));
  MenuPresenter::shared().open(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Share", nullptr)}),
                               source, {}, nullptr);
  window->layoutIfNeeded();
  EXPECT_THAT(heard(), ElementsAre("Share*"));
}

// Each link is an element inside the text, with its own place and press, while the text itself has
// no star. The source has to be the same object when the list is asked for again, so that a link
// can be recognized. Without selection there are no links.
TEST_F(AccessibleElementsTest, aLinkInATextCanBePressed) {
  std::vector<std::string> opened;
  LSApplicationWorkspace::defaultWorkspace().setHandler([&](const OpenRequest& request) {
    opened.push_back(request.target);
    return true;
  });
  const auto text = add(make<UITextView>(), {0, 0, 400, 200});
  text->setEditable(false);
  text->setDataDetectorTypes(UITextView::DataDetectorTypes::link);
  text->setText("See https://a.example or https://b.example");
  const auto whole = "See https://a.example or https://b.example";
  EXPECT_THAT(heard(), ElementsAre(whole + std::string(" [https://a.example*, https://b.example*]")));
  const auto link = element("https://b.example");
  link.press();
  EXPECT_THAT(opened, ElementsAre("https://b.example"));
  EXPECT_GT(link.placeNow().minX(), element("https://a.example").placeNow().minX());
  EXPECT_EQ(element("https://b.example").source, link.source);
  text->setSelectable(false);
  EXPECT_THAT(heard(), ElementsAre(whole));
}

// The button lies at 2500 in a list that shows 600 points. It is found by name all the same, and
// the press both runs its action and scrolls it to between 0 and 600.
TEST_F(AccessibleElementsTest, whatIsPressedComesIntoSight) {
  const auto list = add(make<UIScrollView>(), {0, 0, 400, 600});
  list->setContentSize({400, 3000});
  addButton("Far", {0, 2500, 100, 40}, list);
  element("Far").press();
  EXPECT_THAT(pressed, ElementsAre("Far"));
  EXPECT_GE(element("Far").placeNow().minY(), 0);
  EXPECT_LE(element("Far").placeNow().maxY(), 600);
}

}
