/*
 * Checks how images look once drawn: small images and symbols are painted into bitmaps, and single
 * points are compared with the expected colors. Traits are made current around the draw call, so
 * one image can be tried in light, dark and mirrored surroundings. The tests of named images first
 * write a table, and PNG files where needed, into a folder of their own and then look images up
 * through a bundle made over that folder.
 */
#include "Platform/Graphics/UIImage.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

namespace {

const UITraitCollection dark{.userInterfaceStyle = UIUserInterfaceStyle::dark};
const UITraitCollection mirrored{.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft};

Ref<UIImage> square(const Ref<UIColor>& color, CGFloat side = 10) {
  return UIGraphicsImageRenderer({side, side}).image([&] {
    color->setFill();
    UIRectFill({0, 0, side, side});
  });
}

// Draws the image over 40 by 40 points and reads the centre. Blue is set as the fill color
// beforehand, so a blue result shows that the image took the surrounding color in place of its
// own.
CGColor colorDrawn(const Ref<UIImage>& image, const UITraitCollection& traits = {}) {
  auto draw = [&](CGContext& context) {
    context.setFillColor({0, 0, 1});
    UITraitCollection::performAsCurrent(traits, [&] { image->draw(CGRect(0, 0, 40, 40)); });
  };
  return Painting("image", {40, 40}, draw).color({20, 20});
}

TEST(UIImage, isPaintedInTheColorItsModeAsksFor) {
  auto red = square(UIColor::red()), tinted = red->withTintColor(UIColor::label());
  EXPECT_EQ(colorDrawn(red), (CGColor{1, 0, 0}));
  EXPECT_EQ(colorDrawn(red->withRenderingMode(UIImageRenderingMode::alwaysTemplate)), (CGColor{0, 0, 1}));
  // The tint is a dynamic color: label comes out black here and white under the dark traits below,
  // so it has to be resolved while drawing, not when withTintColor is called.
  EXPECT_EQ(colorDrawn(tinted), (CGColor{0, 0, 0}));
  EXPECT_EQ(colorDrawn(tinted, dark), (CGColor{1, 1, 1}));

  auto disc = UIImage::systemNamed("plus.circle.fill");
  EXPECT_EQ(colorDrawn(disc).alpha, 0);  // cut out
  // With a palette the plus is no longer a hole: the first color fills it, so the centre turns
  // white.
  auto palette = disc->withConfiguration({.paletteColors = {UIColor::white(), UIColor::red()}});
  EXPECT_EQ(colorDrawn(palette), (CGColor{1, 1, 1}));
}

TEST(UIImage, mirrorsWhatFollowsTheReadingDirection) {
  auto inkedLeft = [](const Ref<UIImage>& image, const UITraitCollection& traits) {
    auto draw = [&](CGContext&) {
      UITraitCollection::performAsCurrent(traits, [&] { image->draw(CGRect(0, 0, 24, 40)); });
    };
    Painting painting("mirrored", {24, 40}, draw);
    return painting.color({7, 20}).alpha > 0.5;  // the tip of a chevron that points left
  };
  auto forward = UIImage::systemNamed("chevron.forward"), right = UIImage::systemNamed("chevron.right");
  EXPECT_FALSE(inkedLeft(forward, {}));
  EXPECT_TRUE(inkedLeft(forward, mirrored));
  // This symbol names a fixed side, so it keeps pointing right under mirrored traits until it is
  // explicitly made to flip.
  EXPECT_FALSE(inkedLeft(right, mirrored));
  EXPECT_TRUE(inkedLeft(right->flippedForRightToLeftLayoutDirection(), mirrored));
}

TEST(UIImage, stretchesOnlyItsMiddle) {
  auto framed = UIGraphicsImageRenderer({10, 10}).image([] {
    UIColor::red()->setFill();
    UIRectFill({0, 0, 10, 10});
    UIColor::white()->setFill();
    UIRectFill({2, 2, 6, 6});
  });
  auto draw = [&](CGContext&) { framed->resizable({2, 2, 2, 2})->draw(CGRect(0, 0, 40, 20)); };
  // Insets of 2 keep the red frame 2 points wide while the white middle grows from 6 by 6 to 36 by
  // 16. Plain scaling would widen the frame to 8 points at the sides, and (4, 4) and (36, 16)
  // would be red.
  Painting painting("resizable", {40, 20}, draw);
  EXPECT_EQ(painting.color({1, 10}), (CGColor{1, 0, 0}));
  EXPECT_EQ(painting.color({4, 4}), (CGColor{1, 1, 1}));
  EXPECT_EQ(painting.color({36, 16}), (CGColor{1, 1, 1}));
}

TEST(UIImage, sizesSymbolsByFontAndScale) {
  auto symbol = UIImage::systemNamed("square", {.pointSize = 17});
  EXPECT_EQ(symbol->size(), (CGSize{17, 17}));
  EXPECT_EQ(symbol->withConfiguration({.scale = UIImageSymbolScale::large})->size(), (CGSize{21.5, 21.5}));
  // Half the height minus half of 0.727 times the point size: 8.5 - 6.1795 = 2.3205 points.
  EXPECT_NEAR(*symbol->baselineOffsetFromBottom(), 8.5 - 0.727 * 17 / 2, 1e-9);
  // The references are compared, not the drawings, so the same name and configuration have to give
  // the same object again.
  EXPECT_EQ(symbol, UIImage::systemNamed("square", {.pointSize = 17}));
  EXPECT_NE(symbol, UIImage::systemNamed("square", {.weight = UIFontWeight::bold}));
  for (auto unknown : {"", "squarish", ".fill", "play.circle.wide"}) EXPECT_FALSE(UIImage::systemNamed(unknown));
}

class NamedImage : public testing::Test {
 protected:
  NamedImage() { std::filesystem::create_directories(folder_); }
  ~NamedImage() override { std::filesystem::remove_all(folder_); }
  void write(const std::string& name, const auto& contents) {
    std::ofstream(folder_ / name, std::ios::binary)
        .write(reinterpret_cast<const char*>(contents.data()), std::streamsize(contents.size()));
  }
  Ref<UIImage> image(const std::string& name) {
    // Made at the first lookup, after the test has written its files, then kept so that later
    // lookups share one bundle.
    if (!bundle_) bundle_ = make<Bundle>(folder_);
    return UIImage::named(name, bundle_);
  }

 private:
  std::filesystem::path folder_ = "named images";
  Ref<Bundle> bundle_;
};

TEST_F(NamedImage, comesInTheLookOfTheCurrentTraits) {
  // The malformed entries must not keep the good ones from loading. One names a file that isn't
  // there, one leaves the folder, and one is a bare string in place of an object.
  write("Images.json", std::string(R"({
    "glyph": {"symbol": "play.fill", "size": [24, 20], "template": true},
    "picture": {"file": "light.png", "dark": "dark.png", "scale": 2},
    "lost": {"file": "lost.png"}, "outside": {"file": "../light.png"}, "odd": {"symbol": "play", "size": ["a", 1]},
    "text": "light.png"})"));
  write("light.png", square(UIColor::red(), 20)->cgImage()->encodePNG());
  write("dark.png", square(UIColor::white(), 20)->cgImage()->encodePNG());

  EXPECT_EQ(image("glyph")->size(), (CGSize{24, 20}));
  EXPECT_EQ(image("glyph")->renderingMode(), UIImageRenderingMode::alwaysTemplate);
  auto picture = image("picture");
  EXPECT_EQ(picture, image("picture"));
  // The table gives a scale of 2, so 20 points stand for 40 pixels in the PNG.
  EXPECT_EQ(picture->size(), (CGSize{20, 20}));
  EXPECT_EQ(colorDrawn(picture), (CGColor{1, 0, 0}));
  EXPECT_EQ(colorDrawn(picture, dark), (CGColor{1, 1, 1}));
  for (auto missing : {"lost", "outside", "text", "unknown"}) EXPECT_FALSE(image(missing)) << missing;
}

TEST_F(NamedImage, mayBringItsColorsAndAMargin) {
  write("Images.json", std::string(R"({
    "badge": {"symbol": "minus.circle.fill", "size": [30, 30], "margin": 4, "colors": [[1, 1], [0, 1]]}})"));
  Painting painted("badge", {30, 30}, [&](CGContext&) { image("badge")->draw(CGPoint()); });
  // The first color of the table, [1, 1], comes out white on the bar in the centre; [0, 1] comes
  // out black on the disc above it.
  EXPECT_EQ(painted.color({15, 15}), (CGColor{1, 1, 1}));
  EXPECT_EQ(painted.color({15, 8}), (CGColor{0, 0, 0}));
  // The margin lies within the size of 30, so the ink starts no further left than 4.
  EXPECT_GE(painted.inkedArea().minX(), 4);
}

TEST_F(NamedImage, survivesABrokenTable) {
  write("Images.json", std::string("{\"glyph\": {\"symbol\""));
  EXPECT_FALSE(image("glyph"));
  // The folder holds nothing but the broken table, so this image is found elsewhere, and the table
  // must not get in the way.
  EXPECT_TRUE(image("UITableNext.png"));
}

}

}
