// Pages of any shelves, treated roughly; after each change every cell in sight shows its own item, and the impressions
// that the page knows are those of what is in sight.
#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <set>

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaStoreUI {
namespace {

using Orientation = ModernShelf::ItemPresentation::Orientation;

class RandomShelves {
 public:
  RandomShelves(unsigned seed, const Device& device) : random_(seed), device_(device) {
    for (int i = 0; i < 8; i++) shelves_.push_back(shelf());
    page.show(shelves_);
  }

  void step() {
    switch (below(8)) {
      case 0:
        return turn();
      case 1:
      case 2:
        return update();
      case 3:
        return scrollSideways();
      case 4:
        if (const auto path = itemInSight())
          page.collection->converter().reload(page.collection->converter().item(*path),
                                              *page.collection->converter().section(*path));
        return;
      default:
        const auto longest = std::max(page.view->contentSize().height - page.view->bounds().height(), 1.0);
        page.scroll(below(3) ? std::clamp(page.view->contentOffset().y + below(900) - 400, 0.0, longest)
                             : below(int(longest)));
    }
  }

  void check() {
    RunLoop::main().run(1);  // what goes has gone
    EXPECT_EQ(page.metrics->impressionsCalculator()->viewBounds(), page.view->bounds());
    std::set<std::string> inSight;
    for (const auto& path : page.view->indexPathsForVisibleItems()) {
      const auto shelf = page.collection->converter().section(path);
      const auto item = page.collection->converter().item(path);
      ASSERT_TRUE(shelf && item);
      const auto& attributes = automationSemantics(*page.view->cellForItem(path)).attributes;
      EXPECT_EQ(attributes.at(2).second, item->identifier());
      EXPECT_EQ(attributes.at(3).second, shelf->identifier);
      if (shelf->itemPresentation.itemKind == ModernShelf::ItemKind::loading) continue;
      inSight.insert(shelf->identifier);
      if (as<ShelfModel>(item)) inSight.insert(item->identifier());
    }
    EXPECT_EQ(knownImpressions(), inSight);
    for (const auto& view : page.view->subviews())
      if (const auto background = as<ShelfBackgroundView>(view)) {
        const auto shelf = page.collection->converter().section(background->layoutAttributes().indexPath);
        EXPECT_EQ(background->background(), shelf ? shelf->itemPresentation.background : std::nullopt);
      }
    if (below(4) == 0) checkLayout();
  }

  // Updates leave shelves as they are that haven't changed. They lie where they would if all were laid out anew.
  void checkLayout() {
    const auto layout = page.view->collectionViewLayout();
    const auto elements = [&] { return layout->layoutAttributesForElements({-1e6, -1e6, 1e7, 1e7}); };
    const auto kept = elements();
    layout->invalidateLayout();
    page.window->layoutIfNeeded();
    const auto anew = elements();
    ASSERT_EQ(kept.size(), anew.size());
    for (std::size_t i = 0; i < kept.size(); i++) {
      EXPECT_EQ(kept[i].representedElementKind, anew[i].representedElementKind);
      EXPECT_EQ(kept[i].separators, anew[i].separators);
      EXPECT_NEAR(kept[i].frame.minY(), anew[i].frame.minY(), 1e-6);
      EXPECT_NEAR(kept[i].frame.height(), anew[i].frame.height(), 1e-6);
    }
  }

  ShelvesTestPage page;

 private:
  int below(int limit) { return std::uniform_int_distribution<int>(0, std::max(limit, 1) - 1)(random_); }
  std::string name() { return "n" + std::to_string(names_++); }

  // Read from a document, so that each kind has items of its own class.
  ModernShelf shelf() {
    const auto kinds = allCases<ModernShelf::ItemKind>();
    const auto identifier = name();
    JSON items = JSON::array();
    for (int i = below(below(4) ? 6 : 40) + 1; i > 0; i--) items.push_back(item(name()));
    JSON shelf{{"identifier", identifier},
               {"itemKind", caseName(kinds[below(kinds.size())])},
               {"orientation", below(2) ? "horizontal" : "vertical"},
               {"rows", below(3) + 1},
               {"impressionMetrics", {{"id", identifier}}},
               {"items", items}};
    if (below(3)) shelf["header"] = {{"title", identifier}, {"displaySubtitleAsEyebrow", below(2) == 0}};
    const char* backgrounds[] = {"system", "secondary", "tertiary", "featuredGradient", "#802040"};
    if (below(3) == 0) shelf["background"] = backgrounds[below(5)];
    JSONContext context;
    const auto page = fromJSON<Page>({{"id", "page"}, {"shelves", JSON::array({shelf})}}, context);
    const auto& shelves = page.value()->shelves();
    return shelves.empty() ? this->shelf() : shelves.front();  // some kinds want more than there is
  }
  static JSON item(const std::string& identifier) {
    return {{"identifier", identifier},
            {"orrinId", identifier},
            {"title", identifier},
            {"message", identifier},
            {"content", identifier},
            {"defaultsKey", identifier},
            {"firstTitle", "on"},
            {"secondTitle", "off"},
            {"text", {{"content", identifier}}},
            {"impressionMetrics", {{"id", identifier}}}};
  }

  void update() {
    for (int i = below(3); i >= 0 && !shelves_.empty(); i--) {
      auto& items = shelves_[below(shelves_.size())].items;
      if (items.size() > 1) items.erase(items.begin() + below(items.size()));
      if (below(3) == 0) std::ranges::shuffle(items, random_);
    }
    if (below(2) && shelves_.size() > 3) shelves_.erase(shelves_.begin() + below(shelves_.size()));
    if (below(2)) shelves_.insert(shelves_.begin() + below(shelves_.size() + 1), shelf());
    if (below(4) == 0) std::ranges::shuffle(shelves_, random_);
    page.collection->apply(shelves_, below(2));
  }

  void turn() {
    auto device = device_;
    device.size = {320.0 + below(1000), 400.0 + below(600)};
    page.turn(device);
  }

  std::optional<IndexPath> itemInSight() {
    const auto paths = page.view->indexPathsForVisibleItems();
    return paths.empty() ? std::nullopt : std::optional(paths[below(paths.size())]);
  }

  void scrollSideways() {
    const auto path = itemInSight();
    if (!path) return;
    const IndexPath target(below(page.view->numberOfItems(path->section())), path->section());
    if (page.view->collectionViewLayout()->strip(path->section()))
      page.view->scrollToItem(target, UICollectionView::ScrollPosition::left, below(2));
  }

  // All that the calculator has, as if everything were in sight.
  std::set<std::string> knownImpressions() {
    const auto showAll = [](ImpressionsCalculator& calculator, const Block& then) {
      const auto window = calculator.viewBounds();
      calculator.setViewBounds({-1e6, -1e6, 1e7, 1e7});
      then();
      calculator.setViewBounds(window);
    };
    auto& calculator = *page.metrics->impressionsCalculator();
    auto& tracker = *page.metrics->impressionsTracker();
    tracker.removeAllImpressions();
    std::set<std::string> known;
    showAll(calculator, [&] {
      for (const auto& shelf : shelves_)
        if (const auto inside = calculator.childCalculator({shelf.identifier})) showAll(*inside, [] {});
      for (const auto& impression : tracker.impressions()) known.insert(impression.id.element);
    });
    return known;
  }

  std::mt19937 random_;
  Device device_;
  int names_ = 0;
  std::vector<ModernShelf> shelves_{};
};

TEST(ShelvesRandomTest, everyCellShowsItsOwnItemAndNothingElseCountsAsSeen) {
  for (unsigned seed = 0; seed < 20 && !testing::Test::HasFailure(); seed++) {
    resetSystem();
    SCOPED_TRACE(seed);
    auto device = seed % 2 ? Device::tablet() : Device::mac();
    if (seed % 3 == 0) device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
    device.becomeCurrent();
    RandomShelves shelves(seed, device);
    for (int step = 0; step < 60 && !testing::Test::HasFailure(); step++) {
      SCOPED_TRACE(step);
      shelves.step();
      shelves.check();
    }
  }
}

}
}
