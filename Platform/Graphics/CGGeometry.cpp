/*
 * Does the arithmetic of rectangles, insets and affine transforms, and turns rectangles into text,
 * hashes and back from text. A null rectangle, marked by an infinite origin, stands for no area at
 * all: intersection() yields it, united() ignores it, and inset(), integral() and the transform
 * hand it back unchanged, so results can be chained without a check in between. Centering goes
 * through centered(), which rounds the start of a length to the pixels of a scale. Nothing here
 * keeps state, and methods return new values.
 */
#include "Platform/Graphics/CGGeometry.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <initializer_list>
#include <limits>

#include "Platform/Graphics/Rounding.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat infinity = std::numeric_limits<CGFloat>::infinity();

// The factor makes the order count, so that a point and its mirror image, such as (1, 2) and (2,
// 1), do not collide as a plain sum would. Numbers that compare equal, such as 0.0 and -0.0, hash
// alike.
std::size_t combinedHash(std::initializer_list<CGFloat> values) {
  std::size_t result = 0;
  for (auto value : values) result = result * 31 + std::hash<CGFloat>()(value);
  return result;
}

std::string numberText(CGFloat value) {
  std::array<char, 400> text;  // the smallest number takes 342 places
  return {text.data(), std::to_chars(text.begin(), text.end(), value, std::chars_format::fixed).ptr};
}

CGFloat centered(CGFloat length, CGFloat start, CGFloat available, CGFloat scale) {
  return roundedToScale(start + (available - length) / 2, scale);
}

}

CGRect CGRect::null() { return {infinity, infinity, 0, 0}; }

// One infinite coordinate is enough. An origin of minus infinity does not count, so a rectangle
// that reaches endlessly to the left or upwards is not null.
bool CGRect::isNull() const { return origin.x == infinity || origin.y == infinity; }
// The negated comparison also takes a size that is NaN for empty, which `width <= 0` would miss.
bool CGRect::isEmpty() const { return isNull() || !(size.width > 0 && size.height > 0); }

// The right and bottom edges are outside, so of two rectangles side by side just one contains a
// point on their common edge.
bool CGRect::contains(CGPoint point) const {
  return point.x >= minX() && point.x < maxX() && point.y >= minY() && point.y < maxY();
}

bool CGRect::intersects(const CGRect& other) const { return !intersection(other).isNull(); }

CGRect CGRect::offsetBy(CGFloat dx, CGFloat dy) const {
  return {origin.x + dx, origin.y + dy, size.width, size.height};
}
CGRect CGRect::insetBy(CGFloat dx, CGFloat dy) const { return inset({dy, dx, dy, dx}); }

// Negative insets enlarge the rectangle. Without the check a null one could turn into NaN, since
// infinity plus minus infinity is no number.
CGRect CGRect::inset(const UIEdgeInsets& by) const {
  if (isNull()) return *this;
  return {origin.x + by.left, origin.y + by.top, size.width - by.left - by.right, size.height - by.top - by.bottom};
}

// Rounds the edges outwards rather than the size: from 0.5 to 1.5 becomes 0 to 2, which is two
// wide although the width was one.
CGRect CGRect::integral() const {
  if (isNull()) return *this;
  auto x = std::floor(minX()), y = std::floor(minY());
  return {x, y, std::ceil(maxX()) - x, std::ceil(maxY()) - y};
}

CGRect CGRect::intersection(const CGRect& other) const {
  if (isNull() || other.isNull()) return null();
  auto left = std::max(minX(), other.minX()), right = std::min(maxX(), other.maxX());
  auto top = std::max(minY(), other.minY()), bottom = std::min(maxY(), other.maxY());
  // The comparison is strict, so rectangles that just touch give one without width or height that
  // is empty but not null, and intersects() says yes.
  return left > right || top > bottom ? null() : CGRect(left, top, right - left, bottom - top);
}

CGRect CGRect::united(const CGRect& other) const {
  if (isNull()) return other;
  if (other.isNull()) return *this;
  auto left = std::min(minX(), other.minX()), right = std::max(maxX(), other.maxX());
  auto top = std::min(minY(), other.minY()), bottom = std::max(maxY(), other.maxY());
  return {left, top, right - left, bottom - top};
}

std::string NSStringFromRect(const CGRect& rect) {
  return "{{" + numberText(rect.origin.x) + ", " + numberText(rect.origin.y) + "}, {" + numberText(rect.size.width) +
         ", " + numberText(rect.size.height) + "}}";
}

// Walks through a pattern in which # stands for a number. Spaces may precede each part and follow
// the last one; anything else that differs, including text left over at the end, gives a default
// rectangle, which is not a null one.
CGRect NSRectFromString(std::string_view text) {
  std::array<CGFloat, 4> numbers;
  auto next = numbers.begin();
  auto skipSpaces = [&] { text.remove_prefix(std::min(text.find_first_not_of(' '), text.size())); };
  for (char expected : std::string_view("{{#,#},{#,#}}")) {
    skipSpaces();
    if (expected == '#') {
      auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), *next);
      // The reader of numbers accepts "nan" and "inf" as well, hence the second test. It also
      // moves on to the next number, which happens just when this one could be read.
      if (error != std::errc() || !std::isfinite(*next++)) return {};
      text.remove_prefix(end - text.data());
    } else {
      if (!text.starts_with(expected)) return {};
      text.remove_prefix(1);
    }
  }
  skipSpaces();
  return text.empty() ? CGRect(numbers[0], numbers[1], numbers[2], numbers[3]) : CGRect();
}

}

std::size_t std::hash<CorvinaKit::CGPoint>::operator()(CorvinaKit::CGPoint point) const {
  return CorvinaKit::combinedHash({point.x, point.y});
}
std::size_t std::hash<CorvinaKit::CGSize>::operator()(CorvinaKit::CGSize size) const {
  return CorvinaKit::combinedHash({size.width, size.height});
}
std::size_t std::hash<CorvinaKit::CGRect>::operator()(const CorvinaKit::CGRect& rect) const {
  return CorvinaKit::combinedHash({rect.origin.x, rect.origin.y, rect.size.width, rect.size.height});
}

namespace CorvinaKit {

// Leading is left unless the layout runs from right to left. directional() is the exact reverse
// for the same direction, so the two must change together.
UIEdgeInsets resolved(const NSDirectionalEdgeInsets& insets, UIUserInterfaceLayoutDirection direction) {
  return direction == UIUserInterfaceLayoutDirection::rightToLeft
             ? UIEdgeInsets{insets.top, insets.trailing, insets.bottom, insets.leading}
             : UIEdgeInsets{insets.top, insets.leading, insets.bottom, insets.trailing};
}

NSDirectionalEdgeInsets directional(const UIEdgeInsets& insets, UIUserInterfaceLayoutDirection direction) {
  return direction == UIUserInterfaceLayoutDirection::rightToLeft
             ? NSDirectionalEdgeInsets{insets.top, insets.right, insets.bottom, insets.left}
             : NSDirectionalEdgeInsets{insets.top, insets.left, insets.bottom, insets.right};
}

// Scales by the larger ratio to cover and by the smaller to fit. A picture of 100 × 50 in a square
// of 200 has the ratios 2 and 4: it fits as 200 × 100, and covers as 400 × 200, reaching out 100
// on both sides. A picture without area has no ratio and takes the whole rectangle.
CGRect aspectRect(CGSize picture, const CGRect& in, bool covers) {
  if (!(picture.width > 0 && picture.height > 0)) return in;
  const CGFloat x = in.width() / picture.width, y = in.height() / picture.height;
  const CGFloat scale = covers ? std::max(x, y) : std::min(x, y);
  const CGSize size{picture.width * scale, picture.height * scale};
  return {in.midX() - size.width / 2, in.midY() - size.height / 2, size.width, size.height};
}

// The two steps change one axis each, so their order is free. The size stays as it is, even if it
// is not whole.
CGRect UIRectCenteredIntegralRectScale(CGRect rect, CGRect in, CGFloat scale) {
  return UIRectCenteredXInRectScale(UIRectCenteredYInRectScale(rect, in, scale), in, scale);
}

CGRect UIRectCenteredXInRectScale(CGRect rect, CGRect in, CGFloat scale) {
  rect.origin.x = centered(rect.width(), in.minX(), in.width(), scale);
  return rect;
}

CGRect UIRectCenteredYInRectScale(CGRect rect, CGRect in, CGFloat scale) {
  rect.origin.y = centered(rect.height(), in.minY(), in.height(), scale);
  return rect;
}

CGAffineTransform CGAffineTransform::scale(CGFloat x, CGFloat y) { return {x, 0, 0, y, 0, 0}; }
CGAffineTransform CGAffineTransform::translation(CGFloat x, CGFloat y) { return {1, 0, 0, 1, x, y}; }
CGAffineTransform CGAffineTransform::rotation(CGFloat angle) {
  return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
}

// The result applies this transform first and `next` second. The translation is moved by the whole
// of `next`, including its own translation, which is why it goes through apply().
CGAffineTransform CGAffineTransform::concatenating(const CGAffineTransform& next) const {
  auto moved = next.apply({tx, ty});
  return {a * next.a + b * next.c,
          a * next.b + b * next.d,
          c * next.a + d * next.c,
          c * next.b + d * next.d,
          moved.x,
          moved.y};
}

std::optional<CGAffineTransform> CGAffineTransform::inverted() const {
  auto determinant = a * d - b * c;
  // Without a determinant the plane has collapsed to a line or a point, and no way leads back.
  if (determinant == 0 || !std::isfinite(determinant)) return {};
  return CGAffineTransform{d / determinant,
                           -b / determinant,
                           -c / determinant,
                           a / determinant,
                           (c * ty - d * tx) / determinant,
                           (b * tx - a * ty) / determinant};
}

CGPoint CGAffineTransform::apply(CGPoint point) const {
  return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty};
}

CGRect CGAffineTransform::apply(const CGRect& rect) const {
  if (rect.isNull()) return rect;
  if (b == 0 && c == 0) {  // as nearly always
    // The braces matter: this form of minmax returns values, while the one with two arguments
    // would return references to numbers that are gone by the next line. Sorting is needed since a
    // negative scale swaps the edges.
    const auto [left, right] = std::minmax({a * rect.minX() + tx, a * rect.maxX() + tx});
    const auto [top, bottom] = std::minmax({d * rect.minY() + ty, d * rect.maxY() + ty});
    return {left, top, right - left, bottom - top};
  }
  // A turned rectangle is no longer upright, so the result is the smallest upright one around its
  // four moved corners.
  std::array corners{apply(rect.origin), apply(CGPoint{rect.maxX(), rect.minY()}),
                     apply(CGPoint{rect.minX(), rect.maxY()}), apply(CGPoint{rect.maxX(), rect.maxY()})};
  auto [left, right] = std::ranges::minmax(corners, {}, &CGPoint::x);
  auto [top, bottom] = std::ranges::minmax(corners, {}, &CGPoint::y);
  return {left.x, top.y, right.x - left.x, bottom.y - top.y};
}

}
