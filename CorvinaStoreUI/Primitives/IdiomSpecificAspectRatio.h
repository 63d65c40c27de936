#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaStoreUI {

struct IdiomSpecificAspectRatio {  // 16 to 9; kept in an IdiomAwareValue
  CGFloat horizontal = 0, vertical = 0;
  CGSize fittingSize(CGFloat width, CGFloat height) const;  // the largest inside
  CGSize fillingSize(CGFloat width, CGFloat height) const;  // the smallest that covers all
  std::string description() const;  // "16:9"
  bool operator==(const IdiomSpecificAspectRatio&) const = default;
};

}
