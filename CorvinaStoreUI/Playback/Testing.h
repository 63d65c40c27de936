// A page with a library and a player behind it, for the tests of play controls.
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Playback/NowPlayingIndicator.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

// Stands in for the host's indicator: it remembers the last state it was given, so a test can read
// it back, and is as wide as the line is high.
struct TestNowPlayingMark : Object, NowPlayingIndicatorInlineProtocol {  // the host's
  NowPlayingIndicatorState state() const override { return shown; }
  void setState(NowPlayingIndicatorState state) override { shown = state; }
  Ref<UIView> view() override { return own; }
  CGSize size(CGFloat forLineHeight) const override { return {forLineHeight, forLineHeight}; }
  NowPlayingIndicatorState shown = NowPlayingIndicatorState::inactive;
  Ref<UIView> own = make<UIView>();
};

struct PlaybackTest : testing::Test {
  using State = EpisodePlayState;

  // The order matters: the system is reset before anything is built on it, the graph must exist
  // before the library and the flow controller take it, and the shared controller is set before
  // the window shows the page, so code that runs as the page appears already finds it.
  PlaybackTest() {
    resetSystem();
    graph = testObjectGraph()->adding(
        Dependency::satisfying<LibraryViewControllerProviderProtocol>(make<TestLibraryViewControllers>()));
    library = graph->inject<RecordingLibrary>();
    RootFlowController::setShared(make<RootFlowController>(page, graph));
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~PlaybackTest() override {
    // Hidden first, so that the window is no longer on show when the system is reset.
    window->setHidden(true);
    resetSystem();
  }

  // Makes a lockup that can be played. The id goes into both the lockup and the offer of its play
  // action, so that the two name the same episode.
  static Ref<LegacyEpisodeLockup> episode(const std::string& id, double duration = 1800) {
    const auto offer = make<EpisodeOffer>();
    offer->setOrrinId({id});
    const auto action = make<PlayAction>();
    action->setEpisodeOffer(offer);
    const auto lockup = make<LegacyEpisodeLockup>();
    lockup->setOrrinId({id});
    lockup->setPlayAction(action);
    lockup->setDuration(duration);
    return lockup;
  }
  // Puts an episode straight into a state through the library's state machine, without pressing a
  // button.
  void play(const std::string& id, State state) const {
    library->episodePlayStateController()->stateMachine(OrrinId{id})->transition(std::move(state));
  }

  Ref<RecordingPageController> page = make<RecordingPageController>();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<BaseObjectGraph> graph{};
  Ref<RecordingLibrary> library{};
};

}
