// A library of 10,000 shows of which 100 have changed.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {
using Source = UICollectionViewDiffableDataSource<std::string, std::string>;

// The section comes first, since items are appended to the last section there is.
Source::Snapshot snapshot(const std::vector<std::string>& shows) {
  Source::Snapshot snapshot;
  snapshot.appendSections({"shows"});
  snapshot.appendItems(shows);
  return snapshot;
}

// The second list lacks 30 shows, has 30 others and 40 elsewhere.
std::pair<std::vector<std::string>, std::vector<std::string>> lists() {
  std::vector<std::string> shows;
  // The numbers are all different, have ten digits and stay within an int: the last is
  // 1,079,182,081. The strings share a long beginning, so comparing them has to look far in.
  for (int i = 0; i < 10'000; i++) shows.push_back("shows/" + std::to_string(1'000'000'000 + i * 7919));
  auto changed = shows;
  // Replaces every 300th show from 0 to 8,700, which removes 30 and adds 30.
  for (int i = 0; i < 30; i++) changed[i * 300] = "new/" + std::to_string(i);
  // Swaps 20 pairs, so 40 shows move. The left places run from 100 to 5,800 and the right ones
  // from 9,999 down to 6,199; they don't meet each other or the replaced places.
  for (int i = 0; i < 20; i++) std::swap(changed[i * 300 + 100], changed[9'999 - i * 200]);
  return {shows, changed};
}

void makeSnapshot(benchmark::State& state) {
  auto [shows, changed] = lists();
  for (auto _ : state) benchmark::DoNotOptimize(snapshot(changed));
}
BENCHMARK(makeSnapshot)->Unit(benchmark::kMicrosecond);

void applySnapshot(benchmark::State& state) {
  auto [shows, changed] = lists();
  auto first = snapshot(shows), second = snapshot(changed);
  auto window = make<UIWindow>(CGRect(0, 0, 390, 844));
  auto layout = make<UICollectionViewCompositionalLayout>([](NSInteger, auto&) {
    NSCollectionLayoutItem row;
    row.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::absolute(60)};
    return std::optional(NSCollectionLayoutSection(row));
  });
  auto view = make<UICollectionView>(window->bounds(), layout);
  view->registerCell<UICollectionViewCell>("show");
  // The cells stay empty whatever the show, so filling them in adds nothing to the time.
  auto source = make<Source>(view, [](UICollectionView& view, const IndexPath& path, const std::string&) {
    return view.dequeueReusableCell("show", path);
  });
  window->setHidden(false);
  window->addSubview(view);
  // The first list is in place before the timing, and the flag flips before its test, so the first
  // pass applies the second list and each later one goes back or forth.
  source->apply(first, false);
  bool isFirst = true;
  for (auto _ : state) source->apply((isFirst = !isFirst) ? first : second, false);
  window->setHidden(true);
}
BENCHMARK(applySnapshot)->Unit(benchmark::kMicrosecond);
}
