/*
 * Turns the coming and going of cells into elements added to and removed from an impressions
 * calculator. init and follow take calculator and tracker from the controller; willDisplay adds a
 * shelf and its item and notes under the cell what it added; didEndDisplaying works through these
 * notes. Shelves that scroll sideways have their items in a child calculator, and didScroll passes
 * their offset to a coordinator.
 */
#include "CorvinaStoreUI/Shelves/ShelfImpressions.h"

#include <algorithm>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "CorvinaStoreUI/Shelves/ImpressionsScrollCoordinators.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

void setWindow(ImpressionsCalculator& calculator, CGRect window) {
  if (calculator.viewBounds() != window) calculator.setViewBounds(window);  // which looks at every element
}

// What the calculator gets for an item: the actions that it consists of, or else the item itself.
std::vector<ImpressionMetrics> metricsOf(const ModernShelf::Item& item, const std::optional<std::string>& shelf,
                                         UICollectionViewCell& cell, const IndexPath& indexPath) {
  if (!item) return {};
  std::vector<ImpressionMetrics> found;
  const auto add = [&](std::optional<ImpressionMetrics> metrics) {
    if (metrics) found.push_back(*std::move(metrics));
  };
  const auto actions = item->impressionableActions();
  for (const auto& action : actions) add(impressionMetrics(*action, 0, shelf, InteractionContext::View::other));
  // The item itself counts only if it has no actions at all. One whose actions all lack metrics
  // gives an empty list.
  if (const auto model = actions.empty() ? as<ViewModel>(item) : nullptr)
    add(impressionMetrics(*model, indexPath.item(), shelf, interactionContext(cell).view));
  return found;
}

}

void ShelfImpressions::init(Ref<MetricsController> controller) {
  controller_ = std::move(controller);
  if (!controller_) return;
  calculator_ = controller_->impressionsCalculator();
  tracker_ = controller_->impressionsTracker();
}

bool ShelfImpressions::follow(CGRect viewBounds) {
  if (!controller_ || !controller_->recordsImpressions()) return false;
  // The old calculator is kept for the comparison below. Losing the calculator altogether gives
  // false, as only a new one counts.
  const auto old = std::exchange(calculator_, controller_->impressionsCalculator());
  tracker_ = controller_->impressionsTracker();
  if (calculator_) setWindow(*calculator_, viewBounds);
  return calculator_ && calculator_ != old;
}

void ShelfImpressions::willDisplay(const UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                                   const IndexPath& indexPath, const ModernShelf& shelf,
                                   const ModernShelf::Item& item) {
  if (!calculator_) return;
  const auto shelfMetrics =
      impressionMetrics(shelf, indexPath.section(), std::nullopt, InteractionContext::View::other);
  // Without metrics for the shelf its items are added with no parent, straight to the page's
  // calculator.
  const auto shelfID = shelfMetrics ? std::optional(shelfMetrics->id.element) : std::nullopt;
  auto calculator = calculator_;
  auto frame = cell->frame();
  auto& displayed = displayed_[cell.get()];
  if (shelfMetrics) {
    const auto strip = view.collectionViewLayout()->strip(indexPath.section());
    if (strip) {  // its items are seen through a window of its own, which scrolls along
      calculator_->addElement(*shelfMetrics, strip->frame);
      calculator = calculator_->childCalculator(shelfMetrics->id);
      // A strip 390 wide, scrolled by 300, gets a window from x 300 to 690.
      setWindow(*calculator, {{strip->offset.x, 0}, strip->frame.size});
      // Only y is made relative to the strip: a cell at 520 in a strip that starts at 500 comes to
      // lie at 20.
      frame = frame.offsetBy(0, -strip->frame.minY());
    } else {
      calculator_->increaseImpressionableFrame(*shelfMetrics, frame, true);
    }
    // Noted under each cell of the shelf, so of three displayed cells only the last to go removes
    // the shelf.
    displayed.push_back({calculator_, *shelfMetrics});
  }
  for (auto& metrics : metricsOf(item, shelfID, *cell, indexPath)) {
    // Must come before the next line, which moves the metrics away.
    calculator->addElement(metrics, frame);
    displayed.push_back({calculator, std::move(metrics)});
  }
}

void ShelfImpressions::didEndDisplaying(const UICollectionViewCell& cell) {
  // Taken out of the map before the search below, or each element would find itself there and
  // never be removed.
  const auto ended = displayed_.extract(&cell);
  if (ended.empty()) return;
  for (const auto& element : ended.mapped())
    if (!isDisplayed(element)) element.calculator->removeElement(element.metrics);
}

void ShelfImpressions::didScroll(const ModernShelf& shelf, const std::vector<NSCollectionLayoutVisibleItem>& items,
                                 CGPoint contentOffset, const NSCollectionLayoutEnvironment& environment) const {
  if (!calculator_ || !shelf.impressionMetrics) return;
  make<ImpressionIdScrollCoordinator>(calculator_, shelf.impressionMetrics->id)
      ->updateVisibleItems(items, {contentOffset.x, 0}, environment);
}

// The parent counts too, so one item in two shelves makes two elements. So does the calculator:
// after follow has changed it, older elements are still removed from the one they were added to.
bool ShelfImpressions::Element::isSame(const Element& other) const {
  return calculator == other.calculator && metrics.id == other.metrics.id && metrics.parentID == other.metrics.parentID;
}

// By another cell: of the same shelf, or the new one of the same item, which comes before the old one goes.
bool ShelfImpressions::isDisplayed(const Element& element) const {
  return std::ranges::any_of(displayed_, [&](const auto& cell) {
    return std::ranges::any_of(cell.second, [&](const Element& other) { return other.isSame(element); });
  });
}

}
