// Plays by a clock, which moves the position of the episode on; at its end the next one of the list follows. What is
// heard meanwhile is the matter of EpisodeSound.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Host/Names.h"
#include "Host/SampleLibrary.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"

namespace Host {

// A snapshot of what plays. It is copied, changed and sent as a whole, so a subscriber may keep
// one without seeing it change. Times are in seconds.
struct PlayingItem {
  SampleEpisode episode{};
  double position = 0;
  bool isPaused = false;
  // True as soon as another tick would reach the end: with a duration of 100, it holds at 99 but
  // not at 98.5. The player goes on to the next episode from here, and a stored position in this
  // range means heard to the end.
  bool isInItsLastSecond() const { return position + 1 >= episode.duration; }
  bool operator==(const PlayingItem&) const = default;
};

// Keeps one current item, the queue behind it and the clock that drives both. The callbacks set
// from outside are optional, and the player does without those that are missing.
class SamplePlayer : public RecordingEpisodeController {
 public:
  void init(Ref<SampleLibrary> library);
  // A new subscriber gets the current value at once, then one for each tick, seek or pause. It
  // becomes empty again when the queue has run out.
  const Combine::Subject<std::optional<PlayingItem>>& item() const { return item_; }  // none before the first
  void setNowPlayingPresenter(std::function<void(bool animated)> present) { presentNowPlaying_ = std::move(present); }
  // For an episode that only subscribers can hear. It plays once the subscription is bought.
  using SubscriptionOffer = std::function<void(const SampleEpisode&, Block play)>;
  // Without an offer, play() on a locked episode just returns false. The Block may be kept and run
  // later; it does nothing once the player is gone.
  void setSubscriptionOffer(SubscriptionOffer offer) { offerSubscription_ = std::move(offer); }
  using TabChangePreparation = std::function<void(bool animated, Block completion)>;
  // The handler takes over the completion and must run it, or the change of tab doesn't go on.
  void setTabChangePreparation(TabChangePreparation prepare) { prepareForTabChange_ = std::move(prepare); }
  const Ref<SampleLibrary>& library() const { return library_; }
  // Then comes what follows in the list; without one, in the show. False: it only opens or is offered, and what plays
  // goes on.
  bool play(const EpisodeStateIdentifier& episode, std::optional<EpisodeListType> list = {},
            std::optional<double> position = {});  // none: where it stopped
  // To be asked before playNext(), which puts in whatever it is given. False when nothing plays,
  // for the current episode itself, for locked ones and for documents.
  bool canPlayNext(const SampleEpisode& episode) const;  // after what plays now
  void playNext(const std::string& uuid);
  void skip(double seconds);
  void togglePlaying();

  void resume() override;
  void pause() override;
  void play(const std::string& libraryEpisodeUuid, std::optional<EpisodeListSettings> settings, Any from,
            bool isSmartPlayButton, int flag, std::optional<OrrinId> orrinId, std::optional<int> widgetCode) override;
  void playOffer(Ref<EpisodeOffer> offer, Any from) override;
  void playOffer(Ref<EpisodeOffer> offer, std::optional<std::vector<OrrinId>> queueEpisodeIds, Any from) override;
  void playEpisode(const OrrinId& episodeId, Any from) override;
  void playShow(const OrrinId& showId, Any from) override;
  void seekAndPlay(const OrrinId& episodeId, double timestamp, Any from) override;
  void playStation(const std::string& uuid, std::optional<std::string> episodeUuid, Any from) override;
  void presentNowPlaying(bool animated) override;
  void prepareForTabChange(bool animated, Block completion) override;
  void showLibraryPodcast(const std::string& uuid, Ref<UIViewController> presenter, int option, bool flag) override;
  Ref<UIViewController> episodeDetails(Ref<BaseObjectGraph> graph, const std::string& uuid,
                                       std::optional<std::string> stationUuid) override;  // its page in the store

  // Menus, which SampleMenu makes.
  void presentEpisodeOfferActions(Ref<UIViewController> from, Ref<UIView> sourceView, Ref<EpisodeOffer> offer) override;
  void presentShowOfferActions(Ref<UIViewController> from, Ref<UIView> sourceView, Ref<ShowOffer> offer) override;
  void presentLibraryEpisodeActions(Ref<UIViewController> from, Ref<UIView> sourceView, const std::string& uuid,
                                    std::optional<std::string> stationUuid) override;
  void presentLibraryShowActions(Ref<UIViewController> from, Ref<UIView> sourceView, const std::string& uuid,
                                 std::optional<EpisodeListType> listType) override;
  Ref<Action> stationsAction() override;
  Ref<Action> stationAction(Ref<StationDetail> station) override;
  bool hasMenu(Model model) override;
  std::vector<Ref<UIMenuElement>> menuElements(Model model, const PresentationSource& source,
                                               const InteractionContext& context) override;
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(Model model, std::vector<Model> selectedModels,
                                                           const PresentationSource& source,
                                                           const InteractionContext& context, bool fromHero,
                                                           std::vector<Ref<UIAction>> extraActions) override;
  void commitPreview(Ref<UIContextMenuConfiguration> configuration,
                     Ref<UIContextMenuInteractionCommitAnimating> animator) override;
  std::optional<UISwipeActionsConfiguration> swipeActions(Ref<ModernShelfItem> item, const PresentationSource& source,
                                                          const InteractionContext& context, bool leading) override;

 private:
  bool isOpen(const EpisodeStateIdentifier& episode) const;
  std::vector<std::string> openEpisodesAfter(const std::string& uuid, const EpisodeListType& in) const;
  // Checks neither for documents nor for a subscription and leaves the queue alone; that is the
  // part of play(). Without a position, it goes on from the one in the library.
  void start(const EpisodeStateIdentifier& episode, std::optional<double> position = {});
  void update(const std::function<void(PlayingItem& item)>& change);
  void announce(const PlayingItem& item);
  // Called when another episode takes over or the queue ends, before the new value is sent, so the
  // library is up to date by then.
  void leave(const PlayingItem& item);
  void tick();

  Ref<SampleLibrary> library_;
  // Holds the current item as well as its subscribers, so there is no second copy to keep in step.
  Combine::Subject<std::optional<PlayingItem>> item_;
  // What follows the current item, which isn't in it itself. The front is next. A play() that
  // starts an episode replaces it, and tick() takes from it.
  std::deque<EpisodeStateIdentifier> queue_;
  // Exists from the first start() until the queue runs out, through pauses as well. It is replaced
  // at each start, so no two clocks move the same item.
  Ref<Task> clock_;
  std::function<void(bool animated)> presentNowPlaying_;
  SubscriptionOffer offerSubscription_;
  TabChangePreparation prepareForTabChange_;
};

}
