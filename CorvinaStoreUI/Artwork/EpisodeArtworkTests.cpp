// Artwork from the library, with what lies over it: how far an episode has been played, and buttons.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/HighlightItem.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/ArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Artwork/PlaybackStatusOverlays.h"
#include "CorvinaStoreUI/Controls/BlurIconButton.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIAccessible.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = ArtworkPlaybackStatusStyle;
using State = EpisodePlayState;

// Makes a picture of one flat colour, 100 by 100 points at scale 1. Each call returns a new
// object, so the tests can tell pictures apart by identity even when the colour is the same.
Ref<UIImage> picture(CGColor color = {0.2, 0.5, 0.4}) {
  const auto context = make<CGContext>(CGSize{100, 100}, 1, true);
  context->setFillColor(color);
  context->fill(CGRect(0, 0, 100, 100));
  return make<UIImage>(context->image(), 1.0);
}

// Fills in just the two identifiers the views read: uuid picks the play state to follow, and show
// becomes the artwork key in LegacyCachingArtworkView::configure. An empty show makes a source
// without a key, so nothing is fetched.
Ref<LibraryEpisodeLockup> episode(const std::string& uuid, const std::string& show) {
  const auto lockup = make<LibraryEpisodeLockup>();
  lockup->setUuid(uuid);
  lockup->setPodcastUuid(show);
  return lockup;
}

// Gives each test the services of the test app and an image store that already holds pictures
// under "a" and "b". The services have to be started before anything is injected, and resetSystem
// runs on both sides of a test so that device, network and library state don't leak into the next.
struct EpisodeArtworkTest : testing::Test {
  EpisodeArtworkTest() {
    resetSystem();
    graph = startServicesOfTestApp();
    library = graph->inject<RecordingLibrary>();
    images = std::static_pointer_cast<MemoryImageStore>(library->imageStore());
    // The same object goes into the map and the store, which lets a test compare view->image()
    // with pictures["a"] by identity.
    for (const auto* show : {"a", "b"}) images->setImage(pictures.emplace(show, picture()).first->second, show);
  }
  ~EpisodeArtworkTest() override { resetSystem(); }
  // Moves the state machine of that episode on. A view that follows the same uuid hears of it and
  // needs a layout pass before its overlay shows the change.
  void play(const std::string& uuid, State state) {
    library->episodePlayStateController()->stateMachine(uuid)->transition(std::move(state));
  }

  Ref<BaseObjectGraph> graph;
  Ref<RecordingLibrary> library;
  Ref<MemoryImageStore> images;
  std::map<std::string, Ref<UIImage>> pictures;
};

// Walks one reused view through its sources: filled before layout, unknown key, key in memory, no
// key, download that ends later, and network that returns.
TEST_F(EpisodeArtworkTest, showsThePictureOfItsKeyAlone) {
  const auto view = make<LegacyCachingArtworkView>();
  EXPECT_EQ(view->style(), ArtworkStyle::roundedRect);
  // With empty bounds nothing can be fetched yet. The request starts in setFrame below, when the
  // size first reaches one point each way.
  view->configure(episode("1", "a"));  // rows are filled before they have their size
  RunLoop::main().run(0.1);
  view->setFrame({0, 0, 50, 50});
  RunLoop::main().run(0.1);
  EXPECT_EQ(view->image(), pictures["a"]);
  view->configure(episode("2", "unknown"));
  // The run loop hasn't turned since configure, so this checks that the old picture goes at once
  // and not when the fetch fails.
  EXPECT_FALSE(view->image());
  view->configure(episode("3", "b"));
  EXPECT_EQ(view->image(), pictures["b"]);  // without a turn of its placeholder
  // Two ways to have no key: a lockup that isn't of the library, and a library episode with an
  // empty show. Both must end as provided(), with the picture of "b" gone.
  for (const auto& other : {make<LegacyEpisodeLockup>(), Ref<LegacyEpisodeLockup>(episode("3", ""))}) {
    view->configure(other);
    RunLoop::main().run(0.1);
    EXPECT_FALSE(view->image());
    EXPECT_EQ(view->imageSource(), CachingImageSource::provided());
  }

  // The fetch fails first, and the picture is put into the store afterwards. The view can't notice
  // that by itself: an announcement for "b" has to leave it empty, and the one for its own key has
  // to make it fetch again.
  view->configure(episode("2", "unknown"));
  RunLoop::main().run(0.1);
  images->setImage(pictures["a"], "unknown");
  library->announceDownloadedImage("b");
  RunLoop::main().run(0.1);
  EXPECT_FALSE(view->image());
  library->announceDownloadedImage("unknown");
  RunLoop::main().run(0.1);
  EXPECT_EQ(view->image(), pictures["a"]);

  // No download is announced here, so the picture can only come from the observer that the failed
  // fetch set up, which asks again when the network is back.
  NetworkObserver::setReachable(false);
  view->configure(episode("4", "far away"));
  RunLoop::main().run(0.1);
  images->setImage(pictures["b"], "far away");
  NetworkObserver::setReachable(true);
  RunLoop::main().run(0.1);
  EXPECT_EQ(view->image(), pictures["b"]);
}

// Checks the style and progress of the overlay for each state, and that the view stops listening
// to an episode it no longer shows.
TEST_F(EpisodeArtworkTest, tellsHowFarTheEpisodeHasBeenPlayed) {
  const auto view = make<LegacyArtworkWithPlaybackStatusView>();
  view->setFrame({0, 0, 60, 60});
  view->configure(episode("1", "a"));
  struct Case {
    State state;
    Style style;
    float progress;
  };
  // Progress is the time played over the duration: 30 of 120 gives 0.25 and a bar, 120 of 120
  // gives 1 and a checkmark. A duration of 0 or a time that isn't a number must give neither a bar
  // nor a fraction, but 0.
  for (const auto& [state, style, progress] :
       {Case{{State::Started{30, 120}}, Style::progressBar, 0.25},
        Case{{State::Current{120, 120}}, Style::checkmark, 1}, Case{{State::Started{30, 0}}, Style::none, 0},
        Case{{State::Started{NAN, 120}}, Style::none, 0}, Case{{State::Played{}}, Style::checkmark, 1},
        Case{{State::NotStarted{}}, Style::none, 1}}) {
    play("1", state);
    // A change of state just asks for layout; the overlay is made or changed in the layout pass,
    // which is forced here.
    view->layoutIfNeeded();
    const auto& overlay = view->playbackStatus().overlay();
    // No overlay and an overlay of style none count as the same result.
    EXPECT_EQ(overlay ? overlay->progressStyle() : Style::none, style);
    EXPECT_EQ(view->accessibilityProgress(), progress);
    // The overlay blurs the same artwork, so its source has to stay equal to that of the view.
    EXPECT_TRUE(!overlay || overlay->blurredImageBackgroundView()->imageSource() == view->imageSource());
  }
  play("1", {State::Played{}});
  view->configure(episode("2", "a"));  // nothing of the first one's
  view->layoutIfNeeded();
  EXPECT_FALSE(view->playbackStatus().overlay());
  // The first episode plays on after the view has gone over to the second. Its transition must not
  // reach the view any more.
  play("1", {State::Started{1, 2}});
  view->layoutIfNeeded();
  EXPECT_FALSE(view->playbackStatus().overlay());
}

// Preparing carries the same 40 of 100 as Started before it, so the view has to stay at 0.4 and
// keep its overlay. A header without a uuid then has to take both away.
TEST_F(EpisodeArtworkTest, aHeaderKeepsItsProgressWhileTheEpisodePrepares) {
  const auto view = make<ArtworkWithPlaybackStatusView>(graph);
  view->setFrame({0, 0, 60, 60});
  const auto header = make<EpisodeHeader>();
  header->setUuid("1");
  play("1", {State::Started{40, 100}});
  view->apply(header);
  play("1", {State::Preparing{40, 100}});
  view->layoutIfNeeded();
  ASSERT_TRUE(view->playbackStatus().overlay());
  EXPECT_EQ(view->accessibilityProgress(), 0.4f);
  EXPECT_EQ(view->accessibilityIdentifier(), "corvina.shelfItemSubComponent.artworkWithPlaybackStatusView");
  view->apply(make<EpisodeHeader>());
  view->layoutIfNeeded();
  EXPECT_FALSE(view->playbackStatus().overlay());
  EXPECT_EQ(view->accessibilityProgress(), 0);
}

// Counts render events to see how many loads were started, since a load that was replaced leaves
// no other trace.
TEST_F(EpisodeArtworkTest, loadsAnewForEachSize) {
  const auto events = make<PageRenderController>("page");
  // The controller has to be in the graph before the view is made from it, or the events would not
  // reach this list.
  graph = graph->adding(Dependency::satisfying<PageRenderController>(events));
  const auto view = make<CachingArtworkView>(graph);
  ArtworkModel artwork{.urlTemplate = "https://catalogue.example/art/the-lighthouse-log/{w}x{h}{c}.{f}",
                       .width = 600,
                       .height = 600,
                       .format = ArtworkFormat::png};
  // This load for 20 by 20 is the first of the two starts. It is replaced before the run loop
  // turns, so it never completes.
  view->load({.model = artwork, .targetSize = {20, 20}});
  // Less than one point wide, so no load starts for it. The 120 by 120 after it starts the second,
  // and the move to 10, 10 keeps the size and starts none: two starts and one completion make 3
  // events.
  view->setFrame({0, 0, 0.5, 200});
  view->setFrame({0, 0, 120, 120});
  view->setFrame({10, 10, 120, 120});
  EXPECT_EQ(view->subscribedRequest()->targetSize, (CGSize{120, 120}));
  RunLoop::main().run(0.1);
  ASSERT_TRUE(view->image());
  EXPECT_EQ(view->image()->size(), (CGSize{120, 120}));
  EXPECT_EQ(events->events().size(), 3u);  // two were started, one was of use
  const auto another = make<CachingArtworkView>(graph);
  another->load({.model = artwork, .targetSize = {60, 60}});
  // The frame has the size that load already asked for, so the count rises by one start only, from
  // 3 to 4.
  another->setFrame({0, 0, 60, 60});
  EXPECT_EQ(events->events().size(), 4u);  // it is on its way already
  artwork.urlTemplate = "https://catalogue.example/art/missing/{w}x{h}{c}.{f}";
  // The size is the same but the address isn't. When this load fails, the picture of the former
  // one must not stay.
  view->load({.model = artwork, .targetSize = {120, 120}});
  RunLoop::main().run(0.1);
  EXPECT_FALSE(view->image());
}

// Follows the play button through hovering, pressing and a change to a lockup without a play
// action.
TEST_F(EpisodeArtworkTest, buttonsPlayAndPause) {
  // The buttons belong to devices with a pointer; on a phone the container makes no play button,
  // and the checks below would have nothing to look at.
  Device::mac().becomeCurrent();
  const auto artworkView = make<LegacyArtworkWithPlaybackStatusView>();
  const auto container = make<ArtworkContainer>(ArtworkContainer::Style::general, artworkView);
  container->setFrame({0, 0, 120, 120});
  const auto window = make<UIWindow>();
  window->addSubview(container);
  window->makeKeyAndVisible();
  const auto lockup = episode("1", "a");
  lockup->setPlayAction(make<Action>());
  play("1", {State::Current{1, 100}});
  // Container and artwork view are configured apart: the first sets up the buttons, the second the
  // picture and the play state.
  container->configure(lockup);
  artworkView->configure(lockup);
  UIView::animate(0.2, [&] { container->updateHover(true, true); });
  ASSERT_TRUE(container->playButton());
  EXPECT_EQ(container->playButton()->layer()->presentation()->opacity(), 0);  // fades in, the first time, too
  // The episode is the current one, so the button offers to pause.
  EXPECT_EQ(container->playButton()->image(), UIImage::named("hover-smallPause"));
  // The lockup has a play action but no context action, so the second button stays hidden even
  // while hovered.
  EXPECT_TRUE(container->accessibilityContextButton()->isHidden());
  // A button of 30 points sits 10 from the leading and bottom edges: 120 - 30 - 10 = 80.
  EXPECT_EQ(container->playButton()->frame(), CGRect(10, 80, 30, 30));
  artworkView->layoutIfNeeded();
  // The progress overlay makes way for the buttons while the pointer is over the artwork.
  EXPECT_EQ(artworkView->playbackStatus().overlay()->alpha(), 0);
  container->playButton()->accessibilityActivate();
  EXPECT_THAT(graph->inject<RecordingEpisodeController>()->calls(), testing::ElementsAre("pause()"));

  // Without a play action the button is hidden although the pointer is still there, and its image
  // no longer follows the episode from before.
  container->configure(make<LegacyLockup>());  // a show
  EXPECT_EQ(container->playButton()->image(), UIImage::named("hover-smallPlay"));
  EXPECT_TRUE(container->playButton()->isHidden());
  container->updateHover(false, false);
  EXPECT_EQ(container->playButton()->alpha(), 0);
  window->setHidden(true);
}

// Every look of artwork, in a grid.
class Sheet : public UIView {
 public:
  using UIView::init;
  // The order of the calls decides the place in the grid, as layoutSubviews goes by the index in
  // views_.
  void add(const Ref<UIView>& view) {
    addSubview(view);
    views_.push_back(view);
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    constexpr CGFloat side = 104, gap = 20;
    // Each column takes 124 points after a first gap of 20: a width of 390 gives 370 / 124, so 2
    // columns. A width too small for one still gives 1, which also keeps the divisions below from
    // dividing by zero.
    const auto columns = std::max(1, int((bounds().width() - gap) / (side + gap)));
    // With 2 columns, index 3 is in column 1 and row 1, at x 144 and y 184. leadingRect counts x
    // from the leading edge, so the grid is mirrored from right to left.
    for (std::size_t i = 0; i < views_.size(); i++)
      views_[i]->setFrame(leadingRect(
          {gap + (side + gap) * CGFloat(int(i) % columns), 60 + (side + gap) * CGFloat(int(i) / columns), side, side},
          *this));
  }

 private:
  std::vector<Ref<UIView>> views_;
};

// Builds the sheet for each form and then checks the first container's button: whether there is
// one, and on which side.
TEST_F(EpisodeArtworkTest, showsEveryStyleInEachForm) {
  const auto artwork = picture({0.85, 0.45, 0.2});
  images->setImage(artwork, "show");
  play("part", {State::Started{45, 100}});
  play("played", {State::Played{}});
  // Lives outside both closures, because the first fills it and the second reads it.
  std::vector<Ref<ArtworkContainer>> containers;
  showInEachForm(
      "artwork",
      [&](const Ref<UIWindow>& window) {
        const auto sheet = make<Sheet>();
        for (const auto style :
             {ArtworkStyle::roundedRect, ArtworkStyle::round, ArtworkStyle::pill, ArtworkStyle::iap}) {
          const auto view = make<ArtworkView>();
          view->setStyle(style);
          view->setShadow(Shadow::medium());
          view->setImage(artwork);
          sheet->add(view);
        }
        sheet->add(make<ArtworkView>());  // its placeholder
        for (const auto* uuid : {"part", "played"}) {
          const auto view = make<LegacyArtworkWithPlaybackStatusView>();
          view->configure(episode(uuid, "show"));
          sheet->add(view);
        }
        // Containers of an earlier form have to go, or containers[0] in the check would belong to
        // that one.
        containers.clear();
        for (const auto style : allCases<ArtworkContainer::Style>()) {
          const auto view = make<LegacyArtworkWithPlaybackStatusView>();
          const auto container = make<ArtworkContainer>(style, view);
          const auto lockup = episode("part", "show");
          lockup->setPlayAction(make<Action>());
          lockup->setContextAction(make<Action>());
          container->configure(lockup);
          view->configure(lockup);
          // The hover style depends on the container's style, so it has to be handed to the view
          // inside.
          view->setArtworkHoverStyle(container->artworkHoverStyle());
          if (container->legibilityGradientView()) container->legibilityGradientView()->setHidden(false);
          container->updateHover(true, false);
          containers.push_back(container);
          sheet->add(container);
        }
        sheet->setFrame(window->bounds());
        // Lets the sheet follow the window when its size changes, which lays out the grid anew.
        sheet->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
        window->addSubview(sheet);
      },
      [&](const Ref<UIWindow>&, const std::string& form) {
        SCOPED_TRACE(form);
        const auto& button = containers[0]->playButton();
        EXPECT_EQ(bool(button), !form.starts_with("phone"));  // which has no pointer
        if (button) {
          // A view is 104 points wide, so 50 is about its middle: a button on the leading side
          // starts left of it, and right of it when mirrored.
          EXPECT_EQ(button->frame().minX() > 50, form.ends_with("right to left"));
        }
      });
}

}
}
