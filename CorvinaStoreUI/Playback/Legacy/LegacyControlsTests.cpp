// The download controls that a host of the older kind uses.
#include <gmock/gmock.h>

#include "CorvinaStoreUI/Playback/Legacy/LyraDownloadProgressView.h"
#include "CorvinaStoreUI/Playback/Legacy/LyraLibraryAddKeepLocalControl.h"
#include "CorvinaStoreUI/Playback/ProgressBarControl.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/CADisplayLink.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Control = LyraLibraryAddKeepLocalControl;
using Type = Control::StatusType;
// In the tests below this list stands for every status, so a new one has to be added here to be
// covered.
constexpr Type allTypes[]{Type::none,           Type::add,       Type::keepLocal, Type::waiting, Type::downloading,
                          Type::downloadPaused, Type::downloaded};

// The user defaults and other shared state are reset around each test, so a setting made in one
// doesn't reach the next.
struct LegacyControlsTest : testing::Test {
  LegacyControlsTest() { resetSystem(); }
  ~LegacyControlsTest() override { resetSystem(); }
  // Counts the views inside the control's first subview, where its content sits.
  static int parts(const Control& control) { return int(control.subviews().front()->subviews().size()); }
};

// Downloading turns into downloaded with animation. The ring goes to 1 and stays for a while
// before it is taken away, and a status set in the meantime must not lose its own ring to that
// delayed removal.
TEST_F(LegacyControlsTest, aFinishedDownloadFillsItsRingFirst) {
  const auto window = make<UIWindow>();
  const auto control = make<Control>(CGRect(20, 100, 100, 28));
  window->addSubview(control);
  window->makeKeyAndVisible();
  NSUserDefaults::standard()->set("LyraKeepLocalControlShouldShowDownloadedIndicator", true);
  // Null when the control shows nothing or its first part is something other than a ring, so the
  // lambda also tells whether the ring is there.
  const auto ring = [&]() -> Ref<LyraDownloadProgressView> {
    const auto shown = control->subviews().front()->subviews();
    return shown.empty() ? nullptr : as<LyraDownloadProgressView>(shown.front());
  };
  for (const bool changesAgain : {false, true}) {
    control->setControlStatus({Type::downloading, 0.5});
    control->setControlStatus({Type::downloading, 0.7}, true);
    ASSERT_TRUE(ring());
    EXPECT_EQ(ring()->downloadProgress(), 0.7);
    control->setControlStatus({Type::downloaded}, true);
    EXPECT_EQ(ring()->downloadProgress(), 1);
    // The ring is still there after 0.3 seconds and gone after 0.6, so the removal falls in
    // between. Both waits run the main loop, which lets timers and animations go on.
    RunLoop::main().run(0.3);
    EXPECT_TRUE(ring());
    // Set in the middle of the wait, without animation: the paused status needs a ring too, so at
    // the end one must still be there.
    if (changesAgain) control->setControlStatus({Type::downloadPaused, 0.2});
    RunLoop::main().run(0.3);
    EXPECT_EQ(bool(ring()), changesAgain);
  }
  window->setHidden(true);
}

// A touch 10 points outside the left edge counts and one 20 points outside doesn't. Before a
// status is set, and when hidden, even the middle takes none.
TEST_F(LegacyControlsTest, takesTouchesAroundItOnlyWhenItShowsSomething) {
  const auto control = make<Control>(CGRect(0, 0, 100, 28));
  EXPECT_FALSE(control->hitTest({50, 14}, nullptr));
  control->setControlStatus({Type::keepLocal});
  EXPECT_EQ(control->hitTest({-10, 14}, nullptr), control);
  EXPECT_FALSE(control->hitTest({-20, 14}, nullptr));
  control->setHidden(true);
  EXPECT_FALSE(control->hitTest({50, 14}, nullptr));
}

TEST_F(LegacyControlsTest, keepsOneWidthForAllItsStatuses) {
  const auto control = make<Control>();
  // Without a title the control is a square of 28 points.
  EXPECT_EQ(control->intrinsicContentSize(), (CGSize{28, 28}));
  control->setTitle("Add to the Library", Type::add);
  const auto size = control->intrinsicContentSize();
  // A title for one status widens the control for all of them, so a row doesn't shift as a
  // download goes on.
  EXPECT_GT(size.width, 100);
  for (const auto type : allTypes) {
    control->setControlStatus({type});
    EXPECT_EQ(control->intrinsicContentSize(), size);
  }
  control->setControlStatus({Type::none});
  // sizeThatFits() differs from the intrinsic size here: with nothing to show it is empty, while
  // the intrinsic width stays reserved.
  EXPECT_EQ(control->sizeThatFits({100, 40}), CGSize());
  EXPECT_EQ(parts(*control), 0);
}

TEST_F(LegacyControlsTest, aBarFillsWithTheClock) {
  const auto bar = make<ProgressBarControl>(CGRect(0, 0, 300, 20));
  const auto link = make<CADisplayLink>(TargetAction(bar.get(), &ProgressBarControl::updateProgress));
  EXPECT_EQ(bar->sizeThatFits({300, 100}).height, 8);
  // Drives the link by hand with a timestamp and the time of the next frame, so the test doesn't
  // wait for real frames.
  const auto tick = [&](double time) { link->tick(time, time + 1); };
  tick(1);
  // Before a progress type is set, ticks leave the bar empty.
  EXPECT_EQ(bar->continuousProgress(), 0);
  bar->setProgressType(ContinuousProgress{0, 10});
  tick(1);
  tick(2);
  // At the tick for 2, two parts of ten are over: 2 / 10 = 0.2.
  EXPECT_DOUBLE_EQ(bar->continuousProgress(), 0.2);
  // A span without length counts as finished, so the bar is full instead of dividing by zero.
  bar->setProgressType(ContinuousProgress{0, 0});
  tick(3);
  EXPECT_EQ(bar->continuousProgress(), 1);
  link->invalidate();
}

// Stacks its subviews in a column, each 28 high with a gap of 8, hence the step of 36.
struct Sheet : UIView {
  void layoutSubviews() override {
    UIView::layoutSubviews();
    CGFloat y = 50;
    for (const auto& view : subviews()) {
      view->setFrame(leadingRect({20, y, 180, 28}, *this));
      y += 36;
    }
  }
};

// Two styles times seven statuses make 14 controls, the last one from y = 50 + 13 * 36 = 518 to
// 546. In each form no text may be cut off.
TEST_F(LegacyControlsTest, showsEachStatusInEachForm) {
  showInEachForm(
      "legacy download controls",
      [](const Ref<UIWindow>& window) {
        const auto sheet = make<Sheet>();
        for (const auto style : {Control::DisplayStyle::default_, Control::DisplayStyle::filled}) {
          for (const auto type : allTypes) {
            const auto control = make<Control>();
            control->setDisplayStyle(style);
            control->setTitle("Add", Type::add);
            control->setTitle("Downloaded", Type::downloaded);
            control->setControlStatus({type, 0.6});
            control->setContentHorizontalAlignment(type == Type::add ? Control::ContentHorizontalAlignment::left
                                                                     : Control::ContentHorizontalAlignment::center);
            sheet->addSubview(control);
          }
        }
        sheet->setFrame(window->bounds());
        window->addSubview(sheet);
      },
      [](const Ref<UIWindow>& window, const std::string&) { EXPECT_THAT(cutTexts(*window), testing::IsEmpty()); });
}

}
}
