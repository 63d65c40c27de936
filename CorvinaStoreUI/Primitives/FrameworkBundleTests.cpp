/*
 * Checks the library's images: which URLs lead to one, and that each named picture exists and
 * looks different from the others at each scale. The second test also paints all of them onto one
 * sheet for comparison.
 */
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <set>
#include <vector>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(FrameworkBundle, turnsResourceURLsIntoItsImages) {
  resetSystem();
  const auto image = [](const std::string& url) { return BundleImage::image({.urlTemplate = url}); };
  EXPECT_EQ(image("resource://Chevron"), frameworkImage("Chevron"));
  // Each differs in one respect: another scheme, a capital in the scheme, a small letter in the
  // name, no name, an unknown name, or text that is no URL.
  for (const auto* other : {"https://catalogue.example/Chevron", "Resource://Chevron", "resource://chevron",
                            "resource:", "resource://Unknown", "no address", ""})
    EXPECT_FALSE(image(other)) << other;
}

TEST(FrameworkBundle, hasASharpFamilyOfImages) {  // in framework images.png, at the scales 1, 2 and 3
  const char* names[] = {"Support",         "SearchMagnifyingGlass",
                         "Chevron",         "ArtworkCheckmark",
                         "SmallPlayGlyph",  "ArtworkCheckmark-BackgroundMask",
                         "LargePlayGlyph",  "RedownloadCloudIcon",
                         "SmallPauseGlyph", "AudioControlOn",
                         "AudioControlOff", "EnterFullScreen",
                         "ExitFullScreen",  "VolumeZero",
                         "VolumeLow",       "VolumeMedium",
                         "VolumeHigh",      "VolumeMuted"};
  constexpr CGFloat cell = 60;
  // Lives outside the closure, so drawing must run just once: a second run would find its own
  // pictures here and fail.
  std::set<std::vector<std::uint32_t>> looks;
  const auto draw = [&](CGContext&) {
    CGFloat y = 0;
    for (const CGFloat scale : {1, 2, 3}) {
      CGFloat x = 0;
      for (const auto* name : names) {
        const auto image = frameworkImage(name);
        const auto context = make<CGContext>(CGSize{cell, cell}, scale, true);
        {
          // In force only within these braces, so the image lands in its own cell, while the draw
          // after them goes to the sheet.
          const CurrentContext current(*context);
          image->draw({(cell - image->size().width) / 2, (cell - image->size().height) / 2});
        }
        const auto painted = context->image();
        make<UIImage>(painted, scale)->draw(CGRect(x, y, cell, cell));
        const auto pixels = painted->pixels();
        EXPECT_TRUE(looks.emplace(pixels.begin(), pixels.end()).second) << name << " looks like another";
        x += cell;
        // The 18 names fill two rows of 9, so each scale starts a new row.
        if (x == 9 * cell) {
          x = 0;
          y += cell;
        }
      }
    }
  };
  // Six rows: two for each of the three scales.
  Painting("framework images", {9 * cell, 6 * cell}, draw, true);
}

}
}
