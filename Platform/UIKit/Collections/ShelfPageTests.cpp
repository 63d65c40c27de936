// A page as listeners see it: a shelf, a grid and a list under a header that is pinned. The pictures are for eyes.
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Dimension = NSCollectionLayoutDimension;

// Zero lines means no limit, so a long text wraps and makes its cell higher.
Ref<UILabel> label(UIFontTextStyle style, Ref<UIColor> color) {
  auto label = make<UILabel>();
  label->setFont(UIFont::preferredFont(style, UITraitCollection::current()));
  label->setTextColor(std::move(color));
  label->setNumberOfLines(0);
  return label;
}

// Pins the views below one another and to both sides of the container. The chain runs from its top
// to its bottom, so the heights of the views decide the height of the container. The spacing goes
// between views, not above the first.
void stack(UIView& in, const std::vector<Ref<UIView>>& views, CGFloat spacing) {
  auto above = in.topAnchor();
  for (auto& view : views) {
    // Otherwise the view's frame would be turned into constraints that compete with those below.
    view->setTranslatesAutoresizingMaskIntoConstraints(false);
    in.addSubview(view);
    NSLayoutConstraint::activate({view->leadingAnchor().constraintEqualTo(in.leadingAnchor()),
                                  view->trailingAnchor().constraintEqualTo(in.trailingAnchor()),
                                  view->topAnchor().constraintEqualTo(above, view == views.front() ? 0 : spacing)});
    above = view->bottomAnchor();
  }
  // Closes the chain; without it nothing would tie the container's height to its content.
  NSLayoutConstraint::activate({above.constraintEqualTo(in.bottomAnchor())});
}

class ShowCell : public UICollectionViewCell {  // sized by its constraints
 public:
  using UICollectionViewCell::init;
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    artwork->setCornerRadius(10, CGCornerCurve::continuous);
    stack(*contentView(), {artwork, title, author}, 4);
    // A plain view has no height of its own, so the square shape comes from this constraint. The
    // cell's height thus follows from its width and the two labels.
    artwork->heightAnchor().constraintEqualTo(artwork->widthAnchor())->setActive(true);
  }
  // Created with the object, so these views exist by the time init adds them.
  Ref<UIView> artwork = make<UIView>();
  Ref<UILabel> title = label(UIFontTextStyle::subheadline, UIColor::label()),
               author = label(UIFontTextStyle::footnote, UIColor::secondaryLabel());
};

class RowCell : public UICollectionViewCell {  // finds the page margins by itself, as rows of lists do
 public:
  using UICollectionViewCell::init;
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    // Both the cell and its content view have to pass the margins on; if either did not, the guide
    // used below would not reflect those of the collection view.
    setPreservesSuperviewLayoutMargins(true);
    contentView()->setPreservesSuperviewLayoutMargins(true);
    title->setTranslatesAutoresizingMaskIntoConstraints(false);
    contentView()->addSubview(title);
    auto margins = contentView()->layoutMarginsGuide();
    NSLayoutConstraint::activate({title->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                  title->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
                                  title->topAnchor().constraintEqualTo(margins->topAnchor()),
                                  title->bottomAnchor().constraintEqualTo(margins->bottomAnchor())});
  }
  Ref<UILabel> title = label(UIFontTextStyle::body, UIColor::label());
};

class Header : public UICollectionReusableView {
 public:
  using UICollectionReusableView::init;
  void init(CGRect frame) override {
    UICollectionReusableView::init(frame);
    setBackgroundColor(UIColor::systemBackground());
    // Replaces the font that label() chose; the color stays.
    title->setFont(UIListContentConfiguration::extraProminentInsetGroupedHeader().textProperties.font);
    stack(*this, {title}, 0);
  }
  Ref<UILabel> title = label(UIFontTextStyle::title2, UIColor::label());
};

// Supplies two sections of five shows and a list of twenty rows. The index path's section chooses
// the cell type, and must agree with describe(), which lays out section 2 as a list.
class ShelfPage : public Object, public UICollectionViewDataSource {
 public:
  NSInteger numberOfSections(UICollectionView&) override { return 3; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return section == 2 ? 20 : 5; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    int item = path.item();
    if (path.section() == 2) return view.dequeueConfiguredReusableCell(rows_, path, item);
    return view.dequeueConfiguredReusableCell(shows_, path, item);
  }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string&,
                                                            const IndexPath& path) override {
    return view.dequeueConfiguredReusableSupplementary(headers_, path);
  }

 private:
  // The registrations are members, so each dequeue goes through the same one and cells can be
  // reused. As a reused cell still shows its former item, the handlers set all that depends on the
  // item.
  UICollectionView::CellRegistration<RowCell, int> rows_{[](RowCell& cell, const IndexPath&, int item) {
    cell.title->setText(item % 3 ? "Episode " + std::to_string(item) : "A Much Longer Story About Lighthouses and Fog");
    cell.setBackgroundConfiguration(UIBackgroundConfiguration::listPlainCell());
  }};
  UICollectionView::CellRegistration<ShowCell, int> shows_{[](ShowCell& cell, const IndexPath& path, int item) {
    static const std::vector<std::string> titles{"The Long Way Home", "Salt", "Every Second Tuesday of the Month",
                                                 "Night Ferry", "Small Rooms"};
    // The hue stays below 1: the last show of section 1 gets 4 * 0.17 + 0.3 = 0.98.
    cell.artwork->setBackgroundColor(UIColor::hsb(item * 0.17 + path.section() * 0.3, 0.5, 0.8, 1));
    cell.title->setText(titles[item % titles.size()]);
    cell.author->setText(item % 2 ? "Ada Winter" : "Harbour Stories");
  }};
  UICollectionView::SupplementaryRegistration<Header> headers_{
      UICollectionElementKindSectionHeader, [](Header& header, const std::string&, const IndexPath& path) {
        header.title->setText(
            std::vector<std::string>{"New and Noteworthy", "Because You Listened", "Episodes"}.at(path.section()));
      }};
};

// The height is just an estimate; the header's constraints give the real one.
NSCollectionLayoutBoundarySupplementaryItem header(bool isPinned) {
  return {.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(30)},
          .elementKind = UICollectionElementKindSectionHeader,
          .pinToVisibleBounds = isPinned};
}

// Describes section 0 as a shelf that scrolls sideways, section 1 as a grid of two columns with a
// pinned header, and section 2 as a plain list. The first two take their side margins from the
// layout margins.
NSCollectionLayoutSection describe(NSInteger index, const NSCollectionLayoutEnvironment& environment) {
  using List = UICollectionLayoutListConfiguration;
  if (index == 2) {
    auto list = NSCollectionLayoutSection::list(List(List::Appearance::plain), environment);
    list.boundarySupplementaryItems = {header(false)};
    // Rows find the margins by themselves, but this header is pinned to its own edges, so it needs
    // an inset of 16 to line up with them.
    list.boundarySupplementaryItems[0].contentInsets = {0, 16, 0, 16};
    return list;
  }
  NSCollectionLayoutItem show;
  show.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(200)};
  auto group = show;
  // Two cards take 0.84 of the width, which leaves room for part of a third to peek in.
  if (index == 0) group.layoutSize.width = Dimension::fractionalWidth(0.42);
  // The group shares the width between two shows, with the spacing set below between them.
  if (index == 1) group = NSCollectionLayoutGroup::horizontal(show.layoutSize, show, 2);
  group.interItemSpacing = 12;
  NSCollectionLayoutSection section(group);
  section.interGroupSpacing = 12;
  section.contentInsetsReference = UIContentInsetsReference::layoutMargins;
  section.contentInsets = {4, 0, 20, 0};
  section.boundarySupplementaryItems = {header(index == 1)};
  if (index == 0)
    section.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  return section;
}

// Paints the page at its top and scrolled down, once for each appearance, and checks both times
// that no text is cut off.
TEST(ShelfPageTest, showsShelvesInEveryAppearance) {
  resetUIKit();
  for (auto& [name, traits] : appearancesToPaint()) {
    auto window = make<UIWindow>();
    window->setBackgroundColor(UIColor::systemBackground());
    window->makeKeyAndVisible();
    window->resize({390, 844}, traits);
    auto page = make<ShelfPage>();
    auto view = make<UICollectionView>(window->bounds(), make<UICollectionViewCompositionalLayout>(describe));
    view->setDirectionalLayoutMargins({0, 16, 0, 16});
    view->setDataSource(page);
    window->addSubview(view);
    auto paint = [&](const std::string& part) {
      // Layout has to catch up with the latest changes before texts are checked and the picture is
      // painted.
      RunLoop::main().turn();
      EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
      Painting("shelf page " + name + part, window->bounds().size, [&](CGContext& context) { window->paint(context); });
    };
    paint("");
    view->setContentOffset({0, 480});
    // Lets the cells at the new offset appear before one of them is selected.
    RunLoop::main().turn();
    // Item 1 of section 2, a row of the list. No scroll position is asked for, so the selection
    // leaves the offset alone.
    view->selectItem({1, 2}, false, UICollectionView::ScrollPosition::none);
    paint(" scrolled");
    // Takes this window away before the next appearance puts up its own.
    window->setHidden(true);
  }
  resetUIKit();
}

// Drives the shelf by wheel and trackpad, then changes the window's width and safe area. After
// each movement it must rest with a whole card at the margin.
TEST(ShelfPageTest, aShelfRestsWithAWholeItemInFront) {
  resetUIKit();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  // Running the loop for a while, not for a single turn, gives animations time to end before
  // anything is measured.
  const auto show = [&](CGFloat width) {
    window->resize({width, 844}, window->traitCollection());
    RunLoop::main().run(1);
  };
  const auto page = make<ShelfPage>();
  const auto layout = make<UICollectionViewCompositionalLayout>(describe);
  const auto view = make<UICollectionView>(window->bounds(), layout);
  view->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  view->setDirectionalLayoutMargins({0, 16, 0, 16});
  view->setDataSource(page);
  window->addSubview(view);
  // How far item 1 is from the margin of 16; zero means it rests there. The item has to be on
  // screen, as its cell is used without a check.
  const auto front = [&] { return view->cellForItem({1, 0})->convertTo(CGPoint(), view.get()).x - 16; };
  show(390);
  // Turns the wheel over the shelf, waits until it rests and returns the shelf's own offset, not
  // that of the page.
  const auto turn = [&](CGFloat way) {
    InputDispatcher::shared().wheelTurned({100, 100}, {way, 0});
    RunLoop::main().run(1);
    return layout->orthogonalScrollingOffset(0).x;
  };
  EXPECT_EQ(turn(10), 0);
  // A turn of 30 is well below half a card, so moving to the nearest stop would lead back to 0.
  // The direction of the turn has to count.
  EXPECT_GT(turn(30), 100) << "a click of the wheel leads to the next one";
  EXPECT_EQ(turn(-30), 0);
  // Eight steps of 5 and a last one of 1 make 41 in both calls, still less than half a card. Only
  // the pause differs, so the speed alone decides whether the shelf moves on.
  const auto swipe = [&](double pause) {  // of a trackpad
    for (int i = 0; i < 8; ++i) {
      InputDispatcher::shared().wheelTurned({100, 100}, {5, 0});
      RunLoop::main().run(pause);
    }
    return turn(1);
  };
  EXPECT_EQ(swipe(0.05), 0);
  EXPECT_GT(swipe(0.01), 100) << "so does a quick one, however short";
  EXPECT_EQ(turn(-30), 0);
  // Brings item 1 to the front for the changes of width that follow.
  turn(30);
  EXPECT_NEAR(front(), 0, 0.01);
  // Cards are a fraction of the width, so item 1 begins elsewhere in the strip at each width. An
  // offset kept as a number would leave it beside the margin.
  for (const auto width : {600, 500, 390}) {
    show(width);
    EXPECT_NEAR(front(), 0, 0.01) << width;
  }

  // Far more than the shelf has scrolled, so it ends at its beginning and item 0 can be looked up.
  turn(-900);
  window->setSafeAreaInsets({0, 47, 21, 47});  // as beside the camera of a phone that lies on its side
  show(844);
  // Measured in the window, so that the safe area counts in the result.
  const auto left = [](const UIView& of) { return of.convertTo(of.bounds(), nullptr).minX(); };
  const auto card = as<ShowCell>(view->cellForItem({0, 0}));
  ASSERT_TRUE(card);
  // The safe area adds to the margin: 47 + 16 = 63. The card gets there through the section's
  // insets and the row below through its margins guide, and both must agree.
  EXPECT_EQ(left(*card->artwork), 47 + 16);
  // The list lies further down, and a row has a cell to look up only once it is near the visible
  // part.
  view->scrollToItem({3, 2}, UICollectionView::ScrollPosition::none, false);
  RunLoop::main().run(1);
  const auto row = as<RowCell>(view->cellForItem({3, 2}));
  ASSERT_TRUE(row);
  EXPECT_EQ(left(*row->title), 47 + 16);
  window->setHidden(true);
  resetUIKit();
}

// Eleven bare cells, so that the next test deals with nothing but positions.
class PlainShelf : public Object, public UICollectionViewDataSource {
 public:
  NSInteger numberOfSections(UICollectionView&) override { return 1; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return 11; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    return view.dequeueReusableCell("cell", path);
  }
};

// Scrolls a shelf by request and by finger, in both directions of text and at three display
// scales. Cell widths are fractions of a point, so rounding could make the resting place drift;
// each stop has to match the first one almost exactly.
TEST(ShelfPageTest, aShelfRestsOnItsMarginToThePixel) {
  static constexpr CGFloat margin = 16, width = 390, spacing = 10;
  for (const bool isRightToLeft : {false, true}) {
    for (const CGFloat scale : {1, 2, 3}) {
      SCOPED_TRACE(std::to_string(scale) + (isRightToLeft ? ", right to left" : ""));
      resetUIKit();
      const auto window = make<UIWindow>();
      window->makeKeyAndVisible();
      auto traits = window->traitCollection();
      traits.displayScale = scale;
      if (isRightToLeft) traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
      window->resize({width, 300}, traits);
      const auto layout = make<UICollectionViewCompositionalLayout>([](NSInteger, auto&) {
        NSCollectionLayoutItem cell;
        // (390 - 32 - 20) / 3 = 112.67, so cells begin 122.67 apart and exactly three fit between
        // the margins. The strip ends at offset 8 * 122.67 = 981.33, which is also the stop of
        // item 8.
        const auto third = (width - 2 * margin - 2 * spacing) / 3;  // not a whole number
        cell.layoutSize = {Dimension::absolute(third), Dimension::absolute(80)};
        NSCollectionLayoutSection shelf(cell);
        shelf.interGroupSpacing = spacing;
        shelf.contentInsets = {0, margin, 0, margin};
        shelf.orthogonalScrollingBehavior =
            NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
        return shelf;
      });
      const auto view = make<UICollectionView>(window->bounds(), layout);
      const auto page = make<PlainShelf>();
      view->registerCell<UICollectionViewCell>("cell");
      view->setDataSource(page);
      window->addSubview(view);

      // Not tied to one item: a scroll to item 9 cannot go past the end, where item 8 is at the
      // margin instead. Without any cells it returns the full width, which fails the checks.
      const auto front = [&] {  // of the cell that stands nearest to the margin
        CGFloat nearest = width;
        for (const auto& cell : view->visibleCells()) {
          const auto frame = cell->convertTo(cell->bounds(), nullptr);
          // Measured from the edge where reading begins, so the same expectations hold in both
          // directions.
          const auto x = isRightToLeft ? width - frame.maxX() : frame.minX();
          if (std::abs(x - margin) < std::abs(nearest - margin)) nearest = x;
        }
        return nearest;
      };
      RunLoop::main().run(1);
      const auto atFirst = front();
      // Half a pixel is the most that rounding to the display may cost: 0.25 points at scale 2.
      // Later stops are compared with this first one, not with the margin, and far more strictly.
      EXPECT_NEAR(atFirst, margin, 0.5 / scale);
      for (const NSInteger item : {1, 3, 6, 9}) {
        view->scrollToItem({item, 0}, UICollectionView::ScrollPosition::left, true);
        RunLoop::main().run(1);
        EXPECT_NEAR(front(), atFirst, 1e-6) << item;
      }
      view->scrollToItem({0, 0}, UICollectionView::ScrollPosition::none, true);
      RunLoop::main().run(1);
      EXPECT_NEAR(front(), atFirst, 1e-6) << "back";
      // A drag covers 280 points, a little more than two cells (245.33). Four drags of at least
      // two cells each lead from item 0 to item 8, the last stop.
      const CGPoint left{20, 40}, right{300, 40};
      for (int drag = 1; drag <= 4; drag++) {
        // From right to left the finger moves the other way to go forward.
        InputDispatcher::shared().drag(view.get(), isRightToLeft ? left : right, isRightToLeft ? right : left);
        // Longer than the waits above, to let the shelf coast to its stop after the finger lifts.
        RunLoop::main().run(8);
        EXPECT_NEAR(front(), atFirst, 1e-6) << "by a finger, " << drag;
      }
      // At the last stop items 8, 9 and 10 fill the width, so the last cell must be there.
      EXPECT_TRUE(view->cellForItem({10, 0})) << "it has come to its end";
      window->setHidden(true);
    }
  }
  resetUIKit();
}
}

}
