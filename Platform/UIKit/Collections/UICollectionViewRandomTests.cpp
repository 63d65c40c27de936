// Thousands of random changes; after each, the collection view must agree with a plain model that knows no shortcuts.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <set>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Dimension = NSCollectionLayoutDimension;

// The four section shapes under test. Their order is free, since newSection() casts a draw from 0
// to 3 straight to Kind, but a fifth kind would need that draw widened and a branch in both
// describe() and addExpected().
enum class Kind { list, grid, shelf, columns };
struct Section {
  int id = 0;
  Kind kind = Kind::list;
  std::vector<int> items{};
};
// describe() hands these numbers to the layout and addExpected() adds them up again, so both sides
// change together. The estimate stands in for any item that has not yet been measured.
constexpr double rounding = 1e-6, estimate = 50, spacing = 10, inset = 7, headerHeight = 20;

// Every kind starts from one full-width item of estimated height. Shelf and columns also scroll
// sideways, so their section is only as tall as its strip, while list and grid add each row to the
// page.
NSCollectionLayoutSection describe(Kind kind) {
  NSCollectionLayoutItem item;
  item.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(estimate)};
  auto group = item;
  if (kind == Kind::grid) group = NSCollectionLayoutGroup::horizontal(item.layoutSize, item, 2);
  if (kind == Kind::shelf) group.layoutSize.width = Dimension::absolute(120);
  if (kind == Kind::columns)
    group = NSCollectionLayoutGroup::vertical({Dimension::absolute(150), Dimension::estimated(estimate)}, item, 3);
  group.interItemSpacing = spacing;
  NSCollectionLayoutSection section(group);
  section.interGroupSpacing = spacing;
  section.contentInsets = {inset, inset, inset, inset};
  section.boundarySupplementaryItems = {
      {.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(headerHeight)}, .elementKind = "header"}};
  if (kind == Kind::shelf || kind == Kind::columns)
    section.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  return section;
}

class Model : public Object, public UICollectionViewDataSource, public UICollectionViewDelegate {
 public:
  std::vector<Section> sections{};
  // Written only while a cell is being measured and dropped when the item leaves the data. An old
  // answer stays in use until the item is asked again, even once it is no longer sure.
  std::map<int, double> answers{};  // what cells have said, by item
  std::set<int> sure{};  // whose answers nothing has made doubtful since
  // Extra height per item, changed to make an earlier answer stale. Items without an entry count
  // as 0.
  std::map<int, int> growth{};
  std::map<UICollectionViewCell*, int> shown{};  // between their display messages
  int made = 0;

  // Depends on the width, so a resize really changes heights. Item 5 at width 286 gives 20 + 185 %
  // 90 + 286 % 30 = 20 + 5 + 16 = 41, plus its growth.
  double height(int item, double width) { return 20 + item * 37 % 90 + int(width) % 30 + growth[item]; }
  int itemAt(const IndexPath& path) const { return sections[path.section()].items[path.item()]; }

  NSInteger numberOfSections(UICollectionView&) override { return sections.size(); }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override {
    return sections[section].items.size();
  }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override;
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string& kind,
                                                            const IndexPath& path) override {
    return view.dequeueReusableSupplementaryView(kind, "header", path);
  }
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath& path) override {
    // A second message for a cell that is already shown finds its entry taken and fails, so
    // display messages have to come in pairs.
    EXPECT_TRUE(shown.emplace(cell.get(), itemAt(path)).second);
  }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath&) override {
    EXPECT_EQ(shown.erase(cell.get()), 1);
    // The message must come before the cell is taken out of the window.
    EXPECT_TRUE(cell->window());
  }
};

class ModelCell : public UICollectionViewCell {
 public:
  Model* model = nullptr;
  int item = 0;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    // By the time a cell is asked for its height, its content must already have the width on
    // offer.
    EXPECT_EQ(contentView()->bounds().width(), attributes.frame.width());
    auto preferred = attributes;
    model->sure.insert(item);
    // The same number goes to the layout and into the model, so addExpected() sums exactly what
    // the view has been told, not what the item would say now.
    preferred.frame.size.height = model->answers[item] = model->height(item, attributes.frame.width());
    return preferred;
  }
};

// Defined down here because it needs ModelCell to be complete. A reused cell gets its new item
// before anyone measures it or compares it with the model.
Ref<UICollectionViewCell> Model::cellForItemAt(UICollectionView& view, const IndexPath& path) {
  auto cell = as<ModelCell>(view.dequeueReusableCell("cell", path));
  cell->model = this;
  cell->item = itemAt(path);
  return cell;
}

// Drives one collection view through random steps and compares it with the model after each.
// step() changes data, size, heights or offsets; check() lets the view lay out, then works out
// every frame from the top and compares. All choices come from one seeded generator, so a seed
// repeats its whole run as long as the order of draws stays the same.
class RandomPage {
 public:
  // Every third seed, starting with 0, runs right to left.
  explicit RandomPage(unsigned seed) : random_(seed), isRightToLeft_(seed % 3 == 0) {
    resetUIKit();
    if (isRightToLeft_) view_->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
    window_->setHidden(false);
    view_->registerCell(
        [this](CGRect frame) {
          model_->made++;
          return make<ModelCell>(frame);
        },
        "cell");
    view_->registerSupplementaryView<UICollectionReusableView>("header", "header");
    view_->setDataSource(model_);
    view_->setDelegate(model_);
    window_->addSubview(view_);
    for (int i = 0; i < 12; i++) model_->sections.push_back(newSection());
  }
  ~RandomPage() { window_->setHidden(true); }

  void step() {
    switch (below(9)) {
      case 0:
      case 1:
        return change();
      case 2:
        return resize({250.0 + below(200), 300.0 + below(300)});
      case 3:
        return grow();
      case 4:
        if (!model_->sections.empty()) scrollSideways(below(model_->sections.size()));
        return;
      default: {
        // At least 1, so the clamp below keeps a valid range even when the page is shorter than
        // the view.
        auto longest = std::max(view_->contentSize().height - view_->bounds().height(), 1.0);
        // One time in four jumps anywhere on the page; otherwise moves by -150 to 149, which keeps
        // part of the old cells in sight and tests reuse at the edges.
        auto y = below(4) == 0 ? below(int(longest)) : view_->contentOffset().y + below(300) - 150;
        view_->setContentOffset({0, std::clamp(y, 0.0, longest)});
      }
    }
  }

  void check() {
    // Must come first: this layout measures cells and fills in the answers that addExpected()
    // reads.
    window_->layoutIfNeeded();
    std::map<IndexPath, CGRect> expected;
    allowed_.clear();
    auto bounds = view_->bounds();
    auto width = bounds.width(), y = 0.0;
    for (std::size_t i = 0; i < model_->sections.size(); i++) y = addExpected(i, y, width, expected);
    EXPECT_NEAR(view_->contentSize().height, y, rounding);

    std::map<IndexPath, CGRect> actual;
    for (auto& path : view_->indexPathsForVisibleItems()) {
      auto cell = as<ModelCell>(view_->cellForItem(path));
      actual[path] = cell->frame();
      EXPECT_EQ(cell->item, model_->itemAt(path));
      // Holds against the present growth, not the last answer: an item that changed while out of
      // sight has to be measured again when it comes back.
      EXPECT_EQ(cell->frame().height(), model_->height(cell->item, cell->frame().width()));
      EXPECT_EQ(model_->shown.count(cell.get()), 1);
    }
    // After an animated update, leaving cells may still be shown. Half the time they get to
    // finish; otherwise the next step runs into the middle of the fade.
    if (isFading_ && below(2)) {
      isFading_ = false;
      RunLoop::main().run(0.5);
    }
    // Once no fade is pending, the cells between their display messages must be exactly the
    // visible ones.
    EXPECT_TRUE(isFading_ || model_->shown.size() == actual.size());
    // Two one-sided checks: nothing visible may lie outside allowed_, and everything in expected
    // must be visible. Items within rounding of an edge are in the first set but not the second.
    for (auto& [path, frame] : actual) EXPECT_TRUE(allowed_.contains(path)) << "item " << path.description();
    for (auto& [path, frame] : expected) {
      ASSERT_TRUE(actual.contains(path)) << "item " << path.description() << NSStringFromRect(frame)
                                         << NSStringFromRect(bounds);
      EXPECT_NEAR(actual[path].minX(), frame.minX(), rounding);
      EXPECT_NEAR(actual[path].minY(), frame.minY(), rounding);
    }
    mostShown_ = std::max(mostShown_, actual.size());
    // Catches cells being made instead of reused: with at most 10 ever visible at once, no more
    // than 33 may have been made.
    EXPECT_LE(model_->made, 3 * mostShown_ + 3);
  }

 private:
  // Draws from 0 to limit - 1. A limit of 0 counts as 1, so the result is then 0 and callers must
  // check for emptiness before using it as an index.
  int below(int limit) { return std::uniform_int_distribution<int>(0, std::max(limit, 1) - 1)(random_); }
  Section newSection() {
    // Sections and items draw ids from one counter that only goes up, so an id is never used twice
    // and stays a safe key across updates.
    Section section{lastId_++, Kind(below(4)), {}};
    for (int i = below(30); i > 0; i--) section.items.push_back(lastId_++);
    return section;
  }

  // Where everything lies, summed up from the very top.
  double addExpected(std::size_t index, double y, double width, std::map<IndexPath, CGRect>& expected) {
    auto& [id, kind, items] = model_->sections[index];
    auto bounds = view_->bounds();
    auto height = [&](std::size_t i) {
      auto known = model_->answers.find(items[i]);
      return known == model_->answers.end() ? estimate : known->second;
    };
    auto layout = as<UICollectionViewCompositionalLayout>(view_->collectionViewLayout());
    bool isSideways = kind == Kind::shelf || kind == Kind::columns;
    double offset = isSideways ? layout->orthogonalScrollingOffset(index).x : 0;
    std::size_t perGroup = kind == Kind::grid ? 2 : kind == Kind::columns ? 3 : 1;
    // Rounded up, so a partly filled last group counts: 7 items in threes make (7 + 2) / 3 = 3
    // groups.
    auto groups = (items.size() + perGroup - 1) / perGroup;
    double column = kind == Kind::shelf ? 120 : 150;
    // The strip's full width, never less than the view's. A shelf of 5 has 14 + 5 * 130 - 10 =
    // 654.
    auto content = isSideways ? std::max(2 * inset + groups * (column + spacing) - spacing, width) : width;
    auto add = [&](std::size_t item, CGRect frame) {
      // Mirrored within the content, not the view: in a strip 654 wide, a frame from 7 to 127
      // moves to 527.
      if (isRightToLeft_) frame.origin.x = content - frame.maxX();
      // The sideways offset decides only what is in sight. The frame kept for comparison stays in
      // the strip's own coordinates, as the cell's does.
      auto seen = frame.offsetBy(-offset, 0);
      if (seen.insetBy(rounding, rounding).intersects(bounds)) expected[IndexPath(item, index)] = frame;
      if (seen.insetBy(-rounding, -rounding).intersects(bounds)) allowed_.insert(IndexPath(item, index));
    };
    y += headerHeight + inset;
    double box = width - 2 * inset, highest[3]{};  // of sure answers, of doubtful ones, of estimates
    for (std::size_t group = 0; group < groups; group++) {
      double length = 0, across = 0;
      // The best-known item decides for its group: one sure answer makes a whole column count as
      // sure, even if the rest are estimates.
      int certainty = 2;
      for (auto i = group * perGroup; i < std::min((group + 1) * perGroup, items.size()); i++) {
        certainty = std::min(certainty, model_->sure.contains(items[i])      ? 0
                                        : model_->answers.contains(items[i]) ? 1
                                                                             : 2);
        auto place = i - group * perGroup;
        if (kind == Kind::grid) {
          // At width 300 the box is 286 and each half 138, so the second item starts at 7 + 148 =
          // 155.
          auto half = (box - spacing) / 2;
          add(i, {inset + place * (half + spacing), y, half, height(i)});
          // A grid row is as tall as its taller item.
          length = std::max(length, height(i));
        } else if (isSideways) {
          if (place > 0) across += spacing;
          add(i, {inset + group * (column + spacing), y + across, column, height(i)});
          across += height(i);
        } else {
          add(i, {inset, y, box, height(i)});
          length = height(i);
        }
      }
      if (isSideways) {
        // Columns stand side by side, so only the tallest of each certainty counts and y stays at
        // the top of the strip.
        highest[certainty] = std::max(highest[certainty], across);
      } else {
        y += length + spacing;
      }
    }
    // Takes back the gap added after the last group. An empty section never added one and is just
    // header and insets, 34 in all.
    if (!items.empty() && !isSideways) y -= spacing;
    // Sure columns outrank doubtful ones, and those outrank estimates, whatever their height: a
    // sure column of 90 beside an estimated one of 170 gives a strip of 90.
    auto strip = highest[0] > 0 ? highest[0] : highest[1] > 0 ? highest[1] : highest[2];
    // Estimates may stick out of a strip that has measured others; they don't bring it into sight.
    if (isSideways && !CGRect(0, y, width, strip).insetBy(rounding, rounding).intersects(bounds))
      std::erase_if(expected, [&](auto& item) { return item.first.section() == NSInteger(index); });
    return y + strip + inset;
  }

  // New data: some items and sections leave, some come, some move, some are reloaded.
  void change() {
    auto change = [this] {
      // A full copy, taken before anything changes, because updateFrom() maps old places to new
      // ones.
      auto old = model_->sections;
      auto& sections = model_->sections;
      for (int i = below(4); i > 0 && !sections.empty(); i--) {
        // Each round swaps one item for a new one, perhaps shuffles the section, then hands its
        // last item to the end of another section.
        auto& items = sections[below(sections.size())].items;
        if (!items.empty()) items.erase(items.begin() + below(items.size()));
        items.insert(items.begin() + below(items.size() + 1), lastId_++);
        if (below(3) == 0) std::ranges::shuffle(items, random_);
        auto& others = sections[below(sections.size())].items;
        if (items.empty() || &items == &others) continue;
        others.push_back(items.back());
        items.pop_back();
      }
      // Only above four, so the page never runs out of sections.
      if (below(3) == 0 && sections.size() > 4) sections.erase(sections.begin() + below(sections.size()));
      if (below(3) == 0) {
        const auto added = newSection();  // first, whatever the compiler: the same pages everywhere
        sections.insert(sections.begin() + below(sections.size() + 1), added);
      }
      if (below(4) == 0) std::ranges::shuffle(sections, random_);
      return updateFrom(old);
    };
    view_->performUpdate(change, [] {});
  }

  // Runs after the model has changed. It describes the change to the view and, in the same pass,
  // drops whatever the model knows that the change has made doubtful.
  UICollectionViewUpdate updateFrom(const std::vector<Section>& old) {
    std::map<int, IndexPath> places;
    std::map<int, NSInteger> sections;
    auto& now = model_->sections;
    for (std::size_t i = 0; i < now.size(); i++) {
      sections[now[i].id] = i;
      for (std::size_t item = 0; item < now[i].items.size(); item++) places[now[i].items[item]] = IndexPath(item, i);
    }
    UICollectionViewUpdate update;
    // Stays set across later updates until check() has let the run loop finish the fade.
    isFading_ |= update.animated = below(3) == 0;
    for (std::size_t i = 0; i < old.size(); i++)
      for (std::size_t item = 0; item < old[i].items.size(); item++) {
        auto id = old[i].items[item];
        if (!places.contains(id)) model_->answers.erase(id);
        // Compared by section id, not index: an item that travels with its whole section, or is
        // shuffled inside it, keeps its sure answer. In another section it may get another width,
        // so its answer becomes doubtful.
        bool hasMoved = places.contains(id) && now[places[id].section()].id != old[i].id;
        if (hasMoved || !places.contains(id)) model_->sure.erase(id);
        if (below(20) != 0) continue;
        model_->sure.erase(id);
        // Reloads are named by their old path, like the arguments of both mappings below.
        update.reloaded.insert(IndexPath(item, i));
        model_->growth[id] = below(50);
      }
    // Both mappings capture copies, because the update outlives this function's locals. An empty
    // result means the section or item is gone.
    update.newSection = [old, sections](NSInteger section) -> std::optional<NSInteger> {
      auto found = sections.find(old[section].id);
      return found == sections.end() ? std::nullopt : std::optional(found->second);
    };
    update.newIndexPath = [old, places](const IndexPath& path) -> std::optional<IndexPath> {
      auto found = places.find(old[path.section()].items[path.item()]);
      return found == places.end() ? std::nullopt : std::optional(found->second);
    };
    return update;
  }

  void resize(CGSize size) {
    // Another width makes every answer doubtful but does not erase it; a change of height alone
    // leaves them sure.
    if (size.width != view_->bounds().width()) model_->sure.clear();
    view_->setFrame({{}, size});
  }

  void grow() {
    std::set<int> shown;
    for (auto& path : view_->indexPathsForVisibleItems()) shown.insert(model_->itemAt(path));
    // Visible items are left out, since check() would find their cells at the wrong height with
    // nobody having told the view.
    for (int i = 0; i < 10; i++)  // what is out of sight changes without a word
      if (auto item = below(lastId_); !shown.contains(item)) model_->growth[item] = below(50);
    auto cells = view_->visibleCells();
    if (cells.empty()) return;
    auto cell = as<ModelCell>(cells[below(cells.size())]);
    model_->growth[cell->item] = below(50);
    // The visible cell has to announce its change itself; that is what gets it measured again.
    cell->invalidateIntrinsicContentSize();
  }

  void scrollSideways(int section) {
    const auto items = view_->numberOfItems(section);
    if (items == 0) return;
    const auto position = UICollectionView::ScrollPosition(below(3));
    view_->scrollToItem(IndexPath(below(items), section), position, false);
  }

  std::mt19937 random_;
  bool isRightToLeft_ = false, isFading_ = false;
  int lastId_ = 1;
  std::size_t mostShown_ = 0;
  std::set<IndexPath> allowed_{};  // those that only touch an edge may count either way
  // Declared before view_, whose layout reads the sections through this page each time it asks for
  // a description.
  Ref<Model> model_ = make<Model>();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 500, 700));
  Ref<UICollectionView> view_ = make<UICollectionView>(
      CGRect(0, 0, 300, 500), make<UICollectionViewCompositionalLayout>(
                                  [this](NSInteger i, auto&) { return describe(model_->sections[i].kind); }));
};

TEST(UICollectionViewRandomTest, agreesWithAPlainModel) {
  for (unsigned seed = 0; seed < 20; seed++) {
    RandomPage page(seed);
    page.check();
    for (int step = 0; step < 200; step++) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
      page.step();
      page.check();
      // Stops at the first failing step, since later ones would only report its consequences. The
      // trace names the seed and step to repeat.
      if (testing::Test::HasFailure()) return;
    }
  }
  resetUIKit();
}

}

}
