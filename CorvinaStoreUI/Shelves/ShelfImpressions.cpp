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

namespace CorvinaStoreUI {
namespace {

using View = InteractionContext::View;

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
  for (const auto& action : actions) add(impressionMetrics(*action, 0, shelf, View::other));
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

void ShelfImpressions::follow(CGRect viewBounds) {
  if (!controller_ || !controller_->recordsImpressions()) return;
  calculator_ = controller_->impressionsCalculator();
  tracker_ = controller_->impressionsTracker();
  if (calculator_) setWindow(*calculator_, viewBounds);
}

void ShelfImpressions::willDisplay(const UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                                   const IndexPath& indexPath, const ModernShelf& shelf,
                                   const ModernShelf::Item& item) {
  if (!calculator_) return;
  const auto shelfMetrics = impressionMetrics(shelf, indexPath.section(), std::nullopt, View::other);
  const auto shelfID = shelfMetrics ? std::optional(shelfMetrics->id.element) : std::nullopt;
  auto metrics = metricsOf(item, shelfID, *cell, indexPath);

  // What scrolls sideways is seen through a window of its own, which moves along. Its items stay known there.
  const bool isHorizontal =
      shelf.itemPresentation.orientation == ModernShelf::ItemPresentation::Orientation::horizontal;
  const auto strip = isHorizontal ? view.collectionViewLayout()->strip(indexPath.section()) : std::nullopt;
  if (strip && shelfMetrics && !metrics.empty()) {
    calculator_->addElement(*shelfMetrics, strip->frame);
    const auto inside = calculator_->childCalculator(shelfMetrics->id);
    setWindow(*inside, {{strip->offset.x, 0}, strip->frame.size});
    for (const auto& element : metrics) inside->addElement(element, cell->frame().offsetBy(0, -strip->frame.minY()));
    return;
  }

  if (shelfMetrics) calculator_->increaseImpressionableFrame(*shelfMetrics, cell->frame(), true);
  auto& displayed = displayed_[cell.get()];
  for (auto& element : metrics) {
    calculator_->addElement(element, cell->frame());
    displayed.push_back({calculator_, std::move(element)});
  }
}

void ShelfImpressions::didEndDisplaying(const UICollectionViewCell& cell) {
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

bool ShelfImpressions::Element::isSame(const Element& other) const {
  return calculator == other.calculator && metrics.id == other.metrics.id && metrics.parentID == other.metrics.parentID;
}

// As when a cell is replaced: the new one comes before the old one goes.
bool ShelfImpressions::isDisplayed(const Element& element) const {
  return std::ranges::any_of(displayed_, [&](const auto& cell) {
    return std::ranges::any_of(cell.second, [&](const Element& other) { return other.isSame(element); });
  });
}

}
