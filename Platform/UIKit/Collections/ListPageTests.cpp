// Lists as listeners see them: rows with pictures, texts and accessories, an outline, and rows being edited. The
// pictures are for eyes.
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
struct ListPage {
  using Source = UICollectionViewDiffableDataSource<std::string, std::string>;
  using Kind = UICellAccessory::Kind;
  using Displayed = UICellAccessory::DisplayedState;

  ListPage(CGSize size, const UITraitCollection& traits) {
    window->setBackgroundColor(UIColor::systemBackground());
    window->makeKeyAndVisible();
    window->resize(size, traits);
    view->setDirectionalLayoutMargins({0, 20, 0, 20});
    view->setFrame(window->bounds());
    source = make<Source>(view, [this](UICollectionView& view, const IndexPath& path, const std::string& item) {
      return view.dequeueConfiguredReusableCell(path.section() == 0 ? rows : menu, path, item);
    });
    source->setReorderingHandlers({[](auto&) { return true; }});
    window->addSubview(view);
    Source::Snapshot snapshot;
    snapshot.appendSections({"list"});
    snapshot.appendItems({"Recently Updated", "Night Ferry", "Every Second Tuesday of the Month", "Salt", "Small Rooms",
                          "The Long Way Home"});
    source->apply(snapshot, false);
    Source::SectionSnapshot outline;
    outline.append({"Library"});
    outline.append({"Shows", "Saved", "Downloaded"}, "Library");
    outline.expand({"Library"});
    outline.append({"Stations"});
    outline.append({"Morning"}, "Stations");
    source->apply(outline, "menu", false);
    view->selectItem({3, 0}, false, UICollectionView::ScrollPosition::none);
  }
  ~ListPage() { window->setHidden(true); }

  static NSCollectionLayoutSection describe(NSInteger section, const NSCollectionLayoutEnvironment& environment) {
    using List = UICollectionLayoutListConfiguration;
    List list(section == 0 ? List::Appearance::plain : List::Appearance::sidebar);
    if (section == 0) list.headerMode = List::HeaderMode::firstItemInSection;
    list.trailingSwipeActionsConfigurationProvider = [](auto&) {
      return UISwipeActionsConfiguration{{{UIContextualAction::Style::destructive, "Delete"}}};
    };
    return NSCollectionLayoutSection::list(list, environment);
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UICollectionView> view =
      make<UICollectionView>(CGRect(), make<UICollectionViewCompositionalLayout>(&ListPage::describe));
  Ref<Source> source{};
  UICollectionView::CellRegistration<UICollectionViewListCell, std::string> rows{
      [](UICollectionViewListCell& cell, const IndexPath& path, const std::string& item) {
        auto content = cell.defaultContentConfiguration();
        content.text = item;
        std::vector<UICellAccessory> accessories;
        if (path.item() > 0) {
          content.secondaryText = path.item() % 2 ? "Harbour Stories" : "Ada Winter";
          content.image =
              path.item() < 3 ? UIImage::systemNamed(path.item() == 1 ? "bookmark" : "play.circle.fill") : nullptr;
          content.prefersSideBySideTextAndSecondaryText = path.item() > 3;
          accessories = {{Kind::delete_, Displayed::whenEditing}, {Kind::reorder, Displayed::whenEditing}};
          if (path.item() % 2)
            accessories.push_back({.kind = Kind::label, .displayed = Displayed::whenNotEditing, .text = "12"});
          accessories.push_back({Kind::disclosureIndicator, Displayed::whenNotEditing});
        }
        cell.setContentConfiguration(content);
        cell.setAccessories(accessories);
        cell.contentView()->setAlpha(path.item() == 4 ? contentDisabledAlpha : 1);
      }};
  UICollectionView::CellRegistration<UICollectionViewListCell, std::string> menu{
      [](UICollectionViewListCell& cell, const IndexPath&, const std::string& item) {
        bool isParent = item == "Library" || item == "Stations";
        auto content =
            isParent ? UIListContentConfiguration::sidebarHeader() : UIListContentConfiguration::sidebarCell();
        content.text = item;
        if (!isParent) content.image = UIImage::systemNamed(item == "Shows" ? "square" : "clock");
        cell.setContentConfiguration(content);
        cell.setBackgroundConfiguration(isParent ? UIBackgroundConfiguration::listSidebarHeader()
                                                 : UIBackgroundConfiguration::listSidebarCell());
        cell.setAccessories({{isParent ? Kind::outlineDisclosure : Kind::multiselect,
                              isParent ? Displayed::whenNotEditing : Displayed::whenEditing}});
      }};
};

TEST(ListPageTest, showsRowsInEveryAppearance) {
  resetUIKit();
  for (auto& [name, traits] : appearancesToPaint()) {
    bool isLarge = name == "largest text";
    ListPage page({390, isLarge ? 1900.0 : 760.0}, traits);
    auto& window = page.window;
    auto paint = [&](const std::string& part) {
      RunLoop::main().run(1);
      EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
      Painting("list " + name + part, window->bounds().size, [&](CGContext& context) { window->paint(context); });
    };
    page.view->tapItem(*page.source->indexPath("Salt"));
    paint("");
    page.view->tapItem(*page.source->indexPath("Saved"));
    page.view->revealSwipeActions({2, 0}, false);
    paint(" chosen");
    page.view->setAllowsMultipleSelectionDuringEditing(true);
    page.view->setEditing(true);
    page.view->selectItem(*page.source->indexPath("Saved"), false, UICollectionView::ScrollPosition::none);
    paint(" edited");
    const auto moved = *page.source->indexPath("Salt");
    page.view->beginMove(moved);
    const auto row = page.view->cellForItem(moved)->frame();
    page.view->continueMove({row.midX(), row.maxY() + 10});
    paint(" moved");
    page.view->endMove();
  }
  resetUIKit();
}

class ListCellTest : public testing::Test {
 protected:
  ListCellTest() {
    resetUIKit();
    page.emplace(CGSize{390, 760}, appearancesToPaint().at("light"));
    window = page->window;
  }
  ~ListCellTest() override {
    page.reset();
    window = nullptr;
    resetUIKit();
  }
  Ref<UICollectionViewListCell> row(const std::string& item) {
    auto path = page->source->indexPath(item);
    return path ? as<UICollectionViewListCell>(page->view->cellForItem(*path)) : nullptr;
  }
  std::optional<ListPage> page{};
  Ref<UIWindow> window{};
};

Ref<UIControl> accessory(const Ref<UICollectionViewListCell>& cell, int index) {
  std::vector<Ref<UIControl>> found;
  for (auto& view : cell->subviews())
    if (auto control = as<UIControl>(view)) found.push_back(control);
  return found.at(index);
}

TEST_F(ListCellTest, accessoriesOpenCloseRevealAndMove) {
  auto tap = [&](const Ref<UIView>& view) {
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(1);
  };
  tap(accessory(row("Library"), 0));
  EXPECT_FALSE(row("Shows"));
  EXPECT_TRUE(page->view->indexPathsForSelectedItems() == std::vector{IndexPath(3, 0)});
  auto sign = [&] { return accessory(row("Library"), 0)->subviews().at(0); };
  EXPECT_EQ(sign()->transform(), CGAffineTransform());
  page->source->setExpanded(*page->source->indexPath("Library"), true);
  EXPECT_NE(sign()->transform(), CGAffineTransform());
  EXPECT_TRUE(row("Shows"));

  page->view->selectItem(*page->source->indexPath("Shows"), false, UICollectionView::ScrollPosition::none);
  RunLoop::main().run(1);
  row("Salt")->setConfigurationUpdateHandler([](UICollectionViewCell& cell, const UICellConfigurationState& state) {
    cell.contentView()->setAlpha(state.isEditing ? 0.5 : 1);
  });
  auto width = row("Salt")->contentView()->bounds().width();
  page->view->setEditing(true);
  window->layoutIfNeeded();
  EXPECT_LT(row("Salt")->contentView()->bounds().width(), width);
  EXPECT_EQ(row("Salt")->contentView()->layer()->presentation()->bounds().width(), width) << "it isn't seen to jump";
  EXPECT_EQ(row("Salt")->contentView()->layer()->presentation()->opacity(), 1) << "what a cell shows for it fades";
  const auto background = row("Shows")->subviews().at(0)->layer();
  EXPECT_EQ(background->presentation()->backgroundColor(), background->backgroundColor()) << "as the text's does";
  tap(accessory(row("Salt"), 0));
  EXPECT_LT(row("Salt")->transform().tx, 0);
  page->view->closeSwipeActions();
  RunLoop::main().run(1);

  auto handle = accessory(row("Salt"), 1);
  auto top = row("Night Ferry")->frame().minY() - row("Salt")->frame().minY();
  InputDispatcher::shared().drag(handle.get(), {10, 10}, {10, top + 20}, 10);
  RunLoop::main().run(1);
  EXPECT_EQ(page->source->indexPath("Salt"), IndexPath(1, 0));
  EXPECT_EQ(page->view->contentOffset().y, 0);
}

TEST_F(ListCellTest, whoOnlyHearsARowKnowsWhetherItIsTickedAndWhatDeleteMeans) {
  const auto isTicked = [&] { return AccessibleRow(row("Shows")).isTicked(); };
  EXPECT_EQ(isTicked(), std::nullopt);
  page->view->setAllowsMultipleSelectionDuringEditing(true);
  page->view->setEditing(true);
  window->layoutIfNeeded();
  EXPECT_EQ(isTicked(), false);
  AccessibleRow(row("Shows")).choose();
  EXPECT_EQ(isTicked(), true);
  EXPECT_EQ(AccessibleRow(row("Salt")).isTicked(), std::nullopt);

  const auto deletes = [&] {  // what each button does
    std::vector<std::string> rows;
    const auto read = [&](const auto& self, const std::vector<AccessibleElement>& elements) -> void {
      for (const auto& each : elements) {
        EXPECT_EQ(each.value(), "");
        if (each.name == "Delete") rows.push_back(each.hint());
        self(self, each.inner);
      }
    };
    read(read, accessibleElements());
    return rows;
  };
  const auto rows = deletes();
  EXPECT_THAT(rows, testing::Contains("Salt, Harbour Stories"));
  KeyboardFocus::shared().press(accessory(row("Salt"), 0));
  RunLoop::main().run(1);
  EXPECT_EQ(deletes(), rows) << "also the one that asks again";
}

TEST_F(ListCellTest, anEndOfTheSeparatorThatTheCellHoldsWins) {
  auto cell = row("Salt");
  auto line = [&] {
    window->layoutIfNeeded();
    for (auto& view : cell->subviews())
      if (view->bounds().height() == 0.5 && !view->isHidden()) return view->frame();
    return CGRect();
  };
  EXPECT_EQ(line().minX(), 20);
  EXPECT_EQ(line().maxX(), 390);
  auto guide = cell->separatorLayoutGuide();
  guide->trailingAnchor().constraintEqualTo(cell->layoutMarginsGuide()->trailingAnchor())->setActive(true);
  EXPECT_EQ(line().minX(), 20);
  EXPECT_EQ(line().maxX(), 370);
}
}

}
