#include "CorvinaStoreUI/Primitives/IdiomSpecificAspectRatio.h"

#include "Platform/Foundation/Numbers.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

CGFloat quotient(CGFloat dividend, CGFloat divisor) { return divisor == 0 ? 0 : dividend / divisor; }

}

CGSize IdiomSpecificAspectRatio::fittingSize(CGFloat width, CGFloat height) const {
  const auto ratio = quotient(horizontal, vertical);
  if (ratio < quotient(width, height)) return {ratio * height, height};
  return {width, quotient(vertical, horizontal) * width};
}

CGSize IdiomSpecificAspectRatio::fillingSize(CGFloat width, CGFloat height) const {
  const auto ratio = quotient(horizontal, vertical);
  if (ratio <= quotient(width, height)) return {width, quotient(vertical, horizontal) * width};
  return {ratio * height, height};
}

std::string IdiomSpecificAspectRatio::description() const {
  return decimalText(horizontal).value_or("") + ":" + decimalText(vertical).value_or("");
}

}
