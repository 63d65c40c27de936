// Drives the main button of a page's header: it plays, pauses or resumes the episode that fits, and says which.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "CorvinaStoreUI/Playback/SmartPlayEpisode.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIButton;

namespace CorvinaUI {
struct Glyph;
}
namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class ShowHeader;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class SmartPlayButtonController : public Object, public PlaybackStatusViewProtocol {
 public:
  void init(Weak<UIButton> button, SmartPlayContext context, SmartPlayPlatformContext platform,
            const Ref<BaseObjectGraph>& objectGraph);
  void apply(const EpisodeHeader& model);
  void apply(const ShowHeader& model);
  void configure(std::optional<SmartPlayEpisode> episode, const Ref<Action>& action);  // title and icon are new then
  std::string buttonTitle(const EpisodePlayState& playState);  // may ask the store for a free trial, and tell later

  void playStateDidChange(const EpisodePlayState& state) override;

 private:
  Ref<Action> libraryAction() const;
  void updateButton(const Ref<Action>& action);
  void observePlayState(const Ref<Action>& action);
  void showPlayState();
  std::string notStartedTitle();
  std::string episodePageTitle();
  std::string episodicShowTitle() const;
  std::string serialShowTitle() const;
  std::string trailerTitle() const;
  std::string titleOr(const char* key) const;  // the action's own comes first
  void fetchChannelSubscriptionOffers();
  bool isOnCarDisplay() const { return platformContext_ == SmartPlayPlatformContext::carDisplay; }

  Weak<UIButton> button_{};
  SmartPlayContext context_ = SmartPlayContext::episodePage;
  SmartPlayPlatformContext platformContext_ = SmartPlayPlatformContext::iOS;
  Ref<EpisodeStateController<EpisodePlayState>> playStates_{};
  Ref<StoreDataProvider> storeDataProvider_{};

  // Of the episode at hand.
  std::optional<SmartPlayEpisode> episode_{};
  bool isInLibrary_ = false;  // else the header's own action plays it
  std::optional<std::string> initialTitle_{};
  Ref<PlaybackStatusPresenter> playbackStatusPresenter_{};
  std::optional<EpisodePlayState> currentPlayState_{};
  bool channelHasFreeTrialOffer_ = false;
  Ref<Object> offersRequest_{};  // once for each episode
};

}

}
