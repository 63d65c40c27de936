/*
 * Paints the declarative artwork view in a test host and checks the colour of single pixels, with
 * the modernArtworkLoading flag off and then on. The fixture resets the system, sets the flag,
 * builds an object graph and fills its image store with pictures by name. A test hosts what
 * artwork() makes, runs the main run loop so that loading and fading can go on, and reads a pixel
 * through colorAt(). Blue stands for the placeholder, red or white for a picture that has come.
 */
#include "CorvinaStoreUI/Artwork/Artwork.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Hosting/HostingView.h"
#include "Platform/Vellum/Layout/Stacks.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using namespace Vellum;

constexpr CGColor red{1, 0, 0}, blue{0, 0, 1}, white{1, 1, 1};

struct ArtworkTest : testing::TestWithParam<bool> {  // by either way of loading
  ArtworkTest() {
    resetSystem();
    FeatureFlags::set("Corvina", "modernArtworkLoading", GetParam());
    graph = testObjectGraph();
    images = std::static_pointer_cast<MemoryImageStore>(graph->inject<ImageStore>());
    images->setImage(picture(red), "red");
    // Twice as wide as high, so that in a square place it shows whether a picture is fitted in or
    // covers it.
    images->setImage(picture(white, {100, 50}), "wide");
  }
  ~ArtworkTest() override { resetSystem(); }

  static Ref<UIImage> picture(CGColor color, CGSize size = {50, 50}) {
    const auto context = make<CGContext>(size, 1, true);
    context->setFillColor(color);
    context->fill(CGRect({}, size));
    return make<UIImage>(context->image(), 1.0);
  }
  // A name without a stored picture, such as "missing", leaves the blue of the background to be
  // seen.
  View artwork(const std::string& name, ArtworkConfiguration configuration = {}) const {
    configuration.model = ArtworkModel{.urlTemplate = name, .backgroundColor = UIColor::fixed(blue)};
    return artwork(configuration);
  }
  View artwork(ArtworkConfiguration configuration) const {
    // A size of zero counts as not given and becomes that of the plain pictures.
    if (configuration.fittingImageSize == CGSize()) configuration.fittingImageSize = {50, 50};
    return View(Artwork(configuration)).environment<ObjectGraphKey>(graph);
  }
  static CGColor colorAt(const TestHost& host, CGPoint place = {100, 100}) {
    return Painting("declarative artwork", {200, 200}, [&](CGContext& context) { host.window->paint(context); })
        .color(place);
  }

  Ref<BaseObjectGraph> graph;
  Ref<MemoryImageStore> images;
};

TEST_P(ArtworkTest, fadesInOverItsPlaceholder) {
  TestHost host(artwork("red"));
  EXPECT_PRED2(isNear, colorAt(host), blue);
  RunLoop::main().run(0.09);
  // Red at opacity a over opaque blue gives a and 1 - a, for example 0.6 and 0.4, so the two add
  // up to 1 throughout the fade.
  const auto between = colorAt(host);
  EXPECT_GT(between.red, 0.05);
  EXPECT_GT(between.blue, 0.05);
  EXPECT_LT(between.green, 0.05);  // nothing shines through
  EXPECT_NEAR(between.red + between.blue, 1, 0.05);
  RunLoop::main().run(0.3);
  EXPECT_PRED2(isNear, colorAt(host), red);
}

TEST_P(ArtworkTest, showsWhatItHasAtOnceAndNothingOfAnother) {
  {
    // This host is gone before the next one is made, so the red below must come to a new view
    // without a run of the loop.
    TestHost host(artwork("red"));
    RunLoop::main().run(0.3);
  }
  TestHost host(artwork("red"));  // as when it comes back into sight
  EXPECT_PRED2(isNear, colorAt(host), red);
  host.show(artwork("missing"));
  EXPECT_PRED2(isNear, colorAt(host), blue);
  // The loop doesn't run between these two, so whatever was begun for the first mustn't appear
  // under the second.
  host.show(artwork("red"));
  host.show(artwork("missing"));
  RunLoop::main().run(0.3);
  EXPECT_PRED2(isNear, colorAt(host), blue);
}

TEST_P(ArtworkTest, comesWithTheNetwork) {
  NetworkObserver::setReachable(false);
  TestHost host(artwork("late"));
  RunLoop::main().run(0.3);
  // Storing the picture changes nothing by itself; the view has to try again when the network is
  // back.
  images->setImage(picture(red), "late");
  EXPECT_PRED2(isNear, colorAt(host), blue);
  NetworkObserver::setReachable(true);
  RunLoop::main().run(0.3);
  EXPECT_PRED2(isNear, colorAt(host), red);
}

TEST_P(ArtworkTest, isThereWhenItsRowComesIntoSight) {
  const auto row = make<HostingView>(artwork("red"));
  row->setFrame({0, 0, 200, 200});
  row->layoutIfNeeded();  // as lists do with rows that they make ahead
  // The loop runs only while the row has no window, so the picture must be loaded by then and no
  // fade may be left for later.
  RunLoop::main().run(0.3);
  TestHost host(Color::white());
  host.window->addSubview(row);
  host.window->layoutIfNeeded();
  EXPECT_PRED2(isNear, colorAt(host), red);
}

TEST_P(ArtworkTest, takesItsPlaceWhateverThePicture) {
  const auto size = CGSize{40, 40};
  EXPECT_EQ(sizeOf(artwork("wide", {.fittingImageSize = size}), {200, 200}), size);
  EXPECT_EQ(sizeOf(artwork("wide", {.fittingImageSize = size, .isResizable = true}), {200, 100}), (CGSize{200, 100}));
  TestHost host(artwork("wide", {.fittingImageSize = size}).background(Color::black()));
  RunLoop::main().run(0.5);
  // The place is 40 wide around x = 100, from 80 to 120. Covering it at a height of 40 makes the
  // picture 80 wide, from 60 to 140, so x = 65 lies outside the place but on the picture.
  EXPECT_PRED2(isNear, colorAt(host, {65, 100}), white);  // it covers its place and hangs over
  host.show(artwork({.model = ArtworkKey{"red"}, .fittingImageSize = size}));
  RunLoop::main().run(0.5);
  EXPECT_PRED2(isNear, colorAt(host), red);
}

INSTANTIATE_TEST_SUITE_P(Loading, ArtworkTest, testing::Bool());

}
}
