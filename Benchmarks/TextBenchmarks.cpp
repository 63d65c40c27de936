/*
 * Times the laying out of text in four cases: new words on each round, the same words at a moving
 * width, a layout manager asked again with nothing changed, and a long text cut at its tail. The
 * words come from newText, whose cost stays outside the measured time.
 */
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "Platform/Graphics/TextLayout.h"

using namespace CorvinaKit;

namespace {
constexpr int title = 40, description = 600;

// Each call gives other words, as a page of a catalogue does.
std::string newText(int length) {
  static const std::vector<std::string> beginnings = {"Har", "Ra", "Sto", "Mid", "Car", "Ne", "Pla", "O", "Wi", "Li"},
                                        ends = {"bour", "dio", "ries", "night", "ver",
                                                "ters", "ces", "pen",  "ndow",  "fe"};
  // Static, so the sequence runs on from call to call, yet starts at the same value in each
  // process.
  static unsigned random = 1;
  // Overflow wraps, as the type is unsigned. The shift drops the low bits, which repeat soon in
  // such a generator: the first call gives 1015568748 >> 16 = 15496, and % 10 makes that index 6.
  auto next = [] { return (random = random * 1664525 + 1013904223) >> 16; };
  std::string text;
  while (int(text.size()) < length) {
    text += beginnings[next() % 10] + ends[next() % 10] + ends[next() % 10];
    text += next() % 8 ? " " : ", ";
  }
  text.resize(length);
  return text;
}

void layOutNewText(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    AttributedString text(newText(int(state.range())));
    state.ResumeTiming();
    benchmark::DoNotOptimize(make<TextLayout>(text, NSTextContainer{{350, 0}})->size());
  }
}
BENCHMARK(layOutNewText)->Arg(title)->Arg(description);

void layOutKnownTextAtNewWidth(benchmark::State& state) {
  AttributedString text(newText(int(state.range())));
  CGFloat width = 350;
  for (auto _ : state) {
    // Widths run from 351 to 401, then from 300 again, so no round has the width of the one
    // before.
    width = width > 400 ? 300 : width + 1;
    benchmark::DoNotOptimize(make<TextLayout>(text, NSTextContainer{{width, 0}})->size());
  }
}
BENCHMARK(layOutKnownTextAtNewWidth)->Arg(title)->Arg(description);

void layOutUnchangedText(benchmark::State& state) {
  auto manager = make<NSLayoutManager>();
  manager->text = newText(int(state.range()));
  manager->container.size.width = 350;
  for (auto _ : state) benchmark::DoNotOptimize(manager->layout()->size());
}
BENCHMARK(layOutUnchangedText)->Arg(title)->Arg(description);

void truncateDescription(benchmark::State& state) {
  NSTextContainer container{{350, 0}, 3, NSLineBreakMode::byTruncatingTail};
  for (auto _ : state) {
    state.PauseTiming();
    AttributedString text(newText(description));
    state.ResumeTiming();
    benchmark::DoNotOptimize(make<TextLayout>(text, container)->isTruncated());
  }
}
BENCHMARK(truncateDescription);
}
