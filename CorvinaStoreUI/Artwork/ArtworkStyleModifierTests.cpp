/*
 * Paints a styled orange tile in light and dark and checks single pixels and hit tests. A second,
 * clear tile stands for artwork still loading, where only the backing shape can give the page's
 * colour.
 */
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using namespace Vellum;

TEST(ArtworkStyleModifierTests, artworkIsCutEdgedAndLifted) {
  resetFamily();
  int taps = 0;
  const auto artwork = Color::rgb(0.9, 0.5, 0.2)
                           .onTapGesture([&] { ++taps; })
                           .modifier(artworkStyle(RoundedRectangle(20), Color::white(0, 0.5), 8, 6))
                           .padding(30)
                           .background(Color(UIColor::systemBackground()));
  for (auto& [name, traits] : appearancesToPaint()) {
    if (name != "light" && name != "dark") continue;
    SCOPED_TRACE(name);
    TestHost host(artwork, {160, 160}, traits);
    Painting painting("artwork style " + name, {160, 160}, [&](CGContext& context) { host.window->paint(context); });
    const auto background = name == "dark" ? CGColor{0, 0, 0} : CGColor{1, 1, 1};
    EXPECT_PRED2(isNear, painting.color({80, 80}), (CGColor{0.9, 0.5, 0.2}));
    EXPECT_PRED2(isNear, painting.color({2, 2}), background);
    if (name == "light") {
      // The padding of 30 in a host of 160 puts the artwork between 30 and 130. Both samples lie 4
      // points outside it, one below and one above, so the shadow's offset of 6 must make the
      // lower one darker.
      EXPECT_LT(painting.color({80, 134}).red, 0.9);  // the shadow, which lies lower than the artwork
      EXPECT_GT(painting.color({80, 26}).red, painting.color({80, 134}).red);
    }
    TestHost loading(Color::clear().modifier(artworkStyle(RoundedRectangle(20), Color::clear(), 8, 6)), {100, 100},
                     traits);
    const Painting empty("artwork style loading " + name, {100, 100},
                         [&](CGContext& context) { loading.window->paint(context); });
    EXPECT_PRED2(isNear, empty.color({50, 50}), background) << "a page shows through artwork that has yet to come";
    EXPECT_NE(host.view->hitTest({80, 80}, nullptr), host.view);
    // The corner's circle has its centre at {50, 50} and a radius of 20; this point is about 25.5
    // away from it, so the content shape must leave it out.
    EXPECT_EQ(host.view->hitTest({32, 32}, nullptr), host.view);  // inside the frame, outside the corner
  }
}

}
}
