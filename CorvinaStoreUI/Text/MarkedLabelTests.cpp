/*
 * Drives a label in a real window through taps, pointer moves and layouts, and checks its buttons
 * and text colours. The fixture builds window and label for a device, show() turns a short
 * notation into marked text and lays it out, and the mark handler writes each tapped time to
 * tapped. The system state is global, so the fixture resets it before and after each test.
 */
#include "CorvinaStoreUI/Text/MarkedLabel.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/MarkButton.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct MarkedLabelTest : testing::Test {
  MarkedLabelTest() { use(Device::phone()); }
  ~MarkedLabelTest() override {
    window->setHidden(true);
    resetSystem();
  }

  // Can be called again within a test to change the device. The old window is hidden before the
  // reset, and the device is made current before window and label are built, so that they are made
  // for it.
  void use(const Device& device) {
    if (window) window->setHidden(true);
    resetSystem();
    device.becomeCurrent();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
    label = make<MarkedLabel>(IdiomSpecificFontUseCase::footnoteTextStyle(), 3, NSLineBreakMode::byTruncatingTail);
    label->setMarkTriggered([&](UIView&, const MarkAttributes& mark) { tapped.push_back(mark.at("timestamp")); });
    label->setFrame({20, 20, 300, 60});
    window->addSubview(label);
  }

  // "<…>" is a mark, which carries its own text as time.
  void show(const std::string& text) {
    AttributedString shown;
    // In "At <1:00> it" the first round takes "At " and stops at 3. The second finds '>' at 8,
    // takes the four characters from 4 and goes on at 9, past the bracket. Without a closing or
    // further bracket, the piece runs to the end.
    for (std::size_t start = 0; start < text.size();) {
      const bool isMark = text[start] == '<';
      const auto end = std::min(text.find_first_of(isMark ? ">" : "<", start), text.size());
      const auto piece = text.substr(start + isMark, end - start - isMark);
      shown.append(isMark ? AttributedString(piece, {{markedAttribute, MarkAttributes{{"timestamp", piece}}}}) : piece);
      start = end + isMark;
    }
    label->setAttributedText(make<NSAttributedString>(shown));
    window->layoutIfNeeded();
  }

  std::vector<Ref<MarkButton>> buttons() const {
    std::vector<Ref<MarkButton>> buttons;
    for (const auto& view : label->subviews())
      if (auto button = as<MarkButton>(view)) buttons.push_back(button);
    // The label inserts new buttons at index 0, so subview order is not reading order; sorting by
    // top and then left edge makes the indices in the tests dependable.
    std::ranges::sort(buttons, {},
                      [](const auto& button) { return std::pair(button->frame().minY(), button->frame().minX()); });
    return buttons;
  }
  void tapAll() {
    // The list is taken once and holds the buttons, so a tap that shows another text does not
    // disturb the loop.
    for (const auto& button : buttons()) InputDispatcher::shared().tap(button.get());
  }

  Ref<UIWindow> window;
  Ref<MarkedLabel> label;
  std::vector<std::string> tapped;
};

TEST_F(MarkedLabelTest, tellsWhichMarkWasTapped) {
  show("At <1:00> it starts, at <2:00> it ends.");
  tapAll();
  EXPECT_THAT(tapped, ElementsAre("1:00", "2:00"));
  tapped.clear();
  show("ב <3:00> זה מתחיל ב <4:00> זה נגמר");
  tapAll();
  // Buttons are tapped from left to right, and in this text the later mark stands further left.
  EXPECT_THAT(tapped, ElementsAre("4:00", "3:00")) << "also where the text runs to the left";
}

TEST_F(MarkedLabelTest, letsATapShowAnotherText) {
  show("At <1:00> it starts");
  label->setMarkTriggered([&](UIView&, const MarkAttributes& mark) {
    // Lays out the new text inside the handler, which gives the tapped button another mark; the
    // attributes passed in must still say 1:00 afterwards.
    show("At <2:00> it ends");
    tapped.push_back(mark.at("timestamp"));
  });
  tapAll();
  EXPECT_THAT(tapped, ElementsAre("1:00"));
}

TEST_F(MarkedLabelTest, placesAButtonBehindEachPieceThatShows) {
  show("Some words before <a mark that is too long for what is left of this line >and some after");
  auto placed = buttons();
  ASSERT_EQ(placed.size(), 2);
  EXPECT_LE(placed[0]->frame().maxY(), placed[1]->frame().midY());
  EXPECT_LT(placed[1]->frame().maxX(), 290);

  // Only as tall as the first line, so the second piece has no visible part left.
  label->setFrame({20, 20, 300, placed[0]->frame().height()});
  window->layoutIfNeeded();
  EXPECT_EQ(buttons().size(), 1) << "the second line lies below the label";
  label->setFrame({20, 20, 300, 60});

  label->setNumberOfLines(1);
  window->layoutIfNeeded();
  EXPECT_EQ(buttons().size(), 1) << "the rest is cut off";
  label->setNumberOfLines(3);
  // Wide enough for the whole text on one line, so the mark needs a single button although three
  // lines are allowed again.
  label->setFrame({20, 20, 900, 60});
  window->layoutIfNeeded();
  EXPECT_EQ(buttons().size(), 1);
  const auto height = buttons()[0]->frame().height();
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::extraExtraLarge);
  window->layoutIfNeeded();
  EXPECT_GT(buttons()[0]->frame().height(), height) << "follows the text size";
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::large);
}

TEST_F(MarkedLabelTest, keepsItsButtonsWhileTheTextStaysAndDropsThemWithIt) {
  show("At <1:00> it starts, at <2:00> it ends.");
  const auto before = buttons();
  show("At <1:00> it starts, at <2:00> it ends.");
  // The second text has as many pieces as the first, so each button is used again in its old
  // place.
  EXPECT_EQ(buttons(), before);
  label->setText("Short");
  window->layoutIfNeeded();
  EXPECT_THAT(buttons(), IsEmpty());
  EXPECT_EQ(label->text(), "Short");
}

TEST_F(MarkedLabelTest, asksWhichMarksCanBeTapped) {
  const auto tint = Theme::appTintColor();
  show("At <12.5> it starts, <soon> it ends.");
  EXPECT_EQ(buttons()[1]->backgroundColor(), tint->withAlphaComponent(0.15));
  std::optional<OrrinId> episode{{"7"}};
  // Holds episode by reference: the reset further down counts from the next show(), without
  // setting the validation again.
  label->setMarkInteractionValidation(
      [&](const MarkAttributes& mark) { return MarkedLabel::timestampMarkHandler(mark, episode); });
  // No layout in between: setting the validation is enough to disable the button for "soon", whose
  // text is no number.
  EXPECT_EQ(buttons()[1]->backgroundColor(), UIColor::clear());
  tapAll();
  EXPECT_THAT(tapped, ElementsAre("12.5"));
  episode.reset();
  show("At <12.5> it starts");
  EXPECT_FALSE(buttons()[0]->isUserInteractionEnabled());

  // The whole text has to read as a number: a sign and an exponent are accepted, while a leading
  // space, a colon or an empty text is not.
  for (const auto& [time, isTime] :
       {std::pair("735", true), {"", false}, {" 1", false}, {"1:00", false}, {"-2e3", true}})
    EXPECT_EQ(MarkedLabel::timestampMarkHandler({{"timestamp", time}}, OrrinId{"7"}), isTime) << time;
}

TEST_F(MarkedLabelTest, showsItsMarksOnTheMacOnlyWhileTheRowIsActive) {
  use(Device::mac());
  show("At <1:00> it starts, at <2:00> it ends.");
  const auto tint = Theme::appTintColor();
  const auto& first = *buttons()[0];
  const auto textColor = [&] {
    const auto text = as<DynamicTypeTextView>(label->dynamicLabelTextView())->attributedText();
    // Character 3 is the first of "1:00", so this reads the colour of the first mark.
    return *valueOf<Ref<UIColor>>(text->value().attributes(3), NSAttributedStringKey::foregroundColor);
  };
  EXPECT_EQ(first.backgroundColor(), UIColor::clear());
  label->setActive(true);
  EXPECT_EQ(first.backgroundColor(), tint->withAlphaComponent(0.2));
  const auto middle = first.convertToScreen(first.bounds());
  InputDispatcher::shared().pointerMoved({middle.midX(), middle.midY()});
  EXPECT_EQ(first.backgroundColor(), tint);
  EXPECT_EQ(textColor(), UIColor::white());
  // Only the mark under the pointer changes; its neighbour keeps the look of an active row.
  EXPECT_EQ(buttons()[1]->style(), MarkButton::Style::labelActive);
  InputDispatcher::shared().pointerMoved({1, 1});
  EXPECT_EQ(first.style(), MarkButton::Style::labelActive);
  EXPECT_EQ(textColor(), UIColor::label());

  // The pointer comes to a mark whose text has just been replaced.
  label->setAttributedText(make<NSAttributedString>(std::string("Now it plays")));
  // Layout comes only after this move, so the button for the old range {3, 4} can still lie here.
  // With its handler still connected, it would turn four characters of the new text white.
  InputDispatcher::shared().pointerMoved({middle.midX(), middle.midY()});
  window->layoutIfNeeded();
  EXPECT_THAT(buttons(), IsEmpty());
  const auto text = as<DynamicTypeTextView>(label->dynamicLabelTextView())->attributedText();
  for (const auto& run : text->value().runs(NSAttributedStringKey::foregroundColor, text->value().fullRange()))
    EXPECT_TRUE(!run.value || *run.value->as<Ref<UIColor>>() != UIColor::white()) << run.range.location;
}

}
}
