/*
 * Builds the app around a library database and a sample catalogue, hands its services to the
 * bootstrap, and then opens pages, links, the player and offers on request. Construction runs from
 * the data outwards: database, catalogue, library, player, screens, then the window. Later
 * requests mostly become actions that go through perform, which sends pages to the current tab.
 * Callbacks given to longer-lived or owned objects hold the app weakly, so they neither keep it
 * alive nor run on a dead one.
 */
#include "Host/App.h"

#include <algorithm>
#include <set>
#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Debug/DebugSettingsViewController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/SidebarSearch.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"
#include "Host/LibraryLists.h"
#include "Host/LibraryTables.h"
#include "Host/MiniPlayer.h"
#include "Host/NowPlayingViewController.h"
#include "Host/PlayerOffer.h"
#include "Host/SampleCatalogue.h"
#include "Host/VideosViewController.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

// Both structs can be created with an empty body, so whatever their protocols declare has a
// default there.
struct SampleSync : Object, SyncControllerProtocol {};
struct SampleNotifications : Object, ZTNotificationManagerProtocol {};

}

void App::init(const std::filesystem::path& resources, const std::string& libraryFile) {
  UIResponder::init();
  resources_ = resources;
  database_ = openLibrary(libraryFile, tableIn(resources / "Library.json"));
  // The handler only shows a message; the app goes on running.
  database_->setFailureHandler(weakly(this, [](App& self) { self.tell("NOTHING_IS_KEPT"); }));
  const auto catalogue = make<SampleCatalogue>(resources / "Catalogue", database_);
  // Each request for a data provider gets this same catalogue, whatever it asks for, so all share
  // one source with library_.
  StoreDataProviderFactory::setMaker([catalogue](const auto&) { return catalogue; });
  // Only addresses on the store's own host are looked up among the catalogue's files; for others
  // the finder returns nothing.
  AVURLAsset::setFileFinder(
      [catalogue](const URL& url) { return url.host() == storeWebHost ? catalogue->file(url) : std::nullopt; });
  library_ = make<SampleLibrary>(database_, catalogue);
  player_ = make<SamplePlayer>(library_);
  sound_ = make<EpisodeSound>(player_);
  silence_ = NotificationCenter::defaultCenter()
                 .publisher(AVAudioSessionOutputIsMissingNotification)
                 .sink(weakly(this, [](App& self, const Notification&) { self.tell("NOTHING_IS_HEARD"); }));
  screens_ = make<SampleScreens>(library_);

  const auto tabBar = make<TabBarController>();
  const auto pages = make<MiniPlayerHostViewController>(make<UIViewController>(), make<MiniPlayerController>());
  const auto root = make<RootSplitViewController>(pages, tabBar, make<SidebarSearch>());
  bootstrap_ = make<AppBootstrap>(weak(this),
                                  AppBootstrap::Services{.notificationManager = make<SampleNotifications>(),
                                                         .libraryDataProvider = library_,
                                                         .episodeController = player_,
                                                         .bookmarksController = library_,
                                                         .menuBarProvider = make<MenuBarProvider>(),
                                                         .syncController = make<SampleSync>(),
                                                         .libraryViewControllerProvider = screens_},
                                  tabBar, root);
  UIApplication::shared()->setDelegate(weak(this));
  // Comes after the library and the bootstrap exist, since a link may need both.
  openItsAddresses(catalogue);
  keyWindowProvider() = weak(this);
  MCRBuildTypeGetCurrent() = MCRBuildTypeInternal;  // with all that is there for developers
  bootstrap_->setDebugMetricsRecorder(make<InMemoryMetricsRecorder>());
  window_ = bootstrap_->makeWindow();
  bootstrap_->installDebugGesture({this, &App::debugGestureChanged});
  const auto& offers = bootstrap_->episodeUpsellBannerDataProvider();
  offers->setActionRunner(actionRunner_);
  offer_ = make<PlayerOffer>(offers);

  const auto miniPlayer = make<MiniPlayerInteraction>(make<MiniPlayer>(player_));
  // The mini player is set up in just one of the two containers, chosen by the mode the root has
  // at this moment.
  if (root->interfaceMode() == InterfaceMode::tabBar) {
    tabBar->setUp(miniPlayer);
  } else {
    pages->setUp(miniPlayer);
  }
  // These three hooks let the player ask for screens without knowing the app. They are weak
  // because the app itself owns the player.
  player_->setNowPlayingPresenter(weakly(this, &App::presentPlayer));
  player_->setSubscriptionOffer(weakly(this, &App::offerSubscription));
  player_->setTabChangePreparation(weakly(this, &App::prepareForTabChange));
  window_->makeKeyAndVisible();
}

std::vector<UIKeyCommand> App::keyCommands() { return {{"f", KeyModifiers::command, {this, &App::search}}}; }

// Looks at the topmost controller only, so with a sheet over the root the shortcut does nothing
// unless that sheet provides a search field.
void App::search() {
  if (const auto sidebar = as<SearchFieldProvider>(rootViewController())) sidebar->makeSearchFieldFirstResponder();
}

// Takes down the screens and the shared flow controller but leaves the database open; closeLibrary
// does that separately.
void App::close() {
  window_->setHidden(true);
  window_->setRootViewController(nullptr);
  RootFlowController::setShared(nullptr);
}

void App::closeLibrary() { database_->close(); }

// Takes the key of a localized text, not the text itself.
void App::tell(const char* text) {
  const auto message = make<AlertAction>();
  message->setTitle(localizedString(text));
  perform(message);
}

// Follows the chain of presented controllers to its end: if the root presents a sheet and the
// sheet an alert, the alert is returned. Presenting has to start there, as a controller that
// already presents one cannot present another. Gives null when the window has no root, as after
// close.
Ref<UIViewController> App::rootViewController() {
  auto top = window_->rootViewController();
  while (const auto next = top ? top->presentedViewController() : nullptr) top = next;
  return top;
}

void App::presentPlayer(bool animated) {
  // Searches the whole chain, not just its top, so a player that lies under another sheet is found
  // too and no second one is opened.
  for (auto each = window_->rootViewController(); each; each = each->presentedViewController())
    if (as<NowPlayingViewController>(each)) return;
  rootViewController()->present(make<NowPlayingViewController>(player_, offer_), animated);
}

static Ref<Action> explanationThatNothingIsOffered() {
  const auto explanation = make<AlertAction>();
  // Reachability is asked when the message is made, so the text fits the state at the moment of
  // failure.
  const bool isOnline = NetworkObserver::isReachable();
  explanation->setTitle(localizedString(isOnline ? "ERROR_TITLE" : "ERROR_OFFLINE_TITLE"));
  explanation->setMessage(localizedString(isOnline ? "ERROR_MESSAGE" : "SUBSCRIPTION_OFFLINE_MESSAGE"));
  return explanation;
}

// Asks for the banner model of the episode and its show, and answers when it arrives. If there is
// no model, or its primary action is not a FlowAction, the user gets an explanation instead of a
// sheet.
void App::offerSubscription(const SampleEpisode& episode, Block whenBought) {
  const auto& services = bootstrap_->episodeUpsellBannerDataProvider();
  const auto offers = make<EpisodeUpsellBannerProvider>(
      services->libraryActionController(), services->storeDataProvider(), services->episodePlayStateController(),
      episode.orrinId, EpisodeUpsellBannerProvider::PresentationType::banner);
  // An identifier without a number is passed on as 0, here and for the episode below.
  const auto show = library_->orrinIdOfShow(episode.showUuid).longValue().value_or(0);
  // Storing the new subscription drops the former one, so only the latest request can still open
  // an offer.
  subscriptionOffer_ = offers->episodeUpsellBannerModelPublisher(episode.orrinId.longValue().value_or(0), show)
                           .sink(weakly(this, [whenBought](App& self, const Ref<EpisodeUpsellBannerModel>& offer) {
                             const auto action = offer ? as<FlowAction>(offer->primaryAction()) : nullptr;
                             if (!action) return self.perform(explanationThatNothingIsOffered());
                             // Starts listening before the sheet opens, so that no purchase made
                             // in it is missed.
                             self.waitForPurchase(action->pageDataAs<UpsellInformation>(), whenBought);
                             self.perform(action);
                           }));
}

// As long as the sheet with the offer is there.
void App::waitForPurchase(const Ref<UpsellInformation>& offer, Block whenBought) {
  using Products = std::set<std::string>;
  // The offer is held weakly, and so its lifetime marks how long the wait counts: once nothing
  // else keeps it, lock gives null and later purchases are ignored. The subscription itself stays
  // until the next offer replaces it.
  purchase_ = library_->recentlyEntitledProducts().sink([=, offer = weak(offer.get())](const Products& bought) {
    const auto open = offer.lock();
    if (open && bought.contains(open->productId().value_or(""))) whenBought();
  });
}

// Under the player or a sheet nobody would see the tab.
void App::prepareForTabChange(bool animated, Block completion) {
  const auto root = window_->rootViewController();
  const auto above = root->presentedViewController();
  // With nothing above the root the change can go ahead at once. A screen that has to be
  // acknowledged also stays, since a change of tab must not take it away.
  if (!above || screenToAcknowledge(above)) return completion();
  // Asked of the root, this dismisses everything above it, and the tab changes only after that.
  root->dismiss(animated, std::move(completion));
}

// The common way for actions started here. A FlowAction is wrapped in a change to the current tab,
// which then runs it as its follow-up; others, such as alerts, go to the runner unchanged.
void App::perform(Ref<Action> action) {
  if (as<FlowAction>(action))  // its page opens in the tab that shows
    action = make<TabChangeAction>(NavigationTab(NavigationTab::Kind::current), std::vector<Ref<Action>>{action});
  actionRunner_->perform(std::move(action), strong(this), ActionRunner::Origin::followUp, nullptr);
}

// Tries three meanings of the name in turn: a tab that the window has now, the videos page, then a
// FlowPage. The first match wins, and false means that nothing was opened, which openAsLink relies
// on to try further.
bool App::open(const std::string& page) {
  // A narrow window has fewer tabs: there the others are pages.
  const auto flow = as<ParentFlowController>(nearestFlowController(*window_->rootViewController()));
  const auto tabs = flow->tabManager()->tabbedController();
  for (const auto kind : allCases<NavigationTab::Kind>()) {
    // A kind whose name fits but which has no navigation controller here is passed over, so that
    // the name can still be found among the pages.
    if (caseName(kind) != page || !tabs->navigationControllerFor(kind)) continue;
    actionRunner_->perform(make<TabChangeAction>(NavigationTab(kind)), strong(this), ActionRunner::Origin::followUp,
                           nullptr);
    return true;
  }
  if (page == "videos") {
    // This page is no case of FlowPage; its finished controller travels inside the action instead.
    const auto action = make<FlowAction>(FlowPage::viewController, Any(videosPage()));
    action->setPresentationContext(FlowPresentationContext::push);
    perform(action);
    return true;
  }
  const auto pages = allCases<FlowPage>();
  const auto found = std::ranges::find(pages, page, [](FlowPage each) { return caseName(each); });
  if (found == pages.end()) return false;
  perform(make<FlowAction>(*found));
  return true;
}

void App::welcomeNewListener() {
  const auto& settings = NSUserDefaults::standard();
  if (settings->boolForKey("isWelcomed")) return;
  RootFlowController::shared()->show({FlowDestination::Welcome{}}, {}, {});
  // The sheet can be found only after show has put it on top. The setting is written on
  // acknowledgement and not on showing, so a listener who quits before that is welcomed again next
  // time.
  if (const auto sheet = screenToAcknowledge(rootViewController()))
    sheet->deferUntilAcknowledged([settings] { settings->set("isWelcomed", true); });
}

// Links in texts to the catalogue's pages, or to a moment of an episode, stay in the app.
void App::openItsAddresses(const Ref<SampleCatalogue>& catalogue) {
  auto& workspace = LSApplicationWorkspace::defaultWorkspace();
  // The handler in place until now is captured before it is replaced, and gets whatever the app
  // does not take. The workspace is shared and may outlive the app, hence the weak reference.
  workspace.setHandler([self = weak(this), catalogue, outside = workspace.handler()](const OpenRequest& request) {
    const auto app = self.lock();
    const auto url = URL::parse(request.target);
    const bool isOurs = app && request.kind != OpenRequest::Kind::application && url && url->host() == storeWebHost;
    // Read from left to right: a link the app opens is done; otherwise the former handler decides,
    // and if there was none the request counts as handled. A link to the store's host that
    // openAsLink refuses therefore still goes outside.
    return (isOurs && app->openAsLink(*url, *catalogue)) || !outside || outside(request);
  });
}

// Goes from special addresses to general ones, and returns true as soon as one fits. False leaves
// the link to the former handler.
bool App::openAsLink(const URL& url, const SampleCatalogue& from) {
  if (const auto seek = SeekToTimestampAndPlayAction::fromShareURL(url)) {
    perform(seek);
    return true;
  }
  // Holds only for a path of one component: "/videos" asks for the page "videos", while
  // "/a/videos" does not match and goes on to the tests below.
  if (url.path() == "/" + url.lastPathComponent() && open(url.lastPathComponent())) return true;
  if (const auto message = uuidIn(url.path(), "/messages/*/close")) {
    // Such a link opens nothing; it turns on the setting that hides the message named in the path.
    library_->setOn(true, settingThatHides(*message));
    return true;
  }
  // Asked beforehand because open for a URL reports no result, so an unknown address would
  // otherwise count as opened.
  if (!from.hasDocument(url)) return false;
  open(url);
  return true;
}

// Reads the table and makes a new controller on each call, so two visits share no state of the
// view.
Ref<UIViewController> App::videosPage() const {
  return make<VideosViewController>(tableIn(resources_ / "Videos.json"), bootstrap_->graph()->inject<ArtworkLoader>());
}

void App::debugGestureChanged(UIGestureRecognizer* recognizer) {
  // A recognizer reports several states in one gesture; acting on the first alone shows the
  // settings once.
  if (recognizer->state() == UIGestureRecognizer::State::began) showDebugSettings();
}
void App::showDebugSettings() { RootFlowController::shared()->show({FlowDestination::Debug{}}, {}, {}); }

void App::open(const URL& url) {
  // Tested first, as any other address would be loaded as a page.
  if (DebugSettingsViewController::isActivation(url)) return showDebugSettings();
  const auto action = make<FlowAction>(FlowPage::page);
  action->setPageUrl(url);
  perform(action);
}

}
