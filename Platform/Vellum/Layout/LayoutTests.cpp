/*
 * Checks the layouts through measured sizes, frames and drawing order. The expected values take
 * Letters to be 10 wide for each letter and 20 high for each row, wrapped at the offered width.
 * Two layouts written here play a client's own: one needs a Cache, the other reads a layout value
 * from its subviews. Tests that need frames, texts or resizing build a TestHost from a view and a
 * size; those that only need a size call sizeOf.
 */
#include "Platform/Vellum/Layout/Layout.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

struct SomeKey {
  using Value = int;
  static Value defaultValue() { return 0; }
};
// False by default, so a view that says nothing gets no extra room.
struct WantsExtraSpace {
  using Value = bool;
  static Value defaultValue() { return false; }
};

std::string letters(std::size_t count) { return std::string(count, 't'); }

// Sizes to nothing if its content exceeds the offer. placeSubviews relies on the verdict of the
// last sizeThatFits that reached the comparison, so one has to come before it.
struct HideIfNotEnoughRoom {
  struct Cache {
    bool hides = false;
  };
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews, Cache& cache) const {
    // A stack probes with 0 to learn the least length; the answer is nothing, and the earlier
    // verdict stays untouched.
    if (proposal.width == 0.0 || proposal.height == 0.0) return {};
    auto size = subviews[0].sizeThatFits(proposal);
    cache.hides =
        (proposal.width && size.width > *proposal.width) || (proposal.height && size.height > *proposal.height);
    return cache.hides ? CGSize{} : size;
  }
  void placeSubviews(CGRect bounds, ProposedViewSize, const LayoutSubviews& subviews, Cache& cache) const {
    if (!cache.hides) subviews[0].place(bounds.origin, {bounds.width(), bounds.height()});
  }
};

// Each one that asks gets the whole rest, so the row comes out even with a single asker: in 200,
// widths of 40 and 10 leave 150.
struct FirstThenEager {  // all at their ideal width, who wants it gets what is left
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    CGFloat height = 0;
    for (auto& subview : subviews) height = std::max(height, subview.sizeThatFits({}).height);
    return {proposal.width.value_or(10), height};
  }
  void placeSubviews(CGRect bounds, ProposedViewSize, const LayoutSubviews& subviews) const {
    auto rest = bounds.width();
    for (auto& subview : subviews) rest -= subview.sizeThatFits({}).width;
    CGFloat x = 0;
    for (auto& subview : subviews) {
      auto width = subview.sizeThatFits({}).width + (subview.value<WantsExtraSpace>() ? rest : 0);
      subview.place({x, 0}, {width, bounds.height()});
      x += width;
    }
  }
};

class LayoutTests : public testing::Test {
 protected:
  void SetUp() override { resetUIKit(); }
};

// The 30 letters take three rows, 60 high, and the 17 of the summary two, 40 high. At 100 both
// fit; at 99 the summary is left 39 and hides. Growing back shows that the cached verdict is
// renewed.
TEST_F(LayoutTests, whatHasNoRoomVanishesAndComesBack) {
  TestHost host(VStack(HorizontalAlignment::leading, 0,
                       {Letters{letters(30)},
                        LayoutView(HideIfNotEnoughRoom{}, {View(Letters{"summary of things"}).fixedSize(false, true)})
                            .layoutPriority(-1)}),
                {100, 100});
  EXPECT_EQ(host.frame("summary of things"), CGRect(0, 60, 100, 40));
  host.resize({100, 99});
  EXPECT_EQ(host.texts(), letters(30));
  EXPECT_EQ(host.frames()[0].height(), 60);
  host.resize({100, 100});
  EXPECT_EQ(host.frame("summary of things"), CGRect(0, 60, 100, 40));
}

// Ninety letters would need a height of 180. The 20 that "low" needs are kept back despite its
// lower priority, so the first text gets 80, which is four rows.
TEST_F(LayoutTests, stacksShareTheirLengthByPriorityThenFlexibility) {
  TestHost column(
      VStack(HorizontalAlignment::leading, 0, {Letters{letters(90)}, View(Letters{"low"}).layoutPriority(-1)}),
      {100, 100});
  EXPECT_EQ(column.frame(letters(90)).height(), 80);
  EXPECT_EQ(column.frame("low").minY(), 80);
  // A text gets all that a spacer can do without, also if that stands in a frame.
  for (auto spacer : {View(Spacer()), Spacer().frame({.minWidth = 8})}) {
    // Of 200, the box takes 20 and the spacer holds 8 back. The 172 left are enough for 17 letters
    // in a row, so 170, in two rows.
    TestHost row(HStack({Letters{letters(30)}, spacer, box(20, 20)}), {200, 50});
    EXPECT_EQ(row.frames()[0].size, (CGSize{170, 40}));
  }
}

// In the table, a framed spacer adds no gaps: 68 + 10 + 20 = 98. Two boxes of 10 with empty views
// between them have one gap: 10 + 8 + 10 = 28. Spacers of at least 11 around 68 need 90 and
// overrun the 80 offered.
TEST_F(LayoutTests, sizesOfStacksSpacersAndFrames) {
  auto text = [](const char* string) { return View(Letters{string}); };
  auto baselines = [](View last) { return VStack({Text("a"), TextBaselineRelativeSpacer(33), std::move(last)}); };
  auto line = UIFont::preferredFont(UIFontTextStyle::body)->lineHeight();
  struct Case {
    const char* name;
    View view;
    CGSize offer, size;
  } cases[] = {
      {"a spacer in a frame", HStack({box(68, 68), Spacer().frame({.width = 10}), text("ab")}), {300, 200}, {98, 68}},
      {"a spacer takes the rest", HStack({text("ab"), Spacer(), box(20, 20)}), {300, 200}, {300, 20}},
      {"no gap beside spacers",
       VStack({Spacer().frame({.minHeight = 11}), box(68, 68), Spacer().frame({.minHeight = 11})}),
       {300, 80},
       {68, 90}},
      {"gaps, but none for what is empty",
       VStack({box(1, 10), View(), Group({View(), box(1, 10)})}),
       {99, 99},
       {1, 28}},
      {"several under one modifier", Group({text("one"), View(), text("two")}).padding(5), {99, 99}, {40, 50}},
      {"nothing under a modifier", VStack({box(1, 10), Group({View()}).padding(5), box(1, 10)}), {99, 99}, {1, 28}},
      {"an animation arranges nothing",
       HStack(VerticalAlignment::top, 0, {Group({text("a"), text("b")}).animation(Animation::default_(), 1)}),
       {99, 99},
       {20, 20}},
      {"minimum", text("ab").frame({.minWidth = 175, .minHeight = 32}), {300, 200}, {175, 32}},
      {"ideal, without an offer",
       Color::clear().frame({.idealWidth = 20, .idealHeight = 20}).fixedSize(true, true),
       {300, 200},
       {20, 20}},
      {"negative length", Color::clear().frame({.width = 10, .height = -4}), {300, 200}, {10, 0}},
      {"both bounds: the offer", text("abcde").frame({.minWidth = 20, .maxWidth = 80}), {60, 20}, {60, 20}},
      {"both bounds: the maximum", text("abcde").frame({.minWidth = 20, .maxWidth = 80}), {100, 20}, {80, 20}},
      {"both bounds: the minimum", text("abcde").frame({.minWidth = 20, .maxWidth = 80}), {5, 20}, {20, 20}},
      {"both bounds, no offer",
       text("abcde").frame({.minWidth = 20, .maxWidth = 80}).fixedSize(true, false),
       {300, 20},
       {50, 20}},
      {"only a minimum", text("abcde").frame({.minWidth = 20}), {100, 20}, {50, 20}},
      {"endless maximum", text("abcde").frame({.maxWidth = infinity}), {300, 20}, {300, 20}},
      {"negative padding", text("abcde").padding(-5), {300, 20}, {40, 10}},
      {"an overlay never changes the size", text("ab").overlay(box(90, 90)), {300, 20}, {20, 20}},
      {"fit", Color::clear().aspectRatio(2, ContentMode::fit), {100, 80}, {100, 50}},
      {"fill", Color::clear().aspectRatio(2, ContentMode::fill), {100, 80}, {160, 80}},
      {"texts touch", VStack({Text("a"), Text("b")}).frame({.width = 10}), {300, 200}, {10, 2 * line}},
  };
  for (auto& each : cases) {
    auto size = sizeOf(each.view, each.offer);
    EXPECT_NEAR(size.width, each.size.width, 0.001) << each.name;
    EXPECT_NEAR(size.height, each.size.height, 0.001) << each.name;
  }
  // From baseline to baseline: the texts' own rest counts in the length.
  auto font = UIFont::preferredFont(UIFontTextStyle::body);
  // The spacer's length includes what lies below the first baseline and above the second, so the
  // ascender, 33 and the part below the last baseline remain. The descender is negative, hence the
  // minus.
  EXPECT_NEAR(sizeOf(baselines(Text("b")), {99, 200}).height, font->ascender() + 33 - font->descender(), 0.001);
  // Padding hides the second text's baseline: the 33 now end at the padded edge, and the full line
  // height and twice 3 are added.
  EXPECT_NEAR(sizeOf(baselines(Text("b").padding(3)), {99, 200}).height, font->ascender() + 33 + font->lineHeight() + 6,
              0.001);
}

// The NaN width takes the valid height of 90 down with it, so the text keeps its 20 x 20.
TEST_F(LayoutTests, aContradictoryFrameDoesNothing) {
  LogCapture log;
  EXPECT_EQ(sizeOf(View(Letters{"ab"}).frame({.width = std::nan(""), .height = 90}), {99, 99}), (CGSize{20, 20}));
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_EQ(log.lines()[0].message, "Contradictory frame constraints specified.");
}

// The value is set beneath an environment modifier and must still reach the layout. "play" grows
// from 40 to 190, so "+" begins there; right to left, "+" is at 0 and "play" ends at 200.
TEST_F(LayoutTests, layoutValuesPassWhatDoesNotLayOutAndRowsAreMirrored) {
  View row =
      LayoutView(FirstThenEager{},
                 {View(Letters{"play"}).layoutValue<WantsExtraSpace>(true).environment<SomeKey>(1), Letters{"+"}});
  TestHost host(row, {200, 40});
  EXPECT_EQ(host.frame("+").minX(), 190);
  TestHost mirrored(row, {200, 40}, {.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft});
  EXPECT_EQ(mirrored.frame("+").minX(), 0);
  EXPECT_EQ(mirrored.frame("play").maxX(), 200);
}

// An index counts among the siblings in one layout. The 9 of "c" only lifts it over "b" in the
// inner stack, while views in a Group compete with those around it. Equal indexes keep their
// order.
TEST_F(LayoutTests, siblingsAreDrawnByTheirIndex) {
  // The padding is a layout around the hint, so the outer stack does not see the index.
  auto at = [](const char* name, double index) { return View(Letters{name}).zIndex(index).padding(1); };
  auto inside = ZStack({View(Letters{"c"}).zIndex(9), Letters{"b"}});
  TestHost host(ZStack({View(Letters{"d"}).zIndex(2), Group({View(Letters{"e"}).zIndex(3), Letters{"a"}}), inside,
                        at("index ends at a layout", -5)}));
  EXPECT_EQ(host.texts(), "a|b|c|index ends at a layout|d|e");
}

// "longest" is 70 wide and just fits in 70, but not in 69.5. Nothing fits in 5, so the last is
// taken. The calls show that views which are only measured do not appear.
TEST_F(LayoutTests, theFirstThatFitsIsShownAndTheLastOtherwise) {
  std::vector<std::string> calls;
  auto text = [&](const std::string& name) {
    return View(Letters{name}).onAppear([&calls, name] { calls.push_back("+" + name); }).onDisappear([&calls, name] {
      calls.push_back("-" + name);
    });
  };
  TestHost host(ViewThatFits({text("longest"), text("long"), text("l")}), {70, 20});
  EXPECT_EQ(host.texts(), "longest");
  host.resize({69.5, 20});
  EXPECT_EQ(host.texts(), "long");
  host.resize({5, 20});
  EXPECT_EQ(host.texts(), "l");
  EXPECT_THAT(calls, testing::ElementsAre("+longest", "-longest", "+long", "-long", "+l"));
}

// The second view lies below 20 and a gap of 8, at 28. The stack of 20 x 48 is centred in the host
// at 40 and 26, so the unknown name, which falls back to host coordinates, yields 40 and 54.
TEST_F(LayoutTests, framesAreKnownInNamedSpaces) {
  CGRect inAll, unknown;
  auto view = VStack({box(10, 20),
                      Color::clear().frame({.width = 20, .height = 20}).overlay(GeometryReader([&](auto& geometry) {
                        inAll = geometry.frame(CoordinateSpace::named("all"));
                        unknown = geometry.frame(CoordinateSpace::named("nobody's"));
                        return View();
                      }))})
                  .coordinateSpace("all");
  TestHost host(view, {100, 100});
  EXPECT_EQ(inAll, CGRect(0, 28, 20, 20));
  EXPECT_EQ(unknown, CGRect(40, 54, 20, 20));
}

// The text breaks into two rows, 40 high. That height comes back as a preference and sets the
// state, the grid's minimum drops from 300 to 260, and the content is 300 in all; the grid's
// middle is at 40 + 130.
TEST_F(LayoutTests, theGridBelowATextFillsTheRestOfTheSheet) {
  struct HeightKey {
    using Value = CGFloat;
    static Value defaultValue() { return 0; }
    static void reduce(Value& value, const Value& next) { value += next; }
  };
  struct Sheet {
    State<CGFloat> textHeight{0};
    View body() const {
      auto measured = View(Letters{"text text"}).overlay(GeometryReader([](const GeometryProxy& geometry) {
        return Color::clear().preference<HeightKey>(geometry.size.height);
      }));
      return ScrollView(VStack(HorizontalAlignment::center, 0,
                               {measured, View(Letters{"grid"}).frame({.minHeight = 300 - textHeight()})}))
          .onPreferenceChange<HeightKey>([*this](CGFloat height) { textHeight.set(height); });
    }
  };
  TestHost host(Sheet{}, {50, 300});
  EXPECT_EQ(as<UIScrollView>(host.view->subviews().front())->contentSize().height, 300);
  EXPECT_EQ(host.frame("grid").midY(), 170);
}

// The layout leaves the scroll view 180 above the bar, yet it is drawn over all 200 with a bottom
// inset of 20, so the end of the content can be scrolled clear of the bar.
TEST_F(LayoutTests, aScrollViewGoesOnBeneathBars) {
  TestHost host(ScrollView(Color::clear().frame({.height = 500})).safeAreaInset(Letters{"bar"}), {100, 200});
  auto scroller = as<UIScrollView>(host.view->subviews().front());
  ASSERT_TRUE(scroller);
  EXPECT_EQ(scroller->frame(), CGRect(0, 0, 100, 200));
  EXPECT_EQ(scroller->contentSize(), (CGSize{100, 500}));
  EXPECT_EQ(scroller->contentInset().bottom, 20);
  EXPECT_EQ(host.frame("bar"), CGRect(35, 180, 30, 20));
}

}
}
