/*
 * Drives an ArtworkLoader from outside: the fixture writes two small pictures and a broken one to
 * a folder, a FileStoreDataProvider answers from there, and a PictureView or a completion records
 * what arrives. Tests look at the record before and after running the main run loop, which tells
 * what came at once from what came later. Delays and failures set on the provider steer the order
 * and outcome of answers, and the count of its requests shows whether a picture was asked for
 * again or was already at hand.
 */
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the two ways apart in which a picture reaches a view: "set 10.0" came through setImage and
// "delivered 10.0" through deliver, with the width telling which size it was. The identifier must
// be kept as given, since a view whose identifier was cleared counts as wanting nothing.
struct PictureView : Object, ImageViewProtocol {
  Ref<UIImage> image() const override { return nullptr; }
  void setImage(Ref<UIImage> image) override { pictures.push_back("set " + describe(image->size().width)); }
  void deliver(Ref<UIImage> image) override { pictures.push_back("delivered " + describe(image->size().width)); }
  std::optional<UUID> requestIdentifier() const override { return identifier; }
  void setRequestIdentifier(std::optional<UUID> newIdentifier) override { identifier = newIdentifier; }
  bool checkCacheSynchronously() const override { return checksCache; }
  std::optional<UUID> identifier;
  bool checksCache = false;
  std::vector<std::string> pictures;
};

constexpr auto onScreen = MCRResourceLoadReason::onScreen;

struct ArtworkLoaderTest : testing::Test {
  // The folder has to be filled before the provider and the loader are made over it. The pictures
  // are 10 and 20 wide and nothing is drawn into them, so their pixels stay transparent, which the
  // test of formats relies on.
  ArtworkLoaderTest() {
    resetFamily();
    std::filesystem::create_directories("ArtworkLoaderTests/art");
    for (const int side : {10, 20}) {
      const auto png = make<CGContext>(CGSize{CGFloat(side), CGFloat(side)}, 1)->image()->encodePNG();
      // The stream is a temporary, so the file is flushed and closed at the end of this statement,
      // before anything can read it.
      std::ofstream("ArtworkLoaderTests/art/" + std::to_string(side) + ".png")
          .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    }
    std::ofstream("ArtworkLoaderTests/art/broken.png") << "no picture";
    provider = make<FileStoreDataProvider>("ArtworkLoaderTests");
    const auto configuration = make<ClientConfiguration>(nullptr, nullptr, nullptr);
    configuration->setStoreDataProvider(provider);
    loader = make<ArtworkLoader>(configuration, library);
  }
  ~ArtworkLoaderTest() override { std::filesystem::remove_all("ArtworkLoaderTests"); }

  // The side goes into the address through its placeholders, so each size of a picture is a
  // request of its own.
  static ArtworkLoaderConfig picture(const std::string& name, CGFloat side = 10) {
    return {.urlTemplate = "https://catalogue.example/art/" + name + "/{w}x{h}{c}.{f}", .size = {side, side}};
  }
  void fetch(const std::string& name, CGFloat side = 10, bool synchronously = false) {
    loader->fetchArtwork(picture(name, side), onScreen, true, view, synchronously);
  }
  // Empties the record as it returns it, so a test sees only what came since the last turn. Even
  // zero seconds let waiting work of the run loop be done.
  std::vector<std::string> turn(double seconds = 0) {
    RunLoop::main().run(seconds);
    return std::exchange(view->pictures, {});
  }
  Ref<MemoryImageStore> library = make<MemoryImageStore>();
  Ref<FileStoreDataProvider> provider;
  Ref<ArtworkLoader> loader;
  Ref<PictureView> view = make<PictureView>();
};

TEST_F(ArtworkLoaderTest, theNewestFetchIntoAViewWins) {
  // The older fetch gets the longer delay, so its answer would come last and replace the newer
  // picture if the loader let it through.
  provider->setDelay(2);
  fetch("10");
  provider->setDelay(1);
  fetch("20", 20);
  EXPECT_THAT(turn(5), ElementsAre("delivered 20.0"));
  fetch("20", 5);  // decoded no larger than it is shown
  // The picture at hand, 20 wide, fills the view until the one decoded for 5 is there.
  EXPECT_THAT(turn(5), ElementsAre("delivered 20.0", "delivered 5.0"));
  fetch("missing");
  fetch("broken");
  EXPECT_THAT(turn(5), IsEmpty());
  fetch("20", 11);
  loader->forgetFetch(*view);
  EXPECT_THAT(turn(5), IsEmpty());
}

TEST_F(ArtworkLoaderTest, showsWhatItHasAtOnce) {
  fetch("10");
  EXPECT_THAT(turn(), ElementsAre("delivered 10.0"));
  fetch("10", 10, true);
  // Checked before the run loop turns: the picture was set within the call. The turn after it
  // shows that no second delivery follows.
  EXPECT_THAT(view->pictures, ElementsAre("set 10.0"));
  EXPECT_THAT(turn(), ElementsAre("set 10.0"));
  fetch("10");  // not at once
  EXPECT_THAT(view->pictures, IsEmpty());
  EXPECT_THAT(turn(), ElementsAre("delivered 10.0"));
  EXPECT_EQ(provider->requests().size(), 1u);
  view->checksCache = true;
  fetch("10", 30);  // another size, until the right one comes
  // The file is only 10 wide, so even the picture asked for at 30 arrives as 10.0. That it was a
  // new one shows in the second request.
  EXPECT_THAT(turn(0.2), ElementsAre("set 10.0", "delivered 10.0"));
  EXPECT_EQ(provider->requests().size(), 2u);
}

TEST_F(ArtworkLoaderTest, asksForNoSizeThatAWindowOnlyPasses) {
  // Goes through 19 sizes, 11 to 29, with 0.02 seconds between them, then rests for 0.2 seconds so
  // that the last one can be asked for. Returns how many requests this caused.
  const auto resize = [&](const auto& show) {
    const auto before = provider->requests().size();
    for (int size = 11; size < 30; ++size) {
      show(size);
      RunLoop::main().run(0.02);
    }
    RunLoop::main().run(0.2);
    return provider->requests().size() - before;
  };
  fetch("20", 10);
  turn();
  EXPECT_EQ(resize([&](int size) { fetch("20", size, true); }), 1u);
  EXPECT_EQ(view->pictures.back(), "delivered 20.0");
  // Belongs to no fetch yet, so the first forgetFetch has nothing to forget.
  UUID last;
  const auto show = [&](int size) {
    loader->forgetFetch(last);
    // Sizes 111 to 129 were not asked for by the views above, so the one request counted is due to
    // this round alone.
    last = loader->fetchArtwork(picture("20", size + 100), onScreen, true, true, [](auto&&...) {}).first;
  };
  EXPECT_EQ(resize(show), 1u);
}

TEST_F(ArtworkLoaderTest, onlyWhoAsksForTransparencyGetsIt) {
  std::vector<std::uint32_t> pixels;
  for (const auto format : {ArtworkFormat::standard, ArtworkFormat::png}) {
    // Each format gets a picture of its own, so the second can't be answered with what the first
    // one left behind.
    auto config = picture(format == ArtworkFormat::png ? "10" : "20");
    config.format = format;
    loader->fetchArtwork(config, onScreen, true, true, [&](const Ref<UIImage>& image, auto&&...) {
      pixels.push_back(image->cgImage()->pixels()[0]);
    });
    RunLoop::main().run(1);
  }
  // The same empty pixels come out opaque white in the standard format and stay 0 as PNG.
  EXPECT_THAT(pixels, ElementsAre(0xFFFFFFFF, 0));
}

TEST_F(ArtworkLoaderTest, showsAnotherSizeIfTheRightOneFails) {
  loader->fetchArtwork(picture("20", 20), onScreen, true, make<PictureView>(), false);
  // Only the address for size 10 fails. The fetch of size 20 into another view is still under way
  // here, and its picture is what the waiting view gets in the end.
  provider->setFailure(*picture("20", 10).url(), make<Error>());
  provider->setDelay(1);
  fetch("20", 10);
  EXPECT_THAT(turn(2), ElementsAre("delivered 20.0"));
}

TEST_F(ArtworkLoaderTest, triesAgainWhenWhatFailedMayBeThere) {
  const auto url = *picture("10").url();
  provider->setFailure(url, make<Error>());
  fetch("10");
  EXPECT_THAT(turn(), IsEmpty());
  provider->setFailure(url, nullptr);
  loader->setOccluded(true);
  loader->setOccluded(false);  // the page is seen again
  EXPECT_THAT(turn(), ElementsAre("delivered 10.0"));

  NetworkObserver::setReachable(false);
  fetch("20", 20);
  const auto other = view;
  view = make<PictureView>();
  fetch("20", 20);
  EXPECT_THAT(turn(), IsEmpty());
  // Both views wait for the same picture. Clearing the identifier has to come before the network
  // returns, or this view would be served as well.
  other->setRequestIdentifier({});  // it wants nothing any more
  NetworkObserver::setReachable(true);
  EXPECT_THAT(turn(), ElementsAre("delivered 20.0"));
  EXPECT_THAT(other->pictures, IsEmpty());
}

TEST_F(ArtworkLoaderTest, completesOnceAndLater) {
  std::vector<std::string> calls;
  const auto fetch = [&](const ArtworkLoader::Completion& completion) {
    return loader->fetchArtwork(picture("10"), onScreen, true, true, completion);
  };
  const auto note = [&](const Ref<UIImage>& image, UUID, const Ref<Error>&) {
    calls.push_back(image ? "image" : "none");
  };
  // The second part of the result tells whether the picture was at hand already. Further down it
  // is true while the completion still waits for the next turn of the run loop.
  EXPECT_FALSE(fetch(note).second);
  fetch(note);  // joins the first
  // The third caller leaves, and the other two must still get the picture from the one request
  // that they share.
  loader->forgetFetch(fetch(note).first);
  RunLoop::main().run(0);
  EXPECT_THAT(calls, ElementsAre("image", "image"));
  EXPECT_EQ(provider->requests().size(), 1u);
  EXPECT_TRUE(fetch(note).second);
  EXPECT_EQ(calls.size(), 2u);
  RunLoop::main().run(0);
  EXPECT_EQ(calls.size(), 3u);
}

TEST_F(ArtworkLoaderTest, whatIsOnScreenComesBeforeWhatWasScrolledPast) {
  std::vector<std::string> come;
  const auto ask = [&](const std::string& name, int side, MCRResourceLoadReason reason = onScreen) {
    // The name is copied because the completion runs after ask has returned.
    const auto note = [&, name](auto&&...) { come.push_back(name); };
    return loader->fetchArtwork(picture("20", side), reason, true, false, note).first;
  };
  // No two sizes are alike, so no request is shared. Of the 41 fetches, 20 are forgotten, which
  // leaves 21 completions.
  for (int i = 0; i < 20; ++i) {
    ask("ahead", 100 + i, MCRResourceLoadReason::prefetch);
    loader->forgetFetch(ask("passed", 200 + i));
  }
  ask("seen", 300);
  RunLoop::main().run(1);
  EXPECT_EQ(come.size(), 21u);
  // It was asked for last, yet has to come among the first ten.
  EXPECT_LT(std::ranges::find(come, "seen") - come.begin(), 10);
}

TEST_F(ArtworkLoaderTest, aPageHoldsItsFetchesBackWhileItIsCovered) {
  const auto events = make<PageRenderController>("page");
  const auto parent = loader;
  // The fixture's fetch goes through this member, so from here on it uses the page's loader.
  loader = parent->withPageRenderController(events);
  loader->setOccluded(true);
  fetch("10");
  EXPECT_THAT(turn(), IsEmpty());
  loader->setOccluded(false);
  EXPECT_THAT(turn(), ElementsAre("delivered 10.0"));
  using Kind = PageRenderEvent::Kind;
  EXPECT_THAT(events->events(),
              ElementsAre(PageRenderEvent{Kind::resourceFetchStarted}, PageRenderEvent{Kind::resourceFetchCompleted}));
  // What the page's loader fetched is at hand for its parent too.
  EXPECT_TRUE(parent->fetchArtwork(picture("10"), onScreen, false, true, [](auto&&...) {}).second);
}

TEST_F(ArtworkLoaderTest, findsSymbolsAndPicturesOfTheLibrary) {
  EXPECT_TRUE(SystemGlyph::load({.urlTemplate = "symbol://bookmark"}));
  EXPECT_FALSE(SystemGlyph::load({.urlTemplate = "symbol://nothing"}));
  EXPECT_FALSE(SystemGlyph::load({.urlTemplate = "https://catalogue.example/bookmark"}));
  // A name that is no address is looked up in the library. The empty image has no width, hence
  // "delivered 0.0".
  library->setImage(make<UIImage>(), "show-1");
  loader->fetchArtwork({.urlTemplate = "show-1"}, onScreen, false, view, false);
  EXPECT_THAT(turn(), ElementsAre("delivered 0.0"));
}

}
}
