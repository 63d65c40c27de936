#include "Platform/UIKit/UITraitEnvironment.h"

#include <utility>

void UITraitEnvironment::traitCollectionDidChange(const std::optional<UITraitCollection>&) {}

void UITraitEnvironment::performAsCurrent(const std::function<void()>& block) const {
  UITraitCollection::performAsCurrent(traitCollection(), block);
}

bool UITraitEnvironment::reportTraits() {
  auto traits = traitCollection();
  auto changes = reportedTraits_ ? reportedTraits_->differences(traits) : ~0u;
  if (!changes) return false;
  auto previous = std::exchange(reportedTraits_, std::move(traits));
  if (changes == UITrait::custom) return false;
  performAsCurrent([&] { traitCollectionDidChange(previous); });
  return true;
}

void performWithTraits(const Ref<Object>& of, const std::function<void()>& block) {
  if (auto environment = as<UITraitEnvironment>(of)) {
    environment->performAsCurrent(block);
  } else {
    block();
  }
}
