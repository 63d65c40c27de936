/*
 * Checks the addresses, sizes, colours and corner radii that artwork models produce. The fixture
 * resets shared state before each test, so the screen scale that config() reads is predictable,
 * and offers a 600 by 300 model whose template holds all four placeholders. Most expectations
 * compare the finished address, which covers fitting, scaling, rounding and replacement in one go.
 */
#include "AppFamily/CorvinaUI/ArtworkModel.h"

#include <gtest/gtest.h>

#include <limits>

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/Testing.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaUI {
namespace {

using Mode = UIView::ContentMode;
constexpr CGFloat nan = std::numeric_limits<CGFloat>::quiet_NaN();

struct ArtworkModelTest : testing::Test {
  ArtworkModelTest() { resetFamily(); }
  std::string url(const ArtworkLoaderConfig& config) {
    const auto url = config.url();
    // An address that does not parse becomes a plain word, so that failures can be compared as
    // text too.
    return url ? url->absoluteString() : "none";
  }
  ArtworkModel model{.urlTemplate = "https://art.example/1/{w}x{h}{c}.{f}", .width = 600, .height = 300};
};

TEST_F(ArtworkModelTest, asksForThePixelsThatItWillShow) {
  // Fitting gives 100 by 50 points, which the screen scale of 2 doubles.
  EXPECT_EQ(url(model.config({100, 100}, Mode::scaleAspectFit)), "https://art.example/1/200x100bb.jpg");
  EXPECT_EQ(url(model.config({100, 100}, Mode::scaleAspectFill, ArtworkFormat::png)),
            "https://art.example/1/400x200bb.png");
  // This crop skips the fitting, so the square box is doubled as it stands.
  EXPECT_EQ(url(model.config({100, 100}, Mode::scaleAspectFill, {}, ArtworkCrop::upsellWide)),
            "https://art.example/1/200x200uw.jpg");
  const ArtworkRequest request{.model = model, .targetSize = {33.4, 33.4}, .displayScale = 3};
  // The picture fits as 33.4 by 16.7 points; times 3 that is 100.2 by 50.1, and both round up. The
  // request's own scale replaces the screen's.
  EXPECT_EQ(url(request.config()), "https://art.example/1/101x51bb.jpg");
}

TEST_F(ArtworkModelTest, survivesAnySizeAndTemplate) {
  const auto config = [&](CGSize size) { return ArtworkLoaderConfig{.urlTemplate = model.urlTemplate, .size = size}; };
  EXPECT_EQ(url(config({nan, 0})), "https://art.example/1/1x1bb.jpg");
  // Lengths are held between 1 and 4096 pixels, whatever the input.
  EXPECT_EQ(url(config({-5, 1e300})), "https://art.example/1/1x4096bb.jpg");
  EXPECT_EQ(url({.urlTemplate = "resource://chrome"}), "resource://chrome");
  EXPECT_EQ(url({.urlTemplate = "https://art.example/{unknown}"}), "https://art.example/%7Bunknown%7D");
  for (const auto* text : {"", "no url"}) EXPECT_EQ(url({.urlTemplate = text}), "none");

  model.width = nan;
  // With an unknown width there are no proportions to keep, so the requested box comes back.
  EXPECT_EQ(model.config({50, 40}, Mode::scaleAspectFit).size, CGSize(50, 40));
  // A plain comparison of the NaN widths would make the model differ from its own copy.
  EXPECT_EQ(model, ArtworkModel(model));
  EXPECT_EQ(std::hash<ArtworkModel>()(model), std::hash<ArtworkModel>()(ArtworkModel(model)));
}

TEST_F(ArtworkModelTest, fitsPicturesByModeOrRule) {
  using enum ArtworkAspectRule;
  const CGSize wide{200, 100}, square{50, 50};
  EXPECT_EQ(fitting(wide, square, Mode::scaleAspectFit, aspectFill), CGSize(50, 25));
  EXPECT_EQ(fitting(wide, square, Mode::scaleAspectFill, aspectFit), CGSize(100, 50));
  // Modes that name a place follow the rule argument, whereas the aspect modes above override it.
  EXPECT_EQ(fitting(wide, square, Mode::top, aspectFit), CGSize(50, 25));
  EXPECT_EQ(fitting(wide, square, Mode::center, aspectFill), CGSize(100, 50));
  EXPECT_EQ(fitting(wide, square, Mode::scaleToFill, aspectFit), square);
  EXPECT_EQ(fitting({0, 100}, square, aspectFill), square);
}

TEST_F(ArtworkModelTest, offersAColourThatCarriesWhiteText) {
  EXPECT_EQ(model.ivoColor(IvoColorCandidates::all), nullptr);
  const auto blue = UIColor::rgb(0, 0.1, 0.4);
  // The colours before this one stay null and have to be skipped.
  model.textColors[2] = blue;
  EXPECT_EQ(model.ivoColor(IvoColorCandidates::background), nullptr);
  // This blue is already dark enough for white text, so it returns with its value unchanged.
  EXPECT_EQ(model.ivoColor(IvoColorCandidates::all), blue);
}

TEST(ArtworkStyle, roundsCornersBySize) {
  EXPECT_EQ(iconCornerRadius(ArtworkStyle::roundedRect, {50, 100}), 4);
  EXPECT_EQ(iconCornerRadius(ArtworkStyle::iap, {500, 500}), 10);
  // Round goes by the shorter side, 50 / 2, and pill by the height, 100 / 2.
  EXPECT_EQ(iconCornerRadius(ArtworkStyle::round, {50, 100}), 25);
  EXPECT_EQ(iconCornerRadius(ArtworkStyle::pill, {50, 100}), 50);
}

}
}
