// Whether a cell is on screen: a trait that its page sets on the cell, read by the declarative content inside.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {

struct IsDisplayingCellTrait {
  static constexpr const char* identifier = "com.corvina.isDisplayingCell";
  static constexpr bool defaultValue = false;
};

struct IsDisplayingCellEnvironmentKey {
  using Value = bool;
  static Value read(const UITraitCollection& traits) { return traits.value<IsDisplayingCellTrait>(); }
  static void write(UITraitCollection& traits, Value value) { traits.setValue<IsDisplayingCellTrait>(value); }
};

}
