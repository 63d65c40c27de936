// A library in memory: followed shows, stations, and how far each episode has been heard, downloaded or saved. It
// writes its lists into the catalogue, where the pages read them.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

class Task;

namespace MercatorKit {
class FileStoreDataProvider;
}

namespace Host {

using namespace MercatorKit;

struct SampleEpisode {
  std::string uuid{}, showUuid{}, title{};
  OrrinId orrinId{};
  double duration = 0, position = 0;
};

class SampleLibrary : public RecordingLibrary {
 public:
  void init(Ref<FileStoreDataProvider> catalogue, const JSON& contents);
  const SampleEpisode* episode(const EpisodeStateIdentifier& identifier) const;  // null: not in the library
  std::vector<SampleEpisode> episodesOf(const std::string& showUuid) const;  // the newest first
  std::vector<SampleEpisode> episodesOfStation(const std::string& stationUuid) const;
  void setPlayState(const EpisodeStateIdentifier& episode, const EpisodePlayState& state);  // under both its names

  Ref<ImageStore> imageStore() override { return images_; }
  Ref<PodcastDetail> showDetail(const URL& url) override;
  Ref<PodcastDetail> showDetail(const std::string& uuid) override;
  Ref<ChannelDetail> channelDetail(const URL& url) override;
  Later<Subject<std::optional<ShowLinkInfo>>> showLinkInfo(const std::string& episodeUuid) override;
  Later<bool> subscribe(std::optional<URL> feedUrl, std::optional<OrrinId> orrinId, std::optional<std::string> location,
                        bool isExplicit, bool displaySuccessHUD) override;
  Later<bool> follow(const std::string& uuid, bool displaySuccessHUD) override;
  Later<bool> unfollow(const std::string& uuid) override;
  void download(const std::string& episode, bool userInitiated) override;
  void cancelDownload(const EpisodeStateIdentifier& episode) override;
  void cancelAllDownloads(bool userInitiated) override;
  void resumeOrPauseDownload(const std::string& uuid) override;
  Ref<StationDetail> createStation(const std::string& title) override;
  void deleteStation(const std::string& uuid) override;
  void reorderStations(const std::vector<std::string>& uuids) override;
  void setBookmarked(const EpisodeStateIdentifier& episode, bool bookmarked) override;
  void purchaseItem(std::string buyParams, std::optional<std::string> presentingSceneIdentifier,
                    std::function<void(Ref<Error>)> completion) override;

 private:
  struct Show {
    std::string uuid{}, title{}, storeUrl{};
    OrrinId orrinId{};
    bool isFollowed = true;
  };
  Show* showNamed(const std::string& uuid);  // or its store number; null: unknown
  void setFollowed(Show& show, bool isFollowed);
  void writeShowLists();
  template <class State>
  void set(const Ref<EpisodeStateController<State>>& states, const EpisodeStateIdentifier& of, const State& state);
  std::string key(const EpisodeStateIdentifier& episode) const;

  Ref<FileStoreDataProvider> catalogue_;
  Ref<ImageStore> images_;
  std::vector<Show> shows_;
  std::map<std::string, Ref<ChannelDetail>> channels_;  // by address
  std::vector<SampleEpisode> episodes_;
  std::unordered_map<std::string, std::size_t> episodePlaces_;  // by uuid and by store number
  std::map<std::string, std::vector<std::string>> stationShows_;
  std::map<std::string, Ref<Task>> downloads_;
  std::map<std::string, JSON> showLists_;  // as the catalogue brought them
};

}
