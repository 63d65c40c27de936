/*
 * Measures two label layouts on the same input: three labels of rising length in a container of
 * 300 by 200 points. Cell holds the views and attributes, and a layout is built from them once, so
 * the loop times the layout call alone.
 */
#include <benchmark/benchmark.h>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "Platform/UIKit/Controls/UILabel.h"

using namespace CorvinaKit;

namespace {

using namespace CorvinaStoreUI;

struct Cell {
  Cell() {
    resetFamily();
    // Made here and not at its declaration, so that it comes after the reset.
    container = make<UIView>(CGRect(0, 0, 300, 200));
    for (const auto text : {"TODAY", "A Conversation About the Sea and Those Who Cross It",
                            "For no better reason than that it is there and that the wind is fair."}) {
      const auto label = make<UILabel>();
      label->setText(text);
      // Lets the longer texts wrap, so measuring has to depend on the width.
      label->setNumberOfLines(2);
      container->addSubview(label);
      attributes.push_back({label, {22, UIFontTextStyle::body}, true});
    }
  }
  ~Cell() { resetFamily(); }
  Ref<UIView> container{};
  std::vector<FixedSpaceLabelLayout::Attributes> attributes{};
};

template <class Layout> void layOutThreeMeasuredLabels(benchmark::State& state) {
  const Cell cell;
  const Layout layout{cell.attributes};
  for (auto _ : state) benchmark::DoNotOptimize(layout.layout(cell.container->bounds(), *cell.container));
}
BENCHMARK(layOutThreeMeasuredLabels<FixedSpaceLabelLayout>);
BENCHMARK(layOutThreeMeasuredLabels<WrappingLabelLayout>);

}
