// Plays in silence: the clock moves the state of the episode on, and at its end the next one of the list follows.
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "AppFamily/Names.h"
#include "Host/SampleLibrary.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"

namespace Host {

struct PlayingItem {
  EpisodeStateIdentifier episode{};
  std::string title{};
  double position = 0, duration = 0;
  bool isPaused = false;
  bool isInItsLastSecond() const { return position + 1 >= duration; }
  bool operator==(const PlayingItem&) const = default;
};

class SamplePlayer : public RecordingEpisodeController {
 public:
  void init(Ref<SampleLibrary> library);
  const Combine::Subject<std::optional<PlayingItem>>& item() const { return item_; }  // none before the first
  void setNowPlayingPresenter(std::function<void(bool animated)> present) { presentNowPlaying_ = std::move(present); }
  void setNowPlayingCloser(std::function<void(bool animated, Block completion)> close) { close_ = std::move(close); }
  const Ref<SampleLibrary>& library() const { return library_; }
  void skip(double seconds);
  void togglePlaying();
  void playAlone(const EpisodeStateIdentifier& episode);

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
  Ref<UIViewController> episodeDetails(Ref<BaseObjectGraph> graph, const std::string& uuid,
                                       std::optional<std::string> stationUuid) override;  // its page in the store

  bool hasMenu(Model model) override;
  std::vector<Ref<UIMenuElement>> menuElements(Model model, const PresentationSource& source,
                                               const InteractionContext& context) override;
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(Model model, std::vector<Model> selectedModels,
                                                           const PresentationSource& source,
                                                           const InteractionContext& context, bool fromHero,
                                                           std::vector<Ref<UIAction>> extraActions) override;
  void commitPreview(Ref<UIContextMenuConfiguration> configuration,
                     Ref<UIContextMenuInteractionCommitAnimating> animator) override;

 private:
  void start(const EpisodeStateIdentifier& episode, double duration = 0, std::optional<double> position = {});
  void update(const std::function<void(PlayingItem& item)>& change);
  void announce(const PlayingItem& item);
  void leave(const PlayingItem& item);
  void tick();

  Ref<SampleLibrary> library_;
  Combine::Subject<std::optional<PlayingItem>> item_;
  std::deque<EpisodeStateIdentifier> queue_;
  Ref<Task> clock_;
  std::function<void(bool animated)> presentNowPlaying_;
  std::function<void(bool animated, Block completion)> close_;
};

}
