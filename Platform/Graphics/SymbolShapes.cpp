/*
 * Turns the name of a symbol and a font weight into paths, and keeps the result. The name is first
 * looked up whole; while it is unknown, endings are taken off it and remembered as a form. The
 * texts of the drawing found are parsed into outlines, which are stroked, filled or cut according
 * to the form and weight. A circle and a slash come last, as they need the finished sign.
 */
#include "Platform/Graphics/SymbolShapes.h"

#include <array>
#include <charconv>
#include <cmath>
#include <map>
#include <memory>
#include <numbers>
#include <optional>
#include <string_view>
#include <vector>

namespace CorvinaKit {

namespace {

// Each text holds paths: M and L with a point, C with two control points and the end, Z closes. Whole paths of their
// own are O, a circle with centre and radius, R, a rounded rectangle with its sides and radius, and A, an arc with
// centre, radius and the angles in degrees between which it runs clockwise.
struct Drawing {
  // Lines are stroked as wide as the weight says, and only filled on request. Areas are solid in
  // every form. The fields are filled in by position below, so an entry with areas alone needs an
  // empty text for its lines.
  std::string_view name{};
  CGSize box{20, 20};
  std::string_view lines{}, areas{}, cuts{};  // cuts are lines that are taken away from the areas
};

// Shared by all the speakers. It is an area, so it is solid even without ".fill".
constexpr std::string_view speaker =
    "M 2.4 7 L 5 7 L 9.2 3.3 C 9.8 2.8 10.4 3.1 10.4 3.9 L 10.4 16.1 C 10.4 16.9 9.8 17.2 9.2 16.7 L 5 13 L 2.4 13 "
    "C 1.6 13 1.2 12.6 1.2 11.8 L 1.2 8.2 C 1.2 7.4 1.6 7 2.4 7 Z";

// Coordinates grow to the right and downwards: the tip of "chevron.down" is at 9.2, below its ends
// at 3. Strokes reach half their width beyond these points, so the outermost ones keep away from
// the edge of the box. Two names may share their lines and still differ, as only "forward" and
// "backward" follow the reading direction.
constexpr Drawing drawings[] = {
    {"chevron.left", {12, 20}, "M 9 3.6 L 2.8 10 L 9 16.4"},
    {"chevron.right", {12, 20}, "M 3 3.6 L 9.2 10 L 3 16.4"},
    {"chevron.backward", {12, 20}, "M 9 3.6 L 2.8 10 L 9 16.4"},
    {"chevron.forward", {12, 20}, "M 3 3.6 L 9.2 10 L 3 16.4"},
    {"chevron.up", {20, 12}, "M 3.6 9 L 10 2.8 L 16.4 9"},
    {"chevron.down", {20, 12}, "M 3.6 3 L 10 9.2 L 16.4 3"},
    {"arrow.down", {18, 20}, "M 9 2.8 L 9 17.2 M 3 11.2 L 9 17.2 L 15 11.2"},
    {"arrow.up.forward", {18, 18}, "M 3.6 14.4 L 14.2 3.8 M 5.6 3.8 L 14.2 3.8 L 14.2 12.4"},
    {"arrow.clockwise", {20, 20}, "A 9.6 10.6 7 22 318 M 14.8 5.9 L 17 8.4 M 17.3 3.3 L 17.3 8.7 L 11.9 8.7"},
    {"plus", {20, 20}, "M 10 2.8 L 10 17.2 M 2.8 10 L 17.2 10"},
    {"minus", {20, 20}, "M 2.8 10 L 17.2 10"},
    {"xmark", {20, 20}, "M 4 4 L 16 16 M 16 4 L 4 16"},
    {"checkmark", {20, 20}, "M 3.2 11 L 7.9 16 L 16.8 4"},
    {"line.3.horizontal", {20, 20}, "M 2.8 5.2 L 17.2 5.2 M 2.8 10 L 17.2 10 M 2.8 14.8 L 17.2 14.8"},
    {"circle", {22, 22}, "O 11 11 9.5"},
    {"ellipsis", {20, 20}, "", "O 3.6 10 1.7 O 10 10 1.7 O 16.4 10 1.7"},

    {"questionmark",
     {20, 20},
     "M 5.8 6.4 C 5.8 3.9 7.5 2.6 10 2.6 C 12.6 2.6 14.3 4.1 14.3 6.3 C 14.3 9.3 10 9.3 10 12.6",
     "O 10 16.7 1.3"},
    {"speaker", {24, 20}, "", speaker},
    {"speaker.low", {24, 20}, "A 8.6 10 5.2 -36 36", speaker},
    {"speaker.medium", {24, 20}, "A 8.6 10 5.2 -36 36 A 8.6 10 8.8 -40 40", speaker},
    {"speaker.high", {24, 20}, "A 8.6 10 5.2 -36 36 A 8.6 10 8.8 -40 40 A 8.6 10 12.4 -42 42", speaker},
    {"speaker.muted", {24, 20}, "M 14.2 7 L 20.2 13 M 20.2 7 L 14.2 13", speaker},
    {"arrows.apart", {20, 20}, "M 11.8 8.2 L 17 3 M 11.6 3 L 17 3 L 17 8.4 M 8.2 11.8 L 3 17 M 8.4 17 L 3 17 L 3 11.6"},
    {"arrows.together",
     {20, 20},
     "M 17.2 2.8 L 11.8 8.2 M 11.8 2.8 L 11.8 8.2 L 17.2 8.2 M 2.8 17.2 L 8.2 11.8 M 8.2 17.2 L 8.2 11.8 L 2.8 11.8"},

    {"play",
     {20, 20},
     "M 5 3.9 C 5 3 5.9 2.5 6.7 3 L 16.3 9.1 C 17 9.5 17 10.5 16.3 10.9 L 6.7 17 C 5.9 17.5 5 17 5 16.1 Z"},
    {"pause", {20, 20}, "R 4 3 3.4 14 0.9 R 12.6 3 3.4 14 0.9"},
    {"doc",
     {20, 20},
     "M 6 2.4 L 11.4 2.4 L 16 7 L 16 15.6 C 16 16.9 15.3 17.6 14 17.6 L 6 17.6 C 4.7 17.6 4 16.9 4 15.6 L 4 4.4 "
     "C 4 3.1 4.7 2.4 6 2.4 Z M 11 2.6 L 11 5.9 C 11 6.9 11.5 7.4 12.5 7.4 L 15.8 7.4"},
    {"square", {20, 20}, "R 2.8 2.8 14.4 14.4 3.4"},
    {"sidebar.leading", {22, 18}, "R 2.8 2.8 16.4 12.4 2.8 M 8.6 2.8 L 8.6 15.2"},
    {"star",
     {20, 20},
     "M 10 2.5 L 12.2 7.7 L 17.8 8.2 L 13.6 11.9 L 14.8 17.3 L 10 14.4 L 5.2 17.3 L 6.4 11.9 L 2.2 8.2 L 7.8 7.7 Z"},
    {"star.leadinghalf.fill",
     {20, 20},
     "M 10 2.5 L 12.2 7.7 L 17.8 8.2 L 13.6 11.9 L 14.8 17.3 L 10 14.4 L 5.2 17.3 L 6.4 11.9 L 2.2 8.2 L 7.8 7.7 Z",
     "M 10 2.5 L 10 14.4 L 5.2 17.3 L 6.4 11.9 L 2.2 8.2 L 7.8 7.7 Z"},
    {"bookmark",
     {20, 20},
     "M 6.8 2.4 L 13.2 2.4 C 14.6 2.4 15.4 3.2 15.4 4.6 L 15.4 17.4 L 10 13 L 4.6 17.4 L 4.6 4.6 C 4.6 3.2 5.4 2.4 "
     "6.8 2.4 Z"},
    {"trash",
     {20, 20},
     "M 3.2 5 L 16.8 5 M 7.4 4.8 C 7.4 3.2 8 2.5 9.2 2.5 L 10.8 2.5 C 12 2.5 12.6 3.2 12.6 4.8 M 4.8 5.2 L 5.5 15.8 "
     "C 5.6 16.9 6.2 17.5 7.3 17.5 L 12.7 17.5 C 13.8 17.5 14.4 16.9 14.5 15.8 L 15.2 5.2 M 8.2 8.3 L 8.4 14.3 "
     "M 11.8 8.3 L 11.6 14.3"},
    {"gear",
     {20, 20},
     "M 15.8 8.5 L 18 8.7 L 18 11.3 L 15.8 11.5 L 15.1 13.1 L 16.6 14.8 L 14.8 16.6 L 13.1 15.1 L 11.5 15.8 L 11.3 18 "
     "L 8.7 18 L 8.5 15.8 L 6.9 15.1 L 5.2 16.6 L 3.4 14.8 L 4.9 13.1 L 4.2 11.5 L 2 11.3 L 2 8.7 L 4.2 8.5 L 4.9 6.9 "
     "L 3.4 5.2 L 5.2 3.4 L 6.9 4.9 L 8.5 4.2 L 8.7 2 L 11.3 2 L 11.5 4.2 L 13.1 4.9 L 14.8 3.4 L 16.6 5.2 "
     "L 15.1 6.9 Z O 10 10 2.4"},
    {"magnifyingglass", {20, 20}, "O 8.5 8.5 5.9 M 12.9 12.9 L 17.2 17.2"},
    {"cloud.and.arrow.down",
     {22, 20},
     "M 5.6 13.5 C 3.3 13.3 1.8 11.8 1.8 9.8 C 1.8 7.7 3.3 6.3 5.4 6.1 C 6 3.6 8.2 1.9 11 1.9 C 14 1.9 16.2 3.7 16.7 "
     "6.3 C 18.8 6.5 20.2 7.9 20.2 9.9 C 20.2 11.9 18.7 13.3 16.4 13.5 M 11 8.6 L 11 18 M 8 15.1 L 11 18 L 14 15.1"},
    {"arrow.up.forward.app", {20, 20}, "R 2.8 2.8 14.4 14.4 3.4 M 7.2 12.8 L 12.6 7.4 M 8 7.3 L 12.7 7.3 L 12.7 12"},
    {"square.and.arrow.up",
     {20, 22},
     "M 6.4 8.2 L 5.6 8.2 C 4.2 8.2 3.4 9 3.4 10.4 L 3.4 17 C 3.4 18.4 4.2 19.2 5.6 19.2 L 14.4 19.2 C 15.8 19.2 16.6 "
     "18.4 16.6 17 L 16.6 10.4 C 16.6 9 15.8 8.2 14.4 8.2 L 13.6 8.2 M 10 13.4 L 10 2.4 M 6.9 5.4 L 10 2.3 L 13.1 5.4"},
    {"square.and.pencil",
     {20, 20},
     "M 10.4 3.8 L 5.8 3.8 C 3.8 3.8 2.6 5 2.6 7 L 2.6 14.2 C 2.6 16.2 3.8 17.4 5.8 17.4 L 13 17.4 C 15 17.4 16.2 16.2 "
     "16.2 14.2 L 16.2 9.8",
     "M 7.6 12.4 L 8.5 9.5 L 15.7 2.3 C 16.2 1.8 16.8 1.8 17.3 2.3 L 17.7 2.7 C 18.2 3.2 18.2 3.8 17.7 4.3 L 10.5 11.5 "
     "Z"},
    {"square.split.diagonal", {20, 20}, "R 2.8 2.8 14.4 14.4 3.4 M 4 16 L 16 4"},
    {"square.3.layers.3d.top.filled",
     {20, 20},
     "M 2.6 10.6 L 10 14.3 L 17.4 10.6 M 2.6 14 L 10 17.7 L 17.4 14",
     "M 9.4 2.6 C 9.8 2.4 10.2 2.4 10.6 2.6 L 17.6 6.3 C 18.1 6.6 18.1 7.2 17.6 7.5 L 10.6 11.2 C 10.2 11.4 9.8 11.4 "
     "9.4 11.2 L 2.4 7.5 C 1.9 7.2 1.9 6.6 2.4 6.3 Z"},
    {"text.line.first.and.arrowtriangle.forward",
     {20, 20},
     "M 9.4 4.6 L 17.6 4.6 M 2.6 10 L 17.6 10 M 2.6 15.4 L 17.6 15.4 M 2.7 3.3 L 5.2 4.6 L 2.7 5.9 Z"},
    {"text.line.last.and.arrowtriangle.forward",
     {20, 20},
     "M 2.6 4.6 L 17.6 4.6 M 2.6 10 L 17.6 10 M 9.4 15.4 L 17.6 15.4 M 2.7 14.1 L 5.2 15.4 L 2.7 16.7 Z"},
    {"list.portrait.on.rectangle.portrait.angled.fill",
     {20, 20},
     "M 4.4 15.2 C 3.5 15.3 2.9 14.9 2.7 14 L 1.5 6 C 1.4 5.1 1.8 4.5 2.7 4.3 L 9.6 3",
     "R 7 5.2 11 13.4 2.4",
     "M 10 9 L 15 9 M 10 11.9 L 15 11.9 M 10 14.8 L 15 14.8"},

    {"house",
     {20, 20},
     "M 9.1 2.9 C 9.7 2.4 10.3 2.4 10.9 2.9 L 16.7 7.9 C 17.1 8.3 17.3 8.7 17.3 9.2 L 17.3 15.4 C 17.3 16.7 16.6 17.4 "
     "15.3 17.4 L 4.7 17.4 C 3.4 17.4 2.7 16.7 2.7 15.4 L 2.7 9.2 C 2.7 8.7 2.9 8.3 3.3 7.9 Z M 10 17.4 L 10 12.2"},
    {"grid", {20, 20}, "R 2.8 2.8 5.6 5.6 1.5 R 11.6 2.8 5.6 5.6 1.5 R 2.8 11.6 5.6 5.6 1.5 R 11.6 11.6 5.6 5.6 1.5"},
    {"bars", {20, 20}, "R 2.6 11 3 6.2 0.9 R 8.5 7 3 10.2 0.9 R 14.4 2.8 3 14.4 0.9"},
    {"stack", {20, 20}, "R 2.8 8.6 14.4 8.8 2.4 M 4.4 5.4 L 15.6 5.4 M 6.2 2.2 L 13.8 2.2"},
    {"clock", {22, 22}, "O 11 11 9.5 M 11 5.2 L 11 11 L 15 13.4"},
    {"person",
     {20, 20},
     "O 10 6.2 3.6 M 3.4 15.9 C 3.4 13.7 6 12.3 10 12.3 C 14 12.3 16.6 13.7 16.6 15.9 C 16.6 16.9 16.1 17.4 15.1 17.4 "
     "L 4.9 17.4 C 3.9 17.4 3.4 16.9 3.4 15.9 Z"},
    {"list",
     {20, 20},
     "M 7.4 4.4 L 17.4 4.4 M 7.4 10 L 17.4 10 M 7.4 15.6 L 17.4 15.6",
     "O 3.4 4.4 1.3 O 3.4 10 1.3 O 3.4 15.6 1.3"},
};

// Whether it is closed decides if filled() makes an area of it or leaves it a stroke.
struct Outline {
  CGPath path{};
  bool isClosed = false;
};

// Every M begins an outline of its own, so that "plus" gives two. L, C and Z go on with the latest
// one, and a text therefore has to begin with M or a whole path. Characters that are no command,
// such as the spaces between them, are passed over one at a time.
std::vector<Outline> outlines(std::string_view text) {
  std::vector<Outline> result;
  auto number = [&] {
    // from_chars doesn't skip spaces itself. If only spaces are left, the search finds nothing,
    // and the smaller size empties the text instead of reaching beyond it.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    CGFloat value = 0;
    // Goes on behind the last character that was read. Where there is no number, nothing is taken
    // away and the value stays 0.
    text.remove_prefix(std::from_chars(text.data(), text.data() + text.size(), value).ptr - text.data());
    return value;
  };
  auto point = [&] {
    auto x = number();
    return CGPoint{x, number()};
  };
  while (!text.empty()) {
    auto command = text.front();
    text.remove_prefix(1);
    if (command == 'M') {
      result.emplace_back().path.move(point());
    } else if (command == 'L') {
      result.back().path.addLine(point());
    } else if (command == 'C') {
      // The text has the end last, but addCurve takes it first. As arguments may be evaluated in
      // any order, both control points are read before the call.
      auto control1 = point(), control2 = point();
      result.back().path.addCurve(point(), control1, control2);
    } else if (command == 'Z') {
      result.back().path.close();
      result.back().isClosed = true;
    } else if (command == 'O') {
      auto center = point();
      auto radius = number();
      result.push_back({CGPath::ellipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius}), true});
    } else if (command == 'R') {
      auto origin = point(), size = point();
      result.push_back({CGPath::roundedRect({origin.x, origin.y, size.x, size.y}, number()), true});
    } else if (command == 'A') {
      auto center = point();
      // Read one after the other, as the text has them; the angles become radians.
      auto radius = number(), start = number() * std::numbers::pi / 180, end = number() * std::numbers::pi / 180;
      result.push_back({CGPath::arc(center, radius, start, end, true), false});
    }
  }
  return result;
}

CGStroke roundStroke(CGFloat width) {
  return {.cap = CGStroke::End::round, .join = CGStroke::Join::round, .width = width};
}

constexpr CGFloat regularWidth = 1.7;

// In units of the drawings' grid, before any shrinking. A value that isn't listed gets the regular
// width.
CGFloat lineWidth(UIFontWeight weight) {
  switch (weight) {
    case UIFontWeight::regular:
      return regularWidth;
    case UIFontWeight::medium:
      return 2;
    case UIFontWeight::semibold:
      return 2.2;
    case UIFontWeight::bold:
      return 2.5;
    case UIFontWeight::heavy:
      return 3;
  }
  return regularWidth;
}

// The filled form: closed lines become areas. What lies on them, an open line or a smaller closed one, is cut out.
CGPath filled(const std::vector<Outline>& lines, CGFloat width) {
  CGPath areas, strokes;
  for (auto& line : lines) {
    auto box = line.path.boundingBox();
    // The middle of its bounds decides where a line lies, and only areas from earlier outlines
    // count, so the larger shape has to come first in the text. The hands of "clock" have their
    // middle at 13, 9.3, inside the disc, and are cut out of it. The handle of "magnifyingglass"
    // has it at 15, 15, outside the glass, and stays a stroke.
    bool liesOnArea = areas.contains({box.midX(), box.midY()});
    auto stroke = line.path.stroked(roundStroke(width));
    if (liesOnArea) {
      // A closed line leaves a hole of just its own size, as the circle in "gear.fill" does, while
      // an open one has no inside and is cut as wide as its stroke.
      areas = areas.subtracting(line.isClosed ? line.path : stroke);
    } else if (line.isClosed) {
      // The stroke is added too, so that the filled form reaches as far out as the one in lines.
      areas = areas.united(stroke).united(line.path);
    } else {
      strokes = strokes.united(stroke);
    }
  }
  return areas.united(strokes);
}

CGPath sign(const Drawing& drawing, CGFloat width, bool isFilled) {
  auto lines = outlines(drawing.lines);
  CGPath result;
  if (isFilled) {
    result = filled(lines, width);
  } else {
    for (auto& line : lines) result = result.united(line.path.stroked(roundStroke(width)));
  }
  for (auto& area : outlines(drawing.areas)) {
    result = result.united(area.path);
    // Areas have no stroke that could get wider, so they get one for the additional weight. At a
    // width of 3 it is 1.3 wide, and the area grows by 0.65 on each side.
    if (width > regularWidth) result = result.united(area.path.stroked(roundStroke(width - regularWidth)));
  }
  // Comes after the areas, which would otherwise cover the cuts again.
  for (auto& cut : outlines(drawing.cuts)) result = result.subtracting(cut.path.stroked(roundStroke(width)));
  return result;
}

struct Form {
  const Drawing* drawing = nullptr;
  bool isFilled = false, isInCircle = false, isSlashed = false;
};

// "play.circle.fill" loses ".fill", then ".circle", and is found as "play" with both flags set.
// The whole name goes first in each round, so "star.leadinghalf.fill" is found as it stands and
// isn't marked as filled. Each round shortens the name or returns, so this ends for unknown names,
// too.
std::optional<Form> formNamed(std::string_view name) {
  Form form;
  while (true) {
    for (auto& drawing : drawings) {
      if (drawing.name != name) continue;
      form.drawing = &drawing;
      return form;
    }
    auto remove = [&](std::string_view ending) {
      if (!name.ends_with(ending)) return false;
      name.remove_suffix(ending.size());
      return true;
    };
    if (remove(".fill")) {
      form.isFilled = true;
    } else if (remove(".circle")) {
      form.isInCircle = true;
    } else if (remove(".slash")) {
      form.isSlashed = true;
    } else {
      return {};
    }
  }
}

SymbolShape shape(const Form& form, CGFloat width) {
  auto& drawing = *form.drawing;
  SymbolShape result{.box = drawing.box};
  // Goes by the name in the table, where "ward" stands for both "forward" and "backward".
  result.followsReadingDirection =
      drawing.name.find("ward") != drawing.name.npos || drawing.name.find("leading") != drawing.name.npos;
  if (form.isInCircle) {
    constexpr CGFloat size = 22, shrink = 0.55, thinning = 0.85;  // lines get thinner by less than the shape smaller
    // Shrinks the sign around the origin, then moves it to the middle: a box of 20 becomes 11 wide
    // and begins at 5.5.
    auto center = CGAffineTransform{
        shrink, 0, 0, shrink, (size - drawing.box.width * shrink) / 2, (size - drawing.box.height * shrink) / 2};
    result.box = {size, size};
    // Drawn wider because it is shrunk afterwards: a width of 1.7 becomes about 2.63 here and 1.45
    // in the circle. The sign is filled even if the circle isn't, so "play.circle" has a solid
    // triangle in a ring.
    result.sign = sign(drawing, width * thinning / shrink, true).applying(center);
    // Half the width goes into the inset, so the outer edge of the ring stays 0.7 from the box at
    // every weight.
    auto ring = CGPath::ellipse(CGRect(0, 0, size, size).insetBy(width / 2 + 0.7, width / 2 + 0.7));
    result.enclosure = ring.stroked(roundStroke(width));
    if (form.isFilled) result.enclosure = result.enclosure.united(ring);
    // In one colour, a sign on a disc only shows as a hole. The enclosure itself keeps no hole, as
    // the sign is painted over it in the second colour.
    result.whole = form.isFilled ? result.enclosure.subtracting(result.sign) : result.enclosure.united(result.sign);
  } else {
    result.whole = result.sign = sign(drawing, width, form.isFilled);
  }
  if (form.isSlashed) {
    CGPath slash;
    slash.move({2.6, 2.6});
    slash.addLine({result.box.width - 2.6, result.box.height - 2.6});
    // First a band 2.6 times as wide is taken away, then the slash is put into it, which leaves a
    // gap of 0.8 widths on either side. The other way round, the band would remove the slash.
    for (auto* path : {&result.whole, &result.sign}) {
      *path = path->subtracting(slash.stroked(roundStroke(2.6 * width))).united(slash.stroked(roundStroke(width)));
    }
  }
  return result;
}

}

const SymbolShape* symbolShape(const std::string& name, UIFontWeight weight) {
  // Never destroyed, so the pointers handed out stay valid until the program ends. The whole name
  // is part of the key, and "play" and "play.fill" are kept apart. The map has no lock, so calls
  // must not overlap.
  static auto& shapes = *new std::map<std::pair<std::string, UIFontWeight>, std::unique_ptr<const SymbolShape>>;
  auto found = shapes.find({name, weight});
  if (found != shapes.end()) return found->second.get();
  auto form = formNamed(name);
  // Unknown names aren't kept, and are searched for again each time.
  if (!form) return nullptr;
  return shapes.emplace(std::pair(name, weight), std::make_unique<SymbolShape>(shape(*form, lineWidth(weight))))
      .first->second.get();
}

}
