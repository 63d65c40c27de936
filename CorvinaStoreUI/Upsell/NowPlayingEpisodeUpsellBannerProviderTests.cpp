/*
 * Tests the provider with services from a test graph: offers come from documents put into the file
 * store, and impressions end up in a recorder in memory. note() turns the answers into a list of
 * words, so that a test can check how many came as well as which. Answers are asynchronous, so the
 * main loop runs before each check.
 */
#include "CorvinaStoreUI/Upsell/NowPlayingEpisodeUpsellBannerProvider.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Model = NowPlayingEpisodeUpsellBannerModel;

// Shows 1 and 2 have an offer. There is no document for show 3, which makes it the case where
// nothing is offered.
struct NowPlayingOfferTest : testing::Test {
  NowPlayingOfferTest() {
    resetSystem();
    graph = testObjectGraph();
    const auto library = graph->inject<RecordingLibrary>();
    services = make<EpisodeUpsellBannerDataProvider>(library, library->episodePlayStateController(),
                                                     graph->inject<StoreDataProviderProtocol>(),
                                                     graph->inject<ArtworkLoader>(), graph);
    offer("1", "One");
    offer("2", "Two");
  }
  // The show's id ends the address under which its offer is looked up. Only the title differs
  // between shows, and by it the tests tell whose answer arrived.
  void offer(const std::string& show, const std::string& title) {
    graph->inject<FileStoreDataProvider>()->setDocument(
        *URL::parse("https://catalogue.example/upsell/" + show),
        {{"genericUpsellCopy", "Hear more"},
         {"subscriptionTitle", title},
         {"artworkURL", "https://catalogue.example/art/lantern/{w}x{h}{c}.{f}"},
         {"primaryAction", JSON{{"type", "FlowAction"}, {"page", "shows"}}},
         {"dismissAction", JSON{{"type", "UpsellDismissingAction"}}}});
  }
  // Providers made here share the same services, and with them the metrics controller and the
  // artwork loader.
  Ref<NowPlayingEpisodeUpsellBannerProvider> provider(
      EpisodeUpsellBannerProvider::PresentationType type = EpisodeUpsellBannerProvider::PresentationType::banner) {
    return make<NowPlayingEpisodeUpsellBannerProvider>(services, "10", type);
  }
  // "none" stands for no banner and "hint" for one without a title, as the mini hint has. The
  // callback writes into the fixture, so it mustn't outlive the test.
  auto note() {
    return [this](const std::optional<Model>& banner) {
      last = banner;
      titles.push_back(banner ? banner->subscriptionTitle.value_or("hint") : "none");
    };
  }

  Ref<BaseObjectGraph> graph;
  Ref<EpisodeUpsellBannerDataProvider> services;
  std::vector<std::string> titles;
  std::optional<Model> last;
};

TEST_F(NowPlayingOfferTest, bringsTheChannelOfTheShowWithItsPicture) {
  const auto offers = provider();
  offers->nowPlayingEpisodeUpsellBannerPublisher(10, 1, note());
  RunLoop::main().run(1);
  ASSERT_THAT(titles, ElementsAre("One"));
  EXPECT_TRUE(last->channelImage);
  EXPECT_TRUE(last->instrumentedDismissBannerAction);
  EXPECT_TRUE(last->shouldShowMiniHint);
  EXPECT_EQ(as<FlowAction>(last->primaryAction)->presentationContext(),
            FlowPresentationContext::presentSheetOverNowPlaying);

  // The block marks episode 10 as seen and adds the impression; the page's disappearance then
  // sends it to the recorder. That is why the second request for the same episode comes back
  // without the hint.
  last->onBannerAppearBlock();  // the host says when a player goes, not that one is there
  services->metricsController()->handle(PageEvent::disappear);
  RunLoop::main().run(1);
  const auto events = graph->inject<InMemoryMetricsRecorder>()->events();
  EXPECT_TRUE(std::ranges::any_of(events, [](const JSON& event) { return event.contains("impressions"); }));
  offers->nowPlayingEpisodeUpsellBannerPublisher(10, 1, note());
  RunLoop::main().run(1);
  EXPECT_FALSE(last->shouldShowMiniHint);
}

TEST_F(NowPlayingOfferTest, answersOnlyForTheNewestEpisode) {
  auto offers = provider();
  // An occluded loader holds pictures back, so the offer for show 1 has arrived but its answer is
  // still waiting when the next step begins.
  const auto startWithoutPicture = [&] {
    services->artworkLoader()->setOccluded(true);
    offers->nowPlayingEpisodeUpsellBannerPublisher(10, 1, note());
    RunLoop::main().run(1);
  };
  const auto titlesOncePicturesCome = [&] {
    services->artworkLoader()->setOccluded(false);
    RunLoop::main().run(1);
    // Takes the answers and leaves the list empty for the next case.
    return std::exchange(titles, {});
  };
  startWithoutPicture();
  // Three things can overtake the waiting picture: another offer, the lack of one, and the end of
  // the provider. In each case "One" must not turn up once the loader is free again.
  offers->nowPlayingEpisodeUpsellBannerPublisher(20, 2, note());
  EXPECT_THAT(titlesOncePicturesCome(), ElementsAre("Two"));
  startWithoutPicture();
  offers->nowPlayingEpisodeUpsellBannerPublisher(30, 3, note());
  EXPECT_THAT(titlesOncePicturesCome(), ElementsAre("none"));
  startWithoutPicture();
  offers.reset();
  EXPECT_THAT(titlesOncePicturesCome(), IsEmpty());

  // A mini hint is answered without a picture or a title, so only its flag can be checked.
  const auto hints = provider(EpisodeUpsellBannerProvider::PresentationType::miniHint);
  hints->nowPlayingEpisodeUpsellBannerPublisher(10, 1, note());
  RunLoop::main().run(1);
  EXPECT_THAT(titles, ElementsAre("hint"));
  EXPECT_TRUE(last->shouldShowMiniHint);
}

}
}
