/*
 * Checks the icons by measuring and painting them, and the caption by its text, after a state
 * machine has been moved on. The first test needs no services, since it makes its own machines;
 * the second starts them and goes through the library, whose machine is found by the episode's id.
 */
#include "CorvinaStoreUI/Episodes/EpisodeStateIcons.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Episodes/EpisodeCaption.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Vellum/Layout/Stacks.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Download = EpisodeDownloadState;

struct EpisodeStateIconsTest : testing::Test {
  // Reset on both sides, so that a test neither finds nor leaves behind the state of another.
  EpisodeStateIconsTest() { resetSystem(); }
  ~EpisodeStateIconsTest() override { resetSystem(); }
};

TEST_F(EpisodeStateIconsTest, takeRoomOnlyWhileTheyHaveSomethingToTell) {
  const auto bookmark = make<EpisodeBookmarkStateView::Machine>(EpisodeBookmarkState::notBookmarked);
  const auto download = make<EpisodeDownloadStateView::Machine>(Download());
  // Builds the views anew on each call, so they read the machines' present state and no run loop
  // is needed.
  const auto width = [&] {
    return Vellum::sizeOf(Vellum::HStack({EpisodeLibraryStateView{bookmark, download}}), {300, 100}).width;
  };
  EXPECT_EQ(width(), 0);
  bookmark->transition(EpisodeBookmarkState::bookmarked);
  const auto one = width();
  EXPECT_GT(one, 0);
  download->transition({Download::Downloading{0.4}});
  const auto both = width();
  EXPECT_GT(both, one);
  download->transition({Download::Downloaded{}});
  EXPECT_EQ(width(), both);  // the ring stood in the sign's place
  // Size cannot tell whether the sign is visible, as one with opacity 0 takes the same room; so it
  // is painted, and no ink means that nothing is seen.
  const auto isSeen = [&](const Download& state) {
    download->transition(state);
    const Vellum::TestHost host(EpisodeDownloadStateView(download), {40, 40});
    const auto paint = [&](CGContext& context) { host.window->paint(context); };
    return !Painting("sign of a download", {40, 40}, paint).inkedArea().isNull();
  };
  EXPECT_TRUE(isSeen({Download::Downloading{0.9}}));
  EXPECT_TRUE(isSeen({Download::Downloaded{}}));
  EXPECT_FALSE(isSeen({}));
  EXPECT_EQ(Vellum::sizeOf(EpisodeLibraryStateView(), {300, 100}).width, 0);  // without state machines
}

TEST_F(EpisodeStateIconsTest, theCaptionGetsACheckmarkWhenTheEpisodeWasPlayed) {
  const auto graph = startServicesOfTestApp();
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setCaption("Today");
  // This id ties the lockup to the state machine that is moved on below.
  episode->setOrrinId({"1"});
  const Vellum::TestHost host(EpisodeCaption{make<CaptionGenerator>(episode, graph)});
  const auto before = host.texts();
  EXPECT_THAT(before, testing::HasSubstr("TODAY"));
  graph->inject<RecordingLibrary>()
      ->episodePlayStateController()
      ->stateMachine(OrrinId{"1"})
      ->transition({EpisodePlayState::Played{}});
  // Gives the change time to reach the host before its texts are read again.
  RunLoop::main().run(1);
  EXPECT_NE(host.texts(), before);
}

}
}
