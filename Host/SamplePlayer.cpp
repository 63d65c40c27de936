#include "Host/SamplePlayer.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "Host/SampleMenu.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Task.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace Host {

void SamplePlayer::init(Ref<SampleLibrary> library) {
  RecordingEpisodeController::init(library->episodePlayStateController());
  library_ = std::move(library);
  item_ = make<Combine::CurrentValueSubject<std::optional<PlayingItem>>>(std::nullopt);
}

void SamplePlayer::announce(const PlayingItem& item) {
  library_->setPlayState(
      item.episode,
      {EpisodePlayState::Current{.position = item.position, .duration = item.duration, .isPaused = item.isPaused}});
  item_->send(item);
}

void SamplePlayer::update(const std::function<void(PlayingItem& item)>& change) {
  auto item = item_->value();
  if (!item) return;
  change(*item);
  announce(*item);
}

void SamplePlayer::leave(const PlayingItem& item) {
  if (item.isInItsLastSecond()) return library_->setPlayState(item.episode, {EpisodePlayState::Played{}});
  library_->setPlayState(item.episode, {EpisodePlayState::Started{item.position, item.duration}});
}

void SamplePlayer::start(const EpisodeStateIdentifier& episode, double duration, std::optional<double> position) {
  constexpr double usualDuration = 1800;
  const auto old = item_->value();
  if (old && old->episode != episode) leave(*old);
  const auto* known = library_->episode(episode);
  PlayingItem item{.episode = episode, .title = known ? known->title : "", .duration = duration};
  if (known) item.duration = known->duration;
  if (!(item.duration > 0)) item.duration = usualDuration;
  const auto before = library_->episodePlayStateController()->stateMachine(episode)->currentState();
  if (const auto* started = std::get_if<EpisodePlayState::Started>(&before.value)) item.position = started->position;
  if (position) item.position = std::clamp(*position, 0., item.duration);
  announce(item);
  clock_ = Task::repeat([this, isFirst = true]() mutable -> TimeInterval {  // the task goes with the player
    if (!std::exchange(isFirst, false)) tick();
    return 1;
  });
}

void SamplePlayer::tick() {
  const auto item = item_->value();
  if (!item || item->isPaused) return;
  if (!item->isInItsLastSecond()) return update([](PlayingItem& playing) { playing.position += 1; });
  if (queue_.empty()) {
    leave(*item);
    const auto finished = std::exchange(clock_, nullptr);
    finished->cancel();
    return item_->send(std::nullopt);
  }
  const auto next = queue_.front();
  queue_.pop_front();
  DispatchQueue::main().async(weakly(this, [next](SamplePlayer& self) { self.start(next); }));
}

void SamplePlayer::skip(double seconds) {
  update([&](PlayingItem& item) { item.position = std::clamp(item.position + seconds, 0., item.duration); });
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

void SamplePlayer::playAlone(const EpisodeStateIdentifier& episode) {
  queue_.clear();
  start(episode);
}

void SamplePlayer::play(const std::string& libraryEpisodeUuid, std::optional<EpisodeListSettings>, Any, bool, int,
                        std::optional<OrrinId>, std::optional<int>) {
  playAlone(libraryEpisodeUuid);
}

void SamplePlayer::playOffer(Ref<EpisodeOffer> offer, Any from) { playOffer(std::move(offer), std::nullopt, from); }

void SamplePlayer::playOffer(Ref<EpisodeOffer> offer, std::optional<std::vector<OrrinId>> queueEpisodeIds, Any) {
  queue_.clear();
  if (queueEpisodeIds) std::ranges::copy(*queueEpisodeIds, std::back_inserter(queue_));
  start(offer->orrinId(), offer->duration().value_or(0));
}

void SamplePlayer::playEpisode(const OrrinId& episodeId, Any) { playAlone(episodeId); }

void SamplePlayer::playShow(const OrrinId& showId, Any) {
  const auto show = library_->showDetail(showId.stringValue);
  const auto episodes = show ? library_->episodesOf(show->uuid()) : std::vector<SampleEpisode>();
  if (!episodes.empty()) playAlone(episodes.front().uuid);
}

void SamplePlayer::seekAndPlay(const OrrinId& episodeId, double timestamp, Any) { start(episodeId, 0, timestamp); }

void SamplePlayer::playStation(const std::string& uuid, std::optional<std::string> episodeUuid, Any) {
  queue_.clear();
  for (const auto& each : library_->episodesOfStation(uuid))
    if (each.uuid != episodeUuid) queue_.emplace_back(each.uuid);
  if (!episodeUuid && queue_.empty()) return;
  EpisodeStateIdentifier first = episodeUuid ? EpisodeStateIdentifier(*episodeUuid) : queue_.front();
  if (!episodeUuid) queue_.pop_front();
  start(first);
}

void SamplePlayer::presentNowPlaying(bool animated) {
  if (presentNowPlaying_ && item_->value()) presentNowPlaying_(animated);
}

void SamplePlayer::prepareForTabChange(bool animated, Block completion) {
  if (close_) return close_(animated, std::move(completion));
  completion();
}

Ref<UIViewController> SamplePlayer::episodeDetails(Ref<BaseObjectGraph> graph, const std::string& uuid,
                                                   std::optional<std::string> stationUuid) {
  using CorvinaStoreUI::FlowDestination, CorvinaStoreUI::RootFlowController;
  const auto page = URL::parse(MCRConstants::PodcastStoreUrl + "episode/" + percentEncoded(uuid, "-_"));
  const auto flow = RootFlowController::shared();
  if (!page || !flow) return RecordingEpisodeController::episodeDetails(graph, uuid, stationUuid);
  return flow->viewControllerFor(FlowDestination{FlowDestination::Page{nullptr, page}}, {});
}

// Menus.

bool SamplePlayer::hasMenu(Model model) { return as<LegacyLockup>(model) != nullptr; }

std::vector<Ref<UIMenuElement>> SamplePlayer::menuElements(Model model, const PresentationSource&,
                                                           const InteractionContext&) {
  const auto item = as<LegacyLockup>(model);
  return item ? Host::menuElements(item, strong(this)) : std::vector<Ref<UIMenuElement>>();
}

Ref<UIContextMenuConfiguration> SamplePlayer::contextMenuConfiguration(Model model, std::vector<Model>,
                                                                       const PresentationSource& source,
                                                                       const InteractionContext& context, bool,
                                                                       std::vector<Ref<UIAction>> extraActions) {
  const auto item = as<LegacyLockup>(model);
  if (!item) return nullptr;
  auto elements = menuElements(model, source, context);
  elements.insert(elements.end(), extraActions.begin(), extraActions.end());
  if (elements.empty() && !item->clickAction()) return nullptr;
  return make<SampleMenu>(item, std::move(elements), source);
}

void SamplePlayer::commitPreview(Ref<UIContextMenuConfiguration> configuration,
                                 Ref<UIContextMenuInteractionCommitAnimating> animator) {
  if (const auto menu = as<SampleMenu>(configuration)) animator->addCompletion([menu] { menu->openItem(); });
}

}
