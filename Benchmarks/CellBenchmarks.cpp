// Each kind of cell of the sample catalogue, filled and laid out anew as when it is scrolled into sight.
#include <benchmark/benchmark.h>

#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Describe.h"

using namespace CorvinaKit;

namespace {

using namespace CorvinaStoreUI;

// Measures one shelf of the catalogue, chosen by its index. Reading the file and the first showing
// happen before the loop, so the time is that of reloading and laying out.
void showCellsAnew(benchmark::State& state) {
  resetSystem();
  const auto document = jsonObjectFromFile(Bundle::main()->folder() + "/Catalogue/gallery.json");
  if (!document) return state.SkipWithError("The sample catalogue is missing");
  JSONContext context;
  const auto shelves = fromJSON<Page>(*document, context).value()->shelves();
  // The range below is fixed while the number of shelves comes from the file, so an index past the
  // end is skipped with a message.
  if (std::size_t(state.range(0)) >= shelves.size()) return state.SkipWithError("There is no such shelf");
  const auto& shelf = shelves[std::size_t(state.range(0))];
  state.SetLabel(caseName(shelf.itemPresentation.itemKind));

  ShelvesTestPage page;
  page.show({shelf});
  const auto cells = page.view->visibleCells().size();
  for (auto _ : state) {
    page.view->reloadData();
    page.window->layoutIfNeeded();
  }
  using Counter = benchmark::Counter;
  // Inverted, the rate becomes seconds for a cell: 100 iterations with 10 visible cells in 2
  // seconds give 0.002.
  state.counters["s_a_cell"] = Counter(double(cells), Counter::kIsIterationInvariantRate | Counter::kInvert);
}
BENCHMARK(showCellsAnew)->DenseRange(0, 61)->Unit(benchmark::kMillisecond);

}
