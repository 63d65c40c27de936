/*
 * Implements the player and library protocols by writing calls down as text instead of carrying
 * them out, and builds an object graph around them. A call goes through the text overloads into
 * one line such as "playOffer(123)", which record keeps together with its sender. The player
 * changes play states only through tell; the library changes only its list of stations and answers
 * most requests with success at once. testObjectGraph puts both under the protocols that
 * presenters inject, sharing one set of state controllers and one data provider.
 */
#include "AppFamily/MercatorKit/Services/RecordingServices.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::MercatorKit {

// Of the sender only the last is kept. An object is held weakly, so that recording a call doesn't
// keep a view or controller alive; anything else is stored as it is.
void RecordingService::record(std::string call, const Any& sender) {
  record(std::move(call));
  const auto object = sender.as<Object>();
  senderObject_ = object;
  senderValue_ = object ? Any() : sender;
}

// If the sender was an object that has gone since, this gives an empty Any, because senderValue_
// was cleared when the object was noted.
Any RecordingService::sender() const {
  if (const auto object = senderObject_.lock()) return object;
  return senderValue_;
}

// A call as text: models by their id, what is missing as "nil".
static std::string text(const URL& url) { return url.absoluteString(); }
// Only the list type goes into the text, so two settings that differ in something else read the
// same.
static std::string text(const EpisodeListSettings& settings) { return settings.listType.description(); }
static std::string text(const EpisodeListType& type) { return type.description(); }
static std::string text(const Ref<EpisodeOffer>& offer) { return offer ? offer->orrinId().stringValue : "nil"; }
static std::string text(const Ref<ShowOffer>& offer) { return offer ? offer->orrinId().stringValue : "nil"; }
static std::string text(const Ref<ModernShelfItem>& item) { return item ? item->identifier() : "nil"; }
static std::string text(const Ref<ExpressibleByJSON>& model) {
  // A lockup is named by its episode's state identifier if it has one; the item's own identifier
  // comes second and a plain description last.
  const auto lockup = as<LegacyLockup>(model);
  if (const auto identifier = lockup ? episodeStateIdentifier(*lockup) : std::nullopt) return describe(*identifier);
  const auto item = as<ModernShelfItem>(model);
  return item ? text(item) : describe(model);
}
// Takes whatever has no overload above, such as numbers, strings and lists.
template <class T> static std::string text(const T& value) { return describe(value); }
// Goes back to the overload for the value inside, so an optional offer type or address reads just
// like one that isn't optional.
template <class T> static std::string text(const std::optional<T>& value) { return value ? text(*value) : "nil"; }

// An offer with the id "123" and no queue gives "playOffer(123, nil)". The texts are what recorded
// calls are compared by, so the order of arguments and the separator matter.
template <class... Arguments> static std::string call(const std::string& name, const Arguments&... arguments) {
  return name + "(" + joined({text(arguments)...}, ", ") + ")";
}

void RecordingEpisodeController::init(Ref<EpisodeStateController<EpisodePlayState>> playStates) {
  // Without a controller from outside it makes its own, so playStates_ is never null after init.
  playStates_ = playStates ? std::move(playStates) : make<EpisodeStateController<EpisodePlayState>>();
}

// What remains of an episode once it is no longer the current one. Of 100 seconds, 99 counts as
// played, while 98.5 stays started at 98.5. An unknown duration of 0 can't count as played.
static EpisodePlayState left(const EpisodePlayState::Current& at) {
  const bool isInItsLastSecond = at.duration > 0 && at.position + 1 >= at.duration;
  if (isInItsLastSecond) return {EpisodePlayState::Played{}};
  return {EpisodePlayState::Started{at.position, at.duration}};
}

void RecordingEpisodeController::tell(const EpisodeStateIdentifier& episode, const EpisodePlayState::Current& state) {
  // When another episode takes over, the one told of before is brought to rest as started or
  // played. If its state has changed from current to something else meanwhile, it is left alone.
  if (const auto before = std::exchange(told_, episode); before && before != episode) {
    const auto machine = playStates_->stateMachine(*before);
    if (const auto* last = machine->currentState().current()) machine->transition(left(*last));
  }
  // A pause within the last second ends the episode: at 99.5 of 100 it becomes played. A pause at
  // 50 keeps it current, and so does playing on through the last second.
  const bool isOver = state.isPaused && left(state).isEpisodePlayed();
  playStates_->stateMachine(episode)->transition(isOver ? left(state) : EpisodePlayState{state});
}

// Where playing should begin. Only a started episode has a place to go on from; one that is
// played, or current already, gives 0.
double RecordingEpisodeController::beginning(const EpisodeStateIdentifier& of) {
  const auto machine = playStates_->stateMachine(of);
  const auto* started = std::get_if<EpisodePlayState::Started>(&machine->currentState().value);
  return started ? started->position : 0;
}

// For calls that ought to make something play or appear. The error in the log shows that a tap got
// through to the player but can have no effect here.
void RecordingEpisodeController::recordInVain(std::string call, const Any& sender) {
  MCRLog("The app's player does nothing: " + call, LogType::error);
  record(std::move(call), sender);
}

void RecordingEpisodeController::resume() { recordInVain("resume()"); }
void RecordingEpisodeController::pause() { recordInVain("pause()"); }

void RecordingEpisodeController::play(const std::string& libraryEpisodeUuid,
                                      std::optional<EpisodeListSettings> settings, Any from, bool isSmartPlayButton,
                                      int flag, std::optional<OrrinId> orrinId, std::optional<int> widgetCode) {
  // The sender isn't part of the text but is handed on beside it, since it differs from call to
  // call where the rest is the same.
  recordInVain(call("play", libraryEpisodeUuid, settings, isSmartPlayButton, flag, orrinId, widgetCode), from);
}

void RecordingEpisodeController::playOffer(Ref<EpisodeOffer> offer, Any from) {
  recordInVain(call("playOffer", offer), from);
}

void RecordingEpisodeController::playOffer(Ref<EpisodeOffer> offer, std::optional<std::vector<OrrinId>> queueEpisodeIds,
                                           Any from) {
  recordInVain(call("playOffer", offer, queueEpisodeIds), from);
}

void RecordingEpisodeController::playEpisode(const OrrinId& episodeId, Any from) {
  recordInVain(call("playEpisode", episodeId), from);
}

void RecordingEpisodeController::playShow(const OrrinId& showId, Any from) {
  recordInVain(call("playShow", showId), from);
}

void RecordingEpisodeController::seekAndPlay(const OrrinId& episodeId, double timestamp, Any from) {
  recordInVain(call("seekAndPlay", episodeId, timestamp), from);
}

void RecordingEpisodeController::playStation(const std::string& uuid, std::optional<std::string> episodeUuid,
                                             Any from) {
  recordInVain(call("playStation", uuid, episodeUuid), from);
}

void RecordingEpisodeController::presentNowPlaying(bool animated) { recordInVain(call("presentNowPlaying", animated)); }

// Nothing needs preparing, so this isn't logged as an error. The completion still runs later on
// the main queue and not within the call, so callers can finish their own work first.
void RecordingEpisodeController::prepareForTabChange(bool animated, Block completion) {
  record(call("prepareForTabChange", animated));
  DispatchQueue::main().async(std::move(completion));
}

void RecordingEpisodeController::showLibraryPodcast(const std::string& uuid, Ref<UIViewController>, int option,
                                                    bool flag) {
  recordInVain(call("showLibraryPodcast", uuid, option, flag));
}

Ref<UIViewController> RecordingEpisodeController::episodeDetails(Ref<BaseObjectGraph>, const std::string& uuid,
                                                                 std::optional<std::string> stationUuid) {
  recordInVain(call("episodeDetails", uuid, stationUuid));
  // An empty controller and not null, so the caller has something to push or present.
  return make<UIViewController>();
}

// Menus are made for lockups, so the methods below that have only an offer or a uuid wrap it in
// one first.
template <class Lockup> static Ref<Lockup> lockupOf(const OrrinId& orrinId, const std::string& identifier) {
  const auto lockup = make<Lockup>();
  lockup->setOrrinId(orrinId);
  lockup->setIdentifier(identifier);
  return lockup;
}

// Asks the player through its protocol, so a subclass that overrides menuElements gets its own
// menu. The view serves as source, anchor and origin of the interaction context, and must not be
// null.
static void openMenu(EpisodeControllerProtocol& player, const Ref<ExpressibleByJSON>& of,
                     const Ref<UIViewController>& from, const Ref<UIView>& at) {
  auto elements = player.menuElements(of, PresentationSource(from, at), interactionContext(*at));
  // A menu without elements isn't opened; the log says for which model it was missing.
  if (elements.empty()) return MCRLog("The player has no menu for " + text(of), LogType::error);
  MenuPresenter::shared().open(make<UIMenu>("", std::move(elements)), at, at->bounds(), at);
}

void RecordingEpisodeController::presentEpisodeOfferActions(Ref<UIViewController> from, Ref<UIView> sourceView,
                                                            Ref<EpisodeOffer> episodeOffer) {
  record(call("presentEpisodeOfferActions", episodeOffer));
  // The text above copes with a missing offer, but from here on there has to be one.
  const auto& orrinId = episodeOffer->orrinId();
  const auto episode = lockupOf<LegacyEpisodeLockup>(orrinId, orrinId.stringValue);
  // The id alone would lose the offer, so it travels in the play action, where a menu can find it.
  const auto play = make<PlayAction>();
  play->setContentId(orrinId);
  play->setEpisodeOffer(episodeOffer);
  episode->setPlayAction(play);
  openMenu(*this, episode, from, sourceView);
}

void RecordingEpisodeController::presentShowOfferActions(Ref<UIViewController> from, Ref<UIView> sourceView,
                                                         Ref<ShowOffer> podcastOffer) {
  record(call("presentShowOfferActions", podcastOffer));
  const auto& orrinId = podcastOffer->orrinId();
  // A show has no play action of its own here: its id, also used as identifier, is all the menu
  // gets.
  openMenu(*this, lockupOf<LegacyLockup>(orrinId, orrinId.stringValue), from, sourceView);
}

void RecordingEpisodeController::presentLibraryEpisodeActions(Ref<UIViewController> from, Ref<UIView> sourceView,
                                                              const std::string& episodeUuid,
                                                              std::optional<std::string> stationUuid) {
  record(call("presentLibraryEpisodeActions", episodeUuid, stationUuid));
  // Library episodes are known by uuid, so the store id stays empty and the uuid is both
  // identifier and uuid of the lockup.
  const auto episode = lockupOf<LibraryEpisodeLockup>({}, episodeUuid);
  episode->setUuid(episodeUuid);
  openMenu(*this, episode, from, sourceView);
}

void RecordingEpisodeController::presentLibraryShowActions(Ref<UIViewController> from, Ref<UIView> sourceView,
                                                           const std::string& podcastUuid,
                                                           std::optional<EpisodeListType> groupedEpisodeListType) {
  record(call("presentLibraryShowActions", podcastUuid, groupedEpisodeListType));
  // The list type is recorded but doesn't reach the menu, which is built from the show's uuid
  // alone.
  openMenu(*this, lockupOf<LegacyLockup>({}, podcastUuid), from, sourceView);
}

// There is no separate page for stations, so the action leads to the library tab.
Ref<Action> RecordingEpisodeController::stationsAction() { return make<FlowAction>(FlowPage::libraryTab); }

Ref<Action> RecordingEpisodeController::stationAction(Ref<StationDetail> station) {
  return FlowAction::station(std::move(station), FlowPresentationContext::infer, false);
}

// Builds the elements just to see whether there are any, without a view and with a default
// context. An override of menuElements therefore has to manage without a source view.
bool RecordingEpisodeController::hasMenu(Model model) {
  return !menuElements(std::move(model), PresentationSource(Ref<UIView>()), {}).empty();
}

// The one place to override for real menus: hasMenu, the menus of the present methods and the
// context menu all take their elements from here.
std::vector<Ref<UIMenuElement>> RecordingEpisodeController::menuElements(Model, const PresentationSource&,
                                                                         const InteractionContext&) {
  return {};
}

Ref<UIContextMenuConfiguration> RecordingEpisodeController::contextMenuConfiguration(
    Model model, std::vector<Model> selectedModels, const PresentationSource& source, const InteractionContext& context,
    bool fromHero, std::vector<Ref<UIAction>> extraActions) {
  // Recorded first, because the model is moved away on the next line. Of the selection only the
  // number is noted.
  record(call("contextMenuConfiguration", model, selectedModels.size(), fromHero));
  auto elements = menuElements(std::move(model), source, context);
  // The caller's own actions come after the player's, and they are enough for a menu even if the
  // player has none.
  elements.insert(elements.end(), extraActions.begin(), extraActions.end());
  // No configuration at all means that no menu opens, which is better than an empty one.
  if (elements.empty()) return nullptr;
  return make<UIContextMenuConfiguration>(
      "", nullptr, [elements = std::move(elements)](const auto&) { return make<UIMenu>("", elements); });
}

void RecordingEpisodeController::commitPreview(Ref<UIContextMenuConfiguration>,
                                               Ref<UIContextMenuInteractionCommitAnimating>) {
  record("commitPreview()");
}

std::optional<UISwipeActionsConfiguration> RecordingEpisodeController::swipeActions(Ref<ModernShelfItem> item,
                                                                                    const PresentationSource&,
                                                                                    const InteractionContext&,
                                                                                    bool leading) {
  record(call("swipeActions", item, leading));
  // The request is noted, but a row gets no swipe actions.
  return std::nullopt;
}

// Passes on the keys of downloaded images to a single handler; setting another replaces the first,
// and a key announced while there is none is lost.
class RecordingLibrary::ImageDownloadObserver : public Object, public ImageDownloadObserverProtocol {
 public:
  void setHandler(std::function<void(const std::string& key)> handler) override { handler_ = std::move(handler); }
  void announce(const std::string& key) const {
    if (handler_) handler_(key);
  }

 private:
  std::function<void(const std::string& key)> handler_;
};

// A promise that is resolved before anybody listens, for answers that need no waiting.
template <class T> static Later<T> answered(T value) {
  const auto answer = make<Promise<T>>();
  answer->resolve(std::move(value));
  return answer;
}

// Has to run before anything else is called, since the other methods use these objects without a
// check. The subjects for stations and show link hold a current value that new subscribers get at
// once; the one for products passes on only what is sent after subscribing.
void RecordingLibrary::init() {
  imageStore_ = make<MemoryImageStore>();
  showStates_ = make<ShowStateController>();
  playStates_ = make<EpisodeStateController<EpisodePlayState>>();
  downloadStates_ = make<EpisodeStateController<EpisodeDownloadState>>();
  bookmarkStates_ = make<EpisodeStateController<EpisodeBookmarkState>>();
  storeComponent_ = make<LibraryStoreComponent>();
  stations_ = make<Combine::CurrentValueSubject<std::vector<Ref<StationDetail>>>>(std::vector<Ref<StationDetail>>());
  showLink_ = make<Combine::CurrentValueSubject<std::optional<ShowLinkInfo>>>(std::nullopt);
  entitledProducts_ = make<Combine::PassthroughSubject<std::set<std::string>>>();
}

// Every show shares one subject, so a link sent there reaches the subscribers of all of them.
Later<Subject<std::optional<ShowLinkInfo>>> RecordingLibrary::showLinkInfo(const std::string&) {
  return answered(showLink_);
}

Later<Ref<ImageDownloadObserverProtocol>> RecordingLibrary::imageDownloadObserver() {
  const auto observer = make<ImageDownloadObserver>();
  // The list holds the observer weakly: whoever asked for it has to keep it, or it drops out at
  // the next announcement.
  imageDownloadObservers_.push_back(observer);
  return answered(Ref<ImageDownloadObserverProtocol>(observer));
}

void RecordingLibrary::announceDownloadedImage(const std::string& key) {
  std::erase_if(imageDownloadObservers_, [](const auto& observer) { return observer.expired(); });
  // Goes through a copy, because a handler may ask for another observer, and the growing list
  // would make the loop's iterators invalid. The lock keeps each observer alive during its call.
  for (const auto& observer : std::vector(imageDownloadObservers_))
    if (const auto alive = observer.lock()) alive->announce(key);
}

// Says yes to everything but changes no show state; a caller who wants to see the show as followed
// has to set that in showStates_ separately.
Later<bool> RecordingLibrary::subscribe(std::optional<URL> feedUrl, std::optional<OrrinId> orrinId,
                                        std::optional<std::string> location, bool isExplicit, bool displaySuccessHUD) {
  record(call("subscribe", feedUrl, orrinId, location, isExplicit, displaySuccessHUD));
  return answered(true);
}

Later<bool> RecordingLibrary::follow(const std::string& uuid, bool displaySuccessHUD) {
  record(call("follow", uuid, displaySuccessHUD));
  return answered(true);
}

Later<bool> RecordingLibrary::unfollow(const std::string& uuid) {
  record(call("unfollow", uuid));
  return answered(true);
}

void RecordingLibrary::download(const std::string& episode, bool userInitiated) {
  record(call("download", episode, userInitiated));
}

// Only noted: the download states stay as they are, here and in the download methods around it.
void RecordingLibrary::cancelDownload(const EpisodeStateIdentifier& episode) {
  record(call("cancelDownload", episode));
}
void RecordingLibrary::removeDownload(const EpisodeStateIdentifier& episode) {
  record(call("removeDownload", episode));
}
void RecordingLibrary::cancelAllDownloads(bool userInitiated) { record(call("cancelAllDownloads", userInitiated)); }
void RecordingLibrary::resumeOrPauseDownload(const std::string& uuid) { record(call("resumeOrPauseDownload", uuid)); }
void RecordingLibrary::updateAllFeeds() { record("updateAllFeeds()"); }

Ref<StationDetail> RecordingLibrary::createStation(const std::string& title) {
  record(call("createStation", title));
  const auto station = make<StationDetail>();
  // The title serves as uuid, which makes the result predictable: after createStation("News"),
  // deleteStation("News") removes it.
  station->setUuid(title);
  station->setTitle(title);
  auto stations = stations_->value();
  // A station of the same title is replaced and moves to the end: with A and B there, creating A
  // again leaves B, A.
  std::erase_if(stations, [&](const auto& each) { return each->uuid() == title; });
  stations.push_back(station);
  stations_->send(std::move(stations));
  return station;
}

void RecordingLibrary::deleteStation(const std::string& uuid) {
  record(call("deleteStation", uuid));
  auto stations = stations_->value();
  // Subscribers hear of it only if something was removed; an unknown uuid is recorded and has no
  // other effect.
  if (std::erase_if(stations, [&](const auto& each) { return each->uuid() == uuid; }))
    stations_->send(std::move(stations));
}
void RecordingLibrary::reorderStations(const std::vector<std::string>& uuids) {
  record(call("reorderStations", uuids));
  auto stations = stations_->value();
  // Sorted by the place of each uuid in the wanted order. One that isn't named there gets the end
  // as its place and so comes last, and the stable sort keeps several such in their old order: A,
  // B, C sorted by C, A gives C, A, B.
  std::ranges::stable_sort(stations, {}, [&](const auto& each) { return std::ranges::find(uuids, each->uuid()); });
  stations_->send(std::move(stations));
}

void RecordingLibrary::setBookmarked(const EpisodeStateIdentifier& episode, bool bookmarked) {
  // The bookmark states aren't touched, so a button that follows them won't change by this call.
  record(call("setBookmarked", episode, bookmarked));
}

// No error while selling is switched on; otherwise each purchase and each sign-in with a third
// party ends with this one.
Ref<Error> RecordingLibrary::refusal() const {
  return isSelling_ ? nullptr : make<Error>("The app's library sells nothing");
}

void RecordingLibrary::purchaseItem(std::string buyParams, std::optional<std::string> presentingSceneIdentifier,
                                    std::function<void(Ref<Error>)> completion) {
  record(call("purchaseItem", buyParams, presentingSceneIdentifier));
  // The outcome is settled at the time of the call, so switching selling on or off before the
  // completion runs makes no difference to it. Nothing is completed within the call itself.
  DispatchQueue::main().async([completion = std::move(completion), error = refusal()] { completion(error); });
}

void RecordingLibrary::authenticateThirdPartySubscription(URL authorizationURL, std::string oAuthOrrinId,
                                                          std::function<void(bool, Ref<Error>)> completion) {
  record(call("authenticateThirdPartySubscription", authorizationURL, oAuthOrrinId));
  // Success and error go together: true comes with no error, false with the refusal.
  DispatchQueue::main().async([completion = std::move(completion), error = refusal()] { completion(!error, error); });
}

void RecordingLibrary::resumeThirdPartySubscription(URL redirectURL) {
  record(call("resumeThirdPartySubscription", redirectURL));
}

// The object under each of the types.
template <class... Types, class Class>
static void add(std::vector<Dependency>& dependencies, const Ref<Class>& object) {
  (dependencies.push_back(Dependency::satisfying<Types>(object)), ...);
}

struct SilentService : Object, SyncControllerProtocol, ZTNotificationManagerProtocol {};
// Every model claims to have a menu, so controls that depend on that are there. menuElements stays
// as it is, so only actions given by the caller would appear in a context menu.
struct EpisodesWithMenus : RecordingEpisodeController {
  bool hasMenu(Model) override { return true; }
};

Ref<BaseObjectGraph> testObjectGraph() {
  const auto library = make<RecordingLibrary>();
  // Purchases and sign-ins complete without an error in this graph.
  library->setSelling(true);
  const auto recorder = make<InMemoryMetricsRecorder>();
  // Made without a data provider, which is set two lines below, before anything is built from the
  // configuration.
  const auto configuration = make<ClientConfiguration>(nullptr, recorder, make<NetworkObserver>());
  const auto provider = make<FileStoreDataProvider>(Bundle::main()->folder() + "/Catalogue");
  configuration->setStoreDataProvider(provider);
  // Some callers reach the provider through the library and others through the graph; both must
  // meet the same one, or a change announced by one wouldn't reach the subscribers of the other.
  library->storeComponent()->storeDataProvider = provider;

  std::vector<Dependency> services;
  add<ArtworkLoader>(services, make<ArtworkLoader>(configuration, library->imageStore()));
  add<ImageStore>(services, library->imageStore());
  // A test can inject RecordingLibrary and read the calls that presenters made through any of the
  // protocols.
  add<RecordingLibrary, LibraryDataProviderProtocol, ImageStoreProviderProtocol, LibraryActionControllerProtocol,
      PurchaseControllerProtocol, BookmarksController>(services, library);
  add<RecordingEpisodeController, EpisodeControllerProtocol>(
      services, make<EpisodesWithMenus>(library->episodePlayStateController()));
  add<ShowStateController>(services, library->showStateController());
  add<EpisodeStateController<EpisodePlayState>>(services, library->episodePlayStateController());
  add<EpisodeStateController<EpisodeDownloadState>>(services, library->episodeDownloadStateController());
  add<EpisodeStateController<EpisodeBookmarkState>>(services, library->episodeBookmarkStateController());
  add<SyncControllerProtocol, ZTNotificationManagerProtocol>(services, make<SilentService>());
  add<FileStoreDataProvider, StoreDataProviderProtocol>(services, provider);
  add<StoreDataCache, StoreDataCacheProtocol>(services, make<StoreDataCache>());
  add<LibraryRemovalController, LibraryRemovalControllerProtocol>(services, make<LibraryRemovalController>(library));
  add<HeaderButtonTipProvider, HeaderButtonTipProviderProtocol>(services, make<HeaderButtonTipProvider>(library));
  add<MenuBarProvider>(services, make<MenuBarProvider>());
  add<InMemoryMetricsRecorder, MetricsRecorder>(services, recorder);
  add<AssetCaches>(services, AssetCaches::shared());
  // The first graph holds what stands on its own. The services below are given this graph when
  // they are made, so they can't be in the first list.
  auto graph = make<BaseObjectGraph>("BaseFlowGraph", services);

  // Starts the list anew: the first services are in the graph already and are joined with these at
  // the end.
  services = makeMetricsDependencies(graph, configuration);
  const auto images = make<StoreImageProvider>(graph);
  add<StoreImageProvider>(services, images);
  // Shares the store's image provider with the registration above, so there is only one of it in
  // the graph.
  add<ImageProvider>(services, make<StoreLibraryMultiplexingImageProvider>(images, AssetCaches::shared()));
  add<HighlightsProvider, HighlightsProviderProtocol>(services, make<HighlightsProvider>(graph));
  add<HearkenProvider>(services, make<HearkenProvider>(graph, HearkenPlatformContext::app));
  // The caller has to use the graph returned here, which has both groups of services.
  return graph->addingAllDependencies(services);
}

}
