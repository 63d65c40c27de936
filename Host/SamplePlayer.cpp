/*
 * Lets episodes play without sound by moving a position on once a second, and answers the requests
 * of the store's views to play, queue, show pages and open menus. Most ways to play end in play(),
 * which opens a document, offers a subscription, or fills the queue and calls start(). From then
 * on the clock calls tick(), which moves the position or goes on to the next of the queue. Changes
 * to the current item pass through announce(), which writes them to the library and then tells the
 * subscribers of item_. Menus are put together from the library and the player, and hold the
 * player through strong(this).
 */
#include "Host/SamplePlayer.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/HighlightItem.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "Host/SampleCatalogue.h"
#include "Host/SampleMenu.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Task.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIApplication.h"

namespace Host {

// The base class takes its controller from the library before the pointer is moved away. item_
// must exist before any other method runs, as they read its value without a check.
void SamplePlayer::init(Ref<SampleLibrary> library) {
  RecordingEpisodeController::init(library->episodePlayStateController());
  library_ = std::move(library);
  item_ = make<Combine::CurrentValueSubject<std::optional<PlayingItem>>>(std::nullopt);
}

// The library comes first, so a subscriber that looks an episode up there when told of the item
// finds the same position and state.
void SamplePlayer::announce(const PlayingItem& item) {
  library_->setPosition(item.episode, item.position);
  library_->setPlayState(item.episode, {EpisodePlayState::Current{.position = item.position,
                                                                  .duration = item.episode.knownDuration(),
                                                                  .isPaused = item.isPaused}});
  item_->send(item);
}

// Works on a copy and announces it, so subscribers see a change as a whole. Without an item
// nothing happens, which makes skip, pause and resume harmless when nothing plays.
void SamplePlayer::update(const std::function<void(PlayingItem& item)>& change) {
  auto item = item_->value();
  if (!item) return;
  change(*item);
  announce(*item);
}

// The clock stops short of the end: of 100 seconds it reaches 99. The rest is filled in here, so
// that the library holds 100 and the episode counts as heard to its end.
void SamplePlayer::leave(const PlayingItem& item) {
  if (item.isInItsLastSecond()) library_->setPosition(item.episode, item.episode.duration);
  library_->didStopPlaying(item.episode);
}

// Makes the episode the current one without touching the queue. An unknown episode leaves
// everything as it is. Starting the one that already plays doesn't leave it, so it amounts to a
// seek, and the new item isn't paused.
void SamplePlayer::start(const EpisodeStateIdentifier& identifier, std::optional<double> position) {
  const auto episode = library_->episode(identifier);
  if (!episode) return;
  const auto old = item_->value();
  if (old && old->episode.uuid != episode->uuid) leave(*old);
  PlayingItem item{.episode = *episode, .position = position.value_or(episode->position)};
  // An episode that was heard to its end starts over: stored at 100 of 100 it begins at 0. A
  // position the caller gave is kept, apart from the clamp to the length.
  if (!position && item.isInItsLastSecond()) item.position = 0;
  item.position = std::clamp(item.position, 0., episode->duration);
  announce(item);
  library_->catalogue()->listsDidChange("position");  // it has been begun
  // Assigning the new task replaces the clock of the item before. Its first call only sets the
  // pace, so the position first moves after a full second and not at once.
  clock_ = Task::repeat([this, isFirst = true]() mutable -> TimeInterval {  // the task goes with the player
    if (!std::exchange(isFirst, false)) tick();
    return 1;
  });
}

// A paused item keeps its clock, and the ticks just pass. Otherwise the position moves by one
// second until the last one is reached; then the queue decides whether the next episode starts or
// the player falls silent.
void SamplePlayer::tick() {
  const auto item = item_->value();
  if (!item || item->isPaused) return;
  if (!item->isInItsLastSecond()) return update([](PlayingItem& playing) { playing.position += 1; });
  if (queue_.empty()) {
    leave(*item);
    // This runs inside the task that is being cancelled. The local reference keeps it alive until
    // the method returns, while clock_ is already empty.
    const auto finished = std::exchange(clock_, nullptr);
    finished->cancel();
    return item_->send(std::nullopt);
  }
  const auto next = queue_.front();
  queue_.pop_front();
  // start() replaces clock_, whose closure is running right now, so the step waits until this tick
  // has returned. If the library doesn't know the episode, the current item stays in its last
  // second and the next tick tries the one after.
  DispatchQueue::main().async(weakly(this, [next](SamplePlayer& self) { self.start(next); }));
}

// Skipping beyond the end stops at the duration, and the next tick then goes on to the queue: 450
// + 100 in an episode of 500 gives 500. A negative value goes back, at most to 0.
void SamplePlayer::skip(double seconds) {
  update([&](PlayingItem& item) { item.position = std::clamp(item.position + seconds, 0., item.episode.duration); });
}

void SamplePlayer::resume() {
  update([](PlayingItem& item) { item.isPaused = false; });
}
void SamplePlayer::pause() {
  update([](PlayingItem& item) { item.isPaused = true; });
}
void SamplePlayer::togglePlaying() {
  update([](PlayingItem& item) { item.isPaused = !item.isPaused; });
}

bool SamplePlayer::isOpen(const EpisodeStateIdentifier& identifier) const {
  const auto episode = library_->episode(identifier);
  return episode && library_->catalogue()->isOpen(episode->orrinId.stringValue);
}

// Leaves out what the listener can't hear without paying, so the queue passes over locked episodes
// and doesn't stop to offer them.
std::vector<std::string> SamplePlayer::openEpisodesAfter(const std::string& uuid, const EpisodeListType& in) const {
  auto episodes = library_->catalogue()->episodesAfter(uuid, in);
  std::erase_if(episodes, [this](const auto& episode) { return !isOpen(episode); });
  return episodes;
}

bool SamplePlayer::play(const EpisodeStateIdentifier& identifier, std::optional<EpisodeListType> list,
                        std::optional<double> position) {
  const auto episode = library_->episode(identifier);
  // Documents come before the other checks: they open outside the player, even when locked, and
  // neither the item nor the queue changes.
  if (const auto document = library_->document(identifier)) {
    UIApplication::shared()->open(*document);
    return false;
  }
  if (!episode) return false;
  if (!isOpen(identifier)) {
    // Captures copies, since it may run long after this call has returned. It goes through play()
    // again, so the episode is checked once more and, if it is still locked, offered again.
    const auto play = [=](SamplePlayer& self) { self.play(identifier, list, position); };
    if (offerSubscription_) offerSubscription_(*episode, weakly(this, play));
    return false;
  }
  if (!list) list = {.kind = EpisodeListType::Kind::showEpisodes, .podcastUuid = episode->showUuid};
  const auto next = openEpisodesAfter(episode->uuid, *list);
  // Replaces the whole queue, including what playNext() had put there.
  queue_.assign(next.begin(), next.end());
  start(identifier, position);
  return true;
}

void SamplePlayer::play(const std::string& libraryEpisodeUuid, std::optional<EpisodeListSettings> settings, Any, bool,
                        int, std::optional<OrrinId>, std::optional<int>) {
  play(libraryEpisodeUuid, settings ? std::optional(settings->listType) : std::nullopt);
}

bool SamplePlayer::canPlayNext(const SampleEpisode& episode) const {
  const auto item = item_->value();
  return item && item->episode.uuid != episode.uuid && isOpen(episode.uuid) && !library_->document(episode.uuid);
}
void SamplePlayer::playNext(const std::string& uuid) {
  // Goes to the front, so the last one added plays first: after A and then B, the order is B, A.
  queue_.push_front(uuid);
  make<HUDViewController>(HUDType::playNext())->present();
}

void SamplePlayer::playOffer(Ref<EpisodeOffer> offer, Any from) { playOffer(std::move(offer), std::nullopt, from); }

void SamplePlayer::playOffer(Ref<EpisodeOffer> offer, std::optional<std::vector<OrrinId>> queueEpisodeIds, Any) {
  // Only an episode that really started gets the given queue. Had it been a document or locked,
  // the queue would still belong to what plays now. Without a list, the one that play() built from
  // the show stays.
  if (!play(offer->orrinId()) || !queueEpisodeIds) return;
  queue_.assign(queueEpisodeIds->begin(), queueEpisodeIds->end());
  std::erase_if(queue_, [this](const auto& episode) { return !isOpen(episode); });
}

void SamplePlayer::playEpisode(const OrrinId& episodeId, Any) { play(episodeId); }

void SamplePlayer::playShow(const OrrinId& showId, Any) {
  if (const auto episode = library_->episodeToPlay(showId.stringValue)) play(episode->uuid);
}

void SamplePlayer::seekAndPlay(const OrrinId& episodeId, double timestamp, Any) {
  const auto playing = item_->value();
  // Within the current episode this is only a seek. Going through play() would build the queue
  // again from the show and lose the list being heard.
  if (playing && playing->episode.orrinId == episodeId) return start(episodeId, timestamp);
  play(episodeId, {}, timestamp);
}

void SamplePlayer::playStation(const std::string& uuid, std::optional<std::string> episodeUuid, Any) {
  const EpisodeListType station{.kind = EpisodeListType::Kind::stationShow, .stationUuid = uuid};
  const auto episodes = openEpisodesAfter("", station);  // from its beginning
  // A given episode is played even if the station doesn't list it as open; otherwise the first
  // open one is. With neither, what plays goes on.
  if (episodeUuid || !episodes.empty()) play(episodeUuid ? *episodeUuid : episodes.front(), station);
}

void SamplePlayer::presentNowPlaying(bool animated) {
  if (presentNowPlaying_ && item_->value()) presentNowPlaying_(animated);
}

void SamplePlayer::prepareForTabChange(bool animated, Block completion) {
  if (prepareForTabChange_) return prepareForTabChange_(animated, std::move(completion));
  // Without a handler the completion runs at once, so the change of tab isn't held up. With one,
  // the handler has to run it.
  completion();
}

void SamplePlayer::showLibraryPodcast(const std::string& uuid, Ref<UIViewController> presenter, int, bool) {
  const auto show = make<FlowAction>(FlowPage::podcast);
  show->setPageUrl(URL::parse(uuid));
  const std::vector<Ref<Action>> inLibrary = {show};
  runAction(make<TabChangeAction>(NavigationTab(NavigationTab::Kind::library), inLibrary), presenter,
            *presenter->view());
}

Ref<UIViewController> SamplePlayer::episodeDetails(Ref<BaseObjectGraph> graph, const std::string& uuid,
                                                   std::optional<std::string> stationUuid) {
  using CorvinaStoreUI::FlowDestination, CorvinaStoreUI::RootFlowController;
  const auto page = URL::parse(MCRConstants::PodcastStoreUrl + "episode/" + percentEncoded(uuid, "-_"));
  const auto flow = RootFlowController::shared();
  // Without a root flow or a valid address there is no store page to build, so the base class
  // provides the details.
  if (!page || !flow) return RecordingEpisodeController::episodeDetails(graph, uuid, stationUuid);
  return flow->viewControllerFor(FlowDestination{FlowDestination::Page{nullptr, page}}, {});
}

// Menus.

void SamplePlayer::presentEpisodeOfferActions(Ref<UIViewController>, Ref<UIView> sourceView, Ref<EpisodeOffer> offer) {
  openMenu(episodeElements(offer->orrinId(), strong(this), sourceView), sourceView);
}
void SamplePlayer::presentShowOfferActions(Ref<UIViewController>, Ref<UIView> sourceView, Ref<ShowOffer> offer) {
  openMenu(showElements(offer->orrinId().stringValue, strong(this), sourceView), sourceView);
}
void SamplePlayer::presentLibraryEpisodeActions(Ref<UIViewController>, Ref<UIView> sourceView, const std::string& uuid,
                                                std::optional<std::string>) {
  openMenu(episodeElements(uuid, strong(this), sourceView), sourceView);
}
void SamplePlayer::presentLibraryShowActions(Ref<UIViewController>, Ref<UIView> sourceView, const std::string& uuid,
                                             std::optional<EpisodeListType>) {
  openMenu(showElements(uuid, strong(this), sourceView), sourceView);
}

Ref<Action> SamplePlayer::stationsAction() { return menuOfStations(library_); }
Ref<Action> SamplePlayer::stationAction(Ref<StationDetail> station) {
  JSONContext context;
  // The menu is described as JSON and read back as an action. The station needs a title, and
  // value() requires the reading to succeed.
  return fromJSON<MenuAction>(menuOfStation({{"uuid", station->uuid()}, {"title", *station->title()}}), context)
      .value();
}

bool SamplePlayer::hasMenu(Model model) { return itemOfMenu(model) != nullptr; }

std::vector<Ref<UIMenuElement>> SamplePlayer::menuElements(Model model, const PresentationSource& source,
                                                           const InteractionContext&) {
  const auto item = itemOfMenu(model);
  // The Host:: is needed, as the method of the same name hides the free function here.
  return item ? Host::menuElements(item, strong(this), source.view()) : std::vector<Ref<UIMenuElement>>();
}

static bool isHero(InteractionContext::View view) {
  using View = InteractionContext::View;
  return view == View::episodeHero || view == View::hearkenHero || view == View::showHero;
}

// Picks one of three menus: the extra actions alone for a highlight, a common menu for several
// selected episodes, or the menu of the item itself with the extra actions at its end. Null means
// that no menu opens.
Ref<UIContextMenuConfiguration> SamplePlayer::contextMenuConfiguration(Model model, std::vector<Model> selectedModels,
                                                                       const PresentationSource& source,
                                                                       const InteractionContext& context, bool,
                                                                       std::vector<Ref<UIAction>> extraActions) {
  if (as<HighlightItem>(model) && !extraActions.empty())
    return make<UIContextMenuConfiguration>("", nullptr, [extraActions](auto&) {
      return make<UIMenu>("", MenuElements(extraActions.begin(), extraActions.end()));
    });
  const auto item = itemOfMenu(model);
  if (!item) return nullptr;
  std::vector<EpisodeStateIdentifier> episodes;
  for (const auto& selected : selectedModels)
    if (const auto episode = as<LegacyEpisodeLockup>(selected))
      if (const auto identifier = episodeStateIdentifier(*episode)) episodes.push_back(*identifier);
  // Only a selection of two or more episodes gets the common menu. With one, the menu belongs to
  // the item that was pressed, even if another is selected.
  if (episodes.size() > 1)
    return make<UIContextMenuConfiguration>(
        "", nullptr, [elements = episodesElements(episodes, library_)](auto&) { return make<UIMenu>("", elements); });
  auto elements = menuElements(model, source, context);
  elements.insert(elements.end(), extraActions.begin(), extraActions.end());
  // An item without entries still gets its configuration if it can be clicked, because the preview
  // can then open it.
  if (elements.empty() && !item->clickAction()) return nullptr;
  return make<SampleMenu>(item, std::move(elements), source, !isHero(context.view));
}

void SamplePlayer::commitPreview(Ref<UIContextMenuConfiguration> configuration,
                                 Ref<UIContextMenuInteractionCommitAnimating> animator) {
  // The common menu and the one for highlights are plain configurations and have no item to open.
  // The closure keeps the menu alive until the animation has ended.
  if (const auto menu = as<SampleMenu>(configuration)) animator->addCompletion([menu] { menu->openItem(); });
}

std::optional<UISwipeActionsConfiguration> SamplePlayer::swipeActions(Ref<ModernShelfItem> item,
                                                                      const PresentationSource&,
                                                                      const InteractionContext&, bool leading) {
  const auto episode = as<LegacyEpisodeLockup>(item);
  return episode ? swipeActionsOf(*episode, library_, leading) : std::nullopt;
}

}
