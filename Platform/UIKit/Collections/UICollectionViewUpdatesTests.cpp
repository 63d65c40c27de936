// A list that changes while it is used: scrolled, held, with rows pulled aside, and again before it has come to rest.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Source = UICollectionViewDiffableDataSource<std::string, int>;

// Plays a user who acts at random. sections_ is the model: changes edit it, and show() applies it
// as a whole snapshot. The choices come from random_, so that a seed makes the same ones again,
// and odd seeds lay the list out from right to left.
class UsedList {
 public:
  explicit UsedList(unsigned seed) : random_(seed), isRightToLeft_(seed % 2 == 1) {
    resetUIKit();
    window_ = make<UIWindow>(CGRect(0, 0, 300, 500));
    if (isRightToLeft_) window_->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
    auto traits = window_->traitCollection();
    if (isRightToLeft_) traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
    window_->resize({300, 500}, traits);
    window_->makeKeyAndVisible();
    const auto layout = make<UICollectionViewCompositionalLayout>([this](NSInteger, auto& environment) {
      UICollectionLayoutListConfiguration list(UICollectionLayoutListConfiguration::Appearance::plain);
      list.trailingSwipeActionsConfigurationProvider = [this](const IndexPath& path) {
        const auto item = source_->itemIdentifier(path);
        // The item is copied into the closure instead of the path, because rows may have shifted
        // by the time the button is tapped.
        const UIContextualAction remove{UIContextualAction::Style::destructive, "Delete",
                                        [=, this] { removeItem(*item); }};
        return std::optional(UISwipeActionsConfiguration{{remove}});
      };
      auto section = NSCollectionLayoutSection::list(list, environment);
      section.boundarySupplementaryItems = {
          {.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(30)},
           .elementKind = "header"}};
      return std::optional(std::move(section));
    });
    view_ = make<UICollectionView>(window_->bounds(), layout);
    view_->registerCell<UICollectionViewCell>("row");
    view_->registerSupplementaryView<UICollectionReusableView>("header", "header");
    source_ = make<Source>(view_, [](UICollectionView& view, const IndexPath& path, int) {
      return view.dequeueReusableCell("row", path);
    });
    source_->setSupplementaryViewProvider([](UICollectionView& view, const std::string& kind, const IndexPath& path) {
      return view.dequeueReusableSupplementaryView(kind, "header", path);
    });
    window_->addSubview(view_);
    // Fills three sections with the items 1 to 24, which leaves last_ at 25. Numbers are not used
    // twice, as a diffable data source needs unique identifiers.
    for (auto& section : sections_)
      for (int i = 0; i < 8; i++) section.push_back(last_++);
    show(false);
    RunLoop::main().run(0.1);
  }
  ~UsedList() { window_->setHidden(true); }

  void step() {
    auto& input = InputDispatcher::shared();
    const CGPoint at{150, CGFloat(50 + below(400))}, up{150, CGFloat(50 + below(400))};
    // The cases 0, 1 and 2 come up once in six steps each; the other three values just change the
    // data, so half of the steps do.
    switch (below(6)) {
      case 0:  // held while it changes
        input.pressed(at);
        // Goes halfway first, from 100 to 200 if the finger is to end at 300, so that the change
        // meets a drag under way and the rest of the drag meets the new data.
        input.pointerMoved({at.x, (at.y + up.y) / 2});
        change();
        RunLoop::main().run(below(20) / 60.0);
        input.pointerMoved(up);
        input.released(up);
        break;
      case 1:
        input.drag(view_.get(), at, up);
        break;
      case 2:  // pulls a row aside, and perhaps deletes it
        // Trailing actions open towards the leading side: from x 150 to 10, or to 290 when the
        // layout runs from right to left.
        input.drag(view_.get(), at, {isRightToLeft_ ? 290. : 10, at.y});
        RunLoop::main().run(below(30) / 60.0);
        // Half of the time it taps 20 points from the trailing edge, where an opened row has its
        // button. If the row did not open or has closed again, the tap just lands on whatever is
        // there.
        if (below(2)) input.tap(window_.get(), CGPoint{isRightToLeft_ ? 20. : 280, at.y});
        break;
      default:
        change();
    }
    RunLoop::main().run(below(15) / 60.0);
  }

  void checkAtRest() {
    view_->closeSwipeActions();
    // Long enough for animations and scrolling to end; the comparisons below hold only at rest.
    RunLoop::main().run(8);
    std::size_t count = 0;
    for (const auto& cell : view_->visibleCells()) {
      count++;
      EXPECT_EQ(cell->frame(), cell->layoutAttributes().frame);
      EXPECT_EQ(cell->transform(), CGAffineTransform());
      EXPECT_EQ(cell->alpha(), 1);
    }
    for (const auto& header : view_->visibleSupplementaryViews("header")) {
      count++;
      EXPECT_EQ(header->frame(), header->layoutAttributes().frame);
    }
    // Cells and headers were counted above, so one view too many here is a row or header that
    // ended but was never taken out.
    EXPECT_EQ(view_->subviews().size(), count) << "nothing else is left";
    // Content of 900 in the window of 500 can scroll to 400; content of 420 gives 0, so the offset
    // must then be exactly 0.
    const auto end = std::max(view_->contentSize().height - 500, 0.0);
    EXPECT_GE(view_->contentOffset().y, 0);
    EXPECT_LE(view_->contentOffset().y, end);
  }

 private:
  // The distribution includes both ends, hence the minus one: below(3) gives 0, 1 or 2. The limit
  // must be at least 1.
  int below(int limit) { return std::uniform_int_distribution<int>(0, limit - 1)(random_); }
  void show(bool animated) {
    Source::Snapshot snapshot;
    for (std::size_t i = 0; i < sections_.size(); i++) {
      snapshot.appendSections({std::to_string(i)});
      snapshot.appendItems(sections_[i]);
    }
    source_->apply(snapshot, animated);
  }
  void removeItem(int item) {
    for (auto& section : sections_) std::erase(section, item);
    show(true);
  }
  void change() {
    auto& from = sections_[below(3)];
    auto& to = sections_[below(3)];
    if (below(2) && !from.empty()) from.erase(from.begin() + below(from.size()));
    // One more than the size, so that an item can also go to the end, and an empty section gives
    // below(1), which is 0. Both edits may hit the same section or be left out, and then an
    // unchanged snapshot is applied.
    if (below(2)) to.insert(to.begin() + below(to.size() + 1), last_++);
    show(below(5) > 0);
  }

  std::mt19937 random_;
  bool isRightToLeft_ = false;
  int last_ = 1;
  std::vector<std::vector<int>> sections_ = std::vector<std::vector<int>>(3);
  Ref<UIWindow> window_;
  Ref<UICollectionView> view_;
  Ref<Source> source_;
};

TEST(UICollectionViewUpdatesTest, aListThatIsUsedWhileItChangesComesToRest) {
  for (unsigned seed = 0; seed < 20; seed++) {
    UsedList list(seed);
    for (int round = 0; round < 8; round++) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", round " + std::to_string(round));
      for (int step = 0; step < 6; step++) list.step();
      list.checkAtRest();
      // Stops at the first round that fails: later rounds would start from a broken list, and the
      // trace already names the seed and round.
      if (testing::Test::HasFailure()) return;
    }
  }
  resetUIKit();
}
}

}
