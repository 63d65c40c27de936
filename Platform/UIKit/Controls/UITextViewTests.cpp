/*
 * Drives a text view in a small window through the shared input dispatcher and checks measuring,
 * links, editing and marking. The fixture resets UIKit and builds a fresh window and view for each
 * test. Places to tap come from the view's own layout, so they follow the font and the wrapping.
 * Holds, double clicks and postponed scrolling depend on time, which the tests let pass by running
 * the main run loop. The pasteboard is shared, so it is emptied before a check that nothing was
 * copied.
 */
#include "Platform/UIKit/Controls/UITextView.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
// The address starts at 9 and is 24 characters long; the comma right after it must stay out of the
// link.
const std::string notes =
    "Notes at https://notes.example/12, or ask us by telephone: (555) 010-4477. We answer on weekdays.";

// Notes each link about to be opened and refuses it, so nothing leaves the test. Other
// interactions are allowed, which lets the link menu appear.
class LinkDelegate : public Object, public UITextViewDelegate {
 public:
  bool textViewShouldInteractWithURL(UITextView&, const URL& url, NSRange in, UITextItemInteraction by) override {
    if (by != UITextItemInteraction::invokeDefaultAction) return true;
    tapped.push_back(url.absoluteString());
    range = in;
    return false;
  }
  std::vector<std::string> tapped;
  NSRange range;
};

// Reads its layout where owners do.
class Page : public UIView {
 public:
  void layoutSubviews() override {
    UIView::layoutSubviews();
    view->setFrame({0, 0, bounds().width(), 200});
    // Read before the text view has had its own layout pass for the new frame, which is the case
    // under test.
    rects = view->textLayout()->enclosingRects(marked);
  }
  Ref<UITextView> view;
  NSRange marked;
  std::vector<CGRect> rects;
};

class UITextViewTest : public testing::Test {
 protected:
  UITextViewTest() {
    resetUIKit();
    window_ = make<UIWindow>(CGRect(0, 0, 320, 480));
    window_->makeKeyAndVisible();
    view_ = make<UITextView>(CGRect(0, 0, 200, 120));
    window_->addSubview(view_);
  }
  ~UITextViewTest() override { window_->setHidden(true); }

  void tapCharacter(NSInteger index) {
    // The character must have a rectangle of its own, since front() needs at least one.
    auto rect = view_->textLayout()->enclosingRects({index, 1}).front();
    InputDispatcher::shared().tap(view_.get(), CGPoint{rect.midX(), rect.midY()});
  }
  static void press(std::initializer_list<Key> keys) {
    for (auto key : keys) InputDispatcher::shared().keyPressed({key});
  }

  Ref<UIWindow> window_;
  Ref<UITextView> view_;
};

TEST_F(UITextViewTest, agreesWithLabels) {
  auto label = make<UILabel>();
  // Labels cut off their last line with dots by default, which would measure differently from
  // wrapped text.
  label->setLineBreakMode(NSLineBreakMode::byWordWrapping);
  // A scrolling view would report no intrinsic size in the last check.
  view_->setScrollEnabled(false);
  // Zero means no limit and comes last, so the size taken after the loop is that of the whole
  // text.
  for (int lines : {1, 3, 0}) {
    auto container = view_->textContainer();
    container.maximumNumberOfLines = lines;
    view_->setTextContainer(container);
    label->setNumberOfLines(lines);
    view_->setText(notes);
    label->setText(notes);
    EXPECT_EQ(view_->sizeThatFits({150, 0}), label->sizeThatFits({150, 0}));
    // Depends on the line before: the view answers for the width last passed to sizeThatFits.
    EXPECT_EQ(view_->lastBaselineFromBottom(), label->lastBaselineFromBottom());
  }
  auto size = view_->sizeThatFits({150, 0});
  view_->setTextContainerInset({1, 2, 3, 4});
  // Left 2 and right 4 make 6, top 1 and bottom 3 make 4. Of the 156 the text again gets 150, so
  // its lines break as before.
  EXPECT_EQ(view_->sizeThatFits({156, 0}), (CGSize{size.width + 6, size.height + 4}));
  // Without a width the notes stand on a single line, whose height of a little over 20 is rounded
  // up to 21.
  EXPECT_EQ(view_->intrinsicContentSize().height, label->font()->lineHeight() > 20 ? 21 + 4 : 0);
}

TEST_F(UITextViewTest, keepsATextThatDoesNotScrollInPlace) {
  UIScreen::main()->configure({320, 480}, UITraitCollection::current(), {50, 0, 0, 0});  // under a status bar
  auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  for (bool scrolls : {true, false}) {
    auto view = make<UITextView>(CGRect(0, 0, 200, 120));
    view->setScrollEnabled(scrolls);
    view->setText(notes);
    window->addSubview(view);
    window->layoutIfNeeded();
    // The scrolling view starts 50 higher to clear the status bar, while the fixed one must not
    // shift its text.
    EXPECT_EQ(view->contentOffset().y, scrolls ? -50 : 0);
  }
  window->setHidden(true);
}

TEST_F(UITextViewTest, findsRangesAtOnceAfterAChangeOfWidth) {
  auto page = make<Page>();
  page->view = view_;
  // Ten characters reach into the third word, "one two th". At a width of 300 that is one
  // rectangle, at 50 each word has its own line and there are three.
  page->marked = {0, 10};
  page->addSubview(view_);
  view_->setText("one two three");
  page->setFrame({0, 0, 300, 200});
  page->layoutIfNeeded();
  EXPECT_EQ(page->rects.size(), 1u);
  page->setFrame({0, 0, 50, 200});
  page->layoutIfNeeded();
  EXPECT_EQ(page->rects.size(), 3u);
}

TEST_F(UITextViewTest, asksAboutTappedLinksAlone) {
  auto delegate = make<LinkDelegate>();
  view_->setDelegate(delegate);
  // Keeps a tap beside the links from placing a caret.
  view_->setEditable(false);
  view_->setDataDetectorTypes(UITextView::DataDetectorTypes::link | UITextView::DataDetectorTypes::phoneNumber);
  view_->setText(notes);
  view_->layoutIfNeeded();
  tapCharacter(2);
  EXPECT_THAT(delegate->tapped, testing::IsEmpty());
  tapCharacter(12);
  EXPECT_EQ(delegate->range, (NSRange{9, 24}));
  tapCharacter(NSInteger(notes.find("010")));
  // The phone link carries bare digits, without the brackets, space and dash of the text.
  EXPECT_THAT(delegate->tapped, testing::ElementsAre("https://notes.example/12", "tel:5550104477"));

  const auto hold = [&](NSInteger character) {
    const auto place = view_->textLayout()->enclosingRects({character, 1}).front();
    // The dispatcher takes a bare point here and no view, so the place is converted to the window
    // first.
    const auto [x, y] = view_->convertTo(CGPoint{place.midX(), place.midY()}, nullptr);
    InputDispatcher::shared().pressed({x, y});
    // Long enough for the press to count as held and open the menu.
    RunLoop::main().run(1);
    InputDispatcher::shared().released({x, y});
    return MenuPresenter::shared().isOpen();
  };
  EXPECT_FALSE(hold(2));
  ASSERT_TRUE(hold(12));
  MenuPresenter::shared().choose("Copy Link");
  EXPECT_EQ(UIPasteboard::general().string(), "https://notes.example/12");
  ASSERT_TRUE(hold(12));
  MenuPresenter::shared().choose("Open Link");
  // Opening from the menu asks the delegate once more, which makes a third entry after the two
  // taps.
  EXPECT_EQ(delegate->tapped.size(), 3u);

  view_->setSelectable(false);
  tapCharacter(12);
  // Still three, as text that cannot be selected offers no links.
  EXPECT_EQ(delegate->tapped.size(), 3u);
  Painting(
      "text-view-links", view_->bounds().size, [&](CGContext&) { view_->draw(view_->bounds()); }, true);
}

TEST_F(UITextViewTest, editsByLinesAndScrollsToTheCaret) {
  view_->setText("first\nsecond\nthird");
  EXPECT_TRUE(view_->becomeFirstResponder());
  // From the end of "third" two steps up lead to the end of "first", where enter adds an empty
  // line. Down goes to the start of "second", two steps right pass "se", and backspace takes the
  // "e".
  press({Key::up, Key::up, Key::enter, Key::down, Key::right, Key::right, Key::backspace});
  EXPECT_EQ(view_->text(), "first\n\nscond\nthird");
  for (int i = 0; i < 20; ++i) press({Key::enter});
  EXPECT_GT(view_->contentOffset().y, 200);
  // 120 is the height of the view, and the extra point allows for rounding.
  EXPECT_LE(view_->contentOffset().y, view_->contentSize().height - 120 + 1);
  view_->setFrame({0, 0, 120, 60});
  // After a change of size the caret is scrolled to from the run loop, not within the layout, so
  // the loop has to turn first.
  RunLoop::main().run(0.1);
  EXPECT_GE(view_->contentOffset().y + 61, view_->caretRect().maxY()) << "a phone has been turned";
}

TEST_F(UITextViewTest, aMouseMarksWhatAFingerScrolls) {
  view_->setEditable(false);
  view_->setText("one two");
  const auto lineEnd = view_->textLayout()->size().width;
  // Performs one press along the given points, then Command+C. An empty result means that nothing
  // was marked, as the pasteboard is cleared first.
  const auto copied = [&](UITouchType by, std::vector<CGPoint> way, std::uint32_t held = 0) {
    auto& input = InputDispatcher::shared();
    UIPasteboard::general().setString(std::nullopt);
    if (way.size() > 1) RunLoop::main().run(1);  // else a second click
    input.pressed(way.front(), PointerButton::primary, held, by);
    for (auto point : way) input.pointerMoved(point);
    input.released(way.back());
    input.keyPressed({Key::text, "c", KeyModifiers::command});
    return UIPasteboard::general().string();
  };
  EXPECT_EQ(copied(UITouchType::direct, {{1, 10}, {lineEnd, 10}}), std::nullopt);
  EXPECT_EQ(copied(UITouchType::indirectPointer, {{1, 10}, {lineEnd + 5, 10}}), "one two");
  EXPECT_EQ(copied(UITouchType::indirectPointer, {{lineEnd - 5, 10}}), std::nullopt);
  // The second click at the same place, with no pause between, makes a double click and marks the
  // word.
  EXPECT_EQ(copied(UITouchType::indirectPointer, {{lineEnd - 5, 10}}), "two");
  // The mark keeps its start at the "t" of "two" and now runs back to the beginning, which leaves
  // the four characters before it.
  EXPECT_EQ(copied(UITouchType::indirectPointer, {{1, 10}}, KeyModifiers::shift), "one ") << "from there to here";
  RunLoop::main().run(1);
  for (int click = 0; click < 2; ++click) copied(UITouchType::indirectPointer, {{lineEnd - 5, 10}});
  UIPasteboard::general().setString(std::nullopt);
  // Pressed over "one", yet the menu must copy the marked "two": a secondary click leaves the
  // selection alone.
  InputDispatcher::shared().pressed({5, 10}, PointerButton::secondary);
  MenuPresenter::shared().choose("Copy");
  EXPECT_EQ(UIPasteboard::general().string(), "two");
  view_->setSelectable(false);
  EXPECT_EQ(copied(UITouchType::indirectPointer, {{1, 10}, {lineEnd, 10}}), std::nullopt);
}
}

}
