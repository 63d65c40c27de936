/*
 * Builds outlines from moves, lines, cubic curves and closings, and measures, cuts, strokes, mixes
 * and combines them. The steps are the lasting form: painterPath() turns them into a QPainterPath
 * when Qt has to test, flatten or stroke them, and from() turns a stroke back into steps.
 * Combining and trimming flatten the path at a larger size first, so curves come back from them as
 * short lines. The corner radius is kept beside the steps for roundedRect() with equal radii, and
 * is lost when a path is transformed, combined or cut.
 */
#include "Platform/Graphics/CGPath.h"

#include <QPainterPath>
#include <QTransform>
#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <polyclipping/clipper.hpp>

#include "Platform/Graphics/CGContext.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat fullCircle = 2 * std::numbers::pi;
constexpr CGFloat curveThreshold = 0.05;  // how far the outline of a stroke may be off, in points
constexpr CGFloat fineness = 16;  // paths are cut and combined at this size, since curves become lines of a unit there
constexpr CGFloat steps = 1024;  // of such a unit, since only whole numbers are combined without gaps

// The rasteriser takes no endless coordinates.
QPointF limited(CGPoint point) { return {std::clamp(point.x, -1e6, 1e6), std::clamp(point.y, -1e6, 1e6)}; }

CGPoint mix(CGPoint start, CGPoint end, CGFloat fraction) {
  return {std::lerp(start.x, end.x, fraction), std::lerp(start.y, end.y, fraction)};
}

// The part of a side that belongs to a corner, when its other corner has the radius `other`.
CGFloat share(CGFloat side, CGFloat radius, CGFloat other) { return std::max(side, 0.0) / (1 + other / radius); }

// One corner of a rounded rectangle: where its curve leaves the edges and where it is steered, from the corner.
struct Corner {
  CGFloat edge = 0, control = 0;
  Corner(CGFloat radius, CGFloat width, CGFloat besideIt, CGFloat height, CGFloat aboveOrBelow, CGCornerCurve curve) {
    if (radius <= 0) return;
    // The corner has to fit both of its sides, so the tighter one decides.
    auto room = std::min(share(width, radius, besideIt), share(height, radius, aboveOrBelow));
    radius = std::min(radius, room);
    edge = curve == CGCornerCurve::continuous ? std::min(1.3 * radius, room) : radius;
    // Puts the middle of the curve at (edge + 3 × control) / 8 = 0.293 × radius from both sides,
    // which is where a circle passes. A continuous corner thus starts earlier but cuts off as much
    // in its middle. For a circular one the control comes to 0.448 × radius, the usual
    // approximation of a quarter circle.
    control = (2.343 * radius - edge) / 3;
  }
};

// The points come out enlarged by `fineness`, and callers have to divide by it.
QList<QPolygonF> outlines(const CGPath& path) {
  return path.painterPath().toSubpathPolygons(QTransform::fromScale(fineness, fineness));
}

CGPath combined(const CGPath& one, const CGPath& other, ClipperLib::ClipType operation) {
  ClipperLib::Clipper clipper;
  auto add = [&](const CGPath& path, ClipperLib::PolyType role) {
    for (const auto& outline : outlines(path)) {
      ClipperLib::Path points;
      // One point becomes 16 × 1024 = 16384 whole units. Coordinates of up to a million points
      // thus need 64 bits.
      for (auto point : outline) points.emplace_back(std::llround(point.x() * steps), std::llround(point.y() * steps));
      clipper.AddPath(points, role, true);
    }
  };
  add(one, ClipperLib::ptSubject);
  add(other, ClipperLib::ptClip);
  ClipperLib::Paths areas;  // holes run the other way
  // Non-zero matches the winding fill that painterPath() sets, so a path covers the same area here
  // as when it is drawn.
  clipper.Execute(operation, areas, ClipperLib::pftNonZero, ClipperLib::pftNonZero);

  CGPath result;
  for (const auto& area : areas) {
    result.move({CGFloat(area.front().X), CGFloat(area.front().Y)});
    for (const auto& point : area) result.addLine({CGFloat(point.X), CGFloat(point.Y)});
    result.close();
  }
  return result.applying(CGAffineTransform::scale(1 / (steps * fineness), 1 / (steps * fineness)));
}

}

CGPath CGPath::rect(const CGRect& rect) {
  CGPath path;
  path.move(rect.origin);
  path.addLine({rect.maxX(), rect.minY()});
  path.addLine({rect.maxX(), rect.maxY()});
  path.addLine({rect.minX(), rect.maxY()});
  path.close();
  return path;
}

CGPath CGPath::ellipse(const CGRect& in) {
  // A circle of radius 1 around the origin, which the transform then stretches to half the width
  // and height and moves to the middle.
  auto circle = arc({}, 1, 0, fullCircle, true);
  circle.close();
  return circle.applying({in.width() / 2, 0, 0, in.height() / 2, in.midX(), in.midY()});
}

CGPath CGPath::roundedRect(const CGRect& rect, CGFloat cornerRadius, CGCornerCurve curve) {
  return roundedRect(rect, {cornerRadius, cornerRadius, cornerRadius, cornerRadius}, curve);
}

// Starts behind the top left corner, goes round clockwise and draws that corner last. The steps
// are the same ten kinds for whatever radii, even zero, so that mixed() can turn one rounded
// rectangle into another.
CGPath CGPath::roundedRect(const CGRect& rect, const CGCornerRadii& radii, CGCornerCurve curve) {
  auto possible = [](CGFloat radius) {
    // NaN fails the comparison and becomes 0. Infinity becomes the largest number, since dividing
    // one infinity by another in share() would give NaN.
    return radius > 0 ? std::min(radius, std::numeric_limits<CGFloat>::max()) : 0.0;
  };
  auto topLeft = possible(radii.topLeft), topRight = possible(radii.topRight);
  auto bottomLeft = possible(radii.bottomLeft), bottomRight = possible(radii.bottomRight);
  auto left = rect.minX(), top = rect.minY(), right = rect.maxX(), bottom = rect.maxY();

  CGPath path;
  Corner corner(topLeft, rect.width(), topRight, rect.height(), bottomLeft, curve);
  path.move({left + corner.edge, top});
  // Kept for the end, as `corner` is used again for the other three.
  auto start = corner;

  corner = Corner(topRight, rect.width(), topLeft, rect.height(), bottomRight, curve);
  path.addLine({right - corner.edge, top});
  path.addCurve({right, top + corner.edge}, {right - corner.control, top}, {right, top + corner.control});

  corner = Corner(bottomRight, rect.width(), bottomLeft, rect.height(), topRight, curve);
  path.addLine({right, bottom - corner.edge});
  path.addCurve({right - corner.edge, bottom}, {right, bottom - corner.control}, {right - corner.control, bottom});

  corner = Corner(bottomLeft, rect.width(), bottomRight, rect.height(), topLeft, curve);
  path.addLine({left + corner.edge, bottom});
  path.addCurve({left, bottom - corner.edge}, {left + corner.control, bottom}, {left, bottom - corner.control});

  path.addLine({left, top + start.edge});
  path.addCurve({left + start.edge, top}, {left, top + start.control}, {left + start.control, top});
  path.close();
  if (radii == CGCornerRadii{radii.topLeft, radii.topLeft, radii.topLeft, radii.topLeft})
    path.cornerRadius_ = radii.topLeft;
  return path;
}

CGPath CGPath::arc(CGPoint center, CGFloat radius, CGFloat startAngle, CGFloat endAngle, bool clockwise) {
  CGPath path;
  path.addArc(center, radius, startAngle, endAngle, clockwise);
  return path;
}

// The target sits in the last of the three places for moves, lines and curves alike, and
// painterPath() reads it there.
void CGPath::move(CGPoint to) { steps_.push_back({Step::Kind::move, {CGPoint(), CGPoint(), to}}); }
void CGPath::addLine(CGPoint to) {
  if (steps_.empty()) return move(to);
  steps_.push_back({Step::Kind::line, {CGPoint(), CGPoint(), to}});
}
void CGPath::addCurve(CGPoint to, CGPoint control1, CGPoint control2) {
  // A curve needs a point to start from; without one it starts at its first control point.
  if (steps_.empty()) move(control1);
  steps_.push_back({Step::Kind::curve, {control1, control2, to}});
}

void CGPath::addArc(CGPoint center, CGFloat radius, CGFloat startAngle, CGFloat endAngle, bool clockwise) {
  auto sweep = clockwise ? endAngle - startAngle : startAngle - endAngle;
  if (!std::isfinite(sweep)) return;
  // Brings the sweep into one turn. Clockwise from a quarter turn to 0 gives minus a quarter,
  // which becomes three quarters, and a sweep of more than a turn is cut to a full circle.
  sweep = sweep < 0 ? std::fmod(sweep, fullCircle) + fullCircle : std::min(sweep, fullCircle);

  // Always four curves, so that any two arcs mix.
  auto quarter = (clockwise ? sweep : -sweep) / 4, reach = radius * 4 / 3 * std::tan(quarter / 4);
  // The point at an angle on the circle, shifted by `along` in the direction of growing angles.
  auto pointAt = [&](CGFloat angle, CGFloat along) {
    return CGPoint{center.x + radius * std::cos(angle) - along * std::sin(angle),
                   center.y + radius * std::sin(angle) + along * std::cos(angle)};
  };
  // Joins the arc to what the path has so far, or starts the path if it is empty.
  addLine(pointAt(startAngle, 0));
  for (int i = 0; i < 4; ++i) {
    auto from = startAngle + i * quarter, to = from + quarter;
    addCurve(pointAt(to, 0), pointAt(from, reach), pointAt(to, -reach));
  }
}

void CGPath::close() {
  if (!steps_.empty()) steps_.push_back({Step::Kind::close});
}

bool CGPath::isEmpty() const { return steps_.empty(); }

CGRect CGPath::boundingBox() const {
  // Null rather than a rectangle at the origin, so that uniting it with other boxes adds nothing.
  if (isEmpty()) return CGRect::null();
  auto box = painterPath().boundingRect();
  return {box.x(), box.y(), box.width(), box.height()};
}

CGFloat CGPath::cornerRadius() const { return cornerRadius_; }
bool CGPath::contains(CGPoint point) const { return painterPath().contains(QPointF(point.x, point.y)); }

CGPath CGPath::applying(const CGAffineTransform& transform) const {
  auto result = *this;
  // The transform may stretch or turn the corners, and one radius would no longer describe them.
  result.cornerRadius_ = 0;
  for (auto& step : result.steps_) {
    for (auto& point : step.points) point = transform.apply(point);
  }
  return result;
}

CGPath CGPath::united(const CGPath& other) const { return combined(*this, other, ClipperLib::ctUnion); }
CGPath CGPath::subtracting(const CGPath& other) const { return combined(*this, other, ClipperLib::ctDifference); }
CGPath CGPath::intersection(const CGPath& other) const { return combined(*this, other, ClipperLib::ctIntersection); }

CGPath CGPath::stroked(const CGStroke& stroke) const {
  QPainterPathStroker stroker;
  stroker.setWidth(stroke.width);
  stroker.setCapStyle(stroke.cap == CGStroke::End::round ? Qt::RoundCap : Qt::FlatCap);
  // This kind of miter becomes a bevel when the limit is exceeded.
  stroker.setJoinStyle(stroke.join == CGStroke::Join::round ? Qt::RoundJoin : Qt::SvgMiterJoin);
  stroker.setMiterLimit(stroke.miterLimit);
  stroker.setCurveThreshold(curveThreshold);
  return from(stroker.createStroke(painterPath()));
}

// Keeps the part between two fractions of the total length, counted through all outlines in turn.
// For a square of side 10 from 0.125 to 0.5, start is 5 and end is 20: half of the first side and
// the whole of the second remain. The whole range returns the path itself, with its curves and
// corner radius.
CGPath CGPath::trimmed(CGFloat from, CGFloat to) const {
  if (from <= 0 && to >= 1) return *this;
  // Named in full because the variable hides the function from its own name onwards.
  auto outlines = CorvinaKit::outlines(*this);
  CGFloat length = 0;
  auto forEachLine = [&](auto visit) {
    for (auto& outline : outlines) {
      for (qsizetype i = 1; i < outline.size(); ++i) {
        auto difference = outline[i] - outline[i - 1];
        visit(outline[i - 1], difference, std::hypot(difference.x(), difference.y()), i == 1);
      }
    }
  };
  forEachLine([&](QPointF, QPointF, CGFloat lineLength, bool) { length += lineLength; });

  CGPath result;
  CGFloat start = std::max(from, 0.0) * length, end = std::min(to, 1.0) * length, position = 0;
  bool isDrawing = false;
  forEachLine([&](QPointF origin, QPointF difference, CGFloat lineLength, bool isFirst) {
    auto first = std::max(start - position, 0.0), last = std::min(end - position, lineLength);
    position += lineLength;
    // The next outline starts elsewhere, and without a new move a line would be drawn across the
    // gap.
    if (isFirst) isDrawing = false;
    // Also passes over lines without length, by which pointAt() would otherwise divide.
    if (!(first < last)) return;
    auto pointAt = [&](CGFloat distance) {
      auto point = (origin + difference * (distance / lineLength)) / fineness;
      return CGPoint{point.x(), point.y()};
    };
    if (!isDrawing) result.move(pointAt(first));
    isDrawing = true;
    result.addLine(pointAt(last));
  });
  return result;
}

CGPath CGPath::mixed(const CGPath& end, CGFloat fraction) const {
  // Steps are matched one by one, so paths built differently cannot be mixed and the end is taken
  // at once.
  if (!std::ranges::equal(steps_, end.steps_, {}, &Step::kind, &Step::kind)) return end;
  auto result = end;
  result.cornerRadius_ = std::lerp(cornerRadius_, end.cornerRadius_, fraction);
  for (std::size_t i = 0; i < steps_.size(); ++i) {
    for (std::size_t j = 0; j < 3; ++j)
      result.steps_[i].points[j] = mix(steps_[i].points[j], end.steps_[i].points[j], fraction);
  }
  return result;
}

QPainterPath CGPath::painterPath() const {
  QPainterPath path;
  path.setFillRule(Qt::WindingFill);
  for (auto& [kind, points] : steps_) {
    // A NaN would pass through limited() unchanged, so one such point gives up the whole path.
    if (std::ranges::any_of(points, [](CGPoint point) { return std::isnan(point.x) || std::isnan(point.y); }))
      return {};
    switch (kind) {
      case Step::Kind::move:
        path.moveTo(limited(points[2]));
        break;
      case Step::Kind::line:
        path.lineTo(limited(points[2]));
        break;
      case Step::Kind::curve:
        path.cubicTo(limited(points[0]), limited(points[1]), limited(points[2]));
        break;
      case Step::Kind::close:
        path.closeSubpath();
        break;
    }
  }
  return path;
}

CGPath CGPath::from(const QPainterPath& path) {
  CGPath result;
  auto pointAt = [&](int index) { return CGPoint{path.elementAt(index).x, path.elementAt(index).y}; };
  for (int i = 0; i < path.elementCount(); ++i) {
    switch (path.elementAt(i).type) {
      case QPainterPath::MoveToElement:
        result.move(pointAt(i));
        break;
      case QPainterPath::LineToElement:
        result.addLine(pointAt(i));
        break;
      case QPainterPath::CurveToElement:
        // Qt lists a curve as three elements, first the two control points and then the end, while
        // addCurve() takes the end first. The other two elements are skipped below.
        result.addCurve(pointAt(i + 2), pointAt(i), pointAt(i + 1));
        i += 2;
        break;
      case QPainterPath::CurveToDataElement:
        break;
    }
  }
  return result;
}

}
