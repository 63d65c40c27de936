/*
 * Calculates with animated values of different kinds. Kinds made of numbers are spread into an
 * array, changed number by number and put together again; paths mix themselves, and the rest pass
 * through unchanged. The central step is moved, which adds a share of the way between two values
 * to a third, and mixed is the case where that third is the start.
 */
#include "Platform/UIKit/Layers/AnimatedValue.h"

#include <algorithm>
#include <array>
#include <type_traits>

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

namespace {
// The transform needs all six. Shorter kinds leave zeros behind, so loops can run over the whole
// array.
constexpr std::size_t most = 6;
using Numbers = std::array<double, most>;

Numbers numbers(double value) { return {value}; }
Numbers numbers(CGPoint point) { return {point.x, point.y}; }
Numbers numbers(CGSize size) { return {size.width, size.height}; }
Numbers numbers(const CGRect& rect) { return {rect.minX(), rect.minY(), rect.width(), rect.height()}; }
Numbers numbers(const CATransform3D& t) { return {t.a, t.b, t.c, t.d, t.tx, t.ty}; }
// The colour must not be null.
Numbers numbers(const Ref<UIColor>& color) {
  auto [red, green, blue, alpha] = color->cgColor();
  return {red, green, blue, alpha};
}

// The second parameter only picks the overload by its type.
double valueOf(const Numbers& n, double) { return n[0]; }
CGPoint valueOf(const Numbers& n, CGPoint) { return {n[0], n[1]}; }
CGSize valueOf(const Numbers& n, CGSize) { return {n[0], n[1]}; }
CGRect valueOf(const Numbers& n, const CGRect&) { return {n[0], n[1], n[2], n[3]}; }
CATransform3D valueOf(const Numbers& n, const CATransform3D&) { return {n[0], n[1], n[2], n[3], n[4], n[5]}; }
Ref<UIColor> valueOf(const Numbers& n, const Ref<UIColor>&) { return UIColor::fixed({n[0], n[1], n[2], n[3]}); }

Numbers numbers(const CAValue& value) {
  return std::visit(
      [](const auto& value) -> Numbers {
        // A kind counts as numeric if a valueOf overload accepts it.
        if constexpr (requires { valueOf(Numbers(), value); }) {
          return numbers(value);
        } else {
          return {};
        }
      },
      value);
}

template <class Step> CAValue changed(const CAValue& value, Step step) {
  return std::visit(
      [&](const auto& value) -> CAValue {
        if constexpr (requires { valueOf(Numbers(), value); }) {
          auto result = numbers(value);
          for (std::size_t i = 0; i < most; i++) result[i] += step(i);
          return valueOf(result, value);
        } else {
          return value;
        }
      },
      value);
}

// An absent colour counts as the other one made transparent.
CAValue completed(const CAValue& value, const CAValue& other) {
  auto* color = std::get_if<Ref<UIColor>>(&value);
  if (!std::holds_alternative<std::monostate>(value) && !(color && !*color)) return value;
  auto* otherColor = std::get_if<Ref<UIColor>>(&other);
  if (!otherColor) return other;
  // Keeping the other colour's hue makes a fade change in opacity alone. If both are absent, the
  // result is clear.
  return *otherColor ? CAValue((*otherColor)->withAlphaComponent(0)) : CAValue(UIColor::clear());
}
}

CAValue moved(const CAValue& value, const CAValue& from, const CAValue& to, double times) {
  auto start = completed(from, to), end = completed(to, from), base = completed(value, end);
  // Values of different kinds have no way between them, so the value stays as it is.
  if (base.index() != start.index() || base.index() != end.index()) return value;
  if (auto* path = std::get_if<CGPath>(&base)) return path->mixed(std::get<CGPath>(end), times);
  auto first = numbers(start), last = numbers(end);
  // With a value of 5, a way from 10 to 20 and times 0.5, the result is 5 + 10 * 0.5 = 10.
  return changed(base, [&](std::size_t i) { return (last[i] - first[i]) * times; });
}

CAValue mixed(const CAValue& from, const CAValue& to, double fraction) {
  return moved(completed(from, to), from, to, fraction);
}

CAValue added(const CAValue& value, const CAValue& addend, double times) {
  if (value.index() != addend.index()) return value;
  auto step = numbers(addend);
  return changed(value, [&](std::size_t i) { return step[i] * times; });
}

CAValue withinRange(const CAValue& value) {
  auto* color = std::get_if<Ref<UIColor>>(&value);
  if (!color || !*color) return value;
  auto parts = numbers(*color);
  // Added steps can carry a part past its limits, say to 1.2, which becomes 1.
  for (auto& part : parts) part = std::clamp(part, 0.0, 1.0);
  return valueOf(parts, *color);
}

}
