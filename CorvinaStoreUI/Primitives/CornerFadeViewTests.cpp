/*
 * Lays the fade as a mask over a black view in a white window and reads greys from the painted
 * result. A grey of 0 means that the black is fully kept, 1 that it is masked away.
 */
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::DoubleNear;
using testing::Pointwise;

TEST(CornerFadeView, leavesOutACornerAndFadesWhatLeadsThere) {
  resetFamily();
  const auto window = make<UIWindow>(CGRect(0, 0, 300, 60));
  const auto text = make<UIView>(window->bounds());
  const auto fade = make<CornerFadeView>(window->bounds());
  window->setBackgroundColor(UIColor::white());
  text->setBackgroundColor(UIColor::black());
  text->setMask(fade);
  window->addSubview(text);
  window->setHidden(false);
  // Turns the run loop before painting, so that a redraw asked for by the setters has happened.
  // The places are read at y 50, inside the cutout's rows 40 to 60.
  const auto greys = [&](std::vector<CGFloat> places) {
    RunLoop::main().turn();
    const Painting painting("corner fade", window->bounds().size, [&](CGContext& context) { window->paint(context); });
    std::vector<double> greys;
    for (const auto x : places) greys.push_back(painting.color({x, 50}).red);
    EXPECT_EQ(painting.color({150, 20}).red, 0) << "above the last line nothing changes";
    return greys;
  };
  // Without a cutout size and a fade length the mask hides nothing.
  EXPECT_THAT(greys({1, 150, 299}), Pointwise(DoubleNear(0.06), std::vector<double>{0.0, 0.0, 0.0}));

  fade->setSafetyCutoutSize({80, 20});
  fade->setFadeLength(40);
  EXPECT_EQ(fade->fadeRect(), CGRect(180, 40, 40, 20));
  // The fade runs from 180 to 220 and is plain in its first half, so 198 is still black. 210 is
  // three quarters along, the middle of the ramp, and gives 0.5.
  EXPECT_THAT(greys({178, 198, 210, 222, 299}),
              Pointwise(DoubleNear(0.06), std::vector<double>{0.0, 0.0, 0.5, 1.0, 1.0}));

  fade->setAlignment(CornerFadeView::Alignment::bottomLeft);
  EXPECT_EQ(fade->fadeRect(), CGRect(80, 40, 40, 20));
  // Here the plain half is the erased one: 98 is already white, and 110 is again the middle of the
  // ramp.
  EXPECT_THAT(greys({1, 78, 98, 110, 122}), Pointwise(DoubleNear(0.06), std::vector<double>{1.0, 1.0, 1.0, 0.5, 0.0}));
  resetFamily();
}

}
}
