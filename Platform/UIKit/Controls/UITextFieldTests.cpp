/*
 * Tests the text field through simulated keys, taps and menus in a real window, and by painting it
 * and looking at where the ink is. The fixture makes a recorder the field's delegate, target and
 * observer at once, so one list shows the order of everything reported. Each test acts, then
 * compares and empties that list or checks text, selection or painting. Several tests build on the
 * state of their earlier steps, so the order within them matters.
 */
#include "Platform/UIKit/Controls/UITextField.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using testing::IsEmpty;
using Event = UIControl::Event;

// Writes down what it is asked and told.
class FieldRecorder : public Object, public UITextFieldDelegate {
 public:
  bool textFieldShouldBeginEditing(UITextField& field) override {
    events.push_back("should begin");
    // Calls back into the field while it is still asking, which would never end if the field kept
    // asking.
    if (beginsItself) field.becomeFirstResponder();
    return mayBegin;
  }
  void textFieldDidBeginEditing(UITextField&) override { events.push_back("began"); }
  void textFieldDidEndEditing(UITextField&) override { events.push_back("ended"); }
  bool textFieldShouldChangeCharacters(UITextField& field, NSRange, const std::string& replacement) override {
    // Written before the change is made, so the text recorded is the old one, with "-" for nil.
    events.push_back("change to " + replacement + " in " + field.text().value_or("-"));
    return replacement != "no";
  }
  void textDidChange(const Notification& notification) {
    // Fails on a nil text, which is right here, as an edited field has one.
    events.push_back("notified " + as<UITextField>(notification.object)->text().value());
  }
  void editingChanged() { events.push_back("changed"); }
  void returned() { events.push_back("returned"); }
  void exited() { events.push_back("exited"); }

  std::vector<std::string> events;
  bool beginsItself = false, mayBegin = true;
};

class UITextFieldTest : public testing::Test {
 protected:
  UITextFieldTest() {
    resetUIKit();
    // Keys reach the field by way of the key window, so it has to be key and visible and not
    // merely exist.
    window_ = make<UIWindow>(CGRect(0, 0, 320, 480));
    window_->makeKeyAndVisible();
    field_ = make<UITextField>(CGRect(20, 20, 200, 30));
    // The field holds its delegate weakly; recorder_ in the fixture is what keeps it alive. As a
    // member with an initializer it exists before this body runs.
    field_->setDelegate(recorder_);
    field_->addTarget({recorder_.get(), &FieldRecorder::editingChanged}, Event::editingChanged);
    window_->addSubview(field_);
    NotificationCenter::defaultCenter().addObserver(recorder_.get(), &FieldRecorder::textDidChange,
                                                    UITextFieldTextDidChangeNotification);
  }
  ~UITextFieldTest() override { window_->setHidden(true); }

  // Hands over the list and leaves an empty one, so each check sees what came since the last.
  std::vector<std::string> events() { return std::exchange(recorder_->events, {}); }
  static bool press(Key key) { return InputDispatcher::shared().keyPressed({key}); }

  Ref<UIWindow> window_;
  Ref<UITextField> field_;
  Ref<FieldRecorder> recorder_ = make<FieldRecorder>();
};

TEST_F(UITextFieldTest, reportsWhatAPersonTypesAndNothingElse) {
  InputDispatcher::shared().tap(field_.get());
  EXPECT_THAT(events(), ElementsAre("should begin", "began"));
  // Setting the text from code, even during editing, is neither asked about nor reported.
  field_->setText("a");
  EXPECT_THAT(events(), IsEmpty());
  InputDispatcher::shared().keyPressed({Key::text, "b"});
  // The delegate is asked first, then observers are notified, then targets.
  EXPECT_THAT(events(), ElementsAre("change to b in a", "notified ab", "changed"));
  InputDispatcher::shared().keyPressed({Key::text, "no"});
  // After a refusal nothing else is reported and the text stays.
  EXPECT_THAT(events(), ElementsAre("change to no in ab"));
  EXPECT_EQ(field_->text(), "ab");
  EXPECT_TRUE(field_->resignFirstResponder());
  EXPECT_THAT(events(), ElementsAre("ended"));
  field_->setText(std::nullopt);
  EXPECT_FALSE(field_->text());
}

TEST_F(UITextFieldTest, beginsOnceIfItsDelegateMakesItFirstResponder) {
  recorder_->beginsItself = true;
  EXPECT_TRUE(field_->becomeFirstResponder());
  // The outer call asks, the delegate calls again and is asked again, and its third call begins
  // without asking. Both outer calls then return without a second "began".
  EXPECT_THAT(events(), ElementsAre("should begin", "should begin", "began"));
  EXPECT_TRUE(field_->becomeFirstResponder());
  EXPECT_THAT(events(), IsEmpty());
}

TEST_F(UITextFieldTest, leavesOnReturnOnlyIfSomebodyWaitsForThat) {
  field_->addTarget({recorder_.get(), &FieldRecorder::returned}, Event::primaryActionTriggered);
  field_->setEnablesReturnKeyAutomatically(true);
  field_->becomeFirstResponder();
  // Drops what beginning the editing has recorded.
  events();
  press(Key::enter);
  // An empty field with an automatic return key ignores Return.
  EXPECT_THAT(events(), IsEmpty());
  field_->setText("x");
  press(Key::enter);
  EXPECT_THAT(events(), ElementsAre("returned"));
  EXPECT_TRUE(field_->isFirstResponder());
  field_->addTarget({recorder_.get(), &FieldRecorder::exited}, Event::editingDidEndOnExit);
  press(Key::enter);
  // A target for the exit is what makes the same key end the editing too, and the action comes
  // before the end.
  EXPECT_THAT(events(), ElementsAre("returned", "exited", "ended"));
}

TEST_F(UITextFieldTest, placesTheCaretWhereItIsTapped) {
  field_->setText("one two three");
  InputDispatcher::shared().tap(field_.get(), CGPoint{1, 15});
  EXPECT_EQ(field_->selectedRange(), (NSRange{0, 0}));
  InputDispatcher::shared().tap(field_.get(), CGPoint{195, 15});
  // A tap behind the last letter puts the caret at the end, 13 being the length of the text.
  EXPECT_EQ(field_->selectedRange(), (NSRange{13, 0}));
  const auto start = field_->convertToScreen(CGRect(1, 15, 0, 0)).origin;
  // The caret stands at 13, so a press with Shift at the start selects everything back to 0.
  InputDispatcher::shared().pressed(start, PointerButton::primary, KeyModifiers::shift);
  InputDispatcher::shared().released(start);
  EXPECT_EQ(field_->selectedRange(), field_->fullRange());
  RunLoop::main().run(1);  // else a second click
  InputDispatcher::shared().drag(field_.get(), {1, 15}, {195, 15});
  EXPECT_EQ(field_->selectedRange(), field_->fullRange());
  EXPECT_EQ(field_->firstBaselineFromTop(), field_->font()->ascender());
}

TEST_F(UITextFieldTest, keepsTheCaretInSightAndSecretsOutOfIt) {
  // Paints the field alone, without its window, and gives the area that has ink, in the field's
  // own coordinates.
  auto paint = [&](const std::string& name) {
    return Painting(name, field_->bounds().size, [&](CGContext&) { field_->draw(field_->bounds()); }).inkedArea();
  };
  field_->setSecureTextEntry(true);
  field_->setText("mmm");
  auto dots = paint("field-secret");
  field_->setText("iii");
  // Without the dots, three wide letters would cover more than three narrow ones; equal areas show
  // that the widths of the letters don't leak out.
  EXPECT_EQ(paint("field-secret"), dots);
  field_->setSecureTextEntry(false);
  field_->becomeFirstResponder();
  field_->setText("A text that is far too long for this small field, to say the least");
  // The caret is behind the last letter, so the field has scrolled until it stands at the right
  // edge, 200.
  EXPECT_GT(paint("field-long").maxX(), 197);  // the caret
  press(Key::home);
  // Going home scrolls back until the caret is at the left edge.
  EXPECT_LT(paint("field-long-start").minX(), 1);
}

TEST_F(UITextFieldTest, aLongTextKeepsOffWhatStandsBesideIt) {
  field_->setBorderStyle(UITextField::BorderStyle::bezel);
  const auto paint = [&](const std::string& text) {
    field_->setText(text);
    return Painting("field-long-framed", field_->bounds().size, [&](CGContext&) { field_->draw(field_->bounds()); });
  };
  field_->becomeFirstResponder();
  // The empty field shows what the frame looks like by itself, for comparison with one filled
  // beyond its width.
  const auto empty = paint(""), full = paint(std::string(100, 'M'));
  // The text area runs from 7 to 193, so these columns lie in the margins at both sides, where a
  // scrolled text must leave the frame as it was.
  for (const CGFloat x : {3, 5, 195, 197})
    for (CGFloat y = 5; y < 25; y++) EXPECT_PRED2(isNear, full.color({x, y}), empty.color({x, y})) << x;
}

TEST_F(UITextFieldTest, offersByTheSecondButtonWhatKeysDo) {
  using Titles = std::vector<std::string>;
  const auto choose = [&](const std::string& title) {  // of what is offered
    // The place is in the window: with the field at 20, 20 it is 20, 15 within the field.
    InputDispatcher::shared().pressed({40, 35}, PointerButton::secondary);
    Titles titles;
    for (const auto& element : MenuPresenter::shared().elements()) titles.push_back(element->title());
    MenuPresenter::shared().choose(title);
    RunLoop::main().run(1);
    return titles;
  };
  UIPasteboard::general().setString(std::nullopt);
  field_->setText("tea ");
  // With nothing selected and an empty pasteboard, there is nothing to cut, copy or paste.
  EXPECT_EQ(choose("Select All"), Titles{"Select All"});
  EXPECT_EQ(choose("Cut"), (Titles{"Cut", "Copy"}));
  EXPECT_EQ(field_->text(), "");
  // Cutting has emptied the field, so nothing is left to select, but the pasteboard now has a
  // text. This choice pastes it once and the next one again.
  EXPECT_EQ(choose("Paste"), Titles{"Paste"});
  choose("Paste");
  EXPECT_EQ(field_->text(), "tea tea ");
  field_->resignFirstResponder();
  // Pasting into a field that isn't being edited depends on the delegate letting it begin;
  // refused, it must leave the text alone.
  recorder_->mayBegin = false;
  choose("Paste");
  EXPECT_EQ(field_->text(), "tea tea ");
  recorder_->mayBegin = true;
  field_->setSecureTextEntry(true);
  choose("Select All");
  // Everything is selected, yet a secure field offers neither Cut nor Copy.
  EXPECT_EQ(choose("Paste"), Titles{"Paste"});
}

TEST_F(UITextFieldTest, followsATextThatRunsToTheLeft) {
  const auto area = field_->drawnArea();
  const auto inked = [&](const std::string& name) {
    const auto draw = [&](CGContext& context) {
      // The drawn area begins left of the bounds, so the drawing is shifted to fit into the
      // painting and the result shifted back.
      context.concatenate(CGAffineTransform::translation(-area.minX(), 0));
      field_->draw(field_->bounds());
    };
    return Painting(name, area.size, draw).inkedArea().offsetBy(area.minX(), 0);
  };
  window_->setTraitOverrides({.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft});
  field_->becomeFirstResponder();
  const auto caret = inked("field-hebrew-empty");
  // In an empty field that runs to the left, the caret is centred on the right edge, half of it
  // outside the bounds.
  EXPECT_EQ(caret.midX(), 200) << "it would cover the first letter of a hint";
  EXPECT_EQ(caret.width(), caretWidth);
  field_->setText("שלום עולם");
  press(Key::right);
  // The caret was at the end, 9, which is on the left. The right arrow therefore goes back in the
  // text, to 8.
  EXPECT_EQ(field_->selectedRange().location, 8);
  press(Key::left);
  EXPECT_EQ(field_->selectedRange().location, 9);
  field_->setText("שלום עולם שלום עולם שלום עולם שלום עולם שלום עולם");
  // The end of the long text is on the left, so that is where the caret must come into sight.
  EXPECT_LT(inked("field-hebrew-long").minX(), 1);
}

TEST_F(UITextFieldTest, keepsTheBaselineOfAShrunkText) {
  const auto bottom = [&](const std::string& text) {
    field_->setText(text);
    return Painting("field-shrunk", field_->bounds().size, [&](CGContext&) { field_->draw(field_->bounds()); })
        .inkedArea()
        .maxY();
  };
  field_->setAdjustsFontSizeToFitWidth(true);
  // The letter H stands on the baseline, so its lowest ink shows where that is. The field isn't
  // first responder, so no caret adds ink below it.
  EXPECT_NEAR(bottom("HHHHHHHHHHHHHHHHHHHHHH"), bottom("HH"), 1);
}
}

}
