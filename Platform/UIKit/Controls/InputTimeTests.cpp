/*
 * Replays touches with times in the past and checks that gestures judge them by those times, not
 * by when they are read. Each case feeds InputDispatcher inside read(), lets the run loop run
 * where something may still be waiting, and compares what the views have noted in a string. UIKit
 * is reset before and after every test because the dispatcher and the menu presenter are shared.
 */
#include "Platform/UIKit/Controls/InputTime.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {
namespace {

struct RowWithMenu : UIView, UIContextMenuInteractionDelegate {
  void init(int taps) {
    UIView::init(CGRect(0, 0, 400, 600));
    addInteraction(make<UIContextMenuInteraction>(weak(this)));
    const auto tap = make<UITapGestureRecognizer>(TargetAction(this, &RowWithMenu::open));
    tap->setNumberOfTapsRequired(taps);
    addGestureRecognizer(tap);
  }
  void open() { happened += "opened "; }
  Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction&, CGPoint) override {
    // The word is noted when the menu's contents are asked for, not when the configuration is
    // made, so a touch that merely asks whether there is a menu leaves no trace.
    return make<UIContextMenuConfiguration>("", nullptr, [this](auto&&) {
      happened += "menu ";
      return make<UIMenu>("", std::vector<Ref<UIMenuElement>>{make<UIAction>("Share", nullptr)});
    });
  }
  std::string happened;
};

// The machine was busy, and reads at once what was done meanwhile.
class InputTimeTest : public testing::Test {
 protected:
  InputTimeTest() {
    resetUIKit();
    window_->makeKeyAndVisible();
    RunLoop::main().run(2);
  }
  ~InputTimeTest() override { resetUIKit(); }
  // The time holds only until input() returns; what the run loop does afterwards goes by its own
  // clock again.
  static void read(double secondsAgo, const Block& input) {
    const ReadingInput reading(RunLoop::main().now() - secondsAgo);
    input();
  }
  InputDispatcher& input_ = InputDispatcher::shared();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 400, 600));
};

TEST_F(InputTimeTest, lateTapsAreAsLongAndAsFarApartAsTheyWere) {
  struct Case {
    int taps;
    std::vector<double> secondsAgo;  // when the finger went down and up in turns
    std::string happens;
  };
  // With one tap, 1 to 0.9 is a touch of 0.1 s and opens; 1 to 0.3 lasts 0.7 s, more than
  // holdTime, and brings the menu. With two, a pause of 0.2 s between touches counts as a double
  // tap, but 0.5 s doesn't. In the last case the first touch is dropped and the later ones open
  // once.
  for (const auto& [taps, secondsAgo, happens] :
       {Case{1, {1, 0.9}, "opened "}, Case{1, {1, 0.3}, "menu "}, Case{2, {1, 0.9, 0.7, 0.6}, "opened "},
        Case{2, {1, 0.9, 0.4, 0.3}, ""}, Case{2, {1, 0.9, 0.4, 0.3, 0.2, 0.1}, "opened "}}) {
    const auto row = make<RowWithMenu>(taps);
    window_->addSubview(row);
    bool isDown = false;
    for (const auto time : secondsAgo)
      read(time, [&] { std::exchange(isDown, !isDown) ? input_.released({50, 50}) : input_.pressed({50, 50}); });
    RunLoop::main().run(2);
    EXPECT_EQ(row->happened, happens) << testing::PrintToString(secondsAgo);
    MenuPresenter::shared().close();
    row->removeFromSuperview();
  }
}

TEST_F(InputTimeTest, whoClicksAgainBeforeAnythingShowsMeansTheSame) {
  const auto play = make<UIControl>(CGRect(0, 0, 100, 100));
  play->setAccessibilityLabel("Play");
  std::string happened;
  play->addAction(make<UIAction>("",
                                 [&, play = play.get()](UIAction&) {
                                   // The label is read before it changes, so a second click that
                                   // got through would add "Pause ".
                                   happened += *play->accessibilityLabel() + " ";
                                   play->setAccessibilityLabel("Pause");
                                 }),
                  UIControl::Event::touchUpInside);
  window_->addSubview(play);
  input_.pressed({50, 50});
  RunLoop::main().run(2);  // busy since the finger went up
  read(1.8, [&] { input_.released({50, 50}); });
  for (const double secondsAgo : {1.2, 1.0, 0.8, 0.3}) read(secondsAgo, [&] { input_.tap(play.get()); });
  EXPECT_EQ(happened, "Play ");
  RunLoop::main().run(0.5);
  input_.tap(play.get());
  EXPECT_EQ(happened, "Play Pause ");
}

TEST_F(InputTimeTest, aLateDragIsAsSlowAsItWas) {
  const auto pan = make<UIPanGestureRecognizer>();
  const auto row = make<RowWithMenu>(1);
  row->addGestureRecognizer(pan);
  window_->addSubview(row);
  read(1, [&] { input_.pressed({50, 0}); });
  // Ten points every 0.1 s make 100 points a second, though all moves are read at once.
  for (int step = 1; step <= 9; ++step) read(1 - step / 10., [&] { input_.pointerMoved({50, step * 10.}); });
  EXPECT_NEAR(pan->velocity(nullptr).y, 100, 1);
  read(0, [&] { input_.released({50, 90}); });
  read(1, [&] { input_.pressed({50, 0}); });
  // One move of 95 points, 0.95 s after the press, gives the same speed.
  read(0.05, [&] { input_.pointerMoved({50, 95}); });  // the desktop leaves out what nobody has read in time
  EXPECT_NEAR(pan->velocity(nullptr).y, 100, 1);
  EXPECT_EQ(pan->translation(nullptr).y, 95);
  read(0, [&] { input_.released({50, 95}); });
  EXPECT_EQ(row->happened, "") << "nobody has held it";
}

}
}
