// What cells of the toolkit know of the page that they are on.
#pragma once

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfAttributes {
  SizeClass sizeClass{};
  PageSize pageSize{};
  CGFloat lowHeight = 0;  // of the page, on a phone on its side
  bool operator==(const ShelfAttributes&) const = default;
};

}
