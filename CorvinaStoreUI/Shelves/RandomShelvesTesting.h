// What random tests of pages share: shelves of every kind and form, and what must hold whatever has happened to them.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

// All draws come from one generator, so a seed repeats its shelves only if the calls come in the
// same order. Adding a draw anywhere changes everything after it.
class RandomShelves {  // as documents, so that each kind has items of its own class
 public:
  explicit RandomShelves(unsigned seed) : random_(seed) {}
  // From 0 to limit - 1. A limit of 0 or less counts as 1 and gives 0, which keeps the range of
  // the distribution valid.
  int below(int limit) { return std::uniform_int_distribution<int>(0, std::max(limit, 1) - 1)(random_); }
  std::mt19937& generator() { return random_; }

  JSON shelf() {
    const auto kinds = allCases<ModernShelf::ItemKind>();
    const auto identifier = name();
    JSON items = JSON::array();
    // Three times in four there are 1 to 6 items, otherwise 1 to 40, so that some shelves are
    // long. The count is drawn once, before the first item.
    for (int i = below(below(4) ? 6 : 40) + 1; i > 0; i--) items.push_back(item(name()));
    // One time in eight the first item comes twice, with the same identifier.
    if (below(8) == 0) items.push_back(JSON(items[0]));
    // This follows the copying, so when both happen the first item has no identifier while its
    // copy at the end keeps one.
    if (below(8) == 0) items[0]["identifier"] = "";
    JSON shelf{{"identifier", identifier},
               {"itemKind", caseName(kinds[below(int(kinds.size()))])},
               {"orientation", below(2) ? "horizontal" : "vertical"},
               {"rows", below(3) + 1},
               {"impressionMetrics", {{"id", identifier}}},
               {"items", items}};
    if (below(3)) shelf["header"] = header(identifier);
    const char* backgrounds[] = {"system", "secondary", "tertiary", "featuredGradient", "#802040"};
    if (below(3) == 0) shelf["background"] = backgrounds[below(5)];
    return shelf;
  }

  // Has 0 to 8 shelves, and one time in four a page that isn't empty gets its first shelf again at
  // the end, with the same identifiers for the shelf and its items.
  JSON page(const std::string& identifier) {
    JSON shelves = JSON::array();
    for (int i = below(9); i > 0; i--) shelves.push_back(shelf());
    if (!shelves.empty() && below(4) == 0) shelves.push_back(JSON(shelves[0]));
    return {{"id", identifier}, {"title", identifier}, {"shelves", shelves}};
  }

 private:
  // Counts up through n0, n1 and so on, so names from one object repeat only where a shelf or an
  // item is copied on purpose. Two objects both start at n0.
  std::string name() { return "n" + std::to_string(names_++); }

  JSON header(const std::string& title) {
    const JSON action{{"type", "FlowAction"}, {"page", "library"}, {"title", title}};
    JSON header{{"title", title}, {"displaySubtitleAsEyebrow", below(2) == 0}};
    if (below(3) == 0) header["subtitle"] = title;
    if (below(3) == 0) header["titleContextAction"] = action;
    if (below(2)) header["action"] = {{"kind", below(2) ? "titleLink" : "button"}, {"action", action}};
    return header;
  }

  // The kind of the shelf is drawn after its items, so each item carries the same fields whatever
  // kind it turns out to be.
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

  std::mt19937 random_;
  int names_ = 0;
};

// All that the calculator has, as if everything were in sight.
inline std::set<std::string> knownImpressions(MetricsController& metrics, const CollectionConverter& converter) {
  // Widens the window of a calculator while the block runs, then puts the old one back, so that
  // the check leaves the bounds as it found them.
  const auto showAll = [](ImpressionsCalculator& calculator, const Block& then) {
    const auto window = calculator.viewBounds();
    calculator.setViewBounds({-1e6, -1e6, 1e7, 1e7});
    then();
    calculator.setViewBounds(window);
  };
  auto& calculator = *metrics.impressionsCalculator();
  auto& tracker = *metrics.impressionsTracker();
  // Without this, impressions recorded earlier would count as known even if the calculator no
  // longer had them.
  tracker.removeAllImpressions();
  std::set<std::string> known;
  showAll(calculator, [&] {
    // Ends at the first index without a section. Each shelf with a calculator of its own is
    // widened too, while the window of the page is still wide.
    for (NSInteger index = 0; const auto shelf = converter.section(index); index++)
      if (shelf->impressionMetrics)
        if (const auto inside = calculator.childCalculator(shelf->impressionMetrics->id)) showAll(*inside, [] {});
    // Read before the window of the page shrinks back.
    for (const auto& impression : tracker.impressions()) known.insert(impression.id.element);
  });
  return known;
}

// Every cell in sight shows its own item as its shelf wants it, all stands where the layout has it, and the impressions
// that the page knows are those of what is in sight.
inline void expectShowsWhatIsThere(const UICollectionView& view, const CollectionConverter& converter,
                                   MetricsController& metrics) {
  // Comes before knownImpressions, which changes the bounds for a while.
  EXPECT_EQ(metrics.impressionsCalculator()->viewBounds(), view.bounds());
  std::set<std::string> inSight;
  const auto add = [&](const std::optional<ImpressionMetrics>& impression) {
    if (impression) inSight.insert(impression->id.element);
  };
  for (const auto& path : view.indexPathsForVisibleItems()) {
    const auto shelf = converter.section(path);
    const auto item = converter.item(path);
    // A failure here leaves only this function; the test that called it goes on.
    ASSERT_TRUE(shelf && item);
    const auto kind =
        ShelvesViewProvider::adjustedItemPresentation(shelf->itemPresentation, view.traitCollection()).itemKind;
    const auto lockup = as<LegacyLockup>(item);
    const auto& shown = automationSemantics(*view.cellForItem(path)).attributes;
    // The attributes are read by position: 1 is the kind, 2 the item and 3 the shelf. A change of
    // their order in the cells has to be made here too.
    EXPECT_EQ(shown.at(1).second, caseName(kind));
    EXPECT_EQ(shown.at(2).second, lockup ? lockup->orrinId().stringValue : item->identifier());
    EXPECT_EQ(shown.at(3).second, shelf->identifier);
    // A loading cell must still name its kind, item and shelf, but no impression is expected for
    // it.
    if (kind == ModernShelf::ItemKind::loading) continue;
    add(shelf->impressionMetrics);
    const auto actions = item->impressionableActions();
    for (const auto& action : actions) add(action->impressionMetrics());
    // The item's own impression counts only if it has no impressionable actions; otherwise those
    // of the actions take its place.
    if (const auto model = actions.empty() ? as<ShelfModel>(item) : nullptr) add(model->impressionMetrics());
  }
  // Both sides are sets, so a shelf with five cells in sight counts once.
  EXPECT_EQ(knownImpressions(metrics, converter), inSight);
  for (const auto& subview : view.subviews()) {
    const auto placed = as<UICollectionReusableView>(subview);
    if (!placed) continue;
    const auto wanted = placed->layoutAttributes().frame;
    constexpr CGFloat pixel = 1;  // at most, on whole ones
    EXPECT_EQ(placed->frame().size, wanted.size) << typeName(*subview);
    EXPECT_NEAR(placed->frame().minX(), wanted.minX(), pixel) << typeName(*subview);
    EXPECT_NEAR(placed->frame().minY(), wanted.minY(), pixel) << typeName(*subview);
  }
}

}
