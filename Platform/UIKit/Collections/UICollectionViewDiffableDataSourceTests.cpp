/*
 * Drives a diffable data source through a collection view with a compositional layout, and checks
 * that applying a snapshot shows the right rows and keeps what it can: cells, selection, offsets
 * and heights. The fixture keeps logs: provided gets each item a row is asked for, seenSections
 * each section that is described, and Receiver's ended each item whose cell has gone. Tests clear
 * a log, apply a snapshot and compare. Two tests make random changes from fixed seeds, so that a
 * run can be repeated.
 */
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <random>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Source = UICollectionViewDiffableDataSource<std::string, int>;
using Dimension = NSCollectionLayoutDimension;

class Row : public UICollectionViewCell {
 public:
  int item = 0;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    auto preferred = attributes;
    // Rows differ in height and mostly miss the estimate of 44, so positions are right only if
    // measured heights are used. Item 10 gets 43; the remainder of a negative item is negative, so
    // -3 gets 37.
    preferred.frame.size.height = 40 + item % 7;
    return preferred;
  }
};

// Its callbacks run in the middle of the view's own work, which lets tests apply snapshots at
// awkward moments.
class Receiver : public Object, public UICollectionViewDelegate {
 public:
  std::vector<int> ended{};
  std::function<void()> onDisplay{}, onScroll{};
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath&) override {
    if (onDisplay) onDisplay();
  }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath&) override {
    ended.push_back(as<Row>(cell)->item);
  }
  void scrollViewDidScroll(UIScrollView&) override {
    if (onScroll) onScroll();
  }
};

class DiffableDataSourceTest : public testing::Test {
 protected:
  DiffableDataSourceTest() {
    resetUIKit();
    window->setHidden(false);
    view->registerCell<Row>("row");
    view->setDelegate(receiver);
    source = make<Source>(view, [this](UICollectionView& view, const IndexPath& path, int item) {
      provided.push_back(item);
      // By the time a row is asked for, the source must already answer from the snapshot being
      // shown.
      EXPECT_EQ(source->itemIdentifier(path), item);
      auto row = as<Row>(view.dequeueReusableCell("row", path));
      row->item = item;
      return row;
    });
    // The view goes into the window last, because its layout calls describe, which needs source to
    // be set.
    window->addSubview(view);
  }
  ~DiffableDataSourceTest() override {
    window->setHidden(true);
    resetUIKit();
  }

  // The section "shelf" scrolls sideways.
  NSCollectionLayoutSection describe(NSInteger section) {
    // The name is looked up in the source's current snapshot, so that must be the new one before
    // the layout is prepared.
    seenSections.push_back(source->snapshot().sectionIdentifier(section));
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(44)};
    NSCollectionLayoutSection description(row);
    if (seenSections.back() == "shelf")
      description.orthogonalScrollingBehavior =
          NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    return description;
  }
  static Source::Snapshot snapshot(const std::vector<std::pair<std::string, std::vector<int>>>& sections) {
    Source::Snapshot snapshot;
    for (auto& [section, items] : sections) {
      snapshot.appendSections({section});
      // Without a section named, the items go to the one appended last.
      snapshot.appendItems(items);
    }
    return snapshot;
  }
  void apply(const Source::Snapshot& snapshot) { source->apply(snapshot, false); }
  std::vector<int> shown() const {
    std::vector<int> items;
    for (auto& cell : view->visibleCells()) items.push_back(as<Row>(cell)->item);
    return items;
  }
  // Null if the item isn't in the snapshot or has no cell at the moment.
  Ref<UICollectionViewCell> cell(int item) const {
    auto path = source->indexPath(item);
    return path ? view->cellForItem(*path) : nullptr;
  }

  std::vector<int> provided{};
  std::vector<std::string> seenSections{};
  Ref<Receiver> receiver = make<Receiver>();
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 300, 400));
  Ref<UICollectionView> view = make<UICollectionView>(
      window->bounds(), make<UICollectionViewCompositionalLayout>(
                            [this](NSInteger section, auto&) { return std::optional(describe(section)); }));
  Ref<Source> source{};
};

TEST_F(DiffableDataSourceTest, whatStaysKeepsItsCellSelectionAndPosition) {
  apply(snapshot({{"shelf", {1, 2, 3, 4}}, {"list", {10, 11, 12, 13}}}));
  // Index paths are written item first: this is item 2 of section 0. Each shelf row is as wide as
  // the view, 300, so the shelf scrolls to 600.
  view->scrollToItem({2, 0}, UICollectionView::ScrollPosition::left, false);
  view->selectItem({1, 1}, false, UICollectionView::ScrollPosition::none);
  window->layoutIfNeeded();
  auto third = cell(3), eleventh = cell(11), thirteenth = cell(13);
  ASSERT_TRUE(third && eleventh && thirteenth);
  provided.clear();
  seenSections.clear();
  receiver->ended.clear();

  apply(snapshot({{"news", {20}}, {"list", {13, 21, 11}}, {"shelf", {1, 2, 3, 4}}}));
  // The shelf holds the same items but is described again, as its neighbours are others now.
  EXPECT_THAT(seenSections, ElementsAre("news", "list", "shelf"));
  EXPECT_EQ(view->numberOfSections(), 3);
  // Only the new items need rows. The rest keep their cells, though 13 and 11 change places and
  // the shelf goes from section 0 to section 2.
  EXPECT_THAT(provided, ElementsAre(20, 21));
  EXPECT_THAT(shown(), ElementsAre(20, 13, 21, 11, 3));
  EXPECT_THAT(receiver->ended, testing::UnorderedElementsAre(10, 12));
  EXPECT_EQ(cell(3), third);
  EXPECT_EQ(cell(11), eleventh);
  EXPECT_EQ(cell(13), thirteenth);
  // The selection follows item 11 from place 1 to place 2 of its section.
  EXPECT_THAT(view->indexPathsForSelectedItems(), ElementsAre(IndexPath(2, 1)));
  EXPECT_EQ(as<UICollectionViewCompositionalLayout>(view->collectionViewLayout())->orthogonalScrollingOffset(2).x, 600);

  auto again = source->snapshot();
  // There is no item 99, and asking to reload it must do no harm.
  again.reloadItems({11, 99});
  provided.clear();
  apply(again);
  EXPECT_THAT(provided, ElementsAre(11));
  EXPECT_TRUE(cell(11)->isSelected());
  EXPECT_THAT(source->snapshot().itemIdentifiers("list"), ElementsAre(13, 21, 11));
}

TEST_F(DiffableDataSourceTest, animatedChangesFadeAndCompleteLater) {
  apply(snapshot({{"list", {1, 2, 3}}}));
  auto first = cell(1), last = cell(3);
  bool isComplete = false;
  source->apply(snapshot({{"list", {3, 4, 1}}}), true, [&] { isComplete = true; });
  // The new order holds at once. The cell of item 2 is reported as ended only when the animation
  // is over, together with the completion.
  EXPECT_THAT(shown(), ElementsAre(3, 4, 1));
  EXPECT_EQ(cell(3), last);
  EXPECT_FALSE(isComplete);
  EXPECT_THAT(receiver->ended, IsEmpty());
  RunLoop::main().run(0.4);
  EXPECT_TRUE(isComplete);
  EXPECT_THAT(receiver->ended, ElementsAre(2));

  // An animated change completes at once when animations are off, whether the view is in a window
  // or not.
  for (bool isInWindow : {true, false}) {
    isComplete = false;
    if (!isInWindow) view->removeFromSuperview();
    UIView::performWithoutAnimation([&] {
      source->apply(snapshot({{"list", {isInWindow ? 5 : 6}}}), true, [&] { isComplete = true; });
    });
    EXPECT_TRUE(isComplete);
    EXPECT_EQ(view->numberOfItems(0), 1);
  }
  view = nullptr;
  // The view left its window above and is now let go here too. The flag is still true from the
  // loop, so setting it to false shows that the completion runs even so.
  source->apply(snapshot({}), true, [&] { isComplete = false; });
  EXPECT_FALSE(isComplete);
}

TEST_F(DiffableDataSourceTest, snapshotsFromCallbacksWaitForTheirTurn) {
  std::vector<int> many(200);
  for (int i = 0; i < 200; i++) many[i] = i;
  apply(snapshot({{"list", many}}));
  int left = 3;
  // Each of the first three calls puts another item in front: 1002, then 1001, then 1000. The
  // counter ends the chain, since every applied snapshot can display further cells and so call
  // this again.
  receiver->onDisplay = [&] {
    if (left-- <= 0) return;
    auto next = snapshot({{"list", {1000 + left}}});
    next.appendItems(source->snapshot().itemIdentifiers());
    source->apply(next, left % 2);
  };
  // Scrolling brings new cells on screen, which sets off the callback.
  view->setContentOffset({0, 3000});
  window->layoutIfNeeded();
  EXPECT_THAT(source->snapshot().itemIdentifiers().front(), 1000);

  receiver->onScroll = [&] {
    receiver->onScroll = {};
    many.erase(many.begin() + 50, many.end());
    source->apply(snapshot({{"list", many}}));
  };
  view->setContentOffset({0, 3100});
  RunLoop::main().run(1);
  // Fifty rows of at most 46 points make 2300, so in a view 400 high the offset can be 1900 at
  // most. It has to come back from 3100, and the last row, 49, is then in sight.
  EXPECT_LE(view->contentOffset().y, view->contentSize().height - 400);
  EXPECT_EQ(shown().back(), 49);
}

TEST_F(DiffableDataSourceTest, additionsFromOnePassDontUndoEachOther) {
  apply(snapshot({{"list", {1, 2, 3}}}));
  int asked = 0;
  receiver->onDisplay = [&] {
    if (++asked > 3) return;
    // All three snapshots are built while the source still says 1, 2, 3. The first reverses the
    // list and adds 4, the second adds a section with 20, and the third adds 30 and reloads 2.
    // Applied as they stand, each would take back the one before.
    auto next = asked == 1 ? snapshot({{"list", {4, 3, 2, 1}}}) : source->snapshot();
    if (asked == 2) next.appendSections({"other"});
    if (asked > 1) next.appendItems({10 * asked});
    if (asked == 3) next.reloadItems({2});
    source->apply(next, false);
    EXPECT_THAT(source->snapshot().itemIdentifiers(), ElementsAre(1, 2, 3));
  };
  provided.clear();
  view->reloadData();
  window->layoutIfNeeded();
  // What counts is the change that each snapshot makes to the one it was built from, so the new
  // order and all the additions are there in the end.
  EXPECT_THAT(source->snapshot().itemIdentifiers("list"), ElementsAre(4, 3, 2, 1, 30));
  EXPECT_THAT(source->snapshot().itemIdentifiers("other"), ElementsAre(20));
  // The first three come from reloadData. Then 4 is new, 2 is reloaded, and 30 and 20 are added; 1
  // and 3 keep their cells.
  EXPECT_THAT(provided, ElementsAre(1, 2, 3, 4, 2, 30, 20));
}

TEST_F(DiffableDataSourceTest, whatHangsOnAnItemGoesWithIt) {
  class Badge : public UICollectionReusableView {
   public:
    int item = 0;
  };
  // The path must be valid in the current snapshot, because the identifier is read without a
  // check.
  UICollectionView::SupplementaryRegistration<Badge> badges(
      "badge", [&](Badge& badge, auto&, const IndexPath& path) { badge.item = *source->itemIdentifier(path); });
  source->setSupplementaryViewProvider(
      [&](auto& view, auto&, auto& path) { return view.dequeueConfiguredReusableSupplementary(badges, path); });
  view->setCollectionViewLayout(make<UICollectionViewCompositionalLayout>([](auto, auto&) {
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(44)};
    row.supplementaryItems = {
        {.layoutSize = {Dimension::absolute(20), Dimension::absolute(20)}, .elementKind = "badge"}};
    return NSCollectionLayoutSection(row);
  }));
  // The steps insert in front, remove and reorder, and replace everything, so a badge left at its
  // old index path would show the wrong item.
  for (auto& items : std::vector<std::vector<int>>{{1, 2}, {3, 1, 2}, {2, 3}, {4}}) {
    apply(snapshot({{"list", items}}));
    for (std::size_t i = 0; i < items.size(); i++)
      EXPECT_EQ(as<Badge>(view->supplementaryView("badge", IndexPath(i, 0)))->item, items[i]);
  }
}

TEST_F(DiffableDataSourceTest, closedParentsHideTheirRows) {
  apply(snapshot({{"library", {}}, {"stations", {50}}}));
  Source::SectionSnapshot outline;
  outline.append({1, 2});
  outline.append({10, 11, 50}, 1);  // 50 belongs to the stations
  outline.expand({1});
  source->apply(outline, "library", false);
  EXPECT_THAT(shown(), ElementsAre(1, 10, 11, 2, 50));
  // Item 1 has children and is open. Place 3 is item 2, which has none and so is neither open nor
  // closed.
  EXPECT_EQ(source->isExpanded({0, 0}), true);
  EXPECT_EQ(source->isExpanded({3, 0}), std::nullopt);
  // Place 2 is item 11, a child of 1, which is about to be hidden.
  view->selectItem({2, 0}, false, UICollectionView::ScrollPosition::none);

  source->setExpanded({0, 0}, false);
  RunLoop::main().run(1);
  EXPECT_THAT(shown(), ElementsAre(1, 2, 50));
  // The snapshot goes on listing the hidden rows, but index paths count only what is shown. With 1
  // and 2 left in the section, place 2 is past its end.
  EXPECT_THAT(source->snapshot().itemIdentifiers("library"), ElementsAre(1, 10, 11, 2));
  EXPECT_EQ(source->indexPath(11), std::nullopt);
  EXPECT_EQ(source->itemIdentifier({2, 0}), std::nullopt);
  EXPECT_THAT(view->indexPathsForSelectedItems(), IsEmpty());

  source->setExpanded({0, 0}, true);
  RunLoop::main().run(1);
  // The selection is remembered by item while the row is hidden, and returns with it.
  EXPECT_THAT(view->indexPathsForSelectedItems(), ElementsAre(IndexPath(2, 0)));
  EXPECT_TRUE(cell(11)->isSelected());
}

TEST_F(DiffableDataSourceTest, movedRowsReportTheNewOrder) {
  std::vector<std::string> log;
  auto note = [&](const std::string& what) {
    // The name is copied into the handler, because the parameter is gone by the time the handler
    // runs.
    return [&log, what](const Source::Transaction& transaction) {
      auto& moved = transaction.sectionTransactions.at(0);
      // Qualified because the fixture's own describe would be found first.
      log.push_back(what + moved.sectionIdentifier + CorvinaKit::describe(moved.finalSnapshot.items()));
      EXPECT_EQ(moved.difference.size(), 3);
    };
  };
  source->setReorderingHandlers({[](int item) { return item != 4; }, note("will "), note("did ")});
  apply(snapshot({{"list", {1, 2, 3, 4}}, {"other", {5, 6}}}));
  auto first = cell(1);
  auto drag = [&](IndexPath from, IndexPath to) {
    // The target is looked up before the move begins, while the rows still lie where they were.
    auto target = view->layoutAttributesForItem(to)->frame;
    if (!view->beginMove(from)) return false;
    view->continueMove({target.midX(), target.midY()});
    view->endMove();
    RunLoop::main().run(1);
    return true;
  };
  // The handler refuses item 4, so the move doesn't even begin.
  EXPECT_FALSE(drag({3, 0}, {0, 0}));
  // The move begins but is aimed at the other section. No handler is called, and the next drag
  // still finds item 1 at the start.
  EXPECT_TRUE(drag({0, 0}, {1, 1}));
  EXPECT_THAT(log, IsEmpty());
  EXPECT_TRUE(drag({0, 0}, {2, 0}));
  EXPECT_THAT(log, ElementsAre("will list[2, 3, 1, 4]", "did list[2, 3, 1, 4]"));
  EXPECT_THAT(shown(), ElementsAre(2, 3, 1, 4, 5, 6));
  // The dragged row keeps its cell through the new order.
  EXPECT_EQ(cell(1), first);
}

// Only what has changed is described anew, with its neighbours, on whom its looks may depend. The page is the same as
// if everything had been.
TEST_F(DiffableDataSourceTest, whatSnapshotsShareIsLeftAlone) {
  auto layout = make<UICollectionViewCompositionalLayout>([this](NSInteger section, auto&) {
    auto sections = source->snapshot().sectionIdentifiers();
    auto description = describe(section);
    // The length of the neighbours' names goes into the insets: a section after "shelf" gets 5
    // points on top. A neighbour that changes unnoticed would therefore leave wrong frames behind.
    if (section > 0) description.contentInsets.top = sections[section - 1].size();
    if (section + 1 < NSInteger(sections.size())) description.contentInsets.bottom = sections[section + 1].size();
    return std::optional(description);
  });
  view->setCollectionViewLayout(layout);
  // The rectangle is large enough to hold every element, on screen or not.
  auto everything = [&] { return layout->layoutAttributesForElements({-1e6, -1e6, 1e7, 1e7}); };
  std::mt19937 random(6);
  auto below = [&](std::size_t limit) { return int(random() % limit); };
  int last = 0;
  auto newGroup = [&] {
    // The number makes each name unique, as every group takes at least one item and so moves last
    // on. The letters in front vary the length.
    Source::Snapshot::Group group{std::string(1 + below(30), 'a') + std::to_string(last), {}};
    for (int i = below(12); i >= 0; i--) group.items.push_back(last++);
    return group;
  };
  Source::Snapshot::Groups groups{{{"shelf", {-1, -2, -3}}}};
  for (int i = 0; i < 20; i++) groups.push_back(newGroup());
  apply(Source::Snapshot().with(groups));
  for (int round = 0; round < 300; round++) {
    seenSections.clear();
    std::size_t changes = 1 + below(3);
    for (std::size_t i = 0; i < changes; i++) {
      auto at = below(groups.size());
      // With ten groups or fewer only insertion is left, so the list never runs empty.
      switch (groups.size() > 10 ? below(4) : 0) {
        case 0:
          groups.insert(groups.begin() + at, newGroup());
          break;
        case 1:
          groups.erase(groups.begin() + at);
          break;
        case 2:
          // Brings the group at this place to the front and moves those before it back by one.
          std::rotate(groups.begin(), groups.begin() + at, groups.begin() + at + 1);
          break;
        default:
          groups[at].edit().items.insert(groups[at]->items.begin(), last++);
      }
    }
    auto next = source->snapshot().with(groups);
    auto reloaded = next.itemIdentifiers()[below(next.itemIdentifiers().size())];
    if (below(3) == 0) next.reloadItems({reloaded});
    source->apply(next, below(2));
    // Moving a section to the front costs most: the section itself, the former first one and the
    // two it stood between are described again.
    EXPECT_LE(seenSections.size(), 4 * changes + 3);  // three for what is reloaded
    EXPECT_EQ(source->snapshot().sectionIdentifiers(), next.sectionIdentifiers());
    if (below(3) == 0) view->setContentOffset({0, double(below(int(view->contentSize().height)))});
    window->layoutIfNeeded();
    auto before = everything();
    // Everything is now described and resolved from the start, which must give the very frames
    // that the partial update had.
    layout->invalidateLayout();
    window->layoutIfNeeded();
    ASSERT_EQ(everything(), before) << round;
  }
}

TEST_F(DiffableDataSourceTest, randomSnapshotsShowWhatTheySay) {
  std::mt19937 random(5);
  auto below = [&](int limit) { return int(random() % limit); };
  std::vector<int> items(60);
  for (int i = 0; i < 60; i++) items[i] = i;
  for (int round = 0; round < 600; round++) {
    // Mixes only a random part at the start, so that some rounds change much and others little.
    std::shuffle(items.begin(), items.begin() + below(60), random);
    std::vector<std::pair<std::string, std::vector<int>>> sections{{"a", {}}, {"b", {}}, {"c", {}}};
    std::rotate(sections.begin(), sections.begin() + below(3), sections.end());
    auto count = 20 + below(40);
    // Splits the items into three runs of nearly the same length: 20 items become 7, 7 and 6. With
    // 20 to 59 of the 60 in use, items come and go between rounds.
    for (int i = 0; i < count; i++) sections[i * 3 / count].second.push_back(items[i]);
    auto next = snapshot(sections);
    std::map<int, Ref<UICollectionViewCell>> before;
    for (auto& cell : view->visibleCells()) before[as<Row>(cell)->item] = cell;
    if (below(4) == 0) view->setContentOffset({0, double(below(800))});
    source->apply(next, below(2));
    // Waits up to 0.4 seconds in some rounds and not at all in others, so the next snapshot often
    // meets animations that are still running.
    if (below(3) == 0) RunLoop::main().run(0.1 * below(5));

    std::vector<int> expected;
    for (auto& path : view->indexPathsForVisibleItems()) expected.push_back(next.item({path.section(), path.item()}));
    EXPECT_FALSE(expected.empty());
    EXPECT_EQ(shown(), expected);
    // An item that was on screen either has no cell now or has the same one as before.
    for (auto& [item, old] : before) EXPECT_TRUE(!cell(item) || cell(item) == old) << item;
  }
  RunLoop::main().run(1);
  std::size_t rows = 0;
  // Once the animations are over, a row that had left but was never taken away would be counted
  // here and make the sum too high.
  for (auto& subview : view->subviews()) rows += as<Row>(subview) && !subview->isHidden();
  EXPECT_EQ(rows, shown().size());
}
}

}
