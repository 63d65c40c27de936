/*
 * Checks view modifiers, the size class reader and a row of buttons by laying out small views,
 * with sizeOf where the size alone matters and with a TestHost where places, texts or a second
 * layout do. The sums rest on Letters, which measures 10 by 20 points a letter: five make 50 by
 * 20, and 30 at a width of 100 make three lines, 60 high. Hidden content shows in two ways, by a
 * frame that starts at or past the host's width of 100, or by its text missing from texts().
 */
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Primitives/PriorityFlexibleHStackLayout.h"
#include "CorvinaStoreUI/Primitives/SizeClassReader.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Layout/Stacks.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using namespace Vellum;

class ViewModifiersTests : public testing::Test {
 protected:
  void SetUp() override { resetFamily(); }
};

TEST_F(ViewModifiersTests, framesShrinkToTheirContent) {
  // The limit cuts whole lines: 200 leaves all three at 60 high, while 45 has room for two, which
  // gives 40 and not 45. A box that can't shrink keeps its 120 under a limit of 100, and an empty
  // view takes no room at all.
  const auto text = View(Letters{std::string(30, 't')});  // three lines at a width of 100
  EXPECT_EQ(sizeOf(text.modifier(shrinkFrame(200)), {100, 500}), (CGSize{100, 60}));
  EXPECT_EQ(sizeOf(text.modifier(shrinkFrame(45)), {100, 500}), (CGSize{100, 40}));
  EXPECT_EQ(sizeOf(box(50, 120).modifier(shrinkFrame(100)), {100, 500}), (CGSize{50, 120}));
  EXPECT_EQ(sizeOf(View().modifier(shrinkFrame(100)), {100, 500}), CGSize());
}

TEST_F(ViewModifiersTests, whatDoesntFitIsHidden) {
  struct Case {
    CGSize content;
    bool isShown;
  };
  // At a display scale of 2 a pixel is half a point. An excess of 0.4 is less than that and is let
  // pass, in either direction, while a whole point too much hides the content.
  const Case cases[] = {{{100, 100}, true}, {{100, 100.4}, true}, {{100, 101}, false}, {{100.4, 100}, false}};
  for (auto& [size, isShown] : cases) {
    SCOPED_TRACE(testing::PrintToString(std::pair(size.width, size.height)));
    const auto content = View(Letters{"a"}).frame({.width = size.width, .height = size.height});
    TestHost host(content.modifier(hideIfNotEnoughRoom()), {100, 100}, {.displayScale = 2});
    EXPECT_EQ(host.frame("a").minX() < 100, isShown);
  }
}

// A stack asks for more sizes than the one that it decides on; only that one counts.
TEST_F(ViewModifiersTests, whatHasNoRoomNeverCoversItsNeighbours) {
  // The text takes 60 and the line below it 20, so only a height of 80 holds both. At 61 a single
  // point is left over, which must hide the second view without taking a line from the first,
  // hence the check that the first frame stays 60 high.
  const auto content = VStack(HorizontalAlignment::leading, 0,
                              {Letters{std::string(30, 't')}, View(Letters{"below"}).modifier(hideIfNotEnoughRoom())});
  for (CGFloat height : {80.0, 60.0, 61.0, 80.0}) {
    SCOPED_TRACE(height);
    TestHost host(content, {100, height});
    EXPECT_EQ(host.frame("below").minX() < 100, height == 80);
    EXPECT_EQ(host.frames()[0].height(), 60);
  }
}

TEST_F(ViewModifiersTests, textsLeaveOutLinesBeforeTheyHide) {
  const std::string words = "one two three four five six seven eight nine ten";
  // Measures the height of the same words cut to a number of lines, so that the limits below
  // follow the font instead of fixed numbers. Three points more than two lines can't hold a third,
  // and two points less than one line can't hold any.
  const auto lines = [&](int limit) { return sizeOf(View(Text(words)).lineLimit(limit), {100, 1000}).height; };
  TestHost host(Text(words).modifier(hideIfNotEnoughRoom()), {100, lines(2) + 3});
  EXPECT_EQ(host.texts(), words);
  host.resize({100, lines(1) - 2});
  // The text is expected to be gone only after the run loop has run, whereas its return is checked
  // straight after the resize.
  RunLoop::main().run(1);
  EXPECT_EQ(host.texts(), "");
  host.resize({100, lines(1)});
  EXPECT_EQ(host.texts(), words);
}

TEST_F(ViewModifiersTests, sizesAreReportedOncePerChange) {
  // These are captured by reference in the callbacks, so they are declared before the content and
  // the host and outlive both.
  std::vector<CGSize> inner, outer;
  std::vector<CGRect> places;
  const auto content =
      View(Letters{"12345"})
          .modifier(withSizing([&](CGSize size) { inner.push_back(size); }))
          .padding(10)
          .modifier(withSizing([&](CGSize size) { outer.push_back(size); }))
          .modifier(withFrame(CoordinateSpace::named("page"), [&](CGRect frame) { places.push_back(frame); }))
          .frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::topTrailing})
          .coordinateSpace("page");
  TestHost host(content, {200, 200});
  // Forces a second layout with nothing changed, which must not report anything again. The resize
  // after it moves the content but leaves its size, so it adds a place and no size.
  host.view->setNeedsLayout();
  host.layOut();
  host.resize({300, 200});
  EXPECT_THAT(inner, ElementsAre(CGSize{50, 20}));
  EXPECT_THAT(outer, ElementsAre(CGSize{70, 40}));
  // The padding makes 50 by 20 into 70 by 40. Aligned to the top trailing corner, that starts at
  // 200 - 70 = 130, and at 300 - 70 = 230 once the host is wider.
  EXPECT_THAT(places, ElementsAre(CGRect(130, 0, 70, 40), CGRect(230, 0, 70, 40)));
}

TEST_F(ViewModifiersTests, contentFollowsTheSizeClassOfItsWidth) {
  const auto content = SizeClassReader{[](const SizeClassProxy& proxy) -> View {
    // The proxy has to equal one built from its width alone, so its size class can't come from
    // anywhere else.
    EXPECT_EQ(proxy, SizeClassProxy(proxy.width));
    return Text(std::to_string(static_cast<int>(proxy.width)) + " " + std::to_string(proxy.sizeClass.index));
  }};
  auto expected = [](int width) { return std::to_string(width) + " " + std::to_string(SizeClass(width).index); };
  TestHost host(content, {390, 100});
  EXPECT_EQ(host.texts(), expected(390));
  host.resize({1000, 100});
  EXPECT_EQ(host.texts(), expected(1000));
  // Without this the test would prove little, as both widths could share one class and the index
  // would never have to change.
  EXPECT_NE(SizeClass(390), SizeClass(1000));
}

TEST_F(ViewModifiersTests, hiddenViewsKeepTheirPlace) {
  const auto content = View(Letters{"12345"});
  // Hiding affects what is seen and not the layout: five letters still take 50 by 20.
  EXPECT_EQ(sizeOf(content.modifier(hidden(true)), {200, 200}), (CGSize{50, 20}));
}

// A row of buttons whose first one may grow, above a summary that is only shown whole.
TEST_F(ViewModifiersTests, heroButtonsShareTheirRow) {
  auto pill = [](const char* symbol, const char* title, Color color) {
    return View(HStack(VerticalAlignment::center, 6, {Image::systemName(symbol), Text(title).bold().lineLimit(1)}))
        .padding(Edge::horizontal, 14)
        .padding(Edge::vertical, 8)
        .frame({.maxWidth = infinity})
        .background(RoundedRectangle(10).fill(color));
  };
  // Only the first button asks for the extra space, and its higher layout priority goes with it.
  // Both have an unlimited maximum width, so the layout decides how the row is shared.
  const auto buttons =
      LayoutView(PriorityFlexibleHStackLayout{8}, {pill("play.fill", "Latest Episode", Color::tint().opacity(0.3))
                                                       .layoutValue<PriorityFlexibleLayoutWantsExtraSpace>(true)
                                                       .layoutPriority(1),
                                                   pill("plus", "Follow", Color::tint().opacity(0.15))});
  const auto summary = [](const char* text) {
    return Text(text).foregroundStyle(Color::secondary()).modifier(hideIfNotEnoughRoom());
  };
  // Padding of 16 on each side leaves 168 of the 200 points in height for the title, the buttons
  // and the two summaries, each of which hides by itself if its room runs out.
  const auto hero =
      VStack(HorizontalAlignment::leading, 8,
             {Text("Why the night sky is getting brighter").font(Font::title3().bold()), buttons,
              summary("Astronomers count the stars that a child born today will still see."), summary("Season 2")})
          .frame({.maxWidth = infinity, .maxHeight = infinity, .alignment = Alignment::topLeading})
          .padding(16)
          .background(Color(UIColor::systemBackground()));
  for (auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    const CGSize size{375, 200};
    TestHost host(hero, size, traits);
    Painting("hero buttons " + name, size, [&](CGContext& context) { host.window->paint(context); });
    const auto play = host.frame("Latest Episode"), follow = host.frame("Follow");
    // The row is mirrored from right to left, so the order of the two is expected to turn around
    // there. The comparison goes by the name of the appearance, which must stay the same as in
    // appearancesToPaint().
    EXPECT_EQ(play.midX() < follow.midX(), name != "right to left");
    EXPECT_FALSE(play.intersects(follow));
  }
}

}
}
