// What cells of the toolkit know of the page that they are on.
#pragma once

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfAttributes {
  SizeClass sizeClass{};
  PageSize pageSize{};
  bool operator==(const ShelfAttributes&) const = default;
};

}
