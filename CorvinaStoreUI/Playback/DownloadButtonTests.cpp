/*
 * Checks the download button and its progress ring in a real window, with taps and time driven by
 * the test. The first test pushes states into an episode's state machine and compares what the
 * button shows and what the library was asked to do. The second paints the window and looks at
 * single pixels, since the motion can't be seen in the ring's properties. Each starts by resetting
 * the system.
 */
#include "CorvinaStoreUI/Playback/DownloadButton.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(DownloadButton, showsTheDownloadFromTheTapToItsEnd) {
  resetSystem();
  const auto graph = testObjectGraph();
  const auto library = graph->inject<RecordingLibrary>();
  const auto machine = library->episodeDownloadStateController()->stateMachine("uuid");
  // The episode must be downloadable before the tap, which passes this file on to the library.
  machine->transition({EpisodeDownloadState::Downloadable{"file"}});
  const Glyph notYet = Glyph::HeaderButtons::download, done = Glyph::HeaderButtons::downloaded;
  const auto button = make<DownloadButton>(DownloadButtonStyle{notYet, {}, done, true}, "uuid",
                                           GlyphButton::AutolayoutMode::noConstraints, graph);
  const auto window = make<UIWindow>();
  button->setFrame({20, 20, 28, 28});
  window->addSubview(button);
  window->makeKeyAndVisible();
  window->layoutIfNeeded();

  EXPECT_EQ(button->accessibilityLabel(), "Download");
  InputDispatcher::shared().tap(button.get());
  EXPECT_THAT(library->calls(), testing::ElementsAre("download(file, true)"));
  // The test plays the part of the download from here on, moving the machine by hand through each
  // state.
  machine->transition({EpisodeDownloadState::Downloading{.isIndeterminate = true}});
  const auto ring = button->progressView();
  ASSERT_TRUE(ring);
  EXPECT_EQ(ring->progressState(), std::nullopt);
  machine->transition({EpisodeDownloadState::Downloading{0.42}});
  // The ring that was waiting must be the one that now shows progress, not a new one.
  EXPECT_EQ(button->progressView(), ring);
  EXPECT_EQ(button->accessibilityLabel(), "Downloading");
  EXPECT_EQ(button->accessibilityValue(), "42%");
  machine->transition({EpisodeDownloadState::Downloaded()});
  EXPECT_FALSE(button->progressView());
  EXPECT_FALSE(ring->superview());
  EXPECT_EQ(button->glyph(), done);
  EXPECT_TRUE(button->isActive());
  RunLoop::main().run(1);  // or it would be a double tap
  InputDispatcher::shared().tap(button.get());
  MenuPresenter::shared().choose("Remove Download");
  EXPECT_EQ(library->calls().back(), "removeDownload(uuid)");

  // A button without its presenter must no longer follow the machine; this state would otherwise
  // bring back a ring.
  button->setPresenter(nullptr);
  machine->transition({EpisodeDownloadState::Downloading{0.5}});
  EXPECT_FALSE(button->progressView());
  window->setHidden(true);
}

TEST(CircularProgressView, turnsUntilItKnowsHowFarItIs) {
  resetSystem();
  const auto window = make<UIWindow>();
  const auto ring = make<CircularProgressView>(CircularProgressStyle{.lineWidth = 4});
  ring->setFrame({0, 0, 40, 40});
  ring->setTintColor(UIColor::red());
  window->addSubview(ring);
  window->makeKeyAndVisible();
  // Turning the run loop first lets pending layout and animation take effect before painting.
  // Green is checked too because white is just as full of red.
  const auto isRed = [&](CGPoint at) {
    RunLoop::main().turn();
    const Painting painting("progress ring", {40, 40}, [&](CGContext& context) { window->paint(context); });
    return painting.color(at).red > 0.9 && painting.color(at).green < 0.2;
  };
  // Both points lie about 17.9 from the center at 20, 20, being 16 and 8 away along the axes, so
  // they fall within a stroke 4 wide along the edge of the ring.
  const CGPoint atTwo{36, 12}, atEleven{12, 4};  // o'clock; the open part lies before twelve at first
  EXPECT_TRUE(isRed(atTwo));
  EXPECT_FALSE(isRed(atEleven));
  RunLoop::main().run(0.5);
  EXPECT_TRUE(isRed(atEleven));
  // Half a ring runs clockwise from twelve to six, so it covers two o'clock but not eleven.
  ring->setProgressState(0.5);
  RunLoop::main().run(0.75);  // after a whole turn, one that still turns would look right
  EXPECT_TRUE(isRed(atTwo));
  EXPECT_FALSE(isRed(atEleven));
}

}
}
