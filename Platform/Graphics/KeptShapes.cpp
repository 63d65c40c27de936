/*
 * Paints filled or blurred outlines from kept pictures, so that the same shape elsewhere, longer
 * or more transparent costs no new painting. paintKeptShape moves the outline to its own corner,
 * rounds it and cuts out the longest uniform stretch in each direction. keptShape then finds or
 * makes the picture of the shortened outline, and paintStretched repeats the strips left of the
 * stretches until the full size is reached. The steps depend on this order, as the key is made of
 * the rounded and shortened points.
 */
#include "Platform/Graphics/KeptShapes.h"

#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/KeptPictures.h"
#include "Platform/Graphics/ResizedPicture.h"

namespace CorvinaKit {

namespace {

using Element = QPainterPath::Element;

// Where an outline only runs along an axis, it looks the same all the way. A few pixels stand for that stretch, and are
// painted again and again: to enlarge a single one takes several times as long.
constexpr int keptOfStretch = 64;
struct Stretch {
  int at = 0;  // its first pixel
  int leftOut = 0;  // how many more there are than those that are kept
};

// Collects the spans along one axis where the outline does anything but run parallel to it, and
// takes the widest gap between them. The gap loses reach pixels at both ends, where blur from the
// bends still shows. For a width of 300 with bends up to 10 and from 290, and a reach of 1, it
// runs from 11 to 289: 278 pixels, of which 64 are kept and 214 left out.
Stretch longestStretch(const std::vector<Element>& outline, qreal Element::*along, qreal Element::*across, int reach) {
  std::vector<std::pair<qreal, qreal>> bends;
  const auto add = [&](std::initializer_list<Element> points) {
    const auto [least, greatest] = std::ranges::minmax(points, {}, along);
    const auto isStraight = [&](const Element& point) { return point.*across == points.begin()->*across; };
    // A line at right angles to the axis gives a span of no length, which still separates two
    // gaps.
    if (!std::ranges::all_of(points, isStraight)) bends.emplace_back(least.*along, greatest.*along);
  };
  Element start{}, last{};
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const auto& point = outline[i];
    if (point.isMoveTo()) {
      // Filling closes an open part with a straight line, so that line counts as well. For the
      // first part both points are equal and nothing is added.
      add({last, start});
      start = last = point;
    } else if (point.isLineTo()) {
      add({last, point});
      last = point;
    } else {
      // A curve takes up three elements. It stays within the range of its control points, so their
      // least and greatest values suffice.
      add({last, point, outline[i + 1], outline[i + 2]});
      last = outline[i += 2];
    }
  }
  add({last, start});
  std::ranges::sort(bends);
  Stretch longest;
  for (std::size_t i = 1; i < bends.size(); ++i) {
    // Carries the furthest end along. After spans 0 to 100 and 20 to 30, one that starts at 50
    // must not seem to follow a gap.
    bends[i].second = std::max(bends[i].second, bends[i - 1].second);
    const int from = int(std::ceil(bends[i - 1].second)) + reach, to = int(std::floor(bends[i].first)) - reach;
    if (to - from - keptOfStretch > longest.leftOut) longest = {from, to - from - keptOfStretch};
  }
  return longest;
}

using ShapeKey = std::vector<double>;  // the outline without its stretches, the deviation, the colour
struct HashOfShape {
  std::size_t operator()(const ShapeKey& key) const {
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(key.data()), key.size() * sizeof(double)});
  }
};

QImage filledShape(const QPainterPath& outline, const QRect& box, QRgb color, QSize size = {}) {
  if (size.isEmpty()) size = box.size();
  QImage picture(size, QImage::Format_ARGB32_Premultiplied);
  // A new QImage holds arbitrary pixels.
  picture.fill(0);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(double(size.width()) / box.width(), double(size.height()) / box.height());
  // Applies to the points before the scale does: the box's corner goes to 0, then the box is
  // fitted to the size.
  painter.translate(-box.topLeft());
  painter.fillPath(outline, QColor(color));
  return picture;
}

// What is blurred holds no detail: it is painted small and enlarged.
QImage blurredShape(const QPainterPath& outline, const QRect& box, CGFloat deviation, QRgb color) {
  constexpr CGFloat sharpest = 3;
  // A deviation of 10 gives 3, so a box 300 wide is painted 100 wide and blurred by 3.33. Below 6
  // nothing is reduced.
  const auto reduction = std::max(std::floor(deviation / sharpest), 1.0);
  const auto reduced = [&](int length) { return std::max(1, int(std::lround(length / reduction))); };
  const QSize size(reduced(box.width()), reduced(box.height()));
  const auto small = make<CGImage>(filledShape(outline, box, color, size));
  // Uses the width that rounding really gave, not the reduction itself.
  return enlargedPicture(small->blurred(deviation * size.width() / box.width())->qImage(), box.size());
}

QPainterPath pathOf(const std::vector<Element>& outline, Qt::FillRule fillRule) {
  QPainterPath path;
  path.setFillRule(fillRule);
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const auto& point = outline[i];
    if (point.isMoveTo()) {
      path.moveTo(point);
    } else if (point.isLineTo()) {
      path.lineTo(point);
    } else {
      path.cubicTo(point, outline[i + 1], outline[i + 2]);
      i += 2;
    }
  }
  return path;
}

const KeptPicture& keptShape(const std::vector<Element>& outline, Qt::FillRule fillRule, CGFloat deviation, int reach,
                             QRgb color) {
  // The reach is not part of the key because it follows from the deviation.
  ShapeKey key = {deviation, double(color), double(fillRule)};
  for (const auto& point : outline) key.insert(key.end(), {double(point.type), point.x, point.y});
  static auto& kept = *new KeptPictures<ShapeKey, HashOfShape>(3'000'000);
  // The reference holds until the next call, which may push this picture out. The newest one
  // itself is never removed, however large.
  return kept.find(std::move(key), [&]() -> KeptPicture {
    const auto path = pathOf(outline, fillRule);
    // Leaves room for the blur and for softened edges, so the picture starts above and left of the
    // outline's corner.
    const auto box = path.boundingRect().toAlignedRect().adjusted(-reach, -reach, reach, reach);
    return {deviation > 0 ? blurredShape(path, box, deviation, color) : filledShape(path, box, color), box.topLeft()};
  });
}

// Splits each direction into start, repeated middle and end, which makes up to nine parts. Only
// what touches seen is painted.
void paintStretched(QPainter& painter, const KeptPicture& shape, const Stretch& columns, const Stretch& rows,
                    const QRect& seen) {
  struct Part {
    // from and step are measured in the picture, to and length in the finished shape.
    int from, length, to, step;  // so many pixels of it are painted again and again
  };
  const auto partsOf = [](const Stretch& stretch, int start, int length) {
    if (!stretch.leftOut) return std::vector{Part{0, length, 0, length}};
    // With at 11, start -1 and 214 left out, the first 12 pixels stay, the next 64 fill 278, and
    // the rest moves from 76 to 290.
    const int before = stretch.at - start, after = before + keptOfStretch;
    return std::vector{Part{0, before, 0, before}, Part{before, keptOfStretch + stretch.leftOut, before, keptOfStretch},
                       Part{after, length - after, after + stretch.leftOut, length - after}};
  };
  const auto& picture = shape.picture;
  for (const auto& y : partsOf(rows, shape.start.y(), picture.height()))
    for (const auto& x : partsOf(columns, shape.start.x(), picture.width())) {
      const auto place = QRect(x.to, y.to, x.length, y.length).intersected(seen);
      // Also keeps parts without length away from the divisions by step below.
      if (place.isEmpty()) continue;
      const auto inside = picture.pixel(x.from, y.from);
      // Where both directions repeat, nothing changes either way, so one pixel speaks for the
      // whole part and a plain fill will do.
      const bool isPlain = x.step < x.length && y.step < y.length && qAlpha(inside) == 255;
      // Begins with the repetition that place.top() falls into: from 12 in steps of 64, a top of
      // 200 gives 140.
      for (int top = y.to + (place.top() - y.to) / y.step * y.step; top <= place.bottom(); top += y.step) {
        // The last repetition is cut to what remains: 278 is four times 64 and then 22.
        const int height = std::min(y.step, y.to + y.length - top);
        if (isPlain) {
          painter.fillRect(QRect(place.left(), top, place.width(), height).intersected(place), QColor(inside));
          continue;
        }
        for (int left = x.to + (place.left() - x.to) / x.step * x.step; left <= place.right(); left += x.step)
          painter.drawImage(QPoint(left, top), picture,
                            QRect(x.from, y.from, std::min(x.step, x.to + x.length - left), height));
      }
    }
}

}

bool isWorthKeeping(const QPainterPath& outline) {
  constexpr int mostElements = 400;
  constexpr double mostPixels = 400'000;
  const auto size = outline.boundingRect().size();
  // A plain rectangle has five elements, a move and four lines, and is turned down.
  return outline.elementCount() > 5 && outline.elementCount() < mostElements &&
         size.width() * size.height() < mostPixels;
}

void paintKeptShape(QPainter& painter, const QPainterPath& outline, const CGColor& color, const CGRect& visible,
                    CGFloat deviation) {
  if (outline.isEmpty()) return;
  // Beyond three deviations hardly anything of a blur is left. The extra pixel is for softened
  // edges.
  const int reach = int(std::ceil(3 * deviation)) + 1;
  std::vector<Element> points;
  for (int i = 0; i < outline.elementCount(); ++i) points.push_back(outline.elementAt(i));
  // Counted from the outline's own corner and rounded to what eyes can tell, so that all that look alike have the same
  // key. Halfway between two parts no rounding error decides.
  constexpr double imprecision = 1e-6;
  const auto least = [&](qreal Element::*along) {
    // A corner at 9.9999999 counts as 10, not 9.
    return int(std::floor(std::ranges::min(points, {}, along).*along + imprecision));
  };
  const QPoint origin(least(&Element::x), least(&Element::y));
  // A sharp shape is told apart to a 16th of a pixel, a strongly blurred one to a half: 3.3
  // becomes 3.3125 or 3.5.
  const double parts = deviation < 3 ? 16 : 2;
  const auto nearestPart = [&](double place) { return std::floor(place * parts + 0.5 + imprecision) / parts; };
  for (auto& point : points) {
    point.x = nearestPart(point.x - origin.x());
    point.y = nearestPart(point.y - origin.y());
  }
  // Comes after the rounding, since longestStretch takes a line as straight only if its
  // coordinates are exactly equal.
  const auto columns = longestStretch(points, &Element::x, &Element::y, reach);
  const auto rows = longestStretch(points, &Element::y, &Element::x, reach);
  for (auto& point : points) {
    // With at 11 and 214 left out, a right edge at 300 moves to 86. Without a stretch, leftOut is
    // 0 and nothing moves.
    if (point.x > columns.at) point.x -= columns.leftOut;
    if (point.y > rows.at) point.y -= rows.leftOut;
  }
  const auto& kept =
      keptShape(points, outline.fillRule(), deviation, reach, qColor({color.red, color.green, color.blue}).rgb());
  painter.save();
  painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
  painter.setOpacity(painter.opacity() * color.alpha);
  const auto start = origin + kept.start;
  painter.translate(start);
  const QRectF seen(visible.minX(), visible.minY(), visible.width(), visible.height());
  // Brings the visible area into the picture's coordinates, which the painter now uses too.
  paintStretched(painter, kept, columns, rows, seen.toAlignedRect().translated(-start));
  painter.restore();
}

}
