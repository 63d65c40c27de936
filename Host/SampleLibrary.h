// The listener's library, kept in a database: what is followed, saved and downloaded, how far each episode has been
// heard, and the stations.
#pragma once

#include <cmath>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "Host/Database.h"
#include "Host/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {
class Task;
}

namespace Host {

class SampleCatalogue;

struct SampleEpisode {
  std::string uuid{}, showUuid{}, title{};
  OrrinId orrinId{};
  double duration = 0;  // endless while nobody knows it
  double position = 0;
  bool isSaved = false, isDownloaded = false;
  double knownDuration() const { return std::isfinite(duration) ? duration : 0; }
};

class SampleLibrary : public RecordingLibrary {
 public:
  void init(Ref<Database> database, Ref<SampleCatalogue> catalogue);
  const Ref<SampleCatalogue>& catalogue() const { return catalogue_; }
  std::optional<SampleEpisode> episode(const EpisodeStateIdentifier& identifier) const;  // of any show
  std::optional<SampleEpisode> episodeToPlay(const std::string& ofShow) const;
  std::optional<URL> document(const EpisodeStateIdentifier& of) const;  // on the show's website; none: it is heard
  OrrinId orrinIdOfShow(const std::string& uuid) const;  // empty for an unknown one
  void setPlayState(const SampleEpisode& episode, const EpisodePlayState& state);  // while it is in the player
  void setPosition(const SampleEpisode& episode, double position);  // kept at once; lists show it when playing ends
  void didStopPlaying(const SampleEpisode& episode);

  struct StationShow {
    std::string uuid{}, title{};
    bool isInStation = false;
  };
  std::vector<StationShow> showsFor(const std::string& station) const;  // all that are followed
  void setInStation(bool isInStation, const std::string& show, const std::string& station);
  bool downloadsNewEpisodes(const std::string& ofShow) const;  // as its following button says
  void setDownloadsNewEpisodes(bool downloads, const std::string& ofShow);
  bool isOn(const std::string& setting) const;
  void setOn(bool isOn, const std::string& setting);

  Ref<ImageStore> imageStore() override;  // the covers
  Ref<ShowStateController> showStateController() override { return showStates_; }
  Ref<EpisodeStateController<EpisodePlayState>> episodePlayStateController() override { return playStates_; }
  Ref<EpisodeStateController<EpisodeDownloadState>> episodeDownloadStateController() override {
    return downloadStates_;
  }
  Ref<EpisodeStateController<EpisodeBookmarkState>> episodeBookmarkStateController() override {
    return bookmarkStates_;
  }
  Ref<PodcastDetail> showDetail(const URL& url) override;  // only of a show that is followed
  Ref<PodcastDetail> showDetail(const std::string& uuid) override;
  Ref<ChannelDetail> channelDetail(const URL& url) override;
  Later<Subject<std::optional<ShowLinkInfo>>> showLinkInfo(const std::string& episodeUuid) override;
  Later<bool> subscribe(std::optional<URL> feedUrl, std::optional<OrrinId> orrinId, std::optional<std::string> location,
                        bool isExplicit, bool displaySuccessHUD) override;
  Later<bool> follow(const std::string& uuid, bool displaySuccessHUD) override;
  Later<bool> unfollow(const std::string& uuid) override;
  void download(const std::string& episode, bool userInitiated) override;
  void cancelDownload(const EpisodeStateIdentifier& episode) override;
  void removeDownload(const EpisodeStateIdentifier& episode) override;
  void cancelAllDownloads(bool userInitiated) override;
  void resumeOrPauseDownload(const std::string& uuid) override;
  Ref<StationDetail> createStation(const std::string& title) override;
  void deleteStation(const std::string& uuid) override;
  void reorderStations(const std::vector<std::string>& uuids) override;
  void setBookmarked(const EpisodeStateIdentifier& episode, bool bookmarked) override;
  void purchaseItem(std::string buyParams, std::optional<std::string> presentingSceneIdentifier,
                    std::function<void(Ref<Error>)> completion) override;
  void authenticateThirdPartySubscription(URL authorizationURL, std::string oAuthOrrinId,
                                          std::function<void(bool, Ref<Error>)> completion) override;

 private:
  void makeStates();
  void followOtherWindows();
  void announceStations();
  void updateScores() const;
  Later<bool> setFollowed(bool isFollowed, const std::string& show, bool displaySuccessHUD);
  void setDownloaded(bool isDownloaded, const SampleEpisode& episode);
  void own(const std::string& product, const std::function<void(Ref<Error>)>& completion);

  Ref<Database> database_;
  Ref<SampleCatalogue> catalogue_;
  Ref<ShowStateController> showStates_;
  Ref<EpisodeStateController<EpisodePlayState>> playStates_;
  Ref<EpisodeStateController<EpisodeDownloadState>> downloadStates_;
  Ref<EpisodeStateController<EpisodeBookmarkState>> bookmarkStates_;
  struct Download {
    EpisodeDownloadState state{};
    Ref<Task> task{};
  };
  std::map<std::string, Download> downloads_;  // those under way, by episode
  struct {
    std::string episode{};
    EpisodePlayState state{};
  } playing_;  // what is in the player
  Combine::AnyCancellable highlightSubscription_, activationSubscription_;
  std::vector<JSON> version_;  // of the database; changes of our own leave it as it is
};

}
