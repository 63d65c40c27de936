/*
 * Times text in views at two levels: a thousand descriptions measured, laid out and painted in
 * their collapsed form, and long HTML notes full of links. The descriptions are built once and
 * shared by the benchmarks that need them, and perText turns the total into a time for one text.
 * The notes are built before the loops, so that parsing them is not counted.
 */
#include <benchmark/benchmark.h>

#include <cstdint>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Text/ExpandableTextView.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr int count = 1000;

// Built at the first call and kept on the heap for good, so no destructor runs at exit and the
// references handed out stay valid.
const std::vector<Paragraph::Text>& descriptions() {
  static const auto& texts = *new auto([] {
    std::vector<Paragraph::Text> texts;
    for (int i = 0; i < count; ++i) {
      std::string text = "Episode " + std::to_string(i) + ".";
      // Between 2 and 10 sentences: text 0 has 2, text 8 has 10 and text 9 has 2 again, so short
      // and long ones are mixed.
      for (int sentence = 0; sentence < 2 + i % 9; ++sentence)
        text += " A conversation about the sea and those who cross it in small boats, alone.";
      texts.push_back({.content = {std::move(text)}});
    }
    return texts;
  }());
  return texts;
}

CGSize collapsedSize(const Paragraph::Text& text) {
  return ExpandableTextView::measuredSize(text.content.attributedString(), true, 3, {}, 358);
}

// Call it after the loop, when the number of iterations is final. The counter multiplies by the
// iterations, divides by the time and is then inverted: 1000 texts in 2 ms are shown as 2 µs for
// each.
void perText(benchmark::State& state) {
  state.SetItemsProcessed(state.iterations() * count);
  state.counters["each"] =
      benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

void expandableTextsMeasuredFirst(benchmark::State& state) {
  for (auto _ : state) {
    // Emptied on every round, not just once, because the texts are the same each time. The
    // emptying itself is part of the measured time.
    emptyBackgroundCaches();
    for (const auto& text : descriptions()) benchmark::DoNotOptimize(collapsedSize(text));
  }
  perText(state);
}
BENCHMARK(expandableTextsMeasuredFirst)->Unit(benchmark::kMillisecond);

void expandableTextsMeasuredAgain(benchmark::State& state) {
  // An unmeasured pass, so that the first counted round already meets texts that were measured
  // before.
  for (const auto& text : descriptions()) collapsedSize(text);
  for (auto _ : state)
    for (const auto& text : descriptions()) benchmark::DoNotOptimize(collapsedSize(text));
  perText(state);
}
BENCHMARK(expandableTextsMeasuredAgain)->Unit(benchmark::kMillisecond);

// Ten views show one text after the other, as cells do that are used again.
void expandableTextsScrolledPast(benchmark::State& state) {
  // With 0 the rounds stop after layout, with 1 they paint too; the difference between both
  // results is the cost of painting.
  const bool paints = state.range(0) != 0;
  Device::phone().becomeCurrent();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto context = make<CGContext>(window->bounds().size, 2, true);
  std::vector<Ref<ExpandableTextView>> views(10);
  for (auto& view : views) window->addSubview(view = make<ExpandableTextView>());
  for (auto _ : state) {
    for (int i = 0; i < count; ++i) {
      const auto& text = descriptions()[i];
      const auto& view = views[i % views.size()];
      // Text 13 goes to view 3, at y = 64 + 70 * 3 = 274. The frame is set before the text, and
      // both before the layout that takes them in.
      view->setFrame({{16, 64 + 70 * CGFloat(i % views.size())}, collapsedSize(text)});
      view->setText(text, true, true);
      window->layoutIfNeeded();
      if (paints) window->paint(*context);
    }
  }
  window->setHidden(true);
  perText(state);
}
BENCHMARK(expandableTextsScrolledPast)->ArgName("paints")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// The number in each address makes every link differ from its neighbours, and the bold word and
// the accented letter break the text into more than plain ASCII of one style.
Ref<NSAttributedString> notesWith(std::int64_t links) {
  std::string notes;
  for (std::int64_t link = 0; link < links; ++link)
    notes +=
        "<p>What we <b>spoke</b> of: <a href=\"https://notes.example/" + std::to_string(link) + "\">a café</a>.</p>";
  return MercatorKit::attributedString(notes, {});
}

void notesTakeFontAndDirections(benchmark::State& state) {
  const CorvinaUI::LanguageAwareString notes{notesWith(state.range())->value()};
  const TextAttributes attributes{{NSAttributedStringKey::font, UIFont::systemFont(17)}};
  for (auto _ : state) benchmark::DoNotOptimize(notes.withAttributes(attributes).attributedString());
}
BENCHMARK(notesTakeFontAndDirections)->ArgName("links")->Arg(3000)->Arg(30000)->Unit(benchmark::kMillisecond);

// Each press of Tab and each question of a screen reader asks for all that is there.
void linksOfNotesFound(benchmark::State& state) {
  Device::phone().becomeCurrent();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto view = make<UITextView>(window->bounds());
  // Text, window and layout are settled before the loop, so that it times the search alone.
  view->setAttributedText(notesWith(state.range()));
  window->addSubview(view);
  window->layoutIfNeeded();
  // The stops are gathered anew on each round. The check also keeps a search that finds nothing
  // from passing as a fast one.
  for (auto _ : state)
    if (KeyboardStops().isEmpty()) state.SkipWithError("Links are missing");
  window->setHidden(true);
}
BENCHMARK(linksOfNotesFound)->ArgName("links")->Arg(300)->Arg(3000)->Unit(benchmark::kMillisecond);

}
}
