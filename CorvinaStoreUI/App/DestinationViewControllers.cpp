// Which page stands for which destination.
#include <utility>

#include "AppFamily/CorvinaUI/PageRenderController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/LongDescription.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Presenters/ChannelListPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ChannelPresenter.h"
#include "AppFamily/MercatorKit/Presenters/HearkenPresenter.h"
#include "AppFamily/MercatorKit/Presenters/HighlightsPresenter.h"
#include "AppFamily/MercatorKit/Presenters/LibraryShowPresenter.h"
#include "AppFamily/MercatorKit/Presenters/LoadingPagePresenter.h"
#include "AppFamily/MercatorKit/Presenters/LongDescriptionPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernEpisodesPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernStationDetailPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SeeAllEpisodesPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ShowListPresenter.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Presenters/WriteReviewPresenter.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Account/AccountViewController.h"
#include "CorvinaStoreUI/App/MigrationViewController.h"
#include "CorvinaStoreUI/App/WebViewController.h"
#include "CorvinaStoreUI/App/WelcomeViewController.h"
#include "CorvinaStoreUI/Debug/DebugSettingsViewController.h"
#include "CorvinaStoreUI/Episodes/ContextMenuPreviewViewController.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Pages/LoadingPageViewController.h"
#include "CorvinaStoreUI/Pages/ModernPageViewController.h"
#include "CorvinaStoreUI/Playback/DownloadsCVCLibraryActionControllerBridge.h"
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Reviews/ComposeReviewViewController.h"
#include "CorvinaStoreUI/Reviews/WriteReviewViewController.h"
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationActions.h"
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationView.h"
#include "CorvinaStoreUI/Upsell/UpsellViewController.h"
#include "CorvinaStoreUI/Video/PlayerViewController.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Vellum/Hosting/HostingController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Destination = FlowDestination;

// Wraps a presenter in the page view controller for its type. The template takes that type from
// the argument, so a caller names the presenter once and the controller is typed to match.
// Presenter and controller are usually given the same graph; storePage depends on that.
template <class Presenter> Ref<UIViewController> page(Ref<Presenter> presenter, const Ref<BaseObjectGraph>& graph) {
  return make<ModernPageViewController<Presenter>>(std::move(presenter), graph);
}

// Builds the page for three kinds of destination: Page, TopLevelPage and ModernTopCharts, all of
// which are passed here as a Page. The URL and the page are handed on just as the destination has
// them, so either may be absent: destinationForShow, for one, gives a URL with a null page.
Ref<UIViewController> storePage(const Destination::Page& destination, const Ref<BaseObjectGraph>& graph) {
  // Each store page gets a PageRenderController of its own, made here and added to a graph derived
  // from the shared one. Both the presenter and the view controller must get this derived graph.
  // If one of them got `graph` instead, the two would no longer look up the same
  // PageRenderController.
  const auto withRendering =
      graph->adding(Dependency::satisfying<PageRenderController>(make<PageRenderController>("StorePage")));
  return page(make<StorePagePresenter>(withRendering, destination.url, destination.page), withRendering);
}

Ref<UIViewController> showList(ShowListPresenter::Kind kind, const Ref<BaseObjectGraph>& graph) {
  return page(make<ShowListPresenter>(graph, kind, true), graph);
}

// The type is taken by value and moved into the presenter, so callers can build it in place, as
// the DownloadedShows case does with just a kind.
Ref<UIViewController> episodeList(EpisodeListType type, const Ref<BaseObjectGraph>& graph) {
  return page(make<ModernEpisodesPresenter>(std::move(type), true, graph), graph);
}

// Stands in for a destination whose kind isn't known yet. The presenter gets the URL and a flag
// that is true only when the destination came from outside the app, that is, when its origin is
// FlowOrigin::external.
Ref<UIViewController> loadingPage(const Destination::Unknown& destination, const FlowController::Referrer& referrer,
                                  const Ref<StoreDataProvider>& storeDataProvider) {
  const auto presenter =
      make<LoadingPagePresenter>(storeDataProvider, destination.url, destination.origin == FlowOrigin::external);
  // The referrer is set before the controller gets the presenter, so that it is in place for
  // whatever the controller sets off.
  presenter->setReferrer(referrer);
  return make<LoadingPageViewController>(presenter);
}

// Every call makes a new AVPlayer for the URL, so two video screens never share playback. The
// player is set before autoplay is turned on, and playback needs no tap.
Ref<UIViewController> videoPlayer(const URL& url) {
  const auto controller = make<PlayerViewController>();
  controller->setPlayer(make<AVPlayer>(url));
  controller->setAutoplay(true);
  controller->setAllowsPictureInPicturePlayback(false);
  controller->setUpdatesNowPlayingInfoCenter(false);
  return controller;
}

Ref<UIViewController> reviewComposer(const URL& url, const Ref<StoreDataProvider>& store) {
  // One delegate serves all composers. It is made on the first call and deliberately never
  // destroyed: with only weak references from the composers, a delegate local to this function
  // would be gone as soon as the function returned.
  static const auto& delegate = *new auto(make<ComposeReviewDelegate>());  // composers hold theirs weakly
  const auto composer = make<ComposeReviewViewController>(url, store);
  composer->setDelegate(delegate);
  // This comes after setDelegate, so that a delegate is already there for anything the preparation
  // sets off.
  composer->prepare();
  return composer;
}

// Builds the sheet that lists several channels found for the user. The view, the actions and the
// bridge refer to one another, so they are made in a fixed order: first the bridge and the
// actions, then the view that calls the actions, then the sheet that hosts the view, and last the
// links back to the sheet.
Ref<UIViewController> subscriptionsFound(const std::vector<Ref<LegacyChannelLockup>>& channels,
                                         const Ref<BaseObjectGraph>& graph) {
  const auto bridge = make<CorvinaUIKitVellumBridge>(graph);
  const auto metricsController = make<MetricsController>(graph);
  const auto actions = make<MultipleSubscriptionConfirmationActions>(graph, metricsController);
  // The closures copy the Ref to the actions, not a reference to the local variable, so the
  // actions stay alive as long as the view does, after this function has returned.
  const MultipleSubscriptionConfirmationView view{channels, [=] { actions->seeAllChannels(); },
                                                  [=] { actions->decline(); },
                                                  [=](Ref<LegacyChannelLockup> channel) { actions->show(channel); }};
  const auto sheet = make<Vellum::HostingController>(
      Vellum::View(view).modifier(withCorvinaBridgeForConfirmationSheet(bridge, metricsController)));
  sheet->view()->setBackgroundColor(Theme::backgroundColor());
  sheet->setPreferredContentSize({540, 620});  // scrolled content has no size of its own
  // The sheet can't be passed when the actions and the bridge are made, because its content is
  // built from them. Without these two calls neither would know which controller to act on.
  actions->setSheet(sheet);
  bridge->setResponder(sheet);
  return sheet;
}

// Takes the whole flow controller because the recorder and the actions provider both come from it.
// Everything else on the screen starts from the default settings.
Ref<UIViewController> debugSettings(const BaseFlowController& from) {
  const auto screen = make<DebugSettingsViewController>(DebugSettingsViewController::makeDefaultSettings());
  screen->setDebugMetricsRecorder(from.debugMetricsRecorder());
  screen->setDebugActionsProvider(from.debugActionsProvider());
  return screen;
}

// The show's page in the store if the library doesn't have the show, or no longer has it.
std::optional<Destination> destinationForShow(const Ref<PodcastDetail>& show, LibraryDataProviderProtocol& library) {
  const auto& storeUrl = show->storeUrl();
  // Without a store URL there is no store page to fall back on, so the caller keeps the
  // destination it had.
  if (!storeUrl) return std::nullopt;
  // The library is asked by store URL even if the show came from it, since a show object can
  // outlive its place in the library. The destination carries the show that was passed in, not the
  // one just found.
  if (library.showDetail(*storeUrl)) return Destination{Destination::Podcast{show}};
  return Destination{Destination::Page{nullptr, storeUrl}};
}

// The library's page of what the store URL names, if it has one.
std::optional<Destination> destinationInLibrary(const Destination::Page& page, LibraryDataProviderProtocol& library) {
  if (!page.url) return std::nullopt;
  // Shows are tried before channels, so a URL that the library knows as a show never reaches the
  // channel lookup.
  if (const auto show = library.showDetail(*page.url)) return Destination{Destination::Podcast{show}};
  const auto channel = library.channelDetail(*page.url);
  // A channel can be in the library and still ask for its store page. In that case, as when
  // nothing is found, the empty result leaves the destination unchanged.
  if (!channel || channel->keepsStorePage()) return std::nullopt;
  return Destination{Destination::Channel{channel}};
}

}

// Swaps a destination between store and library, depending on what the library holds now. Only
// four kinds can change: Page, TopLevelPage, Podcast and PodcastUUID. For any other kind, or when
// a lookup gives nothing, the destination comes back as it was. The result isn't resolved a second
// time.
FlowDestination BaseFlowController::resolvedDestination(const FlowDestination& destination) const {
  // Dereferenced for every destination, so the provider must be set even for kinds that need no
  // lookup.
  auto& library = *libraryDataProvider_;
  // A case for the exact type wins over the catch-all at the end, but the catch-all wins over a
  // conversion. TopLevelPage therefore needs its own case although it does the same as Page.
  // ModernTopCharts has none, so it keeps its store page.
  return match<std::optional<FlowDestination>>(
             destination.value, [&](const Destination::Page& page) { return destinationInLibrary(page, library); },
             [&](const Destination::TopLevelPage& page) { return destinationInLibrary(page, library); },
             [&](const Destination::Podcast& podcast) { return destinationForShow(podcast.sidepack, library); },
             [&](const Destination::PodcastUUID& podcast) {
               // A UUID that the library doesn't know has no store URL to go to, so the
               // destination stays a PodcastUUID.
               const auto show = library.showDetail(podcast.uuid);
               return show ? destinationForShow(show, library) : std::nullopt;
             },
             [](const auto&) { return std::nullopt; })
      .value_or(destination);
}

// Resolves the destination first, makes the screen for the result, then marks the screen with what
// it represents. The result can be null, after an error in the log, so callers must be ready for
// that.
Ref<UIViewController> BaseFlowController::viewControllerFor(const FlowDestination& destination,
                                                            const Referrer& referrer) {
  const auto resolved = resolvedDestination(destination);
  auto controller = makeViewController(resolved, referrer);
  if (!controller) MCRLog("The app has no screen for " + resolved.description(), LogType::error);
  // A ready-made controller was passed in by the caller and keeps the destinations it already
  // represents; marking it here would overwrite them.
  const auto isReadyMade =
      std::holds_alternative<FlowDestination::ViewController>(destination.value);  // it owned itself
  const auto identifiable = as<FlowDestinationIdentifiableViewController>(controller);
  // Both destinations are recorded, so the screen can be recognised by either. For the store URL
  // of a show in the library, these are the Podcast it was resolved to and the Page that was asked
  // for.
  if (identifiable && !isReadyMade) identifiable->setRepresentedFlowDestinations({resolved, destination});
  return controller;
}

// Picks the screen by the kind of destination and expects it to be resolved already: a Page given
// straight to this method opens in the store even if the library has the show. There is no
// catch-all here, so a new kind of destination needs a case. LibraryTab, SharedWithYou and
// StationTab get an empty controller, which isn't null and so logs no error.
Ref<UIViewController> BaseFlowController::makeViewController(const FlowDestination& destination,
                                                             const Referrer& referrer) const {
  using D = FlowDestination;
  using Show = ShowListPresenter::Kind;
  using List = EpisodeListType::Kind;
  const auto& graph = dependencyGraph_;
  // Dereferenced before the kind is known, so the host's provider must be set even if the case
  // taken doesn't use it.
  auto& ofHost = *libraryViewControllers_;

  return match<Ref<UIViewController>>(
      destination.value, [&](const D::Unknown& page) { return loadingPage(page, referrer, storeDataProvider_); },
      [&](const D::SearchResults&) { return page(make<SearchPresenter>(graph), graph); },
      [&](const D::Video& video) { return videoPlayer(video.url); },
      [&](const D::Page& page) { return storePage(page, graph); },
      [&](const D::TopLevelPage& page) { return storePage(page, graph); },
      [&](const D::ModernTopCharts& page) { return storePage(page, graph); },
      [&](const D::ViewController& readyMade) { return readyMade.controller; },
      [&](const D::Reviews& reviews) {
        // The reviews page comes with the destination, so no URL is passed. Unlike storePage, this
        // uses the shared graph with no PageRenderController added.
        return page(make<StorePagePresenter>(graph, std::nullopt, reviews.page), graph);
      },
      [&](const D::LongDescription& text) {
        return page(make<LongDescriptionPresenter>(graph, text.longDescription), graph);
      },
      [&](const D::Channel& channel) { return page(make<ChannelPresenter>(graph, channel.channelDetail), graph); },

      // The library.
      [&](const D::Listen&) { return page(make<HearkenPresenter>(graph), graph); },
      [&](const D::Library&) { return page(make<ModernLibraryPresenter>(graph), graph); },
      [&](const D::Highlights&) { return page(make<HighlightsPresenter>(graph), graph); },
      [&](const D::Channels&) { return page(make<ChannelListPresenter>(graph, true), graph); },
      [&](const D::RecentlyAdded&) { return showList(Show::recentlyAdded, graph); },
      [&](const D::RecentlyUpdated&) { return showList(Show::recentlyUpdated, graph); },
      [&](const D::Shows&) { return showList(Show::shows, graph); },
      [&](const D::Podcast& show) { return page(make<LibraryShowPresenter>(graph, show.sidepack->uuid()), graph); },
      [&](const D::PodcastUUID& show) { return page(make<LibraryShowPresenter>(graph, show.uuid), graph); },
      [&](const D::Episodes& list) { return episodeList(list.type, graph); },
      [&](const D::DownloadedShows&) { return episodeList({List::downloaded}, graph); },
      [&](const D::StationShowEpisodes& list) {
        return episodeList({List::stationShow, list.podcastUuid, list.stationUuid, list.stationShowUuid, list.title},
                           graph);
      },
      [&](const D::SeeAllEpisodes& list) {
        return page(make<SeeAllEpisodesPresenter>(list.uuid, list.filter, true, graph), graph);
      },
      [&](const D::Station& station) {
        return page(make<ModernStationDetailPresenter>(graph, station.url, station.sidepack, false), graph);
      },
      [&](const D::EpisodeDetails& episode) {
        // This screen is made by the episode controller, not from a presenter built here.
        return episodeController_->episodeDetails(graph, episode.uuid, episode.stationUuid);
      },
      [](const D::LibraryTab&) { return make<UIViewController>(); },
      [](const D::SharedWithYou&) { return make<UIViewController>(); },
      [](const D::StationTab&) { return make<UIViewController>(); },

      // The host's.
      [&](const D::ShowSettings& show) { return ofHost.showSettingsViewController(show.uuid); },
      [&](const D::PrototypeUpNextSettings&) { return ofHost.prototypeUpNextSettingsViewController(); },
      [&](const D::NotificationSettings& settings) {
        return ofHost.notificationSettingsViewController(settings.podcastUuidToEmphasize);
      },
      [&](const D::StationSettings& station) { return ofHost.stationSettingsViewController(station.uuid); },
      [&](const D::DownloadingEpisodes&) {
        // The host's screen gets a new bridge around the library's action controller each time it
        // is opened.
        return ofHost.downloadingEpisodesViewController(
            make<DownloadsCVCLibraryActionControllerBridge>(libraryDataProvider_->libraryActionController()));
      },

      // Screens of their own.
      [&](const ContextMenuPreview& preview) {
        return make<ContextMenuPreviewViewController>(preview, make<ArtworkLoader>(artworkLoader_));
      },
      [&](const D::Account& place) { return make<AccountViewController>(storeDataProvider_, place.reasonToSignIn); },
      [&](const D::WriteReview& review) { return reviewComposer(review.url, storeDataProvider_); },
      [&](const D::WriteReviewMac& review) {
        return make<WriteReviewViewController>(make<WriteReviewPresenter>(review.orrinId, libraryDataProvider_),
                                               review.showTitle);
      },
      [&](const D::MultipleSubscriptionConfirmation& found) { return subscriptionsFound(found.channelLockups, graph); },
      [&](const D::Upsell& offer) { return make<UpsellViewController>(offer.upsellInformation, graph); },
      [&](const D::SingleSubscriptionConfirmation& found) {
        // A single subscription is confirmed on the same screen as an upsell; only several at once
        // get the sheet from subscriptionsFound.
        return make<UpsellViewController>(found.upsellInformation, graph);
      },
      [&](const D::Finance& account) { return make<WebViewController>(account.url); },
      [&](const D::FinanceSubscriptions& account) { return make<WebViewController>(account.url); },
      [&](const D::Migration&) { return make<MigrationViewController>(); },
      [&](const D::Welcome&) { return make<WelcomeViewController>(); },
      [&](const D::Debug&) { return debugSettings(*this); });
}

}
