/*
 * Measures the constraint layout in two settings. Screen builds a window of 100 constrained views,
 * which is either built and solved anew in each pass, or solved once and then laid out again after
 * one change or none. The last benchmark asks a cell with a picture and two labels for the size
 * its content needs, with new texts in each pass.
 */
#include <benchmark/benchmark.h>

#include <utility>
#include <vector>

#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {
// 25 rows of four views, each beside the last one and below the start of the row above: 400 constraints.
struct Screen {
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 400, 800));
  Ref<NSLayoutConstraint> topHeight{}, topWidth{};

  Screen() {
    // Constraints are gathered while the views are made and activated together at the end, when
    // all the views they join are in the window.
    Ref<UIView> previous, above, rowStart;
    std::vector<Ref<NSLayoutConstraint>> constraints;
    for (int i = 0; i < 100; ++i) {
      auto view = make<UIView>();
      view->setTranslatesAutoresizingMaskIntoConstraints(false);
      window->addSubview(view);
      bool isFirst = i % 4 == 0;
      // Moves the start of the last row into above and puts this view in its place. View 0 leaves
      // above null, so its row hangs from the window's top; view 4 sets above to view 0, and views
      // 5 to 7 keep it.
      if (isFirst) above = std::exchange(rowStart, view);
      auto width = view->widthAnchor().constraintEqualToConstant(90);
      // Both priorities are below the required 1000, so the widths are wishes of two strengths
      // that may give way. A row needs 4 * 90 + 4 * 8 = 392 of the window's 400 points.
      width->setPriority(i % 2 == 0 ? 999 : 750);
      auto height = view->heightAnchor().constraintGreaterThanOrEqualToConstant(20 + i % 3);
      constraints.insert(constraints.end(),
                         {isFirst ? view->leadingAnchor().constraintEqualTo(window->leadingAnchor(), 8)
                                  : view->leadingAnchor().constraintEqualTo(previous->trailingAnchor(), 8),
                          above ? view->topAnchor().constraintEqualTo(above->bottomAnchor(), 4)
                                : view->topAnchor().constraintEqualTo(window->topAnchor()),
                          width, height});
      // The first view is kept because its bottom carries the second row, whose start carries the
      // third, and so on: its height moves all rows below, its width just the views beside it.
      if (i == 0) topHeight = height;
      if (i == 0) topWidth = width;
      previous = view;
    }
    NSLayoutConstraint::activate(constraints);
  }
};

void buildAndSolveAScreen(benchmark::State& state) {
  for (auto _ : state) Screen().window->layoutIfNeeded();
}
BENCHMARK(buildAndSolveAScreen)->Name("Layout/build and solve 100 views")->Unit(benchmark::kMicrosecond);

void changeOneConstant(benchmark::State& state) {
  Screen screen;
  screen.window->layoutIfNeeded();
  // Argument 0 picks the height and 1 the width, matching the names in the registrations below.
  auto& constraint = state.range(0) ? *screen.topWidth : *screen.topHeight;
  CGFloat constant = 30;
  for (auto _ : state) {
    // Alternates between 60 and 30, starting with 60, so each pass has a real change to solve.
    constraint.setConstant(constant = 90 - constant);
    screen.window->layoutIfNeeded();
  }
}
BENCHMARK(changeOneConstant)->Name("Layout/change a constant, moving all")->Arg(0)->Unit(benchmark::kMicrosecond);
BENCHMARK(changeOneConstant)->Name("Layout/change a constant, moving a row")->Arg(1)->Unit(benchmark::kMicrosecond);

void passWithoutChanges(benchmark::State& state) {
  Screen screen;
  // Solves everything before the timing starts, so that the loop meets a layout with nothing left
  // to do.
  screen.window->layoutIfNeeded();
  for (auto _ : state) screen.window->layoutIfNeeded();
}
BENCHMARK(passWithoutChanges)->Name("Layout/pass without changes");

void sizeACell(benchmark::State& state) {
  auto cell = make<UIView>();
  auto title = make<UILabel>(), subtitle = make<UILabel>();
  // Zero lifts the limit on lines, so the height of this label follows from the width it gets.
  subtitle->setNumberOfLines(0);
  auto picture = make<UIView>();
  auto stack = make<UIStackView>(std::vector<Ref<UIView>>{title, subtitle});
  stack->setAxis(UIStackView::Axis::vertical);
  stack->setSpacing(4);
  for (auto& view : std::vector<Ref<UIView>>{picture, stack}) {
    view->setTranslatesAutoresizingMaskIntoConstraints(false);
    cell->addSubview(view);
  }
  // At a width of 320 the labels get 320 - 16 - 60 - 12 - 16 = 216 points. The centred picture
  // with at least 8 points above it keeps the cell at 76 or more, and the stack makes it taller
  // when its texts need more than 60.
  NSLayoutConstraint::activate({picture->leadingAnchor().constraintEqualTo(cell->leadingAnchor(), 16),
                                picture->centerYAnchor().constraintEqualTo(cell->centerYAnchor()),
                                picture->widthAnchor().constraintEqualToConstant(60),
                                picture->heightAnchor().constraintEqualTo(picture->widthAnchor()),
                                picture->topAnchor().constraintGreaterThanOrEqualTo(cell->topAnchor(), 8),
                                stack->leadingAnchor().constraintEqualTo(picture->trailingAnchor(), 12),
                                stack->trailingAnchor().constraintEqualTo(cell->trailingAnchor(), -16),
                                stack->topAnchor().constraintEqualTo(cell->topAnchor(), 8),
                                stack->bottomAnchor().constraintEqualTo(cell->bottomAnchor(), -8)});
  int episode = 0;
  for (auto _ : state) {
    bool isEven = ++episode % 2 == 0;
    // Texts differ from those of the pass before, so sizes measured for the old ones don't answer
    // for the new.
    title->setText(isEven ? "The lighthouse keeper" : "A letter from the harbour");
    subtitle->setText(isEven ? "What the sea brought back that winter, and who came to claim it in the end"
                             : "Two voices, one boat and a storm that nobody had seen coming until it was there");
    // The width of 320 is required at priority 1000. The height of 0 has a priority of just 50, so
    // the content's constraints win over it.
    benchmark::DoNotOptimize(cell->systemLayoutSizeFitting({320, 0}, 1000, 50));
  }
}
BENCHMARK(sizeACell)->Name("Layout/size a cell by its content")->Unit(benchmark::kMicrosecond);
}
