/*
 * Compares an object's present traits with those it last reported and calls
 * traitCollectionDidChange when they differ in a way worth telling, with the object's own traits
 * current during the callback.
 */
#include "Platform/UIKit/UITraitEnvironment.h"

#include <utility>

namespace CorvinaKit {

Ref<const UITraitCollection> UITraitEnvironment::sharedTraits() const {
  return std::make_shared<UITraitCollection>(traitCollection());
}

void UITraitEnvironment::traitCollectionDidChange(const std::optional<UITraitCollection>&) {}

void UITraitEnvironment::performAsCurrent(const std::function<void()>& block) const {
  UITraitCollection::performAsCurrent(traitCollection(), block);
}

bool UITraitEnvironment::reportTraits() {
  auto traits = sharedTraits();
  if (traits == reportedTraits_) return false;
  auto previous = std::exchange(reportedTraits_, std::move(traits));
  // The first report has no earlier traits to compare, so ~0u counts as a change in everything and
  // the callback gets nullopt. A difference in custom alone is stored without a callback.
  auto changes = previous ? previous->differences(*reportedTraits_) : ~0u;
  if (!changes || changes == UITrait::custom) return false;
  performAsCurrent([&] { traitCollectionDidChange(previous ? std::optional(*previous) : std::nullopt); });
  return true;
}

void performWithTraits(const Ref<Object>& of, const std::function<void()>& block) {
  if (auto environment = as<UITraitEnvironment>(of)) {
    environment->performAsCurrent(block);
  } else {
    block();
  }
}

}
