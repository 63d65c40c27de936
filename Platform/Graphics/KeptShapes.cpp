#include "Platform/Graphics/KeptShapes.h"

#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <functional>
#include <list>
#include <string_view>
#include <utility>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"

namespace {

using Element = QPainterPath::Element;

// Where an outline only runs along an axis, it looks the same all the way. A few pixels stand for that stretch, and are
// painted again and again: to enlarge a single one takes several times as long.
constexpr int keptOfStretch = 64;
struct Stretch {
  int at = 0;  // its first pixel
  int leftOut = 0;  // how many more there are than those that are kept
};

Stretch longestStretch(const QPainterPath& outline, qreal Element::*along, qreal Element::*across, int reach) {
  std::vector<std::pair<qreal, qreal>> bends;
  const auto add = [&](std::initializer_list<Element> points) {
    const auto [least, greatest] = std::ranges::minmax(points, {}, along);
    const auto isStraight = [&](const Element& point) { return point.*across == points.begin()->*across; };
    if (!std::ranges::all_of(points, isStraight)) bends.emplace_back(least.*along, greatest.*along);
  };
  Element start{}, last{};
  for (int i = 0; i < outline.elementCount(); ++i) {
    const auto point = outline.elementAt(i);
    if (point.isMoveTo()) {
      add({last, start});
      start = last = point;
    } else if (point.isLineTo()) {
      add({last, point});
      last = point;
    } else {
      add({last, point, outline.elementAt(i + 1), outline.elementAt(i + 2)});
      last = outline.elementAt(i += 2);
    }
  }
  add({last, start});
  std::ranges::sort(bends);
  Stretch longest;
  for (std::size_t i = 1; i < bends.size(); ++i) {
    bends[i].second = std::max(bends[i].second, bends[i - 1].second);
    const int from = int(std::ceil(bends[i - 1].second)) + reach, to = int(std::floor(bends[i].first)) - reach;
    if (to - from - keptOfStretch > longest.leftOut) longest = {from, to - from - keptOfStretch};
  }
  return longest;
}

struct KeptShape {
  std::vector<double> key;  // the outline without its stretches, the deviation, the colour
  std::size_t hash = 0;
  QImage picture{};
};

const QImage& pictureOf(const QPainterPath& outline, QRect box, CGFloat deviation, QRgb color) {
  KeptShape wanted{.key = {deviation, double(color), double(outline.fillRule())}};
  for (int i = 0; i < outline.elementCount(); ++i) {
    const auto point = outline.elementAt(i);
    wanted.key.insert(wanted.key.end(), {double(point.type), point.x, point.y});
  }
  const auto* bytes = reinterpret_cast<const char*>(wanted.key.data());
  wanted.hash = std::hash<std::string_view>()({bytes, wanted.key.size() * sizeof(double)});

  constexpr qint64 mostPixels = 3'000'000;
  static auto& kept = *new std::list<KeptShape>;
  static qint64 pixels = 0;
  const auto found = std::ranges::find_if(
      kept, [&](const KeptShape& each) { return each.hash == wanted.hash && each.key == wanted.key; });
  if (found != kept.end()) {
    kept.splice(kept.begin(), kept, found);
    return kept.front().picture;
  }
  wanted.picture = QImage(box.size(), QImage::Format_ARGB32_Premultiplied);
  wanted.picture.fill(0);
  QPainter painter(&wanted.picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(-box.topLeft());
  painter.fillPath(outline, QColor(color));
  painter.end();
  if (deviation > 0) wanted.picture = make<CGImage>(wanted.picture)->blurred(deviation)->qImage();
  const auto sizeOf = [](const KeptShape& each) { return qint64(each.picture.width()) * each.picture.height(); };
  pixels += sizeOf(wanted);
  kept.push_front(std::move(wanted));
  while (pixels > mostPixels && kept.size() > 1) {
    pixels -= sizeOf(kept.back());
    kept.pop_back();
  }
  return kept.front().picture;
}

}

bool isWorthKeeping(const QPainterPath& outline) {
  constexpr int mostElements = 400;
  constexpr double mostPixels = 400'000;
  const auto size = outline.boundingRect().size();
  return outline.elementCount() > 5 && outline.elementCount() < mostElements &&
         size.width() * size.height() < mostPixels;
}

void paintKeptShape(QPainter& painter, const QPainterPath& outline, const CGColor& color, CGFloat deviation) {
  const int reach = int(std::ceil(3 * deviation)) + 1;
  // Counted from the outline's own corner and rounded to what eyes can tell, so that all that look alike have the same
  // key.
  const auto corner = outline.boundingRect().topLeft();
  constexpr double imprecision = 1e-6;
  const QPoint origin(int(std::floor(corner.x() + imprecision)), int(std::floor(corner.y() + imprecision)));
  const double parts = deviation < 3 ? 16 : 2;
  auto shortened = outline;
  for (int i = 0; i < outline.elementCount(); ++i) {
    const auto [x, y] = std::pair(outline.elementAt(i).x - origin.x(), outline.elementAt(i).y - origin.y());
    shortened.setElementPositionAt(i, std::round(x * parts) / parts, std::round(y * parts) / parts);
  }
  const auto columns = longestStretch(shortened, &Element::x, &Element::y, reach);
  const auto rows = longestStretch(shortened, &Element::y, &Element::x, reach);
  for (int i = 0; i < shortened.elementCount(); ++i) {
    const auto point = shortened.elementAt(i);
    shortened.setElementPositionAt(i, point.x > columns.at ? point.x - columns.leftOut : point.x,
                                   point.y > rows.at ? point.y - rows.leftOut : point.y);
  }
  const auto box = shortened.boundingRect().toAlignedRect().adjusted(-reach, -reach, reach, reach);
  const auto& picture = pictureOf(shortened, box, deviation, qColor({color.red, color.green, color.blue}).rgb());

  struct Part {
    int from, length, to;
  };
  const auto partsOf = [](const Stretch& stretch, int start, int length) {
    if (!stretch.leftOut) return std::vector{Part{0, length, 0}};
    const int before = stretch.at - start, after = before + keptOfStretch, end = after + stretch.leftOut;
    std::vector<Part> parts{{0, before, 0}, {after, length - after, end}};
    for (int to = before; to < end; to += keptOfStretch)
      parts.push_back({before, std::min(keptOfStretch, end - to), to});
    return parts;
  };
  const auto across = partsOf(columns, box.left(), box.width());
  painter.save();
  painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
  painter.setOpacity(painter.opacity() * color.alpha);
  painter.translate(origin + box.topLeft());
  for (const auto& y : partsOf(rows, box.top(), box.height()))
    for (const auto& x : across)
      painter.drawImage(QPoint(x.to, y.to), picture, QRect(x.from, y.from, x.length, y.length));
  painter.restore();
}
