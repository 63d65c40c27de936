// Declarative views: a column of a thousand texts, made, laid out and changed.
#include <benchmark/benchmark.h>

#include <string>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/Vellum/Vellum.h"

using namespace CorvinaKit;

namespace {

using namespace Vellum;

constexpr int count = 1000;
// High enough for 30 points on each of the 1000 rows.
constexpr CGSize size{300, 30'000};

class Label : public Object, public Combine::ObservableObject {
 public:
  void init(std::string first) { text = std::move(first); }
  // The announcement goes out before the text is replaced, so whoever reads the label while
  // receiving it still sees the old text.
  void change(std::string next) {
    objectWillChange().send();
    text = std::move(next);
  }
  std::string text;
};

// The row holds the label, not its text: body reads the text when it is called, so a later body
// shows what change has set.
struct Row {
  ObservedObject<Label> label;
  View body() const { return Text(label->text); }
};

// Owns the labels. Each call of view builds new rows around the same labels, so two results have
// equal content without being the same object.
struct Column {
  std::vector<Ref<Label>> labels{};
  Column() {
    for (int i = 0; i < count; ++i) labels.push_back(make<Label>("Text number " + std::to_string(i)));
  }
  View view() const {
    Children rows;
    for (auto& label : labels) rows.push_back(Row{label});
    return VStack(HorizontalAlignment::leading, 0, std::move(rows));
  }
};

void makeAThousandTexts(benchmark::State& state) {
  startQt();
  Column column;
  for (auto _ : state) {
    // Made inside the loop, so taking down the host of each round is counted as well.
    auto host = make<HostingView>(column.view());
    host->setFrame({{}, size});
    host->layoutIfNeeded();
  }
}
BENCHMARK(makeAThousandTexts)->Unit(benchmark::kMillisecond);

void showTheSameTextsAgain(benchmark::State& state) {  // a new root view with equal content
  startQt();
  Column column;
  auto host = make<HostingView>(column.view());
  host->setFrame({{}, size});
  for (auto _ : state) {
    host->setRootView(column.view());
    host->layoutIfNeeded();
  }
}
BENCHMARK(showTheSameTextsAgain)->Unit(benchmark::kMillisecond);

void changeOneOfAThousandTexts(benchmark::State& state) {
  startQt();
  Column column;
  auto host = make<HostingView>(column.view());
  host->setFrame({{}, size});
  // The first layout of all rows happens here, outside the loop, which leaves the price of one
  // change to be measured.
  host->layoutIfNeeded();
  int change = 0;
  for (auto _ : state) {
    // The number grows, so the text differs on each round; the label is the one at index 500, in
    // the middle.
    column.labels[count / 2]->change("Change " + std::to_string(++change));
    host->layoutIfNeeded();
  }
}
BENCHMARK(changeOneOfAThousandTexts)->Unit(benchmark::kMillisecond);

}
