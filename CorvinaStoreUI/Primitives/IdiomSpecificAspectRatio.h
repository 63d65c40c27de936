// An aspect ratio, 16 to 9 unless stated. Kept in an IdiomAwareValue where the Mac has another.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

struct IdiomSpecificAspectRatio {
  CGFloat horizontal = 0, vertical = 0;
  CGSize fittingSize(CGFloat width, CGFloat height) const;  // the largest inside
  CGSize fillingSize(CGFloat width, CGFloat height) const;  // the smallest that covers all
  std::string description() const;  // "16:9"
  bool operator==(const IdiomSpecificAspectRatio&) const = default;
};

}
