// Stars that are only seen, and stars that are tapped.
#include <gmock/gmock.h>

#include <limits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Reviews/RatingView.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Screen/ScreenPainter.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Direction = UIView::SemanticContentAttribute;
using testing::ElementsAre;

// A phone is chosen because the size of tapped stars and their gaps depends on the device; the
// second reset keeps that choice from the next test.
struct StarsTest : testing::Test {
  StarsTest() {
    resetSystem();
    Device::phone().becomeCurrent();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
  }
  ~StarsTest() override {
    window->setHidden(true);
    resetSystem();
  }
  Painting paint(const Ref<UIView>& view) {
    window->addSubview(view);
    window->layoutIfNeeded();
    return Painting("stars", {200, 60}, [&](CGContext& context) { window->paint(context); });
  }
  Ref<UIWindow> window;
};

TEST_F(StarsTest, showARatingToTheNearestHalf) {
  CGSize size;
  const auto picture = [&](CGFloat rating, Direction direction = {}) {
    const auto view = make<ReviewRatingView>(CGRect{});
    view->setStarSize(StarSize::large);
    view->setSemanticContentAttribute(direction);
    view->sizeToFit();
    size = view->bounds().size;
    // Without empty stars the rest of the row stays clear, so the alpha at a point tells whether
    // the rating reaches it.
    view->setShowsEmptyStars(false);
    view->setRating(rating);
    auto painting = paint(view);
    view->removeFromSuperview();
    return painting;
  };
  // Halves change at the quarters: 3.25 × 2 = 6.5 rounds up to 7, thus 3.5, while 3.24 × 2 = 6.48
  // gives 6, thus 3. Values beyond the row go to its nearer end, and what is no number shows no
  // stars.
  const std::pair<CGFloat, CGFloat> roundings[] = {
      {3.24, 3}, {3.25, 3.5}, {3.74, 3.5}, {3.75, 4}, {-1, 0}, {9, 5}, {std::numeric_limits<CGFloat>::quiet_NaN(), 0}};
  for (const auto& [rating, shown] : roundings) EXPECT_EQ(picture(rating), picture(shown)) << rating;

  const auto isFilled = [&](const Painting& painting, CGFloat x) {
    return painting.color({x, size.height / 2}).alpha > 0.5;
  };
  const auto half = picture(2.5), mirrored = picture(2.5, Direction::forceRightToLeft);  // in the middle of the row
  // picture() sets size, so these must follow a call of it. The middle of the row is the middle of
  // the third star, of which 2.5 fills the leading half.
  const auto before = size.width / 2 - 4, after = size.width / 2 + 4;
  EXPECT_TRUE(isFilled(half, before) && isFilled(mirrored, after));
  EXPECT_FALSE(isFilled(half, after) || isFilled(mirrored, before));
}

TEST_F(StarsTest, lookTheSameAlsoWhereTheyHaveNoRoom) {
  const auto screen = make<ScreenPainter>(window->bounds().size, 2);
  // Without width, whatever is drawn lies outside the frame. One painter serves both directions,
  // so the second is painted over what the first left.
  const auto view = make<ReviewRatingView>(CGRect{50, 20, 0, 12});
  for (const auto direction : {Direction::forceLeftToRight, Direction::forceRightToLeft}) {
    view->setSemanticContentAttribute(direction);
    window->addSubview(view);
    RunLoop::main().run(0.1);
    screen->paint();
    EXPECT_EQ(differenceFromWhole(*screen, "stars without room"), "");
    view->removeFromSuperview();
  }
}

TEST_F(StarsTest, areWrittenWithQuarters) {
  // A fraction takes the place of a star: 4.8 goes to 4.75 and ends in ¾, 4.3 to 4.25 and ends in
  // ¼, while 4.1 goes to 4 and leaves an empty star.
  const std::pair<float, const char*> texts[] = {{3.5, "★★★½☆"}, {4, "★★★★☆"},   {4.8, "★★★★¾"},
                                                 {4.3, "★★★★¼"}, {4.1, "★★★★☆"}, {0, "☆☆☆☆☆"}};
  for (const auto& [rating, text] : texts) EXPECT_EQ(RatingView::starText(rating, false), text);
  EXPECT_EQ(RatingView::starText(2, true), "★★");
  const auto view = make<RatingView>(CGRect{});
  const auto size = view->intrinsicContentSize();
  view->setRating(1);
  EXPECT_EQ(view->intrinsicContentSize(), size);
  EXPECT_GT(size.width, 5 * 10);
}

// The base class has chosen the phone before control is made. sent notes the rating at each
// valueChanged, so its length shows how often the control spoke.
struct StarRatingControlTest : StarsTest {
  StarRatingControlTest() {
    control->setFrame({10, 100, 300, 44});
    control->addAction(make<UIAction>("", [this](UIAction&) { sent.push_back(control->rating()); }),
                       UIControl::Event::valueChanged);
    window->addSubview(control);
    window->layoutIfNeeded();
  }
  void tap(CGFloat x) { InputDispatcher::shared().tap(control.get(), CGPoint{x, 20}); }
  CGFloat middleOf(int star) const {  // from 1 on
    // The row is five stars and four gaps of 11, so one more gap makes five equal steps. If it is
    // 164 wide, the step is 35 and the first star's middle is 150 − 82 + 12 = 80, 150 being half
    // the control's width.
    const auto row = control->intrinsicContentSize().width, step = (row + 11) / 5;
    return 150 - row / 2 + (star - 1) * step + (step - 11) / 2;
  }
  Ref<StarRatingControl> control = make<StarRatingControl>(0u);
  std::vector<unsigned> sent{};
};

TEST_F(StarRatingControlTest, takesTheStarUnderTheFinger) {
  for (int star = 1; star <= 5; star++) {
    tap(middleOf(star));
    EXPECT_EQ(control->rating(), unsigned(star));
  }
  tap(1);
  EXPECT_EQ(control->rating(), 1u) << "beside the first";
  control->setSemanticContentAttribute(Direction::forceRightToLeft);
  tap(middleOf(5));
  EXPECT_EQ(control->rating(), 1u) << "which is the first from right to left";
  tap(middleOf(2));
  EXPECT_EQ(control->rating(), 4u);
  // At 0 the tap falls at −1 and the step between stars is 0. No particular star can be expected,
  // so just the range is checked.
  for (const CGFloat width : {60, 10, 0}) {  // the stars move together, then lie on each other
    control->setFrame({10, 100, width, 44});
    window->layoutIfNeeded();
    tap(width - 1);
    EXPECT_GE(control->rating(), 1u);
    EXPECT_LE(control->rating(), 5u);
  }
}

TEST_F(StarRatingControlTest, tellsEachNewRatingOnce) {
  auto& input = InputDispatcher::shared();
  input.drag(control.get(), {middleOf(2), 20}, {middleOf(4), 20});
  EXPECT_THAT(sent, ElementsAre(4)) << "not while the finger moves";
  tap(middleOf(4));
  EXPECT_THAT(sent, ElementsAre(4));

  // setRating() also renews the value to which a cancelled touch falls back, so the 2 under the
  // finger gives way to 3 and not to the 4 sent before. The tap on 3 then sends nothing.
  control->setRating(3);
  const auto second = control->convertToScreen({middleOf(2), 20, 0, 0}).origin;
  input.pressed(second);
  EXPECT_EQ(control->rating(), 2u);
  input.cancelled();
  EXPECT_EQ(control->rating(), 3u) << "what the owner had set";
  tap(middleOf(3));
  EXPECT_THAT(sent, ElementsAre(4));
  control->setRating(90);
  EXPECT_EQ(control->rating(), 5u);
}

TEST_F(StarRatingControlTest, isSetWithoutBeingSeen) {
  const auto actions = control->accessibilityCustomActions();
  ASSERT_EQ(actions.size(), 6u);
  EXPECT_EQ(actions[1].name, "1 star");
  EXPECT_TRUE(actions[4].handler());
  EXPECT_EQ(control->accessibilityValue(), "4 stars");
  EXPECT_TRUE(actions[0].handler());
  EXPECT_THAT(sent, ElementsAre(4, 0));
  // The window holds the control too, so both references must go before it dies. The actions
  // outlive it, and their weak handlers then return false.
  control->removeFromSuperview();
  control = nullptr;
  EXPECT_FALSE(actions[5].handler());
}

}
}
