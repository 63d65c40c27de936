/*
 * Checks the symbols as paths and as painted pixels. The first test compares the bounds of each
 * shape with its box at the thinnest and the heaviest weight. The second paints all the names at
 * three sizes onto one sheet to look at, and makes sure that no two pictures are the same unless
 * they should be.
 */
#include "Platform/Graphics/SymbolShapes.h"

#include <gmock/gmock.h>

#include <cstdint>
#include <set>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

namespace {

// The order matters: "chevron.left" and "chevron.right" have to come before "chevron.backward" and
// "chevron.forward", which are expected to repeat them. A name listed twice would fail.
const std::vector<std::string> names{
    "chevron.left",
    "chevron.right",
    "chevron.up",
    "chevron.down",
    "chevron.forward",
    "chevron.backward",
    "arrow.down",
    "arrow.up.forward",
    "arrow.clockwise",
    "plus",
    "minus",
    "xmark",
    "checkmark",
    "ellipsis",
    "questionmark",
    "questionmark.circle",
    "speaker",
    "speaker.low",
    "speaker.medium",
    "speaker.high",
    "speaker.muted",
    "arrows.apart",
    "arrows.together",
    "play",
    "play.fill",
    "pause",
    "pause.fill",
    "doc",
    "doc.fill",
    "square",
    "square.fill",
    "star",
    "star.fill",
    "star.leadinghalf.fill",
    "bookmark",
    "bookmark.fill",
    "bookmark.slash",
    "gear",
    "gear.fill",
    "magnifyingglass",
    "cloud.and.arrow.down",
    "arrow.up.forward.app",
    "square.and.arrow.up",
    "square.and.pencil",
    "square.split.diagonal",
    "square.3.layers.3d.top.filled",
    "text.line.first.and.arrowtriangle.forward",
    "text.line.last.and.arrowtriangle.forward",
    "list.portrait.on.rectangle.portrait.angled.fill",
    "house",
    "house.fill",
    "grid",
    "grid.fill",
    "bars",
    "bars.fill",
    "stack",
    "stack.fill",
    "clock",
    "clock.fill",
    "person",
    "person.fill",
    "list",
    "person.circle",
    "person.circle.fill",
    "play.circle",
    "play.circle.fill",
    "pause.circle.fill",
    "arrow.down.circle.fill",
    "xmark.circle.fill",
    "ellipsis.circle",
    "ellipsis.circle.fill",
    "plus.circle",
};

// Lines may reach over the grid a little when they are heavy.
TEST(SymbolShapes, fillTheirBoxes) {
  for (auto& name : names) {
    for (auto weight : {UIFontWeight::regular, UIFontWeight::heavy}) {
      auto* shape = symbolShape(name, weight);
      // Stops the test here, as the shape is used below.
      ASSERT_TRUE(shape) << name;
      auto box = CGRect({}, shape->box).insetBy(-0.7, -0.7), ink = shape->whole.boundingBox();
      // The box is 0.7 larger on each side, and the ink lies within it if cutting it to the box
      // changes nothing.
      EXPECT_EQ(box.intersection(ink), ink) << name;
      // The longer side is what counts, since "minus" is wide but only as high as its stroke.
      EXPECT_GT(std::max(ink.width(), ink.height()), 12) << name;
    }
  }
}

TEST(SymbolShapes, lookLikeOneFamily) {  // in symbols.png
  constexpr int columns = 8;
  constexpr CGFloat width = 100, height = 54;
  const std::set<std::string> sideways{"chevron.forward", "chevron.backward"};  // as right and left, in this direction
  std::set<std::vector<std::uint32_t>> looks;
  auto draw = [&](CGContext&) {
    for (std::size_t i = 0; i < names.size(); ++i) {
      // Fills the sheet row by row: the tenth name, with index 9, begins at 110 and has its middle
      // at 81.
      CGFloat x = 10 + i % columns * width, middle = (i / columns + 0.5) * height;
      for (CGFloat pointSize : {12, 17, 40}) {
        auto image = UIImage::systemNamed(names[i], {.pointSize = pointSize});
        image->draw(CGPoint{x, middle - image->size().height / 2});
        const auto painted = image->cgImage();
        const auto pixels = painted->pixels();
        // The insertion succeeds only for pixels not seen before, at any size or under any other
        // name.
        EXPECT_EQ(looks.emplace(pixels.begin(), pixels.end()).second, !sideways.contains(names[i])) << names[i];
        x += image->size().width + 4;
      }
    }
  };
  Painting("symbols", {columns * width, (names.size() / columns + 1) * height}, draw, true);
}

}

}
