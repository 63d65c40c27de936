/*
 * Tests how a score is put into words, how its button opens the explanation, and how an episode's
 * caption follows playback. The tests share a fixture that starts the services of a test app, and
 * take the graph from it for cells, generators and the library. Taps and sheets need turns of the
 * run loop between the steps.
 */
#include <gmock/gmock.h>

#include <limits>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Episodes/CaptionGenerator.h"
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"
#include "CorvinaStoreUI/Episodes/UpNextScoreButton.h"
#include "CorvinaStoreUI/Episodes/UpNextScoreExplanation.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

struct UpNextScoreTest : testing::Test {
  UpNextScoreTest() { resetSystem(); }
  ~UpNextScoreTest() override { resetSystem(); }
  Ref<BaseObjectGraph> graph = startServicesOfTestApp();
};

TEST_F(UpNextScoreTest, isToldInWords) {
  EXPECT_THAT(upNextScoreTexts({}, false), ElementsAre("Cannot fetch score"));
  // Each part checks an edge: an infinite total is told as 0 episodes, 10.004 times the weight 2.5
  // gives 25.01, and a count of 1 takes the singular.
  const ZTUpNextScorePrototype score{.combinedScore = 40,
                                     .episodesFromShowTotalCount = std::numeric_limits<double>::infinity(),
                                     .episodesFromShowPlayedPercent = 10.004,
                                     .episodesFromShowWeight = 2.5,
                                     .allPlayedEpisodesFromThisShowCount = 1,
                                     .allPlayedEpsWeight = 1};
  EXPECT_THAT(upNextScoreTexts(score, true),
              ElementsAre(StartsWith("Total Score is 40.0."),
                          testing::AllOf(StartsWith("Of the last 0 episodes"), HasSubstr("score of 25.01")),
                          HasSubstr("1 episode is from this show")));
}

TEST_F(UpNextScoreTest, opensFromTheButtonOfAScoredEpisode) {
  const auto window = make<UIWindow>();
  const auto page = make<UIViewController>();
  window->setRootViewController(page);
  window->makeKeyAndVisible();
  const auto cell = make<PrototypeUpNextMultiShowEpisodeCell>(CGRect(0, 100, 350, 122));
  page->view()->addSubview(cell);
  cell->configure({.itemKind = ModernShelf::ItemKind::episodeMultiShowPrototype}, graph);
  // It has to be a library episode, or the button would stay hidden despite the score.
  const auto episode = make<LibraryEpisodeLockup>();
  episode->setUuid("1");
  episode->setHearkenReason(EpisodeHearkenReason{EpisodeHearkenReason::PrototypedUpNextScore{0.125}});
  cell->applyModel(episode);
  // 0.125 is exact in binary, so this pins the rounding of a half upwards; rounding to even would
  // give 0.12.
  EXPECT_EQ(cell->infoButton()->title(UIControl::State::normal), "0.13");
  RunLoop::main().run(1);
  InputDispatcher::shared().tap(cell->infoButton().get());
  RunLoop::main().run(1);
  EXPECT_TRUE(page->presentedViewController());

  cell->applyModel(make<LegacyEpisodeLockup>());  // of another show, perhaps
  // The cell is reused for an episode without a score, so the button must not keep the old one.
  EXPECT_TRUE(cell->infoButton()->isHidden());
  window->setHidden(true);
}

TEST_F(UpNextScoreTest, theCaptionOfAFoundEpisodeFollowsPlayback) {
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setCaption("Today");
  EXPECT_TRUE(make<EpisodeCaptionGenerator>(graph, episode)->caption());  // without any identifier

  // The episode has this identifier and no uuid, so its play state must be found by it.
  episode->setOrrinId({"1"});
  const auto generator = make<EpisodeCaptionGenerator>(graph, episode);
  const auto before = generator->caption();
  graph->inject<RecordingLibrary>()
      ->episodePlayStateController()
      ->stateMachine(OrrinId{"1"})
      ->transition({EpisodePlayState::Played{}});
  // The same generator is asked twice, so it has to look at the state anew and not keep its first
  // caption.
  EXPECT_NE(generator->caption(), before);
}

}
}
