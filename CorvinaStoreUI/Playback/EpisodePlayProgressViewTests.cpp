/*
 * Checks the length of the filled part by painting the window and measuring the area that got ink.
 * The fixture clears the track's color, so that ink can come from the fill alone. Each check lays
 * the window out again first, and the fixture resets the system before and after a test.
 */
#include "CorvinaStoreUI/Playback/EpisodePlayProgressView.h"

#include <gmock/gmock.h>

#include <cmath>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct EpisodePlayProgressViewTest : testing::Test {
  EpisodePlayProgressViewTest() {
    resetSystem();
    view->setTrackColor(UIColor::clear());
    view->setProgressColor(UIColor::black());
    window->addSubview(view);
    view->setFrame({10, 10, 100, 8});
    window->setHidden(false);
  }
  ~EpisodePlayProgressViewTest() override {
    window->setHidden(true);
    resetSystem();
  }
  CGRect filled() const {
    view->setNeedsLayout();
    window->layoutIfNeeded();
    return Painting("progress", {120, 30}, [this](CGContext& context) { window->paint(context); }).inkedArea();
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<EpisodePlayProgressView> view = make<EpisodePlayProgressView>();
};

TEST_F(EpisodePlayProgressViewTest, isAsLongAsWhatWasPlayed) {
  EXPECT_EQ(filled(), CGRect(10, 10, 50, 8));  // before anything is known
  // On a width of 100, 0.333 inks 34 points. The fill is no shorter than its height, 8, and leaves
  // as much free at the end: 100 - 8 = 92. NAN ends at the lower bound.
  for (const auto& [progress, width] : std::initializer_list<std::pair<float, CGFloat>>{
           {0.333f, 34}, {0.02f, 8}, {-3, 8}, {1, 92}, {1.7f, 92}, {NAN, 8}}) {
    view->setProgress(progress);
    EXPECT_EQ(filled(), CGRect(10, 10, width, 8)) << progress;
  }
  view->setProgress(0.5);
  view->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  // Mirrored, half of the bar starts at 10 + 100 - 50 = 60.
  EXPECT_EQ(filled(), CGRect(60, 10, 50, 8));
  view->setFrame({10, 10, 3, 8});  // no room at all
  EXPECT_LE(filled().width(), 3);
}

}
}
