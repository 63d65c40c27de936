// Videos in a page, used as a listener does.
#include "CorvinaStoreUI/Video/VideoPlaybackCoordinator.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "CorvinaStoreUI/Pages/ScrollViewDelegateCoordinator.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Video/FullScreenVideoTransitionManager.h"
#include "CorvinaStoreUI/Video/VideoControlButton.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::IsEmpty;

// A page wired as the coordinator needs it: layout rebuilds the queue and then the choice,
// appearing resumes, disappearing pauses. The view must be loaded before add is called, since
// viewDidLoad makes the scroll view and the coordinator.
struct VideoPage : UIViewController {  // 200 points high each, 100 between them
  void viewDidLoad() override {
    UIViewController::viewDidLoad();
    scrollView = make<UIScrollView>();
    // The page owns the coordinator, which holds the page only weakly. A strong reference back
    // would keep both alive for good.
    coordinator = make<VideoPlaybackCoordinator>(weak<UIViewController>(this));
    scrolling->add(coordinator);
    scrollView->setDelegate(weak<UIScrollViewDelegate>(scrolling.get()));
    view()->addSubview(scrollView);
  }
  Ref<VideoView> add(const std::string& name, VideoConfiguration configuration = {.allowsAutoPlay = true}) {
    if (!configuration.aspectRatio) configuration.aspectRatio = IdiomSpecificAspectRatio{16, 9};
    auto video = make<VideoView>(configuration);
    video->setPlaybackId(name);
    video->videoPlayerView()->setVideoUrl(URL::parse("https://example.com/" + name));
    const auto place = make<VideoTransitionViewContainer>(video);
    place->addSubview(video);
    // places does not yet hold the new one here, so the tops are 50, 350, 650. The content size
    // below counts it already: 900 for the first, with 600 points to spare for scrolling.
    place->setFrame({20, 50 + 300.0 * double(places.size()), 350, 200});
    scrollView->addSubview(place);
    places.push_back(place);
    scrollView->setContentSize({390, 300.0 * double(places.size()) + 600});
    coordinator->add(video);
    // The coordinator has queued the video with whatever frames there were. The layout asked for
    // here sorts again and chooses once the places are final.
    view()->setNeedsLayout();
    return video;
  }
  void viewDidLayoutSubviews() override {
    UIViewController::viewDidLayoutSubviews();
    scrollView->setFrame(view()->bounds());
    // The queue is sorted by frames and the choice depends on what is in sight, so the scroll view
    // is laid out before both. Until the page has appeared, updateActiveVideo returns without
    // choosing.
    scrollView->layoutIfNeeded();
    coordinator->updatePlaybackQueue();
    coordinator->updateActiveVideo();
  }
  void viewDidAppear(bool animated) override {
    UIViewController::viewDidAppear(animated);
    coordinator->resumeAutoPlay();
  }
  void viewDidDisappear(bool animated) override {
    UIViewController::viewDidDisappear(animated);
    coordinator->pauseAutoPlay();
  }
  Ref<UIScrollView> scrollView;
  Ref<ScrollViewDelegateCoordinator> scrolling = make<ScrollViewDelegateCoordinator>();
  Ref<VideoPlaybackCoordinator> coordinator;
  std::vector<Ref<VideoTransitionViewContainer>> places;
};

// The hue follows the time, once around the colour circle in 10 seconds: at 2.5 seconds it is
// 0.25. The 160 by 90 points have the 16:9 form of the videos.
Ref<UIImage> testPicture(double seconds) {
  const auto context = make<CGContext>(CGSize{160, 90}, 1, true);
  context->setFillColor(CGColor::hsb(seconds / 10, 0.7, 0.9, 1));
  context->fill({0, 0, 160, 90});
  return make<UIImage>(context->image(), 1);
}

// Shows a VideoPage in a window of 390 by 700 points and runs the main loop between the steps.
// Members are made before the constructor's body, so show() finds window and page ready.
struct VideoPlaybackTest : testing::Test {
  VideoPlaybackTest() {
    resetSystem();
    // Each url gets a film of 10 seconds, from which the waiting times in the tests follow.
    AVURLAsset::setMediaSource([](const URL&) { return AVMediaDescription{.duration = 10, .frame = testPicture}; });
    show();
  }
  ~VideoPlaybackTest() override {
    window->setHidden(true);
    // The source is static and would otherwise outlive the test.
    AVURLAsset::setMediaSource({});
  }
  void show() {
    window->setRootViewController(page);
    window->makeKeyAndVisible();
    wait();
  }
  // One second is well beyond the coordinator's 0.25, so a choice made just before has had time to
  // start.
  static void wait(double seconds = 1) { RunLoop::main().run(seconds); }
  // Joins the ids of all playing videos, so a result of "a" also proves that no second one plays.
  std::string playing() const {  // all that do
    std::string names;
    for (const auto& place : page->places)
      if (place->view()->videoPlayerView()->isPlaying()) names += place->view()->playbackId();
    return names;
  }
  void scrollTo(CGFloat y) {
    page->scrollView->setContentOffset({0, y});
    wait();
  }
  Ref<FullScreenVideoViewController> screen() const { return page->coordinator->fullScreenVideoController(); }
  void dragVideo(CGPoint by) {
    // The drag begins on the video: at a width of 390 a 16:9 picture is about 219 high and,
    // centred in 700, reaches from about 240 to 460.
    InputDispatcher::shared().drag(window.get(), {195, 400}, {195 + by.x, 400 + by.y}, 20);
    wait();
  }

  LogCapture log;
  InputDispatcher& input = InputDispatcher::shared();
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 390, 700));
  Ref<VideoPage> page = make<VideoPage>();
};

TEST_F(VideoPlaybackTest, theOneInSightPlaysThenTheNext) {
  // The ids sort as a, b, c in the coordinator's map, the reverse of their places, so only sorting
  // by frame lets "c" begin.
  for (const auto* name : {"c", "b", "a"}) page->add(name);  // the place counts, not the name
  wait(0.1);
  EXPECT_EQ(playing(), "") << "the choice may still change";
  wait();
  EXPECT_EQ(playing(), "c");
  // "c" now lies from -100 to 100. Its share is exactly 0.5, and more than that is needed to go
  // on.
  scrollTo(150);  // half of it is out of sight
  EXPECT_EQ(playing(), "b");
  // One point back, "c" shows 101 of 200 points, a share of 0.505. That would do for a video that
  // plays, but "b" does now and is whole in sight, so it stays.
  scrollTo(99 + 50);
  EXPECT_EQ(playing(), "b");
  wait(10);
  EXPECT_EQ(playing(), "a") << "after the end";
  // "a" was the last, and without setShouldLoopAutoPlayback the search does not go back to the
  // front.
  wait(10);
  EXPECT_EQ(playing(), "");
  scrollTo(5000);
  EXPECT_EQ(page->coordinator->activeVideo(), nullptr);
}

TEST_F(VideoPlaybackTest, peopleStartAndPause) {
  // allowsAutoPlay counts only when the coordinator itself looks for the next video, so a tap can
  // still start "b".
  const auto first = page->add("a"), second = page->add("b", {.allowsAutoPlay = false});
  page->add("c");
  wait();
  input.tap(second->playButton().get());
  wait();
  EXPECT_EQ(playing(), "b");
  EXPECT_EQ(second->previewFrameArtwork()->alpha(), 0);
  EXPECT_TRUE(second->videoPlayerView()->player()->isMuted());
  input.tap(second->audioToggleButton().get());
  EXPECT_FALSE(second->videoPlayerView()->player()->isMuted());
  EXPECT_EQ(second->audioToggleButton()->accessibilityLabel(), "Turn Sound Off");
  input.tap(second->pauseButton().get());
  wait();
  // "c" is whole in sight here, from 150 to 350, and would start if the pause had not switched
  // autoplay off.
  scrollTo(500);
  EXPECT_EQ(playing(), "") << "nothing starts by itself any more";
  EXPECT_EQ(second->previewFrameArtwork()->alpha(), 1);
  scrollTo(0);
  // A start by hand switches autoplay on again and makes "a" active, which retires "b".
  input.tap(first->playButton().get());
  wait();
  EXPECT_EQ(playing(), "a");
  EXPECT_EQ(second->videoPlayerView()->state(), VideoPlaybackState::unknown) << "its file is let go";
}

TEST_F(VideoPlaybackTest, oneThatHasEndedBeginsAnew) {
  const auto first = page->add("a");
  page->add("b");
  // "a" starts after about 0.25 seconds and ends at about 10.25, so "b" has taken over by now.
  wait(11.5);
  EXPECT_EQ(playing(), "b");
  input.tap(first->playButton().get());
  wait(2);
  ASSERT_EQ(playing(), "a");
  // Two seconds after the tap the time can be at most about 2. A video that went on from its end
  // would stand near 10.
  EXPECT_LT(first->videoPlayerView()->player()->currentItem()->currentTime().seconds(), 2.1);
}

TEST_F(VideoPlaybackTest, theNextOneFollowsAlsoAfterAPauseInFullScreen) {
  const auto video = page->add("a");
  for (const auto* name : {"b", "c"}) page->add(name);
  // Closer together, at 50, 200 and 350 and 140 high, all three are whole in sight, so "b" can
  // follow without scrolling.
  for (int i = 0; i < 3; ++i) page->places[i]->setFrame({20, 50 + 150.0 * i, 250, 140});
  wait();
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  ASSERT_TRUE(screen());
  // The first tap pauses and the second plays. Autoplay has to be on again after that, or
  // advanceToNextVideo would only pause and "b" would never follow.
  for (int i = 0; i < 2; ++i) {
    input.tap(screen()->fullScreenVideoControls()->playPauseButton().get());
    wait();
  }
  EXPECT_EQ(playing(), "a");
  wait(9);
  EXPECT_EQ(screen(), nullptr);
  EXPECT_EQ(playing(), "b");
}

TEST_F(VideoPlaybackTest, aPlaceThatLeavesDoesNotHoldTheScreen) {
  const auto video = page->add("a");
  wait();
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  ASSERT_TRUE(screen());
  input.tap(screen()->exitFullScreenButton().get());
  // Short enough that the place is taken away while the screen is still closing.
  wait(0.1);
  page->places.front()->removeFromSuperview();
  page->places.clear();
  wait();
  // The coordinator lets go of its controller only when told that it has closed, so null shows
  // that the closing came to its end without the place.
  EXPECT_EQ(screen(), nullptr);
  EXPECT_EQ(page->presentedViewController(), nullptr);
}

TEST_F(VideoPlaybackTest, goesToTheFullScreenOnceNothingElseIsShown) {
  const auto video = page->add("a");
  wait();
  const auto message = make<UIViewController>();
  page->present(message, false);
  // The page already presents the message. The request made now must not block the later tap, even
  // if it has left a controller behind that was never presented.
  video->goFullScreen();
  page->dismiss(false);
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  ASSERT_TRUE(screen());
  EXPECT_EQ(screen()->videoView(), video);
}

TEST_F(VideoPlaybackTest, restsWhileOutOfSight) {
  const auto video = page->add("a");
  wait(3);
  const auto leaveAndComeBack = [&] {
    const auto scene = UIWindowScene::main();
    scene->setActivationState(UIScene::ActivationState::background);
    wait();
    // Going to the background calls pauseAutoPlay, which releases the assets of every video, hence
    // the unknown state.
    EXPECT_EQ(video->videoPlayerView()->state(), VideoPlaybackState::unknown);
    scene->setActivationState(UIScene::ActivationState::foregroundActive);
    wait();
    EXPECT_EQ(playing(), "a");
  };
  leaveAndComeBack();
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  ASSERT_TRUE(screen());
  // The same again with the full screen open: it has to survive, and the page below must still
  // count as appeared, or resumeAutoPlay would return early.
  leaveAndComeBack();
  ASSERT_TRUE(screen());
  EXPECT_EQ(screen()->fullScreenVideoControls()->playPauseButton()->accessibilityLabel(), "Pause");
  window->setRootViewController(make<UIViewController>());
  wait();
  EXPECT_EQ(playing(), "");
}

TEST_F(VideoPlaybackTest, goesToTheFullScreenAndBack) {
  const auto video = page->add("a");
  wait();
  const auto place = page->places.front();
  const auto open = [&] {
    // Each round starts at second 1 of 10. Without this the rounds together would run past the
    // end, and the screen would close for that reason instead.
    video->videoPlayerView()->player()->seek({1, 1});  // there is time enough
    input.tap(video.get(), CGPoint{100, 40});
    wait(0.7);
    ASSERT_TRUE(screen());
    EXPECT_EQ(screen()->videoView(), video);
    EXPECT_NEAR(video->frame().width(), 390, 0.5);
    EXPECT_FALSE(video->videoPlayerView()->player()->isMuted());
  };
  // Checks what each way out has to restore: the video in its place, filling it, taking touches,
  // muted and still playing. The argument names the way in a failure.
  const auto expectInPage = [&](const std::string& way) {
    EXPECT_EQ(screen(), nullptr) << way;
    EXPECT_EQ(page->presentedViewController(), nullptr) << way;
    EXPECT_EQ(video->superview(), place) << way;
    EXPECT_EQ(video->frame(), place->bounds()) << way;
    EXPECT_TRUE(video->isUserInteractionEnabled()) << way;
    EXPECT_TRUE(video->videoPlayerView()->player()->isMuted()) << way;
    EXPECT_EQ(playing(), "a") << way;
  };
  open();
  input.tap(screen()->exitFullScreenButton().get());
  wait();
  expectInPage("by the button");

  input.tap(video->audioToggleButton().get());
  open();
  input.tap(screen()->exitFullScreenButton().get());
  wait();
  EXPECT_FALSE(video->videoPlayerView()->player()->isMuted()) << "who had turned the sound on still hears it";
  // Muted again, because the later calls of expectInPage ask for that.
  input.tap(video->audioToggleButton().get());

  open();
  input.keyPressed({.key = Key::escape});
  wait();
  expectInPage("by the escape key");

  open();
  // 100 points are too short to close the screen, and the video has to settle back. The next drag,
  // 60 across and 200 up, is about 209 long and does close it.
  dragVideo({0, 100});
  ASSERT_TRUE(screen()) << "not far enough";
  EXPECT_EQ(screen()->videoView(), video);
  EXPECT_EQ(screen()->view()->alpha(), 1);
  dragVideo({-60, -200});
  expectInPage("by a drag");

  open();
  // Dismissed by code and without animation, so the exit request of the controller plays no part.
  // The coordinator still has to learn of the closing.
  page->dismiss(false);
  wait();
  expectInPage("at once");

  input.tap(video.get(), CGPoint{100, 40});
  // open() allows 0.7 seconds for the opening; after 0.2 it is still under way.
  wait(0.2);
  page->dismiss(false);  // in the middle of opening
  wait();
  expectInPage("before it had opened");

  open();
  // One second is left, so the video ends during the wait. As it is the only one, nothing plays
  // afterwards, and expectInPage, which wants "a" playing, does not fit here.
  video->videoPlayerView()->player()->seek({9, 1});
  wait(3);
  EXPECT_EQ(screen(), nullptr) << "at its end";
  EXPECT_EQ(video->superview(), place);
  // Once the window and the fixture let go of the page, nothing else may hold it. The video and
  // its place are still referenced here, so they must not keep it alive either.
  const auto released = Weak<UIViewController>(page);
  window->setRootViewController(nullptr);
  page = make<VideoPage>();
  wait();
  EXPECT_TRUE(released.expired());
}

TEST_F(VideoPlaybackTest, staysOnTheFullScreenWhenThePhoneIsTurned) {
  for (int i = 0; i < 3; ++i) page->add("abc" + std::to_string(i));
  const auto video = page->places[1]->view();
  // Brings the second video from 350 up to 50, so that it is the active one when it is tapped.
  scrollTo(300);
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  // isPlayable answers true for a full screen video before it looks at frames, so neither size may
  // stop it or hand over to another.
  for (const auto size : {CGSize{700, 200}, {390, 700}}) {  // the page behind it has no room for a whole video
    window->resize(size, window->traitCollection());
    wait();
    EXPECT_EQ(playing(), video->playbackId());
    EXPECT_NEAR(video->center().x, size.width / 2, 1);
  }
  input.tap(screen()->fullScreenVideoControls()->playPauseButton().get());
  wait();
  EXPECT_EQ(video->previewFrameArtwork()->alpha(), 0) << "the picture at which it stopped";
  // Releases the assets, so the player has no picture left to show and the preview has to come
  // back.
  page->coordinator->pauseAutoPlay();  // as in a window that is minimised
  wait();
  EXPECT_EQ(video->previewFrameArtwork()->alpha(), 1);
}

TEST_F(VideoPlaybackTest, theControlsOfTheFullScreenComeAndGo) {
  const auto video = page->add("a");
  wait();
  input.tap(video.get(), CGPoint{100, 40});
  wait();
  const auto screen = this->screen();
  ASSERT_TRUE(screen);
  const auto controls = screen->fullScreenVideoControls();
  const auto tapVideo = [&] {
    // The middle of the window, where the video lies. Each such tap turns the controls from shown
    // to hidden or back.
    input.tap(window.get(), CGPoint{195, 350});
    wait(0.5);
  };
  tapVideo();
  EXPECT_EQ(controls->alpha(), 0);
  tapVideo();
  EXPECT_EQ(controls->alpha(), 1);
  input.tap(controls->playPauseButton().get());
  wait(0.5);
  EXPECT_EQ(playing(), "");
  EXPECT_EQ(controls->playPauseButton()->accessibilityLabel(), "Play");
  wait(10);
  EXPECT_EQ(controls->alpha(), 1) << "they stay while it is paused";
  input.tap(controls->playPauseButton().get());
  wait(0.5);
  EXPECT_EQ(playing(), "a");
  EXPECT_EQ(controls->totalDurationLabel()->text(), "00:10");
  const auto part = controls->progressBarFill()->frame().width() / controls->progressBar()->frame().width();
  // The bar's share has to match the time played out of 10 seconds; 0.01 allows a tenth of a
  // second.
  EXPECT_NEAR(part, video->videoPlayerView()->player()->currentItem()->currentTime().seconds() / 10, 0.01);
  // Leaving out the pause, the video has played for less than 8 of its 10 seconds by the end of
  // this test, so the screen does not close on its own.
  wait(4);
  EXPECT_EQ(controls->alpha(), 0);
  const auto pause = controls->playPauseButton();
  // Sent through the window at a point within the hidden button. It may only bring the controls
  // back: if it also paused, nothing would be playing below.
  input.tap(window.get(), window->convertFrom(CGPoint{10, 10}, pause.get()));
  wait(0.5);
  EXPECT_EQ(controls->alpha(), 1) << "also by a tap on a button that wasn't seen";
  EXPECT_EQ(playing(), "a");
  // A time that is not a number must give neither a garbled label nor a bar of undefined width.
  controls->setPlaybackProgress({std::nan(""), 0});
  EXPECT_EQ(controls->currentTimeLabel()->text(), "–:––");
  EXPECT_EQ(controls->progressBarFill()->frame().width(), 0);
}

TEST_F(VideoPlaybackTest, aKeyBringsTheControlsOfTheFullScreenForAWhile) {
  const auto video = page->add("a");
  wait();
  input.tap(video.get(), CGPoint{100, 40});
  wait(4);
  ASSERT_TRUE(screen());
  const auto controls = screen()->fullScreenVideoControls();
  EXPECT_EQ(controls->alpha(), 0);
  input.keyPressed({Key::text, "m"});
  wait(0.5);
  EXPECT_EQ(controls->alpha(), 1);
  wait(3);
  EXPECT_EQ(controls->alpha(), 0);
}

TEST_F(VideoPlaybackTest, oneThatLoopsStaysOnTheFullScreen) {
  const auto video = page->add("a", {.allowsAutoPlay = true, .looping = true});
  page->add("b");
  wait();
  input.tap(video.get(), CGPoint{100, 40});
  // Long enough for two ends, at about 10 and 20 seconds. "b" is whole in sight and would take
  // over in the page, but videoDidPlayToEnd returns early for a full screen video.
  wait(25);
  ASSERT_TRUE(screen());
  EXPECT_EQ(playing(), "a");
  // From second 8 the end comes 2 seconds later, within the 6 seconds waited below, so the
  // controls have to hide across a new beginning.
  video->videoPlayerView()->player()->seek({8, 1});
  input.tap(window.get(), CGPoint{195, 350});
  wait(1);
  EXPECT_EQ(screen()->fullScreenVideoControls()->alpha(), 1);
  wait(5);
  EXPECT_EQ(screen()->fullScreenVideoControls()->alpha(), 0) << "also if it begins anew meanwhile";
}

TEST_F(VideoPlaybackTest, startsSilentlyWhileAnEpisodeIsHeard) {
  const auto video = page->add("a");
  wait();
  input.tap(video->audioToggleButton().get());
  // Takes the page out of the window, which pauses its videos. The fixture keeps the page itself,
  // so show() brings back the same one, with its sound turned on before.
  window->setRootViewController(make<UIViewController>());
  wait();
  const auto episode = make<AVPlayer>(*URL::parse("https://example.com/episode"));
  episode->play();
  wait();
  show();
  EXPECT_EQ(playing(), "a");
  EXPECT_TRUE(video->videoPlayerView()->player()->isMuted());
  EXPECT_EQ(video->audioToggleButton()->accessibilityLabel(), "Turn Sound On");
  input.tap(video->audioToggleButton().get());
  EXPECT_FALSE(video->videoPlayerView()->player()->isMuted()) << "who wants to hear it does";
}

TEST_F(VideoPlaybackTest, makesRoomForAnEpisodeOnceItIsHeard) {
  const auto video = page->add("a");
  wait();
  const auto episode = make<AVPlayer>(*URL::parse("https://example.com/episode"));
  episode->play();
  wait();
  EXPECT_EQ(playing(), "a") << "without a sound it disturbs nobody";
  input.tap(video->audioToggleButton().get());
  wait();
  EXPECT_EQ(playing(), "a");
  // The episode starts anew while the video can be heard. Before, the video was silent or was
  // unmuted during the episode, and neither stopped it.
  episode->pause();
  episode->play();
  wait();
  EXPECT_EQ(playing(), "");
  // After one point of scrolling the video is still whole in sight, so only a restart by the
  // coordinator could make it play.
  scrollTo(1);
  EXPECT_EQ(playing(), "") << "nor does it start again by itself";
}

TEST_F(VideoPlaybackTest, theVolumeFollowsTheKnobAndTheSystem) {
  auto& session = AVAudioSession::sharedInstance();
  session.setOutputVolume(0.5);
  wait();
  const auto control = make<VolumeControl>();
  control->setFrame({100, 100, 190, 47});
  page->view()->addSubview(control);
  wait();
  input.tap(control.get(), CGPoint{20, 20});
  wait(0.5);
  EXPECT_FALSE(control->isExpanded()) << "beside the closed panel";
  input.tap(control.get(), CGPoint{160, 20});
  wait(0.5);
  EXPECT_TRUE(control->isExpanded());
  const auto knob = control->volumeKnob()->frame();
  const CGPoint at = control->convertFrom(CGPoint{knob.midX(), knob.midY()}, control->volumeKnob()->superview().get());
  // Starts 30 points left of the knob's middle and crosses it. A drag counts only if it begins on
  // the knob, so the volume stays at 0.5.
  input.drag(control.get(), {at.x - 30, at.y}, {at.x + 30, at.y});
  EXPECT_NEAR(session.outputVolume(), 0.5, 0.01) << "beside the knob";
  // 500 points lead far beyond the control's width of 190, so the level has to stop at 1.
  input.drag(control.get(), at, {at.x + 500, at.y});
  EXPECT_EQ(session.outputVolume(), 1);
  wait(3);
  EXPECT_FALSE(control->isExpanded());
  const auto image = [](const char* name) { return UIImage::named(name); };
  // One volume for each glyph. The pair 0.06 and 0.07 encloses the step from zero to low; the
  // others lie somewhere within their ranges.
  for (const auto& [volume, glyph] : {std::pair{0.06, "VolumeZero"}, std::pair{0.07, "VolumeLow"},
                                      std::pair{0.38, "VolumeMedium"}, std::pair{0.69, "VolumeHigh"}}) {
    session.setOutputVolume(float(volume));
    wait(0.5);
    EXPECT_EQ(control->currentVolumeGlyph()->image(), image(glyph));
  }
  // The panel had closed by itself above, so it was the change of the system's volume that opened
  // it again.
  EXPECT_TRUE(control->isExpanded());
  EXPECT_NEAR(control->volumeLevel(), 0.69, 0.001);
}

TEST_F(VideoPlaybackTest, previewsLieWhereTheVideoWill) {
  struct Case {
    VideoFillMode mode;
    CGRect frame;
  };
  // In a square of 200, a 16:9 picture that fits is 200 * 9 / 16 = 112.5 high with (200 - 112.5) /
  // 2 = 43.75 above it. One that fills is 200 * 16 / 9 = 355.6 wide and begins at (200 - 355.6) /
  // 2 = -77.8.
  for (const auto& [mode, frame] : {Case{VideoFillMode::scaleAspectFit, {0, 43.75, 200, 112.5}},
                                    Case{VideoFillMode::scaleAspectFill, {-77.8, 0, 355.6, 200}}}) {
    const auto video =
        make<VideoView>(VideoConfiguration{.fillMode = mode, .aspectRatio = IdiomSpecificAspectRatio{16, 9}});
    video->setFrame({0, 0, 200, 200});
    video->layoutIfNeeded();
    const auto shown = video->previewFrameArtwork()->frame();
    EXPECT_NEAR(shown.minX(), frame.minX(), 0.1);
    EXPECT_NEAR(shown.minY(), frame.minY(), 0.1);
    EXPECT_NEAR(shown.width(), frame.width(), 0.1);
    video->deliver(testPicture(1));
    EXPECT_TRUE(video->image());
  }
}

// Runs without the fixture, so it resets the system and sets and clears the media source itself.
TEST(VideoPicturesTest, fitsEachForm) {
  resetSystem();
  LogCapture log;
  // 3000 seconds are 50 minutes: the time labels get longer values than in the other tests, and
  // the video cannot end while the forms are gone through.
  AVURLAsset::setMediaSource([](const URL&) { return AVMediaDescription{.duration = 3000, .frame = testPicture}; });
  // Declared outside because the second function checks the page that the first one has built.
  Ref<VideoPage> page;
  showInEachForm(
      "full screen video",
      [&](const Ref<UIWindow>& window) {
        page = make<VideoPage>();
        window->setRootViewController(page);
        window->makeKeyAndVisible();
        const auto video = page->add("a");
        RunLoop::main().run(1);
        InputDispatcher::shared().tap(video.get(), CGPoint{100, 40});
        RunLoop::main().run(1);
        ASSERT_TRUE(page->coordinator->fullScreenVideoController());
        // Paused through the controller's own method, not by a tap. While the video is paused the
        // controls stay, so they are there to be measured.
        page->coordinator->fullScreenVideoController()->fullScreenVideoControlsDidRequestPause(
            *page->coordinator->fullScreenVideoController()->fullScreenVideoControls());
      },
      [&](const Ref<UIWindow>& window, const std::string& form) {
        const auto screen = page->coordinator->fullScreenVideoController();
        EXPECT_THAT(cutTexts(*screen->fullScreenVideoControls()), IsEmpty()) << form;
        EXPECT_LT(screen->exitFullScreenButton()->frame().midX(), window->bounds().midX()) << form;
        EXPECT_GT(screen->fullScreenVideoControls()->progressBar()->frame().width(), 50) << form;
        const auto video = screen->videoView()->frame();
        EXPECT_NEAR(video.midX(), window->bounds().midX(), 1) << form;
        EXPECT_NEAR(video.width(), window->bounds().width(), 1) << form;
      });
  AVURLAsset::setMediaSource({});
}

}
}
