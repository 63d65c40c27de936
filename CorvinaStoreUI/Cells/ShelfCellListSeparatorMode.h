// Which rows of a list have lines, and how far these reach.
#pragma once

#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCellListSeparatorMode {
  struct Placement {
    enum class Kind { custom, default_, never } kind = Kind::default_;
    bool top = false, bottom = false;  // custom only: above the first row; below each row in place of above
    static constexpr Placement custom(bool top, bool bottom) { return {Kind::custom, top, bottom}; }
    static constexpr Placement never() { return {Kind::never}; }
    bool operator==(const Placement&) const = default;
  };
  enum class Layout { default_, marginToMargin, custom };

  Placement placement{};
  Layout layout = Layout::default_;
  bool operator==(const ShelfCellListSeparatorMode&) const = default;
};

}
