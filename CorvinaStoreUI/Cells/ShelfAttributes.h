#pragma once

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

struct ShelfAttributes {  // what toolkit cells know of the page that they are on
  SizeClass sizeClass{};
  PageSize pageSize{};
  bool operator==(const ShelfAttributes&) const = default;
};

}
