// Adopted by views that decide themselves what a screen reader finds inside them.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIAccessibilityElement;

class AccessibilityContainer {
 public:
  virtual ~AccessibilityContainer() = default;
  virtual bool hidesAccessibilityElements() const { return false; }  // the elements of the views inside aren't found
  // The links in its text.
  virtual std::vector<Ref<UIAccessibilityElement>> accessibilityElementsOfText() { return {}; }
};

}
