/*
 * Measures a collection view with many shelves that scroll sideways, first when it is built and
 * then when it is scrolled. Shelves supplies numbered cells and headers, shelf() describes the
 * layout, and ShelfPage puts both in a window and lays them out at once. Both benchmarks run with
 * 60 and with 6000 shelves behind the same window, which shows how far the cost depends on what is
 * out of sight.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using Dimension = NSCollectionLayoutDimension;

// A picture, a title and an author below each other; constraints decide how high that is.
class ShowCell : public UICollectionViewCell {
 public:
  using UICollectionViewCell::init;
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    artwork->setBackgroundColor(UIColor::lightGray());
    artwork->setCornerRadius(8);
    title->setFont(UIFont::preferredFont(UIFontTextStyle::subheadline, traitCollection()));
    title->setNumberOfLines(2);
    author->setFont(UIFont::preferredFont(UIFontTextStyle::caption1, traitCollection()));
    auto content = contentView();
    auto above = content->topAnchor();
    // Chains the views from top to bottom: above starts as the top of the content and then moves
    // to the bottom of the view just placed. The artwork touches the top, the labels keep 4 points
    // of distance.
    for (auto& view : std::initializer_list<Ref<UIView>>{artwork, title, author}) {
      view->setTranslatesAutoresizingMaskIntoConstraints(false);
      content->addSubview(view);
      NSLayoutConstraint::activate({view->leadingAnchor().constraintEqualTo(content->leadingAnchor()),
                                    view->trailingAnchor().constraintEqualTo(content->trailingAnchor()),
                                    view->topAnchor().constraintEqualTo(above, view == artwork ? 0 : 4)});
      above = view->bottomAnchor();
    }
    // Closes the chain, so the content's height follows from its width. In a cell 150 points wide
    // the artwork is 150 high, and the two labels with their gaps come on top. Without the bottom
    // constraint nothing would tie the height to the views.
    NSLayoutConstraint::activate({above.constraintEqualTo(content->bottomAnchor()),
                                  artwork->heightAnchor().constraintEqualTo(artwork->widthAnchor())});
  }

  Ref<UIView> artwork = make<UIView>();
  Ref<UILabel> title = make<UILabel>(), author = make<UILabel>();
};

class Header : public UICollectionReusableView {
 public:
  using UICollectionReusableView::init;
  void init(CGRect frame) override {
    UICollectionReusableView::init(frame);
    title->setFont(UIFont::preferredFont(UIFontTextStyle::title2, traitCollection()));
    addSubview(title);
  }
  // The title has no constraints, so its frame has to follow the bounds here.
  void layoutSubviews() override { title->setFrame(bounds()); }
  Ref<UILabel> title = make<UILabel>();
};

// Makes up its content from the index path and stores nothing but the number of shelves, so 6000
// shelves take no more memory here than 60.
class Shelves : public Object, public UICollectionViewDataSource {
 public:
  void init(int count) { count_ = count; }
  NSInteger numberOfSections(UICollectionView&) override { return count_; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return 20; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    // Numbers the items through all shelves: item 5 of shelf 3 is 65. The 20 has to match
    // numberOfItemsInSection, or numbers would repeat or be left out.
    return view.dequeueConfiguredReusableCell(cells_, path, int(path.section() * 20 + path.item()));
  }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string&,
                                                            const IndexPath& path) override {
    return view.dequeueConfiguredReusableSupplementary(headers_, path);
  }

 private:
  int count_ = 0;
  // Numbers divisible by 3 get the long title, so cells of different heights stand side by side:
  // 66 is long, 65 is short. Authors repeat after 17, so 65 has "Author 14".
  UICollectionView::CellRegistration<ShowCell, int> cells_{[](ShowCell& cell, const IndexPath&, int item) {
    cell.title->setText((item % 3 ? "The Daily Something " : "A Much Longer Title of a Show That Wraps ") +
                        std::to_string(item));
    cell.author->setText("Author " + std::to_string(item % 17));
  }};
  UICollectionView::SupplementaryRegistration<Header> headers_{
      UICollectionElementKindSectionHeader, [](Header& header, const std::string&, const IndexPath& path) {
        header.title->setText("Shelf " + std::to_string(path.section()));
      }};
};

NSCollectionLayoutSection shelf() {
  NSCollectionLayoutItem show;
  // The height is a first guess; the constraints in ShowCell decide the real one.
  show.layoutSize = {Dimension::fractionalWidth(0.42), Dimension::estimated(210)};
  NSCollectionLayoutSection section(show);
  section.interGroupSpacing = 12;
  section.contentInsets = {8, 16, 24, 16};
  section.orthogonalScrollingBehavior =
      NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  section.boundarySupplementaryItems = {{.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(32)},
                                         .elementKind = UICollectionElementKindSectionHeader}};
  return section;
}

// A window with the shelves, laid out by the time the constructor returns. window has to be
// declared before view, whose initialiser reads its bounds.
struct ShelfPage {
  explicit ShelfPage(int count) : shelves(make<Shelves>(count)) {
    view->setDataSource(shelves);
    window->setHidden(false);
    window->addSubview(view);
    window->layoutIfNeeded();
  }
  ~ShelfPage() { window->setHidden(true); }
  Ref<Shelves> shelves;
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 390, 844));
  Ref<UICollectionView> view = make<UICollectionView>(
      window->bounds(), make<UICollectionViewCompositionalLayout>([](NSInteger, auto&) { return shelf(); }));
};

void showPageOfShelves(benchmark::State& state) {
  for (auto _ : state) {
    // Built and taken down within the loop, so both are part of the time.
    ShelfPage page(state.range(0));
    // Guards against a fast result from a page that has shown too little.
    if (page.view->visibleCells().size() < 9) state.SkipWithError("Cells are missing");
  }
}
BENCHMARK(showPageOfShelves)->Arg(60)->Arg(6000)->Unit(benchmark::kMillisecond);

// Down through the page and up again, 40 points at a time.
void scrollThroughShelves(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  ShelfPage page(state.range(0));
  std::vector<double> times;
  double step = 40;
  for (auto _ : state) {
    auto y = page.view->contentOffset().y + step;
    // Tries the step first and turns round if it would leave the page. At 0 with a step of -40, y
    // is -40, so the step becomes 40 and the page moves to 40. 844 is the height of the window in
    // ShelfPage. The content's height is read anew because estimated heights can give way to
    // measured ones.
    if (y < 0 || y > page.view->contentSize().height - 844) step = -step;
    auto start = Clock::now();
    page.view->setContentOffset({0, page.view->contentOffset().y + step});
    page.window->layoutIfNeeded();
    times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
  }
  std::ranges::sort(times);
  // Needs the sorted times. Of 3000 the median is at index 1500 and p99 at 2970.
  state.counters["median_ms"] = times[times.size() / 2];
  state.counters["p99_ms"] = times[times.size() * 99 / 100];
  state.counters["worst_ms"] = times.back();
}
BENCHMARK(scrollThroughShelves)->Arg(60)->Arg(6000)->Iterations(3000)->Unit(benchmark::kMillisecond);

}
