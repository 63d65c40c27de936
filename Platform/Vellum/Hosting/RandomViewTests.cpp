/*
 * Compares trees that were updated again and again with trees built afresh from the same random
 * view. A seed gives one view, shown in two lasting hosts: as the root of one, and inside a stack
 * in the other, where the change arrives through an observed Source. Texts and frames must then
 * equal those of new hosts. What the lasting hosts showed before matters as well, so running a
 * failing seed alone may not repeat the failure.
 */
#include <gmock/gmock.h>

#include <random>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

class Source : public Object, public Combine::ObservableObject {  // what a view inside shows
 public:
  View content{};
  void show(View next) {
    // Sent before the content changes, so a watcher that evaluated at once would still see the old
    // view.
    objectWillChange().send();
    content = std::move(next);
  }
};
struct Showing {
  ObservedObject<Source> source;
  View body() const { return source->content; }
};

class RandomView {
 public:
  explicit RandomView(unsigned seed) : random_(seed) {}

  View view(int depth) {
    // Nested calls get a smaller depth, and depth 0 gives a leaf, so building ends. One draw in
    // six ends a branch early.
    if (depth == 0 || below(6) == 0) return leaf();
    // The numbers 0 to 12 have cases of their own; 13 goes to the default, the ForEach.
    switch (below(14)) {
      case 0:
        return VStack(HorizontalAlignment(below(3)), gap(), views(depth));
      case 1:
        return HStack(VerticalAlignment(below(3)), gap(), views(depth));
      case 2:
        return ZStack(views(depth));
      case 3:
        return Group(views(depth));
      case 4:
        return view(depth - 1).padding(CGFloat(below(20)) - 5);
      case 5:
        return view(depth - 1).frame({.minWidth = CGFloat(below(50)), .maxHeight = CGFloat(50 + below(50))});
      case 6:
        return view(depth - 1).overlay(view(depth - 1), Alignment::topTrailing);
      case 7:
        return view(depth - 1).opacity(0.5);
      case 8:
        return view(depth - 1).layoutPriority(below(2));
      case 9:
        return view(depth - 1).fixedSize(below(2), below(2));
      case 10:
        return ViewThatFits(views(depth));
      case 11:
        return view(depth - 1).zIndex(below(2)).colorScheme(below(2) ? ColorScheme::dark : ColorScheme::light);
      case 12:
        return GeometryReader([inner = view(depth - 1)](const GeometryProxy&) { return inner; });
      default: {
        std::vector<int> ids{0, 1, 2, 3};
        std::shuffle(ids.begin(), ids.end(), random_);
        // Keeps none to four of the shuffled ids, so rows with the same ids come, go and change
        // places from one seed to the next.
        ids.resize(below(5));
        auto inner = views(depth);
        return ForEach(
            ids, [](int id) { return std::to_string(id); },
            [&](int id) { return inner[static_cast<std::size_t>(id) % inner.size()]; });
      }
    }
  }

 private:
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  std::optional<CGFloat> gap() { return below(2) ? std::optional(CGFloat(below(9))) : std::nullopt; }
  Children views(int depth) {
    Children views;
    // Counts down to 0 inclusive, which makes one to four views.
    for (int i = below(4); i >= 0; --i) views.push_back(view(depth - 1));
    return views;
  }
  View leaf() {
    switch (below(6)) {
      case 0:
        return View();
      case 1:
        return Spacer();
      case 2:
        return Text("Some words to wrap " + std::to_string(below(5)));
      case 3:
        return TextBaselineRelativeSpacer(20);
      default:
        return Letters{std::string(1 + std::size_t(below(30)), char('a' + below(26)))};
    }
  }
  std::mt19937 random_;
};

// Whatever has been there before, a view looks as if it were the first.
TEST(RandomViewTests, anUpdatedTreeIsLikeANewOne) {
  resetUIKit();
  auto source = make<Source>();
  TestHost host(View(), {300, 300}), inner(VStack({Letters{"above"}, Showing{source}}), {300, 300});
  for (unsigned seed = 0; seed < 1500; ++seed) {
    SCOPED_TRACE(seed);
    auto view = RandomView(seed).view(4);
    // Both hosts change in one block, so an animation applies to both.
    auto change = [&] {
      host.view->setRootView(view);
      source->show(view);
    };
    seed % 3 ? change() : withAnimation(Animation::linear(0.1), change);
    host.layOut();
    inner.layOut();
    // Animated changes last 0.1 seconds, so after 0.2 the frames have come to rest and can be
    // compared.
    if (seed % 3 == 0) RunLoop::main().run(0.2);

    TestHost fresh(view, {300, 300});
    ASSERT_EQ(host.texts(), fresh.texts());
    ASSERT_EQ(host.frames(), fresh.frames());
    TestHost freshInside(VStack({Letters{"above"}, view}), {300, 300});
    ASSERT_EQ(inner.texts(), freshInside.texts());
    ASSERT_EQ(inner.frames(), freshInside.frames());
  }
}

}
}
