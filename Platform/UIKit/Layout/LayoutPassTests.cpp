/*
 * Checks in which order LayoutPass enters views and what becomes of marks set during a layout.
 * Three nested boxes write their names into a shared log, which the tests compare with the
 * expected order; a hook can run while a box is being laid out.
 */
#include "Platform/UIKit/Layout/LayoutPass.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class Box : public UIView {
 public:
  void init(std::string name, std::vector<std::string>* log) {
    name_ = std::move(name);
    log_ = log;
    UIView::init(CGRect(0, 0, 10, 10));
  }
  std::function<void()> onLayout{};

 private:
  void layoutSubviews() override {
    log_->push_back(name_);
    if (onLayout) onLayout();
  }
  void updateConstraints() override { log_->push_back(name_ + " constraints"); }

  std::string name_{};
  std::vector<std::string>* log_ = nullptr;
};

class LayoutPassTest : public testing::Test {
 protected:
  LayoutPassTest() {
    resetUIKit();
    outer = make<Box>("outer", &log);
    middle = make<Box>("middle", &log);
    inner = make<Box>("inner", &log);
    outer->addSubview(middle);
    middle->addSubview(inner);
    // Uses up the marks left from building the tree, so that a test sees only its own.
    LayoutPass::run(*outer);
    log.clear();
  }
  std::vector<std::string> log{};
  Ref<Box> outer{}, middle{}, inner{};
};

TEST_F(LayoutPassTest, entersOnlyWhatIsMarkedFromTheTopDown) {
  LayoutPass::run(*outer);
  EXPECT_THAT(log, IsEmpty());
  inner->setNeedsLayout();
  outer->setNeedsLayout();
  inner->setNeedsUpdateConstraints();
  outer->setNeedsUpdateConstraints();
  LayoutPass::run(*outer);
  // Constraints go from the inside out, layout from the outside in; middle is passed through
  // without being entered.
  EXPECT_THAT(log, ElementsAre("inner constraints", "outer constraints", "outer", "inner"));
  log.clear();
  inner->setNeedsLayout();
  middle->setNeedsLayout();
  inner->layoutIfNeeded();  // starts above, where its frame may still change
  EXPECT_THAT(log, ElementsAre("middle", "inner"));
}

TEST_F(LayoutPassTest, takesUpWhatIsMarkedOnTheWay) {
  inner->onLayout = [&] {
    inner->onLayout = {};
    outer->setNeedsLayout();
  };
  outer->onLayout = [&] {
    middle->setFrame({0, 0, 20, 20});
    outer->addSubview(make<UIView>());  // asks for no second round: it was placed here
  };
  inner->setNeedsLayout();
  LayoutPass::run(*outer);
  // inner marks outer too late for the first round, so the second one enters it; middle follows
  // there because its size is new.
  EXPECT_THAT(log, ElementsAre("inner", "outer", "middle"));
}

TEST_F(LayoutPassTest, neverEntersAViewTwiceAtOnce) {
  middle->onLayout = [&] {
    inner->setNeedsLayout();
    // A pass within the pass: it lays out inner but leaves out middle, which is still in its own
    // layout.
    middle->layoutIfNeeded();
    log.push_back("end of middle");
  };
  middle->setNeedsLayout();
  LayoutPass::run(*outer);
  EXPECT_THAT(log, ElementsAre("middle", "inner", "end of middle"));
}

TEST_F(LayoutPassTest, givesUpOnLayoutThatNeverSettles) {
  auto window = make<UIWindow>();
  window->setHidden(false);
  window->addSubview(outer);
  // Marks itself anew in each layout, so the pass stops after ten rounds and drops the marks.
  middle->onLayout = [&] { middle->setNeedsLayout(); };
  middle->setNeedsLayout();
  RunLoop::main().run(0);
  EXPECT_EQ(std::count(log.begin(), log.end(), "middle"), 10);
  EXPECT_FALSE(LayoutPass::isMarked(*window));
}
}

}
