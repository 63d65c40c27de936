#include "Host/SampleLibrary.h"

#include <algorithm>
#include <utility>

#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/ShowLinkInfo.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Host/CatalogueImages.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Task.h"

namespace Host {
namespace {

std::string text(const JSON& object, const char* key) { return stringAt(object, key).value_or(""); }
bool flag(const JSON& object, const char* key) { return object[key].boolean(); }
std::string name(const EpisodeStateIdentifier& identifier) {
  return match<std::string>(
      identifier, [](const OrrinId& id) { return id.stringValue; }, [](const std::string& uuid) { return uuid; });
}
template <class T> Later<T> answered(T value) {
  const auto answer = make<Promise<T>>();
  answer->resolve(std::move(value));
  return answer;
}
Ref<StationDetail> station(const std::string& uuid, const std::string& title, int episodeCount) {
  const auto detail = make<StationDetail>();
  detail->setUuid(uuid);
  detail->setTitle(title);
  detail->setEpisodeCount(episodeCount);
  return detail;
}
const std::vector<std::string> showListNames = {"shows", "recentlyUpdated", "recentlyAdded", "library"};

}

void SampleLibrary::init(Ref<FileStoreDataProvider> catalogue, const JSON& contents) {
  RecordingLibrary::init();
  catalogue_ = std::move(catalogue);
  images_ = make<CatalogueImages>(catalogue_);
  for (const auto& each : contents["shows"]) {
    shows_.push_back({text(each, "uuid"), text(each, "title"), text(each, "storeUrl"), {text(each, "orrinId")}});
    setFollowed(shows_.back(), true);
  }
  for (const auto& each : contents["channels"]) {
    const auto detail = make<ChannelDetail>();
    detail->setUuid(text(each, "uuid"));
    detail->setTitle(text(each, "title"));
    detail->setStoreUrl(URL::parse(text(each, "storeUrl")));
    channels_[text(each, "storeUrl")] = detail;
  }
  for (const auto& each : contents["episodes"]) {
    SampleEpisode episode{text(each, "uuid"),      text(each, "podcastUuid"), text(each, "title"),
                          {text(each, "orrinId")}, each["duration"].number(), each["position"].number()};
    episodePlaces_[episode.uuid] = episodePlaces_[episode.orrinId.stringValue] = episodes_.size();
    episodes_.push_back(episode);
    using Play = EpisodePlayState;
    const auto& [position, duration] = std::pair(episode.position, episode.duration);
    setPlayState(episode.uuid, position <= 0          ? Play{Play::NotStarted{}}
                               : position >= duration ? Play{Play::Played{}}
                                                      : Play{Play::Started{position, duration}});
    const auto download = flag(each, "isDownloaded")
                              ? EpisodeDownloadState{EpisodeDownloadState::Downloaded{}}
                              : EpisodeDownloadState{EpisodeDownloadState::Downloadable{episode.uuid}};
    set(episodeDownloadStateController(), episode.uuid, download);
    set(episodeBookmarkStateController(), episode.uuid,
        flag(each, "isSaved") ? EpisodeBookmarkState::bookmarked : EpisodeBookmarkState::notBookmarked);
  }
  std::vector<Ref<StationDetail>> details;
  for (const auto& each : contents["stations"]) {
    details.push_back(station(text(each, "uuid"), text(each, "title"), int(each["episodeCount"].number())));
    for (const auto& show : each["shows"])
      if (const auto* uuid = show.string()) stationShows_[text(each, "uuid")].push_back(*uuid);
  }
  stations()->send(std::move(details));
}

std::string SampleLibrary::key(const EpisodeStateIdentifier& identifier) const {
  const auto* known = episode(identifier);
  return known ? known->uuid : name(identifier);
}

const SampleEpisode* SampleLibrary::episode(const EpisodeStateIdentifier& identifier) const {
  const auto found = episodePlaces_.find(name(identifier));
  return found == episodePlaces_.end() ? nullptr : &episodes_[found->second];
}

std::vector<SampleEpisode> SampleLibrary::episodesOf(const std::string& showUuid) const {
  std::vector<SampleEpisode> result;
  std::ranges::copy_if(episodes_, std::back_inserter(result),
                       [&](const auto& each) { return each.showUuid == showUuid; });
  return result;
}

std::vector<SampleEpisode> SampleLibrary::episodesOfStation(const std::string& stationUuid) const {
  const auto shows = stationShows_.find(stationUuid);
  std::vector<SampleEpisode> result;
  if (shows == stationShows_.end()) return result;
  std::ranges::copy_if(episodes_, std::back_inserter(result), [&](const auto& each) {
    return std::ranges::find(shows->second, each.showUuid) != shows->second.end();
  });
  return result;
}

template <class State>
void SampleLibrary::set(const Ref<EpisodeStateController<State>>& states, const EpisodeStateIdentifier& of,
                        const State& state) {
  const auto* known = episode(of);
  if (!known) return states->stateMachine(of)->transition(state);
  states->stateMachine(known->uuid)->transition(state);
  states->stateMachine(known->orrinId)->transition(state);
}

void SampleLibrary::setPlayState(const EpisodeStateIdentifier& of, const EpisodePlayState& state) {
  set(episodePlayStateController(), of, state);
}

// Shows.

SampleLibrary::Show* SampleLibrary::showNamed(const std::string& uuid) {
  const auto found = std::ranges::find_if(
      shows_, [&](const Show& each) { return each.uuid == uuid || each.orrinId.stringValue == uuid; });
  return found == shows_.end() ? nullptr : &*found;
}

void SampleLibrary::setFollowed(Show& show, bool isFollowed) {
  show.isFollowed = isFollowed;
  const ShowState state = isFollowed ? ShowState{ShowState::InLibrary{true}} : ShowState{ShowState::NotFollowed{}};
  showStateController()->stateMachine(show.uuid)->transition(state);
  showStateController()->stateMachine(show.orrinId)->transition(state);
}

static Ref<PodcastDetail> detail(const std::string& uuid, const std::string& title, const std::string& storeUrl) {
  const auto detail = make<PodcastDetail>();
  detail->setUuid(uuid);
  detail->setTitle(title);
  detail->setStoreUrl(URL::parse(storeUrl));
  return detail;
}

Ref<PodcastDetail> SampleLibrary::showDetail(const URL& url) {
  for (const auto& show : shows_)
    if (show.isFollowed && show.storeUrl == url.absoluteString()) return detail(show.uuid, show.title, show.storeUrl);
  return nullptr;
}

Ref<PodcastDetail> SampleLibrary::showDetail(const std::string& uuid) {
  const auto* show = showNamed(uuid);
  return show ? detail(show->uuid, show->title, show->storeUrl) : nullptr;
}

Ref<ChannelDetail> SampleLibrary::channelDetail(const URL& url) {
  const auto found = channels_.find(url.absoluteString());
  return found == channels_.end() ? nullptr : found->second;
}

Later<Subject<std::optional<ShowLinkInfo>>> SampleLibrary::showLinkInfo(const std::string& episodeUuid) {
  std::optional<ShowLinkInfo> info;
  const auto* known = episode(episodeUuid);
  if (auto show = known ? showDetail(known->showUuid) : nullptr)
    info = ShowLinkInfo{.kind = ShowLinkInfo::Kind::showTitle, .podcast = std::move(show)};
  return answered(Subject<std::optional<ShowLinkInfo>>(
      make<Combine::CurrentValueSubject<std::optional<ShowLinkInfo>>>(std::move(info))));
}

Later<bool> SampleLibrary::subscribe(std::optional<URL>, std::optional<OrrinId> orrinId, std::optional<std::string>,
                                     bool, bool) {
  if (!orrinId) return answered(false);
  if (showNamed(orrinId->stringValue)) return follow(orrinId->stringValue, false);
  showStateController()->stateMachine(*orrinId)->transition({ShowState::InLibrary{true}});
  return answered(true);
}

Later<bool> SampleLibrary::follow(const std::string& uuid, bool) {
  auto* show = showNamed(uuid);
  if (!show) return answered(false);
  setFollowed(*show, true);
  writeShowLists();
  return answered(true);
}

Later<bool> SampleLibrary::unfollow(const std::string& uuid) {
  auto* show = showNamed(uuid);
  if (show) {
    setFollowed(*show, false);
    writeShowLists();
  } else {
    showStateController()->stateMachine(OrrinId{uuid})->transition({ShowState::NotFollowed{}});
  }
  return answered(true);
}

// The lists as they were at first, without the shows that the listener no longer follows.
void SampleLibrary::writeShowLists() {
  for (const auto& list : showListNames) {
    const auto url = *URL::parse("library://" + list);
    const auto write = [this, list, url] {
      auto document = showLists_[list];
      for (auto& shelf : document["shelves"]) {
        if (stringAt(shelf, "identifier") != "shows") continue;
        std::vector<JSON> items;
        for (const auto& item : shelf["items"])
          if (const auto* show = showNamed(text(item, "identifier")); !show || show->isFollowed) items.push_back(item);
        shelf["items"] = JSON(std::move(items));
      }
      catalogue_->setDocument(url, document);
    };
    if (showLists_.contains(list)) {
      write();
      continue;
    }
    catalogue_->load({.url = url})
        ->then(weakly(this, [list, write](SampleLibrary& self, const Result<JSONObject>& read) {
          if (!read) return;
          self.showLists_.emplace(list, read.value());
          write();
        }));
  }
}

// Downloads.

void SampleLibrary::download(const std::string& episode, bool) {
  using State = EpisodeDownloadState;
  const auto id = key(episode);
  if (downloads_.contains(id)) return;
  const auto step = [this, id, fraction = 0.0]() mutable -> TimeInterval {  // the task goes with the library
    constexpr double part = 0.04;
    constexpr TimeInterval pause = 0.15;
    fraction += part;
    if (fraction < 1) {
      set(episodeDownloadStateController(), id, State{State::Downloading{fraction}});
      return pause;
    }
    const auto finished = downloads_[id];
    downloads_.erase(id);
    finished->cancel();
    set(episodeDownloadStateController(), id, State{State::Downloaded{}});
    return pause;
  };
  set(episodeDownloadStateController(), id, State{State::Downloading{0, true}});
  downloads_[id] = Task::repeat(step);
}

void SampleLibrary::cancelDownload(const EpisodeStateIdentifier& episode) {
  const auto id = key(episode);
  if (!downloads_.erase(id)) return;
  set(episodeDownloadStateController(), id, EpisodeDownloadState{EpisodeDownloadState::Downloadable{id}});
}

void SampleLibrary::cancelAllDownloads(bool) {
  while (!downloads_.empty()) cancelDownload(std::string(downloads_.begin()->first));
}

void SampleLibrary::resumeOrPauseDownload(const std::string& uuid) {
  if (downloads_.contains(key(uuid))) {
    cancelDownload(uuid);
  } else {
    download(uuid, true);
  }
}

void SampleLibrary::setBookmarked(const EpisodeStateIdentifier& episode, bool bookmarked) {
  set(episodeBookmarkStateController(), episode,
      bookmarked ? EpisodeBookmarkState::bookmarked : EpisodeBookmarkState::notBookmarked);
}

// Everybody can afford everything here. Only the store takes its time.
void SampleLibrary::purchaseItem(std::string buyParams, std::optional<std::string>,
                                 std::function<void(Ref<Error>)> completion) {
  constexpr TimeInterval answerTime = 1.5;
  const auto answer = [buyParams, completion = std::move(completion)](SampleLibrary& library) {
    completion(nullptr);
    for (const auto& [name, value] : URL::parse("buy:?" + buyParams)->queryItems().value_or(std::vector<QueryItem>()))
      if (name == "product" && value) library.announceEntitledProducts({*value});
  };
  DispatchQueue::main().asyncAfter(answerTime, weakly(this, answer));
}

// Stations.

Ref<StationDetail> SampleLibrary::createStation(const std::string& title) {
  auto known = stations()->value();
  auto uuid = "station-" + std::to_string(known.size() + 1);
  while (std::ranges::any_of(known, [&](const auto& each) { return each->uuid() == uuid; })) uuid += "b";
  const auto made = station(uuid, title, 0);
  known.push_back(made);
  catalogue_->setDocument(*URL::parse("library://station/" + uuid),
                          {{"id", uuid}, {"title", title}, {"shelves", JSON::array()}});
  stations()->send(std::move(known));
  return made;
}

void SampleLibrary::deleteStation(const std::string& uuid) {
  auto known = stations()->value();
  std::erase_if(known, [&](const auto& each) { return each->uuid() == uuid; });
  stations()->send(std::move(known));
}

void SampleLibrary::reorderStations(const std::vector<std::string>& uuids) {
  auto known = stations()->value();
  const auto place = [&](const Ref<StationDetail>& each) {
    return std::ranges::find(uuids, each->uuid()) - uuids.begin();
  };
  std::ranges::stable_sort(known, {}, place);
  stations()->send(std::move(known));
}

}
