// Adopted by views that decide themselves what a screen reader finds inside them.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"

class UIAccessibilityElement;

class AccessibilityContainer {
 public:
  virtual ~AccessibilityContainer() = default;
  virtual bool hidesAccessibilityElements() const { return false; }  // those of the views inside
  virtual std::vector<Ref<UIAccessibilityElement>> accessibilityElementsOfText() { return {}; }  // its links
};
