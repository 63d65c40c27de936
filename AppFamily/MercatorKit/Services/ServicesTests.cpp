/*
 * Tests the recording doubles and the providers that stand behind pages: playback, menus,
 * purchases, tips, picture downloads, the first page and upsell banners. A test acts on a double
 * or puts a document in the file store, turns the main run loop where answers may come later, and
 * compares what was collected with an exact list. The order of calls is therefore part of what is
 * tested. Services injected in a test come from the fixture's graph, while doubles that need no
 * sharing are made directly.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// googletest constructs the fixture anew for each test, so the reset and the new graph come before
// every body and no test builds on another's services.
struct ServicesTest : testing::Test {
  ServicesTest() {
    resetFamily();
    graph = testObjectGraph();
  }
  Ref<BaseObjectGraph> graph;
};

TEST_F(ServicesTest, recordWhatTheyAreAskedToDo) {
  const auto player = graph->inject<RecordingEpisodeController>();
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({"42"});
  auto sender = make<Object>();
  player->playOffer(offer, sender);
  EXPECT_EQ(player->sender(), Any(sender));
  // This drops the test's own reference. That the recorded sender then turns empty shows that the
  // recorder does not keep its sender alive.
  sender.reset();
  EXPECT_TRUE(player->sender().isEmpty());
  // A sender need not be an object: a plain string is recorded too and compares by its text.
  player->playOffer(offer, std::vector{OrrinId{"1"}, OrrinId{"2"}}, "a button");
  EXPECT_EQ(player->sender(), Any("a button"));
  player->play("uuid", EpisodeListSettings{{EpisodeListType::Kind::bookmarks}}, {}, true, 0, std::nullopt, 15);
  const auto lockup = make<LegacyEpisodeLockup>();
  lockup->setOrrinId({"7"});
  player->contextMenuConfiguration(lockup, {lockup}, PresentationSource(nullptr), {});
  // Calls are listed in the order they were made, with nil for an absent value. Senders leave no
  // trace in the text, nor does the empty third argument of play.
  EXPECT_THAT(player->calls(),
              ElementsAre("playOffer(42)", "playOffer(42, [1, 2])", "play(uuid, bookmarks, true, 0, nil, 15)",
                          "contextMenuConfiguration(7, 1, false)"));
}

TEST_F(ServicesTest, anEpisodeThatWasBegunGoesOnWhereItWasLeft) {
  // The using-declarations make both members public in this struct, so that the test can report
  // positions itself instead of playing anything.
  struct Player : RecordingEpisodeController {
    using RecordingEpisodeController::beginning, RecordingEpisodeController::tell;
  };
  using State = EpisodePlayState;
  const auto player = make<Player>();
  const auto state = [&](const char* episode) {
    return player->episodePlayStateController()->stateMachine(OrrinId{episode})->currentState();
  };
  player->tell(OrrinId{"1"}, {.position = 30, .duration = 600});
  player->tell(OrrinId{"2"}, {.position = 0, .duration = 60});
  EXPECT_EQ(state("1"), State{State::Started(30, 600)});
  EXPECT_EQ(player->beginning(OrrinId{"1"}), 30);
  // Position 60 of 60 counts as played and not as started, so the next beginning is 0, whereas
  // episode 1, left at 30 of 600, resumes at 30.
  player->tell(OrrinId{"2"}, {.position = 60, .duration = 60, .isPaused = true});
  EXPECT_EQ(state("2"), State{State::Played{}}) << "else Play would go on at its end";
  EXPECT_EQ(player->beginning(OrrinId{"2"}), 0);
  // Going back to the other episode must not undo the played state of the one just finished.
  player->tell(OrrinId{"1"}, {.position = 30, .duration = 600});
  EXPECT_EQ(state("2"), State{State::Played{}});
}

// Overrides the single hook that supplies menu elements. The title tells which lockup arrived:
// "Play " if it has a play action, "Open " if not, followed by its identifier.
struct Menus : RecordingEpisodeController {
  std::vector<Ref<UIMenuElement>> menuElements(Model model, const PresentationSource&,
                                               const InteractionContext&) override {
    const auto lockup = as<LegacyLockup>(model);
    // Other models get an empty list, and for those the test below expects hasMenu to be false.
    if (!lockup) return {};
    return {make<UIAction>((lockup->playAction() ? "Play " : "Open ") + lockup->identifier(), [](UIAction&) {})};
  }
};

TEST_F(ServicesTest, oneOverrideFillsAllMenus) {
  const auto page = make<UIViewController>();
  const auto window = make<UIWindow>();
  window->setRootViewController(page);
  window->makeKeyAndVisible();
  // Opens a menu, gives it a second of run loop to appear and returns its first title, or an empty
  // text if there is none. The elements are copied before the reset, which keeps one menu from
  // being taken for the next.
  const auto shown = [&](const auto& open) {
    open();
    RunLoop::main().run(1);
    const auto elements = MenuPresenter::shared().elements();
    MenuPresenter::shared().reset();
    return elements.empty() ? "" : elements.front()->title();
  };
  const auto player = make<Menus>();
  const auto view = page->view();
  const auto episode = make<EpisodeOffer>();
  episode->setOrrinId({"5"});
  const auto show = make<ShowOffer>();
  show->setOrrinId({"7"});
  // The offer reaches the override as a lockup with identifier 5 and a play action; the show and
  // the two library items arrive without one, hence "Open".
  EXPECT_EQ(shown([&] { player->presentEpisodeOfferActions(page, view, episode); }), "Play 5");
  EXPECT_EQ(shown([&] { player->presentShowOfferActions(page, view, show); }), "Open 7");
  EXPECT_EQ(shown([&] { player->presentLibraryEpisodeActions(page, view, "e", std::nullopt); }), "Open e");
  EXPECT_EQ(shown([&] { player->presentLibraryShowActions(page, view, "s", std::nullopt); }), "Open s");

  const auto lockup = make<LegacyLockup>();
  lockup->setIdentifier("a");
  // A context menu is filled by the same override, but its elements are built only when the action
  // provider is called, so the test calls it by hand.
  const auto menu = player->contextMenuConfiguration(lockup, {}, PresentationSource(view), {});
  ASSERT_TRUE(menu);
  EXPECT_EQ(menu->actionProvider()({})->children().front()->title(), "Open a");
  EXPECT_TRUE(player->hasMenu(lockup));
  EXPECT_FALSE(player->hasMenu(show));
  EXPECT_FALSE(make<RecordingEpisodeController>()->hasMenu(lockup));
}

TEST_F(ServicesTest, theFirstLibrarySellsNothing) {
  const auto library = make<RecordingLibrary>();
  std::vector<bool> answers;
  // A callback without an error counts as a success, so the answers read as true for sold and
  // false for refused.
  const auto note = [&](const Ref<Error>& error) { answers.push_back(!error); };
  library->purchaseItem("product=plan", std::nullopt, note);
  library->authenticateThirdPartySubscription({}, "5", [&](bool isLinked, const Ref<Error>& error) {
    EXPECT_EQ(isLinked, !error);
    note(error);
  });
  // The same purchase is repeated after this switch: the answers are false for the purchase, false
  // for the subscription, then true.
  library->setSelling(true);
  library->purchaseItem("product=plan", std::nullopt, note);
  RunLoop::main().run(0);
  EXPECT_THAT(answers, ElementsAre(false, false, true));
}

TEST_F(ServicesTest, giveATipUntilItHasBeenSeen) {
  const auto root = make<UIViewController>();
  const auto window = make<UIWindow>();
  window->setRootViewController(root);
  window->makeKeyAndVisible();
  const auto button = make<UIView>(CGRect(280, 60, 90, 34));
  root->view()->addSubview(button);

  const auto provider = graph->inject<HeaderButtonTipProviderProtocol>();
  const auto tip = provider->tip(nullptr);
  ASSERT_TRUE(tip);
  // A popover needs an anchor before it is presented, so the source view is set first.
  tip->popoverPresentationController()->setSourceView(button);
  // The provider is told only once the presentation has completed; from then on it hands out no
  // tip, as the second request shows.
  root->present(tip, true, [&] { provider->didPresentTip(); });
  RunLoop::main().run(1);
  EXPECT_THAT(cutTexts(*window), IsEmpty());
  EXPECT_FALSE(provider->tip(nullptr));
  root->dismiss(false);
  RunLoop::main().run(1);
}

TEST_F(ServicesTest, tellAllLibraryObserversOfNewPictures) {
  const auto library = graph->inject<RecordingLibrary>();
  std::vector<std::string> keys;
  std::vector<Ref<ImageDownloadObserverProtocol>> observers;  // several rows may wait for the same picture
  // The row is captured by value because the callback and the handler can run after the loop
  // variable is gone.
  for (const std::string row : {"first", "second"})
    library->imageDownloadObserver()->then([&, row](const Result<Ref<ImageDownloadObserverProtocol>>& made) {
      observers.push_back(made.value());
      observers.back()->setHandler([&, row](const std::string& key) { keys.push_back(row + " " + key); });
    });
  RunLoop::main().run(0);
  library->announceDownloadedImage("a");
  // The vector holds the first observer, so erasing it ends its notices: "a" reaches both rows,
  // "b" only the second.
  observers.erase(observers.begin());
  library->announceDownloadedImage("b");
  EXPECT_THAT(keys, ElementsAre("first a", "second a", "second b"));
}

TEST_F(ServicesTest, prepareTheFirstPageAndKeepItUpToDate) {
  const auto provider = graph->inject<HearkenProvider>();
  const auto show = [&](const std::string& title) {
    graph->inject<FileStoreDataProvider>()->setDocument(*URL::parse("library://listen"),
                                                        {{"id", title}, {"shelves", JSON::array()}});
  };
  std::vector<std::string> pages;
  // The subscription is kept in a variable, since a Combine sink stops receiving once its token is
  // destroyed.
  const auto subscription =
      provider->page()->sink([&](const Ref<Page>& page) { pages.push_back(page ? page->id() : "none"); });
  show("a");
  RunLoop::main().run(0);
  // The exchange also empties the list, so the later check sees only what follows the request to
  // load.
  EXPECT_THAT(std::exchange(pages, {}), ElementsAre("none")) << "nobody has asked for it";
  provider->loadPageContent();
  RunLoop::main().run(0);
  // Two changes within one turn of the run loop: each takes the page away, giving "none" twice,
  // and only the last document, "c", is delivered.
  show("b");
  show("c");
  RunLoop::main().run(0);
  EXPECT_THAT(pages, ElementsAre("a", "none", "none", "c"));
}

TEST_F(ServicesTest, offerABannerOnlyForShowsThatHaveOne) {
  // Only show 1 has a document, so the publisher for show 2 has nothing to find and must still
  // answer, with a null banner, rather than stay silent.
  graph->inject<FileStoreDataProvider>()->setDocument(*URL::parse("https://catalogue.example/upsell/1"),
                                                      {{"genericUpsellCopy", "Hear more"}});
  const auto provider =
      make<EpisodeUpsellBannerProvider>(nullptr, graph->inject<StoreDataProviderProtocol>(), nullptr, std::nullopt,
                                        EpisodeUpsellBannerProvider::PresentationType::banner);
  std::vector<std::string> banners;
  const auto note = [&](const Ref<EpisodeUpsellBannerModel>& banner) {
    banners.push_back(banner ? banner->genericUpsellCopy() : "none");
  };
  const auto first = provider->episodeUpsellBannerModelPublisher(10, 1).sink(note),
             second = provider->episodeUpsellBannerModelPublisher(10, 2).sink(note);
  RunLoop::main().run(0);
  EXPECT_THAT(banners, ElementsAre("Hear more", "none"));
}

}
}
