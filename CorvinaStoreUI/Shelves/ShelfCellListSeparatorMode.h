#pragma once

#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

struct ShelfCellListSeparatorMode {  // which rows of a list have lines, and how far these reach
  struct Placement {
    enum class Kind { custom, default_, never } kind = Kind::default_;
    bool top = false, bottom = false;  // custom only: above the first row; below each row in place of above
    static constexpr Placement custom(bool top, bool bottom) { return {Kind::custom, top, bottom}; }
    bool operator==(const Placement&) const = default;
  };
  enum class Layout { default_, marginToMargin, custom };
  static constexpr Placement never{Placement::Kind::never};

  Placement placement{};
  Layout layout = Layout::default_;
  bool operator==(const ShelfCellListSeparatorMode&) const = default;
};

}
