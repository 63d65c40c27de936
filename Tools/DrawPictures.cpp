// Draws the covers and other pictures of the sample catalogue into a folder: DrawPictures FOLDER < LIST
// Catalogue/write.py starts it with the list. A picture is a composition, its four colours and maybe a title; chance
// only varies it, and always in the same way for the same name.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <numbers>
#include <random>

#include "Platform/Foundation/JSON.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/QtRuntime.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/WritingDirection.h"

using namespace CorvinaKit;

namespace {

// Turns a JSON array from standard input into PNG files, one for each entry that can be drawn.
// main parses the list and passes its entries to draw, which checks them and chooses between a
// nameplate, a poster, a banner and a plain cover. Except for the nameplate, a Canvas carries the
// colours, the context and the random numbers. A composition, found by name in a table that also
// places the title, paints its shapes on the Canvas, and drawTitle writes over them. Later fills
// cover earlier ones, so the order of the calls decides what is seen.
constexpr CGFloat pi = std::numbers::pi;

// Goes in a straight line from one colour to the other, alpha included: 0 gives the first, 1 the
// second, and 0.25 keeps three quarters of the first.
CGColor mixed(CGColor from, CGColor to, CGFloat fraction) {
  const auto mix = [&](CGFloat a, CGFloat b) { return a + (b - a) * fraction; };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), mix(from.alpha, to.alpha)};
}
// Black here is opaque, so a translucent colour would also gain alpha. The callers pass opaque
// ones.
CGColor darker(CGColor color, CGFloat fraction) { return mixed(color, {0, 0, 0, 1}, fraction); }

// Needs at least one corner, since the path starts at the first. The loop visits that corner
// again, which adds a line of no length and changes nothing in the fill.
CGPath polygon(std::initializer_list<CGPoint> corners) {
  CGPath path;
  path.move(*corners.begin());
  for (const auto corner : corners) path.addLine(corner);
  path.close();
  return path;
}
CGPath disc(CGPoint center, CGFloat radius) {
  return CGPath::ellipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius});
}

// The table of compositions uses the first four. The last two are set by poster and banner,
// whatever place the composition has in the table.
enum class TitlePlace { top, middle, bottom, whole, poster, banner };

// Compositions measure in units: a cover is 100 high. Without a title, its place is cut off and the rest fills all.
class Canvas {
 public:
  // The shown rectangle is in units and the scale follows from its width: 600 pixels across 68
  // units give about 8.8 pixels a unit. Its height has to have the same proportion to the pixels,
  // which shownArea and poster see to. Four colours are needed, and draw checks their number
  // first.
  Canvas(CGSize pixels, const std::string& name, const std::vector<CGColor>& colors, CGRect shown)
      : paper(colors[0]),
        shape(colors[1]),
        accent(colors[2]),
        ink(colors[3]),
        width(shown.width()),
        context(make<CGContext>(shown.size, pixels.width / shown.width(), true)) {
    // The name alone seeds the generator, so renaming a picture changes its chance details, while
    // new colours or another size leave the sequence of raw numbers as it was.
    std::seed_seq seed(name.begin(), name.end());
    random_.seed(seed);
    // Moves the top of the shown part to the edge of the image, so that compositions keep their
    // coordinates when a strip is cut off. With 32 cut from the top, a shape at 50 lands 18 units
    // down.
    context->concatenate(CGAffineTransform::translation(0, -shown.minY()));
    fill(paper, shown);
  }

  void fill(CGColor color, const CGPath& path) {
    context->setFillColor(color);
    context->fill(path);
  }
  void fill(CGColor color, const CGRect& rect) { fill(color, CGPath::rect(rect)); }
  void stroke(CGColor color, const CGPath& path, CGFloat lineWidth) {
    context->stroke(path, color, {.cap = CGStroke::End::round, .join = CGStroke::Join::round, .width = lineWidth});
  }
  // All below a line of two waves.
  void fillBelow(CGFloat level, CGFloat swell, CGFloat length, CGColor color) {
    // Two numbers are taken from the generator for each call. Another call to between or below,
    // here or in a composition, shifts the numbers that follow and so alters the rest of that
    // picture.
    const CGFloat phase = between(0, 2 * pi), other = between(0, 2 * pi);
    CGPath path;
    path.move({0, height});
    // The second wave has 0.4 of the swell, so the line stays within 1.4 times the swell of its
    // level: with level 60 and swell 5, between 53 and 67. Going one unit past the width keeps the
    // right edge covered when the width is not a whole number.
    for (CGFloat x = 0; x <= width + 1; x += 1)
      path.addLine(
          {x, level + swell * (std::sin(x / length * 2 * pi + phase) + 0.4 * std::sin(x / length * 5.3 * pi + other))});
    path.addLine({width + 1, height});
    path.close();
    fill(color, path);
  }
  void fadeBelow(CGFloat level) {  // into paper
    // Clearing the alpha but keeping the paper's red, green and blue lets the fade run through
    // paper tones instead of greying towards black.
    auto clear = paper;
    clear.alpha = 0;
    context->drawLinearGradient({{clear, paper}}, {0, level}, {0, height});
  }
  void fadeAtSides() {  // where tiles write a name, in scripts of both directions
    auto clear = paper;
    clear.alpha = 0;
    // Each gradient runs from paper to clear and ends at the middle, so the centre of the picture
    // keeps its full colours.
    context->drawLinearGradient({{paper, clear}}, {0.1 * width, 0}, {0.5 * width, 0});
    context->drawLinearGradient({{paper, clear}}, {0.9 * width, 0}, {0.5 * width, 0});
  }
  CGFloat between(CGFloat least, CGFloat most) {  // the same on every machine
    // The standard fixes what mt19937 yields, but leaves open how its distributions turn that into
    // a range, so the scaling is done here. Both ends can occur.
    return least + (most - least) * CGFloat(random_() - random_.min()) / CGFloat(random_.max() - random_.min());
  }
  // Gives 0 to bound - 1. As between can return the bound itself, the result is capped: below(3)
  // turns a 3.0 into 2.
  int below(int bound) { return std::min(int(between(0, bound)), bound - 1); }

  const CGColor paper, shape, accent, ink;
  static constexpr CGFloat height = 100;
  const CGFloat width;
  const Ref<CGContext> context;

 private:
  std::mt19937 random_;
};

// Painted from back to front. The levels are 60, 70, 80 and 90, and the share of paper falls from
// 0.6 to 0, so the nearest ridge has the pure colour and the far ones look hazy.
void hills(Canvas& on) {
  on.fill(on.accent, disc({on.width * on.between(0.3, 0.75), 52}, 13));
  constexpr int ridges = 4;
  for (int ridge = 0; ridge < ridges; ++ridge)
    on.fillBelow(60 + 10 * ridge, 5 - ridge * 0.8, 70 + 15 * ridge, mixed(on.shape, on.paper, 0.6 - 0.2 * ridge));
}

// Rows overlap downwards, each leaving a band of about 9 units of the one before. Odd rows lean to
// the accent; even ones grow paler towards the front, with 0, 0.24 and 0.48 of paper.
void waves(Canvas& on) {
  on.fill(on.accent, disc({on.width * on.between(0.55, 0.8), 44}, 10));
  constexpr int rows = 6;
  for (int row = 0; row < rows; ++row)
    on.fillBelow(50 + 9 * row, 2.6, 26 + 2 * row,
                 row % 2 ? mixed(on.shape, on.accent, 0.25) : mixed(on.shape, on.paper, 0.12 * row));
}

void beacon(Canvas& on) {
  const CGFloat x = on.width * 0.7;
  const CGPoint lamp{x, 24};
  auto light = on.accent;
  light.alpha = 0.35;
  // Both beams come first, so that the lamp room drawn later covers the point where they meet.
  on.fill(light, polygon({lamp, {-10, 2}, {-10, 30}}));
  on.fill(light, polygon({lamp, {on.width + 10, 22}, {on.width + 10, 46}}));
  on.fill(on.shape, polygon({{x - 5, 28}, {x + 5, 28}, {x + 8, 72}, {x - 8, 72}}));
  // The tower is about 6.1 to either side at 44 and 6.9 at 56, so this band stands out slightly
  // from it.
  on.fill(on.accent, polygon({{x - 6.4, 44}, {x + 6.4, 44}, {x + 7.4, 56}, {x - 7.4, 56}}));
  on.fill(on.ink, CGRect{x - 3.5, 20, 7, 8});
  on.fill(on.accent, polygon({{x - 6, 20}, {x, 13}, {x + 6, 20}}));
  // The tower's foot at 72 stays under water: with a swell of 1.4 this line never sinks below 68.
  on.fillBelow(66, 1.4, 30, darker(on.paper, 0.35));
  on.fillBelow(72, 1.4, 36, darker(on.paper, 0.55));
}

void petals(Canvas& on) {
  const CGPoint center{on.width / 2, 37};
  // Between 7 and 11 petals, and the same number in the inner round.
  const int count = 7 + on.below(5);
  for (const CGFloat size : {1.0, 0.62})
    for (int petal = 0; petal < count; ++petal) {
      // The leaf lies above the origin, so it has to be turned there before it is moved to the
      // centre; the other way round it would swing about the corner of the picture. The smaller
      // round is turned by half a step to fill the gaps: with 8 petals a step is 45 degrees and
      // the shift 22.5.
      const auto turn = CGAffineTransform::rotation(2 * pi * (petal + (size < 1 ? 0.5 : 0)) / count)
                            .concatenating(CGAffineTransform::translation(center.x, center.y));
      const CGRect leaf{-7 * size, -33 * size, 14 * size, 30 * size};
      const auto color = size < 1 ? on.accent : petal % 2 ? on.shape : mixed(on.shape, on.paper, 0.35);
      on.fill(color, CGPath::ellipse(leaf).applying(turn));
    }
  on.fill(on.paper, disc(center, 5));
}

void blinds(Canvas& on) {
  on.fill(on.shape, disc({on.width * 0.6, 36}, 27));
  on.fill(on.accent, disc({on.width * 0.6, 36}, 9));
  // Slats stand 6.4 apart and are 3.6 high, which leaves gaps of 2.8. The sixth has a height of 1
  // and so opens a gap of 5.4, from 33 to 38.4, in front of the small disc centred at 36.
  constexpr int slats = 11;
  for (int slat = 0; slat < slats; ++slat)
    on.fill(slat % 2 ? darker(on.paper, 0.25) : on.paper, CGRect{0, slat * 6.4, on.width, slat == 5 ? 1.0 : 3.6});
  on.fill(on.paper, CGRect{0, 68, on.width, 32});
}

void rings(Canvas& on) {
  const CGPoint center{on.width * on.between(0.5, 0.75), 34};
  const CGColor colors[] = {on.shape, on.paper, on.accent, on.paper, on.shape, on.accent};
  // Full discs are stacked, and what the next one leaves free shows as a ring 5.4 wide. Six
  // colours take the radius from 32 down to 5; a seventh would make it negative.
  CGFloat radius = 32;
  for (const auto color : colors) {
    on.fill(color, disc(center, radius));
    radius -= 5.4;
  }
}

void bowl(Canvas& on) {
  const CGFloat x = on.width / 2;
  for (int steam = -1; steam <= 1; ++steam) {
    CGPath path;
    path.move({x + steam * 10, 30});
    // The two control points lie on opposite sides of the line, which bends the steam into an S.
    path.addCurve({x + steam * 10, 8}, {x + steam * 10 + 8, 22}, {x + steam * 10 - 8, 16});
    on.stroke(on.shape, path, 2.6);
  }
  // The rectangle starts at the disc's centre and keeps its lower half. The stripe is cut from the
  // same shape, so its ends follow the curve of the bowl.
  auto half = disc({x, 35}, 30).intersection(CGPath::rect({0, 35, on.width, 40}));
  on.fill(on.accent, half);
  on.fill(on.shape, half.intersection(CGPath::rect({0, 42, on.width, 5})));
  on.fill(on.accent, CGPath::roundedRect({x - 12, 63, 24, 4}, 2, CGCornerCurve::circular));
}

void city(Canvas& on) {
  on.fill(on.accent, disc({on.width * 0.8, 46}, 7));
  // Houses stand wall to wall from just outside the left edge until one reaches the right edge,
  // where it may run out of the picture. Each is at least 11 wide, so the loop ends.
  for (CGFloat x = -2; x < on.width;) {
    const CGFloat breadth = on.between(11, 20), top = on.between(52, 76);
    on.fill(mixed(on.shape, on.paper, on.between(0, 0.5)), CGRect{x, top, breadth, 100 - top});
    for (CGFloat y = top + 4; y < 97; y += 6)
      for (CGFloat window = x + 2.5; window + 2.5 < x + breadth; window += 4.5)
        if (on.below(3) == 0) on.fill(on.accent, CGRect{window, y, 2.2, 3});
    x += breadth;
  }
}

void orbit(Canvas& on) {
  const CGPoint center{on.width * 0.52, 35};
  // Turns about the origin first and then moves, so ring and clip can be written around zero and
  // still share the planet's centre.
  const auto tilt = CGAffineTransform::rotation(-0.4).concatenating(CGAffineTransform::translation(center.x, center.y));
  for (int star = 0; star < 26; ++star)
    on.fill(on.ink, disc({on.between(0, on.width), on.between(0, 70)}, on.between(0.2, 0.6)));
  const auto ring = CGPath::ellipse({-36, -9, 72, 18}).applying(tilt);
  on.stroke(on.accent, ring, 2.4);
  const auto planet = disc(center, 20);
  on.fill(on.shape, planet);
  // What remains after taking away a disc shifted up and to the left is a crescent of shade at the
  // lower right.
  on.fill(mixed(on.shape, on.paper, 0.3), planet.subtracting(disc({center.x - 6, center.y - 6}, 20)));
  // The planet has covered the whole ring where they cross. The ring is stroked again with only
  // its lower half let through, measured along the tilted axis, so its far side stays hidden.
  // Restoring the state frees the small moon below from this clip.
  on.context->saveGState();
  on.context->clip(CGPath::rect({-50, 0, 100, 50}).applying(tilt));
  on.stroke(on.accent, ring, 2.4);  // passes in front
  on.context->restoreGState();
  on.fill(on.accent, disc({on.width * 0.84, 14}, 4));
}

void arches(Canvas& on) {
  const CGFloat x = on.width * on.between(0.42, 0.58);
  const CGColor colors[] = {on.shape, on.accent, on.shape, on.paper};
  // Radii of 36, 28, 20 and 12 are laid over one another, and the last one, in paper, becomes the
  // opening. The rectangle carries each arch from its centre at 84 down past the lower edge.
  CGFloat radius = 36;
  for (const auto color : colors) {
    on.fill(color, disc({x, 84}, radius).united(CGPath::rect({x - radius, 84, 2 * radius, 20})));
    radius -= 8;
  }
  on.fill(on.accent, disc({x, 91}, 5));
}

void confetti(Canvas& on) {
  constexpr CGFloat cell = 13;
  // Five rows, with centres from 6.5 to 58.5, stay above the strip for the title, which begins at
  // 68.
  for (CGFloat y = cell / 2; y < 64; y += cell)
    for (CGFloat x = cell / 2; x < on.width; x += cell) {
      // Each piece is drawn around the origin, then turned at random and set up to 2 units off its
      // grid point.
      const auto place =
          CGAffineTransform::rotation(on.between(0, 2 * pi))
              .concatenating(CGAffineTransform::translation(x + on.between(-2, 2), y + on.between(-2, 2)));
      const auto color = on.below(3) ? on.shape : on.accent;
      switch (on.below(4)) {
        case 0:
          // A disc looks the same however it is turned, so only its centre goes through the
          // transform.
          on.fill(color, disc(place.apply(CGPoint{}), 3.4));
          break;
        case 1:
          on.fill(color, polygon({{-4, 3}, {4, 3}, {0, -4}}).applying(place));
          break;
        case 2:
          on.fill(color, CGPath::roundedRect({-5, -1.4, 10, 2.8}, 1.4, CGCornerCurve::circular).applying(place));
          break;
        default:
          on.stroke(color, CGPath::arc({0, 0}, 3.4, 0, pi, true).applying(place), 2);
      }
    }
}

void boat(Canvas& on) {
  const CGFloat x = on.width * on.between(0.4, 0.6);
  on.fill(on.accent, disc({on.width * 0.82, 46}, 8));
  on.fill(on.ink, polygon({{x, 44}, {x + 15, 68}, {x - 15, 68}}));
  on.fill(mixed(on.ink, on.paper, 0.3), polygon({{x, 44}, {x + 15, 68}, {x, 68}}));
  on.fill(on.ink, polygon({{x - 27, 66}, {x + 27, 66}, {x + 16, 83}, {x - 16, 83}}));
  on.fill(mixed(on.ink, on.paper, 0.18), polygon({{x - 27, 66}, {x, 83}, {x - 16, 83}}));
  // The water hides the bottom of the hull in any case: its line sinks to about 82.5 at most, and
  // the hull reaches 83.
  on.fillBelow(80, 1.8, 24, on.shape);
  on.fillBelow(88, 1.8, 28, mixed(on.shape, on.paper, 0.4));
}

void type(Canvas& on) {  // nothing but the title
  // The title sits between these two marks: this one ends at 11, drawTitle starts at 16 and allows
  // 72, and the bar at the bottom begins at 94.
  on.fill(on.shape, CGRect{8, 8, 14, 3});
  on.fill(on.shape, CGRect{0, 94, on.width, 6});
}

void marquee(Canvas& on) {  // a ring of lamps around the title
  constexpr int lamps = 30;
  for (int lamp = 0; lamp < lamps; ++lamp) {
    const CGFloat angle = 2 * pi * lamp / lamps;
    // The centre at 46 is the height around which drawTitle centres a title in the middle. A
    // change to one needs the other.
    const CGPoint place{on.width / 2 + 0.43 * on.width * std::cos(angle), 46 + 26 * std::sin(angle)};
    on.fill(lamp % 3 ? on.shape : on.accent, disc(place, lamp % 3 ? 1.4 : 2.2));
  }
}

void bars(Canvas& on) {
  // About one bar for every 10 units. The steady rise of 34 outweighs the random part of up to 12
  // over the whole row, though a bar can be lower than its neighbour.
  const int count = int(on.width / 10);
  for (int bar = 0; bar < count; ++bar) {
    const CGFloat top = 84 - 34.0 * bar / count - on.between(0, 12);
    on.fill(bar == count - 2 ? on.accent : mixed(on.shape, on.paper, 0.4 - 0.4 * bar / count),
            CGRect{bar * on.width / count + 1.2, top, on.width / count - 2.4, 100 - top});
  }
}

void faces(Canvas& on) {
  const CGColor colors[] = {on.shape, on.accent, mixed(on.shape, on.ink, 0.5)};
  for (int face = 0; face < 3; ++face) {
    // Centres are 27 apart and radii at least 15, so the faces mostly overlap, the right one in
    // front.
    const CGPoint center{on.width / 2 + (face - 1) * 27, 34 + on.between(-7, 7)};
    // One shift for both pupils makes the eyes look the same way. Two units is the limit at which
    // a pupil of radius 2 still lies inside an eye of radius 4.
    const CGFloat radius = on.between(15, 20), look = on.between(-2, 2);
    const auto line = darker(on.paper, 0.5);
    on.fill(colors[face], disc(center, radius));
    for (const CGFloat side : {-1.0, 1.0}) {
      on.fill(on.ink, disc({center.x + side * 5.5, center.y - 3}, 4));
      on.fill(line, disc({center.x + side * 5.5 + look, center.y - 3}, 2));
    }
    on.stroke(line, CGPath::arc({center.x, center.y + 4}, 4, 0.2, pi - 0.2, true), 1.6);
  }
}

void giant(Canvas& on) {
  const CGFloat x = on.width * 0.62;
  for (const CGFloat side : {-1.0, 1.0}) {
    // The legs come down from the upper edge, and the rest of the giant is left to the
    // imagination. Feet and house both end at 66, where the ground starts.
    on.fill(on.shape, CGRect{x + side * 15 - 9, 0, 18, 56});
    on.fill(on.accent, CGPath::roundedRect({x + side * 15 - 13, 52, 24, 14}, 6, CGCornerCurve::circular));
  }
  on.fill(on.accent, CGRect{9, 54, 14, 12});
  on.fill(on.shape, polygon({{7, 54}, {16, 45}, {25, 54}}));
  on.fill(on.paper, CGRect{14, 59, 4, 7});
  on.fill(darker(on.paper, 0.35), CGRect{0, 66, on.width, 34});
}

void moon(Canvas& on) {
  const CGPoint center{on.width * on.between(0.45, 0.65), 34};
  for (int star = 0; star < 40; ++star)
    on.fill(on.ink, disc({on.between(0, on.width), on.between(0, 66)}, on.between(0.2, 0.7)));
  // The two halos are opaque, so they also wipe out stars behind the moon.
  on.fill(mixed(on.shape, on.paper, 0.55), disc(center, 29));
  on.fill(mixed(on.shape, on.paper, 0.2), disc(center, 24));
  const auto whole = disc(center, 19);
  on.fill(darker(on.paper, 0.2), whole);
  // The cut is slightly smaller than the moon and moved to the upper right, leaving the crescent
  // on the left. The further it moves, from 6 to 12, the fuller the crescent.
  on.fill(on.accent, whole.subtracting(disc({center.x + on.between(6, 12), center.y - 4}, 17)));
}

void curtain(Canvas& on) {
  on.fill(darker(on.paper, 0.45), CGRect{0, 0, on.width, 66});
  on.fill(on.accent, CGPath::ellipse({on.width / 2 - 20, 52, 40, 9}));
  auto light = on.accent;
  light.alpha = 0.25;
  // The beam widens from 10 to 40 units, the breadth of the lit ellipse on the floor.
  on.fill(light,
          polygon({{on.width / 2 - 5, 0}, {on.width / 2 + 5, 0}, {on.width / 2 + 20, 56}, {on.width / 2 - 20, 56}}));
  constexpr int folds = 5;
  for (int fold = 0; fold < folds; ++fold) {
    // A fold is 5.6 wide at the top and 4.4 at the hem, so five of them take 28 units above and 22
    // below and the curtain seems drawn aside. The right half mirrors the left by counting from
    // the width.
    const CGFloat near = fold * 5.6, hem = fold * 4.4;
    const auto color = fold % 2 ? on.shape : darker(on.shape, 0.25);
    on.fill(color, polygon({{near, 0}, {near + 5.6, 0}, {hem + 4.4, 66}, {hem, 66}}));
    on.fill(
        color,
        polygon({{on.width - near, 0}, {on.width - near - 5.6, 0}, {on.width - hem - 4.4, 66}, {on.width - hem, 66}}));
  }
}

void tiles(Canvas& on) {
  // Rounding to whole columns and then dividing makes the tiles fill the width exactly. Without a
  // title a square cover is 68 wide: 68 / 16.7 gives 4 columns of 17, and four rows fill the 68
  // units of height too.
  const int columns = int(std::round(on.width / 16.7));
  const CGFloat side = on.width / columns;
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < columns; ++column) {
      const CGRect tile{column * side, row * side, side, side};
      const auto color = on.below(3) ? on.shape : on.accent;
      const CGPoint corners[] = {{tile.minX(), tile.minY()},
                                 {tile.maxX(), tile.minY()},
                                 {tile.minX(), tile.maxY()},
                                 {tile.maxX(), tile.maxY()}};
      // One tile in five gets a dot. The others get a quarter disc around one of their corners,
      // with the side as its radius, so it reaches the two neighbouring corners.
      if (on.below(5) == 0) {
        on.fill(color, disc({tile.midX(), tile.midY()}, side * 0.3));
      } else {
        on.fill(color, disc(corners[on.below(4)], side).intersection(CGPath::rect(tile)));
      }
    }
}

void frame(Canvas& on) {
  const CGRect window{on.width / 2 - 30, 8, 60, 54};
  // A negative inset enlarges the rectangle by 3 on each side; the window painted over it leaves
  // that rim as the frame.
  on.fill(on.accent, window.insetBy(-3, -3));
  on.fill(mixed(on.shape, on.paper, 0.2), window);
  on.fill(on.accent, disc({window.minX() + 42, 24}, 6));
  // Hills are cut to the window, since the discs are centred below it and would spill over the
  // frame.
  on.fill(darker(on.paper, 0.1), disc({window.minX() + 12, 74}, 30).intersection(CGPath::rect(window)));
  on.fill(darker(on.paper, 0.3), disc({window.minX() + 50, 76}, 28).intersection(CGPath::rect(window)));
  on.fill(on.accent, CGRect{window.midX() - 1, window.minY(), 2, window.height()});
  on.fill(on.accent, CGRect{window.minX(), 32, window.width(), 2});
  on.fill(on.accent, CGRect{window.minX() - 6, 64, window.width() + 12, 4});
}

struct Composition {
  void (*draw)(Canvas&);
  TitlePlace titlePlace;
};
// The keys are the values that an entry's composition may have. The place must match where the
// shapes leave room, because shownArea cuts off that very strip when there is no title. A
// nameplate is not listed, as draw handles it apart.
const std::map<std::string, Composition> compositions{
    {"arches", {arches, TitlePlace::top}},      {"bars", {bars, TitlePlace::top}},
    {"beacon", {beacon, TitlePlace::bottom}},   {"blinds", {blinds, TitlePlace::bottom}},
    {"boat", {boat, TitlePlace::top}},          {"bowl", {bowl, TitlePlace::bottom}},
    {"city", {city, TitlePlace::top}},          {"confetti", {confetti, TitlePlace::bottom}},
    {"curtain", {curtain, TitlePlace::bottom}}, {"faces", {faces, TitlePlace::bottom}},
    {"frame", {frame, TitlePlace::bottom}},     {"giant", {giant, TitlePlace::bottom}},
    {"hills", {hills, TitlePlace::top}},        {"marquee", {marquee, TitlePlace::middle}},
    {"moon", {moon, TitlePlace::bottom}},       {"orbit", {orbit, TitlePlace::bottom}},
    {"petals", {petals, TitlePlace::bottom}},   {"rings", {rings, TitlePlace::bottom}},
    {"tiles", {tiles, TitlePlace::bottom}},     {"type", {type, TitlePlace::whole}},
    {"waves", {waves, TitlePlace::top}}};

// Gives the part of the composition to show, in units and in the proportions of the pixels. A
// square cover with its title at the bottom is 100 by 100 with a title and 68 by 68 without; for a
// title at the top the smaller area starts at 32. Other places lose nothing.
CGRect shownArea(CGSize pixels, TitlePlace titlePlace, bool hasTitle) {
  constexpr CGFloat titleHeight = 32;
  const CGFloat top = !hasTitle && titlePlace == TitlePlace::top ? titleHeight : 0,
                bottom = !hasTitle && titlePlace == TitlePlace::bottom ? Canvas::height - titleHeight : Canvas::height;
  return {0, top, (bottom - top) * pixels.width / pixels.height, bottom - top};
}

// As large as its place allows, without breaking a word.
void drawTitle(Canvas& on, const std::string& title, TitlePlace place) {
  const bool isInMiddle = place == TitlePlace::middle || place == TitlePlace::banner;
  const CGFloat margin = place == TitlePlace::poster ? 38
                         : isInMiddle                ? 18
                                                     : 8,
                width = on.width - 2 * margin,
                height = place == TitlePlace::whole    ? 72
                         : place == TitlePlace::bottom ? 24
                         : place == TitlePlace::banner ? 16
                                                       : 30;
  const auto layoutAt = [&](CGFloat size, const std::string& text, CGFloat width) {
    NSParagraphStyle style;
    // Spacing and kerning are negative and grow with the size, so the heavy letters stay equally
    // tight when the title shrinks.
    style.lineSpacing = -size * 0.12;
    if (isInMiddle) style.alignment = NSTextAlignment::center;
    const AttributedString styled(text, {{NSAttributedStringKey::font, UIFont::systemFont(size, UIFontWeight::heavy)},
                                         {NSAttributedStringKey::kern, -size * 0.025},
                                         {NSAttributedStringKey::paragraphStyle, style}});
    return make<TextLayout>(styled, NSTextContainer{.size = {width, 0}},
                            TextDefaults{.layoutDirection = writingDirection(title)});
  };
  // The wrapped title has to fit the height, and each word by itself the width, for a layout could
  // otherwise split a long word to make it fit. "Night Train" is checked as characters 0 to 5 and
  // 6 to 11; after the last word start lies beyond the end and the loop stops.
  const auto fits = [&](CGFloat size) {
    if (layoutAt(size, title, width)->size().height > height) return false;
    for (std::size_t start = 0; start < title.size();) {
      const auto end = std::min(title.find(' ', start), title.size());
      if (layoutAt(size, title.substr(start, end - start), 0)->size().width > width) return false;
      start = end + 1;
    }
    return true;
  };
  // Tries sizes in steps of 0.5 from the largest down. At 4 the search ends, whether the title
  // fits or not.
  CGFloat size = place == TitlePlace::whole ? 60 : 17;
  while (size > 4 && !fits(size)) size -= 0.5;
  const auto layout = layoutAt(size, title, width);
  // A title at the bottom is placed by its lower edge and grows upwards, one in the middle grows
  // both ways from 46, and the others hang from a fixed top. The part taken off by size lifts
  // large letters, which have more empty room above them.
  const CGFloat top = place == TitlePlace::bottom   ? on.height - margin + 1 - layout->size().height
                      : place == TitlePlace::top    ? margin - size * 0.15
                      : place == TitlePlace::poster ? 4 - size * 0.15
                      : isInMiddle                  ? 46 - layout->size().height / 2
                                                    : 16;
  layout->draw(*on.context, {margin, top}, UIColor::fixed(on.ink));
}

// Tall, for pages that show the middle of the upper half and write on the rest: the title stands above the shapes, and
// below them there is nothing but paper.
Ref<CGImage> poster(CGSize pixels, const std::string& name, const std::vector<CGColor>& colors,
                    const std::string& title, const Composition& composition) {
  constexpr CGFloat width = 197, above = 29, titleHeight = 26;
  // The width is fixed and the height follows from the pixels: 600 by 900 gives 197 by 295.5
  // units. The area begins at -29, so there is bare paper above the title.
  Canvas canvas(pixels, name, colors, {0, -above, width, width * pixels.height / pixels.width});
  canvas.context->saveGState();
  // Compositions with their title at the top already leave that room; the others are moved down by
  // 26 to make it.
  if (composition.titlePlace != TitlePlace::top)
    canvas.context->concatenate(CGAffineTransform::translation(0, titleHeight));
  composition.draw(canvas);
  // Runs before the state is restored, so the fade moves with the shapes. The title comes after,
  // or it would be moved down with them.
  canvas.fadeBelow(74);
  canvas.context->restoreGState();
  drawTitle(canvas, title, TitlePlace::poster);
  return canvas.context->image();
}

// Wide, with the title where every page shows it: a phone on its side only a strip of the middle. The shapes behind it
// stay faint.
Ref<CGImage> banner(CGSize pixels, const std::string& name, const std::vector<CGColor>& colors,
                    const std::string& title, const Composition& composition) {
  constexpr CGFloat middleOfTitle = 46;
  // Asks for the area without a title, so the shapes fill the banner instead of leaving a strip
  // free.
  const auto shown = shownArea(pixels, composition.titlePlace, false);
  Canvas canvas(pixels, name, colors, shown);
  composition.draw(canvas);
  // A veil of paper at 0.7 leaves 0.3 of the shapes' colour.
  canvas.fill({canvas.paper.red, canvas.paper.green, canvas.paper.blue, 0.7}, shown);
  // Brings the title's middle from 46 to the middle of what is shown: an area from 0 to 68 has it
  // at 34, so the title moves up by 12.
  canvas.context->concatenate(CGAffineTransform::translation(0, shown.midY() - middleOfTitle));
  drawTitle(canvas, title, TitlePlace::banner);
  return canvas.context->image();
}

// Expects digits without a sign in front: "ff8000" gives red 1, green about 0.5 and blue 0. If no
// digit can be read, the number stays 0 and the colour is black.
CGColor colorOf(const std::string& hex) {
  unsigned number = 0;
  std::from_chars(hex.data(), hex.data() + hex.size(), number, 16);
  return {(number >> 16 & 255) / 255.0, (number >> 8 & 255) / 255.0, (number & 255) / 255.0, 1};
}

// A sign and the name beside it, on clear ground.
Ref<CGImage> nameplate(CGSize size, const std::string& name, const std::vector<CGColor>& colors) {
  const auto context = make<CGContext>(size, 1, false);
  // Here a unit is a pixel. For a height of 80 the sign has its centre at 40 and a radius of 32,
  // and the name starts at 84.
  const CGFloat radius = size.height / 2 - 8, start = size.height + 4;
  const auto sign = disc({size.height / 2, size.height / 2}, radius);
  context->setFillColor(colors[1]);
  context->fill(sign);
  context->setFillColor(colors[2]);
  context->fill(sign.intersection(disc({size.height / 2 + radius, size.height / 2 + radius}, radius * 1.2)));
  const auto text = [&](CGFloat pointSize) {
    const AttributedString styled(name,
                                  {{NSAttributedStringKey::font, UIFont::systemFont(pointSize, UIFontWeight::heavy)}});
    return make<TextLayout>(styled, NSTextContainer{}, TextDefaults{.layoutDirection = writingDirection(name)});
  };
  auto layout = text(46);
  const auto room = size.width - start - 6;  // letters reach beyond their advance
  // Text width grows roughly in step with the point size, so one correction is enough: a name 200
  // wide in a room of 150 goes from 46 to 34.5 points.
  if (const auto width = layout->size().width; width > room) layout = text(46 * room / width);
  layout->draw(*context, {start, (size.height - layout->size().height) / 2}, UIColor::fixed(colors[3]));
  return context->image();
}

bool draw(const JSON& picture, const std::filesystem::path& folder) {
  const auto name = stringAt(picture, "name").value_or("");
  const auto composition = compositions.find(stringAt(picture, "composition").value_or(""));
  std::vector<CGColor> colors;
  for (const auto& color : arrayAt(picture, "colors").value_or(JSON::array()))
    colors.push_back(colorOf(*color.string()));
  const CGSize pixels{numberAt(picture, "width").value_or(600), numberAt(picture, "height").value_or(600)};
  const auto title = stringAt(picture, "title");
  const auto save = [&](const CGImage& image) {
    const auto file = image.encodePNG();
    std::ofstream(folder / (name + ".png"), std::ios::binary)
        .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    return true;
  };
  const bool isNameplate = stringAt(picture, "composition") == "nameplate";
  // Has to come before the entry of the table is used, since an unknown name leaves nothing to
  // read there. The caller goes on with the next picture.
  if (name.empty() || (!isNameplate && composition == compositions.end()) || colors.size() != 4) {
    std::cerr << "Can't draw " << picture.dump() << '\n';
    return false;
  }
  if (isNameplate) return save(*nameplate(pixels, title.value_or(name), colors));
  // Being taller than wide counts first, so an upright picture with a title becomes a poster even
  // if it is marked as a banner. Without a title it is drawn as a plain cover.
  if (title && pixels.height > pixels.width) return save(*poster(pixels, name, colors, *title, composition->second));
  if (title && picture["isBanner"].boolean()) return save(*banner(pixels, name, colors, *title, composition->second));
  const auto [drawShapes, titlePlace] = composition->second;
  Canvas canvas(pixels, name, colors, shownArea(pixels, titlePlace, title.has_value()));
  drawShapes(canvas);
  if (title) drawTitle(canvas, *title, titlePlace);
  if (picture["hasCaption"].boolean()) canvas.fadeAtSides();
  return save(*canvas.context->image());
}

}

int main(int argc, char** argv) {
  const std::string input{std::istreambuf_iterator<char>(std::cin), {}};
  const auto list = parseJSON(input);
  // Checked before the folder is created, so a wrong call or list leaves nothing behind.
  if (argc != 2 || !list || !list.value().isArray()) {
    std::cerr << "DrawPictures FOLDER < LIST\n";
    return 1;
  }
  startQt();
  std::filesystem::create_directories(argv[1]);
  bool areDrawn = true;
  // draw stands on the left of the && so that it still runs after an earlier failure; the other
  // way round, one bad entry would stop the rest. The exit code tells whether any failed.
  for (const auto& picture : list.value()) areDrawn = draw(picture, argv[1]) && areDrawn;
  return areDrawn ? 0 : 1;
}
