#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"

namespace CorvinaKit::MercatorKit {

static CGFloat area(const CGRect& rect) { return rect.size.width * rect.size.height; }

bool ImpressionsCalculator::isInSight(const Element& element) const {
  if (!isVisible_) return false;
  if (!viewBounds_) return true;
  const auto seen = element.frame.intersection(*viewBounds_);
  return area(seen) > 0 && (element.isContainer || area(seen) * 2 >= area(element.frame));
}

void ImpressionsCalculator::update(const Element& element) const {
  const bool isInSight = this->isInSight(element);
  if (isInSight) tracker_->add(element.metrics);  // which counts it once until the page has reported
  if (element.child) element.child->setVisible(isInSight);
}

void ImpressionsCalculator::updateAll() const {
  for (const auto& [key, element] : elements_) update(element);
}

void ImpressionsCalculator::setVisible(bool visible) {
  if (visible == isVisible_) return;
  isVisible_ = visible;
  updateAll();
}

void ImpressionsCalculator::setViewBounds(CGRect bounds) {
  viewBounds_ = bounds;
  updateAll();
}

static std::pair<std::string, std::optional<std::string>> keyOf(const ImpressionMetrics& metrics) {
  return {metrics.id.element, metrics.parentID};
}

void ImpressionsCalculator::addElement(const ImpressionMetrics& metrics, CGRect frame) {
  auto& element = elements_[keyOf(metrics)];
  element.metrics = metrics;
  element.frame = frame;
  update(element);
}

void ImpressionsCalculator::removeElement(const ImpressionMetrics& metrics) {
  const auto found = elements_.find(keyOf(metrics));
  if (found == elements_.end()) return;
  if (found->second.child) found->second.child->setVisible(false);
  elements_.erase(found);
}

void ImpressionsCalculator::removeAllElements() {
  for (const auto& [key, element] : elements_)
    if (element.child) element.child->setVisible(false);
  elements_.clear();
}

void ImpressionsCalculator::increaseImpressionableFrame(const ImpressionMetrics& metrics, CGRect by, bool isContainer) {
  const auto [found, isNew] = elements_.try_emplace(keyOf(metrics), Element{.metrics = metrics, .frame = by});
  auto& element = found->second;
  element.frame = element.frame.united(by);
  element.isContainer = isContainer;
  update(element);
}

Ref<ImpressionsCalculator> ImpressionsCalculator::childCalculator(const ImpressionMetrics::ID& id) {
  const auto found = elements_.lower_bound({id.element, std::nullopt});  // whatever its parent
  if (found == elements_.end() || found->first.first != id.element) return nullptr;
  auto& element = found->second;
  if (!element.child) {
    element.child = make<ImpressionsCalculator>(tracker_);
    element.child->setVisible(isInSight(element));
  }
  return element.child;
}

void ImpressionsCalculator::changeImpressionableBounds(CGRect bounds, const ImpressionMetrics::ID& id) {
  if (const auto child = childCalculator(id)) child->setViewBounds(bounds);
}

}
