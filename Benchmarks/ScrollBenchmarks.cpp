// What a listener waits for between two frames of scrolling: layout, pictures that come in, and painting.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>
#include <string>
#include <vector>

#include "Benchmarks/Times.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using Clock = std::chrono::steady_clock;
using Dimension = NSCollectionLayoutDimension;

constexpr CGSize screen{1024, 768};
// A cell's picture is as wide as the cell, so files of this size are drawn without scaling.
constexpr CGFloat scale = 2, side = 160;  // of a picture: 320 pixels
constexpr int shelfCount = 60, picturesPerShelf = 20;

// Draws a picture and encodes it as PNG, so that showing it later costs a real decoding. The bytes
// are shared and constant: many cells and pending decodings can hold the same file.
Ref<const std::vector<std::byte>> pictureFile(int number) {
  const UIGraphicsImageRenderer renderer({side, side}, {.scale = scale, .isOpaque = true});
  const auto image = renderer.image([&] {
    auto* context = UIGraphicsGetCurrentContext();
    // Just the fraction is used as the hue, which keeps it from 0 up to 1: number 10 gives 1.37
    // and so 0.37.
    const auto hue = number * 0.137;
    context->drawLinearGradient(
        {{CGColor::hsb(hue - std::floor(hue), 0.7, 0.9, 1), CGColor::hsb(0.9, 0.8, 0.4, 1)}, {}}, {0, 0}, {side, side});
    for (int ring = 0; ring < 8; ++ring) {
      UIColor::white(1, 0.15)->setFill();
      // The circles shrink from 160 to 34 points across, so their size stays positive. Their left
      // edge depends on the number, 50 for number 20, which sets the pictures apart in more than
      // colour.
      context->fill(CGPath::ellipse(CGRect(number * 7 % 90, ring * 12, side - ring * 18, side - ring * 18)));
    }
  });
  return std::make_shared<const std::vector<std::byte>>(image->cgImage()->encodePNG());
}

class PictureCell : public UICollectionViewCell {
 public:
  using UICollectionViewCell::init;
  // Sets what stays the same through all reuses of the cell. What changes with the item is set in
  // Shelves::show.
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    artwork->setCornerRadius(8, CGCornerCurve::continuous);
    artwork->setClipsToBounds(true);
    title->setFont(UIFont::preferredFont(UIFontTextStyle::subheadline, traitCollection()));
    author->setFont(UIFont::preferredFont(UIFontTextStyle::caption1, traitCollection()));
    author->setTextColor(UIColor::secondaryLabel());
    for (const auto& view : std::initializer_list<Ref<UIView>>{artwork, title, author}) contentView()->addSubview(view);
  }
  // Stacks a square picture, the title and the author. At a width of 160 the title starts at 164
  // and the author ends at 200, which is the item height of side + 40 that shelf() asks for;
  // change them together.
  void layoutSubviews() override {
    UICollectionViewCell::layoutSubviews();
    const auto width = bounds().width();
    artwork->setFrame({0, 0, width, width});
    title->setFrame({0, width + 4, width, 20});
    author->setFrame({0, width + 24, width, 16});
  }

  Ref<UIImageView> artwork = make<UIImageView>(CGRect());
  Ref<UILabel> title = make<UILabel>(), author = make<UILabel>();
  // The item shown now. A picture that arrives late compares its own number with this, since the
  // cell may have been reused meanwhile.
  int item = 0;
};

class Shelves : public Object, public UICollectionViewDataSource {
 public:
  // Encodes 40 files up front, outside the timing. The 1,200 items share them.
  void init() {
    for (int number = 0; number < 40; ++number) files_.push_back(pictureFile(number));
  }
  NSInteger numberOfSections(UICollectionView&) override { return shelfCount; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return picturesPerShelf; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    // Turns the path into one running number: item 5 of section 3 is 65. The registration hands it
    // on to show, which picks file 65 % 40 = 25.
    return view.dequeueConfiguredReusableCell(cells_, path, int(path.section() * picturesPerShelf + path.item()));
  }

 private:
  void show(PictureCell& cell, int item) {
    cell.item = item;
    cell.title->setText("The Daily Something " + std::to_string(item));
    cell.author->setText("Author " + std::to_string(item % 17));
    // A reused cell still has the picture of its former item, which would otherwise stay until the
    // new one is decoded.
    cell.artwork->setImage(nullptr);
    // The work comes in two steps: the outer function decodes and touches no view, and the one it
    // returns sets the picture. The file is captured by value to keep its bytes alive. The cell is
    // held weakly, so a pending decoding doesn't prolong its life.
    DispatchQueue::main().performBeside([file = files_[item % files_.size()], item, view = weak(&cell)] {
      const auto pixels = CGImage::decode(*file);
      return [=] {
        const auto cell = view.lock();
        // Drops the picture if the cell is gone or shows another item by now.
        if (cell && cell->item == item) cell->artwork->setImage(make<UIImage>(pixels, scale));
      };
    });
  }

  std::vector<Ref<const std::vector<std::byte>>> files_;
  // One registration serves all shelves, so a cell that leaves one can be reused in another.
  UICollectionView::CellRegistration<PictureCell, int> cells_{
      [this](PictureCell& cell, const IndexPath&, int item) { show(cell, item); }};
};

// A shelf is 8 + 200 + 24 = 232 points high, so parts of four or five are on the screen at once.
// Its 20 pictures need far more than the screen's width and scroll sideways within the section.
NSCollectionLayoutSection shelf() {
  NSCollectionLayoutItem show;
  show.layoutSize = {Dimension::absolute(side), Dimension::absolute(side + 40)};
  NSCollectionLayoutSection section(show);
  section.interGroupSpacing = 16;
  section.contentInsets = {8, 16, 24, 16};
  section.orthogonalScrollingBehavior =
      NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  return section;
}

// Down through the page and up again, some points at a time.
void scrollThroughPictures(benchmark::State& state) {
  resetUIKit();
  RunLoop::main().setClock(std::make_unique<PassingTime>());
  const auto window = make<UIWindow>(CGRect({}, screen));
  const auto view = make<UICollectionView>(
      window->bounds(), make<UICollectionViewCompositionalLayout>([](NSInteger, auto&) { return shelf(); }));
  const auto shelves = make<Shelves>();
  view->setDataSource(shelves);
  view->setBackgroundColor(UIColor::systemBackground());
  window->addSubview(view);
  window->setHidden(false);
  // The first cells are made here, before the timing.
  window->layoutIfNeeded();
  const auto context = make<CGContext>(screen, scale, true);
  std::vector<double> times, processorTimes;
  CGFloat step = state.range(0);
  for (auto _ : state) {
    const auto next = view->contentOffset().y + step;
    // Turns round before an end is passed. The offset is then moved by the reversed step from
    // where it stands, so it stays within the page. With steps of 40 the 1,000 iterations go both
    // down and up; with steps of 7 they cover 7,000 points and don't reach the end.
    if (next < 0 || next > view->contentSize().height - screen.height) step = -step;
    const auto start = Clock::now();
    const auto processorStart = processorTime();
    view->setContentOffset({0, view->contentOffset().y + step});
    // Gives decoded pictures their chance to reach the cells, so that their cost counts towards
    // this frame and the painting below shows them.
    RunLoop::main().turn();
    window->paint(*context);
    const auto time = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
    times.push_back(time);
    processorTimes.push_back(processorTime() - processorStart);
    // The library expects seconds, while the lists are in milliseconds: 12 ms is passed as 0.012.
    // The registration needs UseManualTime for this value to count.
    state.SetIterationTime(time / 1000);
  }
  reportTimes(state, "", std::move(times));
  reportTimes(state, "cpu_", std::move(processorTimes));
  window->setHidden(true);
  resetUIKit();
}
BENCHMARK(scrollThroughPictures)->Arg(7)->Arg(40)->Iterations(1000)->UseManualTime()->Unit(benchmark::kMillisecond);

}
