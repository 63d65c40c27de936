/*
 * Drives buttons, progress views, sliders and forms through a test host and compares texts, frames
 * and reported values. Input goes through the shared InputDispatcher, which outlives a single
 * test, so SetUp() resets UIKit before each one. The styles and views defined here are small, so
 * that the expected strings and numbers can be worked out by hand.
 */
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

struct CountingStyle {  // with state of its own
  State<int> presses{0};
  View makeBody(const ButtonStyleConfiguration& configuration) const {
    return HStack({configuration.label, Letters{std::to_string(presses())}})
        .onChange(configuration.isPressed, [*this](bool, bool isPressed) {
          // Counts the start of a press only; the change back to false on release is passed over.
          if (isPressed) presses.set(presses() + 1);
        });
  }
};

class ControlTests : public testing::Test {
 protected:
  void SetUp() override { resetUIKit(); }
  InputDispatcher& input = InputDispatcher::shared();
};

TEST_F(ControlTests, aStyleKeepsItsStateWhenTheLabelChanges) {
  int taps = 0;
  auto button = [&](const char* label, bool isDisabled = false) {
    return Button([&] { ++taps; }, Letters{label}).buttonStyle(CountingStyle{}).disabled(isDisabled);
  };
  TestHost host(button("x"));
  auto tap = [&] {
    // Read anew for each tap, as the label may have moved with the last layout.
    CGPoint label{host.frames()[0].minX() + 5, 100};
    input.pressed(label);
    // Gives the style a pass in which isPressed is true, which is what its count depends on.
    host.layOut();
    input.released(label);
    host.layOut();
  };
  tap();
  EXPECT_EQ(host.texts(), "x, 1");
  host.show(button("y"));
  // The count of 1 was reached under the label x, so it shows that the style's state outlived the
  // change of label.
  EXPECT_EQ(host.texts(), "y, 1");
  EXPECT_EQ(taps, 1);
  host.show(button("y", true));
  tap();
  // Disabled, the button neither runs its action nor reports a press, so both counts stay.
  EXPECT_EQ(host.texts(), "y, 1");
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(accessibilityElements(*host.view)[0]->accessibilityTraits(), UIAccessibilityTraits::button);
}

TEST_F(ControlTests, aTapGestureCountsBesideTheMenuItOpens) {
  int clicks = 0, openings = 0;
  struct MenuButton {
    int* openings;
    Ref<UIButton> makeUIView() const {
      auto button = make<UIButton>();
      button->setMenu(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Entry", nullptr)}));
      button->setShowsMenuAsPrimaryAction(true);
      // Copies the pointer rather than capturing the struct, so the action does not depend on how
      // long this MenuButton lives. It counts touches going down, not menus.
      button->addAction(make<UIAction>("", [openings = openings](UIAction&) { ++*openings; }),
                        UIControl::Event::touchDown);
      return button;
    }
    std::optional<CGSize> sizeThatFits(ProposedViewSize, UIButton&) const { return CGSize{44, 44}; }
  };
  TestHost host(View(MenuButton{&openings}).onTapGesture([&] { ++clicks; }));
  input.tap(host.view.get());
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(openings, 1);
}

TEST_F(ControlTests, progressGoesToTheStyleOrTurnsAWheel) {
  struct Percent {
    View makeBody(const ProgressViewStyleConfiguration& configuration) const {
      auto fraction = configuration.fractionCompleted;
      return Letters{fraction ? std::to_string(static_cast<int>(*fraction * 100)) : "unknown"};
    }
  };
  TestHost host(VStack({ProgressView(3, 4), ProgressView(9, 4), ProgressView(1, 0), ProgressView()})
                    .progressViewStyle(Percent{}));
  // 3 of 4 gives 75, and 9 of 4 is limited to 100. A total of 0 and a missing value both give no
  // fraction.
  EXPECT_EQ(host.texts(), "75|100|unknown|unknown");
  host.show(ProgressView());
  auto wheel = as<UIActivityIndicatorView>(host.view->subviews().front());
  ASSERT_TRUE(wheel);
  EXPECT_TRUE(wheel->isAnimating());
  EXPECT_EQ(wheel->frame().size, (CGSize{20, 20}));
}

TEST_F(ControlTests, aSliderIsDraggedInStepsFromItsLowerEnd) {
  std::vector<double> heard;
  auto slider = [&](double value) {
    return Slider({[value] { return value; }, [&](double dragged) { heard.push_back(dragged); }}, {0.5, 2}, 0.25);
  };
  TestHost host(slider(1), {328, 28});
  EXPECT_THAT(heard, testing::IsEmpty());
  // The knob's centre can travel 328 - 28 = 300 points. The drag starts at share 0, which is 0.5,
  // and ends at share 0.52, which is 0.5 + 0.52 * 1.5 = 1.28 and rounds to the step at 1.25.
  input.drag(host.view.get(), {14, 14}, {14 + 300 * 0.52, 14}, 1);
  EXPECT_EQ(heard.front(), 0.5);
  EXPECT_EQ(heard.back(), 1.25);
  heard.clear();
  host.show(slider(2));
  // A value that comes from the binding is shown but not reported back.
  EXPECT_THAT(heard, testing::IsEmpty());

  for (const auto key : {Key::tab, Key::left, Key::right, Key::right}) input.keyPressed({key});
  // From 2, left gives 1.75 and right gives 2. The second right stays at the upper end and reports
  // nothing.
  EXPECT_THAT(heard, testing::ElementsAre(1.75, 2));
}

TEST_F(ControlTests, aFormGroupsItsRows) {
  struct Sections {
    View body() const { return Section("Header", {Letters{"first"}, Letters{"second"}}); }
  };
  TestHost host(Form({Letters{"loose"}, Sections{}}), {300, 400});
  EXPECT_EQ(host.texts(), "loose|Header|first|second");
  // 20 of padding and 16 of row inset make x = 36; 20 and 11 make y = 31.
  EXPECT_EQ(host.frame("loose"), CGRect(36, 31, 50, 20));
  // The lower inset of one row and the upper inset of the next, 11 each, with no gap between them.
  EXPECT_EQ(host.frame("second").minY() - host.frame("first").maxY(), 22);
}

}
}
