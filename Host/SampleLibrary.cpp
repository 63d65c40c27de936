/*
 * Keeps the library in the database's tables and passes what changes on to whoever shows it. A
 * change usually takes one path: a row is written, the state controllers compute the state of that
 * episode or show anew, and the catalogue is told which column changed, so that it can load the
 * pages that depend on it again. The order matters, since both read the database afresh. Just two
 * things live in memory, what is in the player and the downloads under way, and they take
 * precedence over the rows. init has to come first, because the other methods use the database,
 * the catalogue and the controllers it sets.
 */
#include "Host/SampleLibrary.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/ZTDB.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/ShowLinkInfo.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/Services/MMAttributionView.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Host/SampleCatalogue.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/Task.h"
#include "Platform/UIKit/UIApplication.h"

namespace Host {
namespace {

// A column without text becomes "", so callers can't tell an empty one from a missing one.
std::string text(const JSON& row, const char* key) { return stringAt(row, key).value_or(""); }
// As JSON, so that it can stand in a conditional beside JSON(), the null that clears a column.
// Columns such as saved, followed and downloaded hold the time of the act, or null.
JSON now() { return Date::now().secondsSince1970; }
// Both kinds of identifier become plain text, which the queries compare with uuid and orrinId
// alike. Callers needn't know which one they were given.
std::string name(const EpisodeStateIdentifier& identifier) {
  return match<std::string>(
      identifier, [](const OrrinId& id) { return id.stringValue; }, [](const std::string& uuid) { return uuid; });
}
// Wraps what is known at once for interfaces that expect to wait: the promise is resolved before
// anybody gets it.
template <class T> Later<T> answered(T value) {
  const auto answer = make<Promise<T>>();
  answer->resolve(std::move(value));
  return answer;
}

// An episode is known by its uuid in the library, and by its number in the store.
template <class State> void refresh(EpisodeStateController<State>& states, const SampleEpisode& of) {
  // Something on the screen may follow the episode under either name. With one call alone, whoever
  // asked by the other name would keep the old state.
  states.refreshState(of.uuid);
  states.refreshState(of.orrinId);
}
// The row must have been read with both columns, for one that is missing would be refreshed as "".
void refresh(ShowStateController& states, const JSON& show) {  // likewise
  states.refreshState(text(show, "uuid"));
  states.refreshState(OrrinId{text(show, "orrinId")});
}

// Takes the first row and ignores others. Saved and downloaded are flags here but times in the
// table, so what counts is whether they are null.
std::optional<SampleEpisode> episodeIn(const std::vector<JSON>& rows) {
  if (rows.empty()) return std::nullopt;
  const auto& row = rows.front();
  return SampleEpisode{.uuid = text(row, "uuid"),
                       .showUuid = text(row, "show"),
                       .title = text(row, "title"),
                       .orrinId = {text(row, "orrinId")},
                       .duration = row["duration"].number(),
                       .position = row["position"].number(),
                       .isSaved = !row["saved"].isNull(),
                       .isDownloaded = !row["downloaded"].isNull()};
}

// No row gives a null reference, which the callers hand on as "unknown".
Ref<PodcastDetail> showIn(const std::vector<JSON>& rows) {
  if (rows.empty()) return nullptr;
  const auto detail = make<PodcastDetail>();
  detail->setUuid(text(rows.front(), "uuid"));
  detail->setTitle(text(rows.front(), "title"));
  detail->setStoreUrl(URL::parse(text(rows.front(), "storeUrl")));
  return detail;
}

}

// The database and the catalogue are set before anything else, since announceStations and
// updateScores use them at once. Both subscriptions are kept in members and so end with the
// library, and their functions hold it weakly.
void SampleLibrary::init(Ref<Database> database, Ref<SampleCatalogue> catalogue) {
  RecordingLibrary::init();
  setSelling(true);  // subscriptions of other apps are found, too
  database_ = std::move(database);
  catalogue_ = std::move(catalogue);
  makeStates();
  announceStations();
  updateScores();
  catalogue_->setLibrary(weak(this));
  highlightSubscription_ =
      NotificationCenter::defaultCenter()
          .publisher(MMHighlightHiddenNotification)
          .sink(weakly(this, [](SampleLibrary& self, const Notification& hidden) {
            // Hiding a highlight is kept as a setting, so it outlasts the app. The page of
            // highlights is then announced by name, in addition to the pages that setOn has
            // announced as dependent on settings.
            self.setOn(true, settingThatHides(stringAt(hidden.userInfo, "highlight").value_or("")));
            self.catalogue_->announce(*URL::parse("library://highlights"));
          }));
  // In SQLite this number changes when another connection commits, not when this one does. The
  // value read here is what followOtherWindows compares with first.
  version_ = database_->run("PRAGMA data_version");
  activationSubscription_ =
      NotificationCenter::defaultCenter()
          .publisher(UIApplicationDidBecomeActiveNotification)
          .sink(weakly(this, [](SampleLibrary& self, const auto&) { self.followOtherWindows(); }));
}

// Gives each controller a function that works a state out when asked, from the database and from
// what is in memory. Refreshing a state therefore means asking again, and whoever changes
// something must write it before the refresh.
void SampleLibrary::makeStates() {
  using Play = EpisodePlayState;
  using State = EpisodeDownloadState;
  // Turns a function of a known episode into one of an identifier. For an unknown episode it gives
  // the default state; decltype doesn't evaluate its operand, so nothing is dereferenced there.
  // The library owns the controllers, so a strong reference back would keep both alive for good.
  const auto stateOf = [this](auto state) {  // asked for when something shows it
    return weakly(this, [state](const SampleLibrary& self, const EpisodeStateIdentifier& of) {
      const auto episode = self.episode(of);
      return episode ? state(*episode) : decltype(state(*episode))();
    });
  };
  // The checks go from the most current to the most general. What is in the player wins over its
  // row, which may lag behind. Of 1800 seconds, position 0 is not started, 60 is Started{60, 1800}
  // and 1800 is played. While the duration is endless no position reaches it, and Started gets 0
  // as the duration.
  playStates_ = make<EpisodeStateController<Play>>(stateOf([this](const SampleEpisode& episode) {
    if (episode.uuid == playing_.episode) return playing_.state;
    if (episode.position <= 0) return Play{Play::NotStarted{}};
    if (episode.position >= episode.duration) return Play{Play::Played{}};
    return Play{Play::Started{episode.position, episode.knownDuration()}};
  }));
  // A download under way is looked for first, because the column is written when it ends. Until
  // then the row still says that the episode isn't there.
  downloadStates_ = make<EpisodeStateController<State>>(stateOf([this](const SampleEpisode& episode) {
    if (const auto underWay = downloads_.find(episode.uuid); underWay != downloads_.end())
      return underWay->second.state;
    return episode.isDownloaded ? State{State::Downloaded{}} : State{State::Downloadable{episode.uuid}};
  }));
  bookmarkStates_ = make<EpisodeStateController<EpisodeBookmarkState>>(stateOf([](const SampleEpisode& episode) {
    return episode.isSaved ? EpisodeBookmarkState::bookmarked : EpisodeBookmarkState::notBookmarked;
  }));
  // Looks for a show rather than an episode, so it can't use stateOf. The query finds followed
  // shows alone, and an unknown show thus counts as not followed.
  showStates_ = make<ShowStateController>(weakly(this, [](const SampleLibrary& self, const EpisodeStateIdentifier& of) {
    const auto followed = self.database_->run(
        "SELECT uuid FROM show WHERE (uuid = :name OR orrinId = :name) AND followed IS NOT NULL", {{"name", name(of)}});
    if (followed.empty()) return ShowState{ShowState::NotFollowed{}};
    ShowState::InLibrary state{.isFollowed = true};
    // The setting is named after the uuid, while the caller may have asked with the store's
    // number; hence the uuid from the row. A limit of 0 tells the button that new episodes aren't
    // downloaded.
    if (!self.downloadsNewEpisodes(text(followed.front(), "uuid"))) state.episodeLimit = {0};
    return ShowState{state};
  }));
}

// Runs whenever the app becomes active, so it should cost little if nothing has happened: then it
// ends after one query.
void SampleLibrary::followOtherWindows() {  // another app may have changed the same library
  auto version = database_->run("PRAGMA data_version");
  // Stores the new version and compares the former one in a single step, so the same change isn't
  // followed twice.
  if (std::exchange(version_, version) == version) return;
  // The version says that something changed but not what, so all states, scores, stations and
  // lists are brought up to date.
  showStates_->refreshStates();
  playStates_->refreshStates();
  downloadStates_->refreshStates();
  bookmarkStates_->refreshStates();
  updateScores();
  announceStations();
  catalogue_->listsDidChange("");
}

// Episodes.

std::optional<SampleEpisode> SampleLibrary::episode(const EpisodeStateIdentifier& identifier) const {
  return episodeIn(
      database_->run("SELECT * FROM episode WHERE uuid = :name OR orrinId = :name", {{"name", name(identifier)}}));
}

// The catalogue chooses the episode, as the choice depends on the kind of show and on what is
// open. Here its uuid is merely turned into the episode.
std::optional<SampleEpisode> SampleLibrary::episodeToPlay(const std::string& ofShow) const {
  const auto uuid = catalogue_->episodeToPlay(ofShow);
  return uuid ? episode(*uuid) : std::nullopt;
}

// Finds an episode that is to be read, not heard. The show's uuid becomes the host of the address
// and the episode's number its path. Nothing comes back for an unknown episode, nor for one of
// another media type.
std::optional<URL> SampleLibrary::document(const EpisodeStateIdentifier& of) const {
  const auto rows = database_->run(
      "SELECT show, orrinId FROM episode WHERE (uuid = :name OR orrinId = :name) "
      "AND json_extract(item, '$.mediaType') = 'document'",
      {{"name", name(of)}});
  if (rows.empty()) return std::nullopt;
  return URL::parse("https://" + text(rows.front(), "show") + ".example/" + text(rows.front(), "orrinId"));
}

OrrinId SampleLibrary::orrinIdOfShow(const std::string& uuid) const {
  const auto known = database_->run("SELECT orrinId FROM show WHERE uuid = :name", {{"name", uuid}});
  return known.empty() ? OrrinId() : OrrinId{text(known.front(), "orrinId")};
}

// Kept in memory alone. playing_ must be set before the refresh, since the function for play
// states reads it.
void SampleLibrary::setPlayState(const SampleEpisode& episode, const EpisodePlayState& state) {
  playing_ = {episode.uuid, state};
  refresh(*playStates_, episode);
}

// Neither refreshes a state nor announces a list, because it is called again and again during
// playback. didStopPlaying catches up on both.
void SampleLibrary::setPosition(const SampleEpisode& episode, double position) {
  database_->run("UPDATE episode SET position = :position, heard = :now WHERE uuid = :uuid",
                 {{"position", position}, {"now", now()}, {"uuid", episode.uuid}});
}

void SampleLibrary::didStopPlaying(const SampleEpisode& episode) {
  // Another episode may have taken the player already. After setPlayState for B, a late
  // didStopPlaying for A must leave B's state in place.
  if (playing_.episode == episode.uuid) playing_ = {};
  // With playing_ cleared, the state now comes from the position in the row, so the last
  // setPosition has to come before this.
  refresh(*playStates_, episode);
  updateScores();
  catalogue_->listsDidChange("position");
}

// Takes either name and does nothing for an unknown episode. The time of saving goes into the
// column; null takes the bookmark away.
void SampleLibrary::setBookmarked(const EpisodeStateIdentifier& episode, bool bookmarked) {
  const auto known = this->episode(episode);
  if (!known) return;
  database_->run("UPDATE episode SET saved = :saved WHERE uuid = :uuid",
                 {{"saved", bookmarked ? now() : JSON()}, {"uuid", known->uuid}});
  refresh(*bookmarkStates_, *known);
  catalogue_->listsDidChange("saved");
}

// How much of each show the listener has heard, as the explanation of a score tells it.
void SampleLibrary::updateScores() const {
  // Both percentages count half. Take a show with 3 of 12 episodes played, while 5 were played in
  // all followed shows: 100 * 3 / 12 = 25 and 100 * 3 / 5 = 60, so the combined score is 0.5 * (25
  // + 60) = 42.5.
  constexpr double weight = 0.5;
  // The inner sum counts the played episodes of one show, and the window adds these sums over all
  // the groups. A show without episodes drops out of the join, so total is at least 1 and can be
  // divided by. The sum of all that was played can be 0, which is why its percentage has a
  // condition.
  const auto rows = database_->run(
      "SELECT show.uuid, isSerial, count(*) AS total, sum(position >= duration) AS played, sum(sum(position >= "
      "duration)) OVER () AS allPlayed FROM show JOIN episode ON show = show.uuid WHERE followed IS NOT NULL GROUP BY "
      "show.uuid");
  for (const auto& row : rows) {
    const auto total = row["total"].number(), played = row["played"].number(), all = row["allPlayed"].number();
    ZTUpNextScorePrototype score{.episodesFromShowTotalCount = total,
                                 .episodesFromShowPlayedCount = played,
                                 .episodesFromShowPlayedPercent = 100 * played / total,
                                 .episodesFromShowWeight = weight,
                                 .allPlayedEpisodesCount = all,
                                 .allPlayedEpisodesFromThisShowCount = played,
                                 .allPlayedEpsPercent = all > 0 ? 100 * played / all : 0,
                                 .allPlayedEpsWeight = weight};
    score.combinedScore = weight * (score.episodesFromShowPlayedPercent + score.allPlayedEpsPercent);
    auto& show = ZTDB::shows()[text(row, "uuid")];
    show.isSerialShowTypeInFeed = row["isSerial"].integer() != 0;
    show.upNextScore = score;
  }
}

// Answers with a subject that holds its value from the start. The value is empty if the episode or
// its show is unknown.
Later<Subject<std::optional<ShowLinkInfo>>> SampleLibrary::showLinkInfo(const std::string& episodeUuid) {
  std::optional<ShowLinkInfo> info;
  const auto known = episode(episodeUuid);
  if (auto show = known ? showDetail(known->showUuid) : nullptr)
    info = ShowLinkInfo{.kind = ShowLinkInfo::Kind::showTitle, .podcast = std::move(show)};
  return answered(Subject<std::optional<ShowLinkInfo>>(
      make<Combine::CurrentValueSubject<std::optional<ShowLinkInfo>>>(std::move(info))));
}

// Shows and channels.

Ref<ImageStore> SampleLibrary::imageStore() { return catalogue_; }

Ref<PodcastDetail> SampleLibrary::showDetail(const URL& url) {
  return showIn(database_->run("SELECT * FROM show WHERE storeUrl = :url AND followed IS NOT NULL",
                               {{"url", url.absoluteString()}}));
}

// Finds shows that aren't followed, too, unlike the look-up by address. showLinkInfo can thus name
// the show of an episode from the store.
Ref<PodcastDetail> SampleLibrary::showDetail(const std::string& uuid) {
  return showIn(database_->run("SELECT * FROM show WHERE uuid = :name OR orrinId = :name", {{"name", uuid}}));
}

Ref<ChannelDetail> SampleLibrary::channelDetail(const URL& url) {
  const auto rows = database_->run("SELECT * FROM channel WHERE storeUrl = :url", {{"url", url.absoluteString()}});
  if (rows.empty()) return nullptr;
  const auto detail = make<ChannelDetail>();
  detail->setUuid(text(rows.front(), "uuid"));
  detail->setTitle(text(rows.front(), "title"));
  detail->setStoreUrl(url);
  return detail;
}

// Every way to follow or unfollow ends here. RETURNING tells with the update itself whether there
// is such a show, and gives both names for the refresh. An unknown show answers false and
// announces nothing.
Later<bool> SampleLibrary::setFollowed(bool isFollowed, const std::string& show, bool displaySuccessHUD) {
  const auto known = database_->run(
      "UPDATE show SET followed = :followed WHERE uuid = :name OR orrinId = :name RETURNING uuid, orrinId",
      {{"followed", isFollowed ? now() : JSON()}, {"name", show}});
  if (known.empty()) return answered(false);
  refresh(*showStates_, known.front());
  updateScores();
  catalogue_->listsDidChange("followed");
  if (displaySuccessHUD) make<CorvinaStoreUI::HUDViewController>(CorvinaStoreUI::HUDType::following())->present();
  return answered(true);
}

// The store's number alone decides. Without it the answer is false, even if a feed address was
// given.
Later<bool> SampleLibrary::subscribe(std::optional<URL>, std::optional<OrrinId> orrinId, std::optional<std::string>,
                                     bool, bool displaySuccessHUD) {
  return orrinId ? setFollowed(true, orrinId->stringValue, displaySuccessHUD) : answered(false);
}
Later<bool> SampleLibrary::follow(const std::string& uuid, bool displaySuccessHUD) {
  return setFollowed(true, uuid, displaySuccessHUD);
}
// The HUD in setFollowed speaks of following whatever has happened, so it is kept away here.
Later<bool> SampleLibrary::unfollow(const std::string& uuid) { return setFollowed(false, uuid, false); }

// Downloads.

void SampleLibrary::download(const std::string& episode, bool) {
  using State = EpisodeDownloadState;
  // Nothing happens for an unknown episode, one that is here already or one on its way. A second
  // request would otherwise replace the running task and begin at 0.
  const auto known = this->episode(episode);
  if (!known || known->isDownloaded || downloads_.contains(known->uuid)) return;
  if (!catalogue_->isOpen(known->orrinId.stringValue)) return;
  // One step of a simulated download. Each adds 0.04 and asks to be called again after 0.15
  // seconds, so about 25 steps bring it to the end in just under four seconds.
  const auto step = [this, known, fraction = 0.0]() mutable -> TimeInterval {  // the task goes with the library
    constexpr double part = 0.04;
    constexpr TimeInterval pause = 0.15;
    // Read anew at each step, so the setting also ends a download that has begun before it was
    // switched on.
    const bool fails = episodeDownloadErrorEnabled(*NSUserDefaults::standard());  // as the debug settings want it
    fraction += part;
    if (fraction < 1 && !fails) {
      downloads_[known->uuid].state = {State::Downloading{fraction}};
      refresh(*downloadStates_, *known);
      return pause;
    }
    // The entry leaves the map before setDownloaded refreshes the state, which would otherwise
    // still be found under way. The local reference keeps the task alive while its own step is
    // running.
    const auto finished = downloads_.extract(known->uuid).mapped().task;
    finished->cancel();
    setDownloaded(!fails, *known);
    return pause;
  };
  downloads_[known->uuid] = {{State::Downloading{0, true}}, Task::repeat(step)};
  refresh(*downloadStates_, *known);
}

// Also called with false after a failure: the column is then null as before, but the refresh
// brings the state back from downloading to downloadable.
void SampleLibrary::setDownloaded(bool isDownloaded, const SampleEpisode& episode) {
  database_->run("UPDATE episode SET downloaded = :downloaded WHERE uuid = :uuid",
                 {{"downloaded", isDownloaded ? now() : JSON()}, {"uuid", episode.uuid}});
  refresh(*downloadStates_, episode);
  catalogue_->listsDidChange("downloaded");
}

void SampleLibrary::removeDownload(const EpisodeStateIdentifier& episode) {
  if (const auto known = this->episode(episode)) setDownloaded(false, *known);
}

// Erasing the entry gives up its task, and the refresh afterwards finds the row as it was. Nothing
// is written, because the column is set at the end of a download.
void SampleLibrary::cancelDownload(const EpisodeStateIdentifier& episode) {
  const auto known = this->episode(episode);
  if (known && downloads_.erase(known->uuid)) refresh(*downloadStates_, *known);
}

// The key is copied, since cancelDownload erases the entry that holds it. The loop ends because
// each round takes one entry away.
void SampleLibrary::cancelAllDownloads(bool) {
  while (!downloads_.empty()) cancelDownload(std::string(downloads_.begin()->first));
}

// Pausing is cancelling: the fraction is lost, and resuming begins at 0. The name has to be the
// uuid, by which downloads_ is ordered.
void SampleLibrary::resumeOrPauseDownload(const std::string& uuid) {
  if (downloads_.contains(uuid)) {
    cancelDownload(uuid);
  } else {
    download(uuid, true);
  }
}

// Subscriptions. Everybody can afford everything here, and has subscribed to everything elsewhere. Only the store takes
// its time.

constexpr TimeInterval answerTime = 1.5;

// Null means that the store can be reached. The answers ask when they are due, not when the order
// is given, so a network lost in between counts.
static Ref<Error> missingNetwork() {
  return NetworkObserver::isReachable() ? nullptr : make<Error>("There is no network");
}

// Reads the setting back before it reports success, since a full disk may have refused it. The
// completion is called before this returns, in either case, and the pages with the offer and with
// locked episodes are announced after a success.
void SampleLibrary::own(const std::string& product, const std::function<void(Ref<Error>)>& completion) {
  setOn(true, settingThatOwns(product));
  if (!isOn(settingThatOwns(product))) return completion(make<Error>("What was bought can't be kept"));
  completion(nullptr);
  catalogue_->offersDidChange(product);
  catalogue_->listsDidChange("episode");
  announceEntitledProducts({product});
}

// The parameters are read as the query of a made-up address. From
// "product=plan.lantern&term=YEARLY" the product plan.lantern is taken and the term ignored. The
// first product found is bought; without one the completion gets an error.
void SampleLibrary::purchaseItem(std::string buyParams, std::optional<std::string>,
                                 std::function<void(Ref<Error>)> completion) {
  const auto answer = [buyParams, completion = std::move(completion)](SampleLibrary& library) {
    if (const auto error = missingNetwork()) return completion(error);
    for (const auto& [name, value] : URL::parse("buy:?" + buyParams)->queryItems().value_or(std::vector<QueryItem>()))
      if (name == "product" && value) return library.own(*value, completion);
    completion(make<Error>("Nothing is ordered"));
  };
  DispatchQueue::main().asyncAfter(answerTime, weakly(this, answer));
}

// The channel is looked up at once, but its absence is reported after the usual wait and after the
// check for a network. The product is "plan." and the channel's uuid, the same one a purchase
// would set, so both ways open the same episodes.
void SampleLibrary::authenticateThirdPartySubscription(URL, std::string oAuthOrrinId,
                                                       std::function<void(bool, Ref<Error>)> completion) {
  const auto channels = database_->run("SELECT uuid FROM channel WHERE json_extract(item, '$.orrinId') = :channel",
                                       {{"channel", oAuthOrrinId}});
  const auto answer = [channels, completion = std::move(completion)](SampleLibrary& library) {
    if (const auto error = missingNetwork()) return completion(false, error);
    if (channels.empty()) return completion(false, make<Error>("There is no such channel"));
    // Capturing by reference holds here because own calls its completion before it returns.
    library.own("plan." + text(channels[0], "uuid"), [&](const Ref<Error>& error) { completion(!error, error); });
  };
  DispatchQueue::main().asyncAfter(answerTime, weakly(this, answer));
}

// Stations.

void SampleLibrary::announceStations() {
  // Replaces the whole list of stations, in the order of their places, and then announces the
  // pages. The number of episodes counts those of the member shows that haven't been heard to the
  // end: 3 in one show and 2 in another make 5.
  std::vector<Ref<StationDetail>> details;
  for (const auto& row : database_->run("SELECT *, (SELECT count(*) FROM member JOIN episode USING (show) WHERE "
                                        "member.station = station.uuid AND position < "
                                        "duration) AS episodes FROM station ORDER BY place")) {
    details.push_back(make<StationDetail>());
    details.back()->setUuid(text(row, "uuid"));
    details.back()->setTitle(text(row, "title"));
    details.back()->setEpisodeCount(int(row["episodes"].integer()));
  }
  stations()->send(std::move(details));
  catalogue_->listsDidChange("station");
}

// Returns null for an empty title or if the row wasn't written. The new station gets the highest
// place plus 1, or 1 if there is none yet.
Ref<StationDetail> SampleLibrary::createStation(const std::string& title) {
  if (title.empty()) return nullptr;
  const auto made = database_->run(
      "INSERT INTO station (uuid, title, place) VALUES (lower(hex(randomblob(8))), :title, "
      "(SELECT ifnull(max(place), 0) + 1 FROM station)) RETURNING uuid",
      {{"title", title}});
  if (made.empty()) return nullptr;
  announceStations();
  // It has the highest place and the list is ordered by place, so it is the last. That list must
  // have been announced again before.
  return stations()->value().back();
}

// The memberships go first, so none is left that points to a station that is gone.
void SampleLibrary::deleteStation(const std::string& uuid) {
  database_->run("DELETE FROM member WHERE station = :uuid", {{"uuid", uuid}});
  database_->run("DELETE FROM station WHERE uuid = :uuid", {{"uuid", uuid}});
  announceStations();
}

// Moves all stations back by the number of names, then gives the named ones 0, 1 and so on. With
// a, b and c at 1, 2 and 3, the order {c, a} moves them to 4 - 1 = 3, 4 and 5 and then puts c at 0
// and a at 1. Station b stays at 4, behind both.
void SampleLibrary::reorderStations(const std::vector<std::string>& uuids) {
  database_->run("UPDATE station SET place = place + :count", {{"count", uuids.size()}});  // others come behind them
  for (std::size_t place = 0; place < uuids.size(); ++place)
    database_->run("UPDATE station SET place = :place WHERE uuid = :uuid", {{"place", place}, {"uuid", uuids[place]}});
  announceStations();
}

// Lists every followed show, marked by whether it belongs to the station. For an unknown station
// all are unmarked.
std::vector<SampleLibrary::StationShow> SampleLibrary::showsFor(const std::string& station) const {
  std::vector<StationShow> shows;
  for (const auto& row : database_->run(
           "SELECT uuid, title, EXISTS (SELECT 1 FROM member WHERE station = :station AND show = uuid) AS isInStation "
           "FROM show WHERE followed IS NOT NULL ORDER BY title COLLATE localized",
           {{"station", station}}))
    shows.push_back({text(row, "uuid"), text(row, "title"), row["isInStation"].integer() != 0});
  return shows;
}

// Announces the stations as well, since their number of episodes depends on their shows.
void SampleLibrary::setInStation(bool isInStation, const std::string& show, const std::string& station) {
  database_->run(isInStation ? "INSERT OR IGNORE INTO member (station, show) VALUES (:station, :show)"
                             : "DELETE FROM member WHERE station = :station AND show = :show",
                 {{"station", station}, {"show", show}});
  announceStations();
}

// Settings.

bool SampleLibrary::downloadsNewEpisodes(const std::string& ofShow) const { return !isOn("staysOnline." + ofShow); }

// The setting is the opposite of what is asked, so a show without a row downloads its episodes.
// The query fetches the number too, because the button may know the show by it.
void SampleLibrary::setDownloadsNewEpisodes(bool downloads, const std::string& ofShow) {
  setOn(!downloads, "staysOnline." + ofShow);
  for (const auto& show : database_->run("SELECT uuid, orrinId FROM show WHERE uuid = :uuid", {{"uuid", ofShow}}))
    refresh(*showStates_, show);
}

bool SampleLibrary::isOn(const std::string& setting) const { return catalogue_->isOn(setting); }

// A setting is on if its name has a row; there is no value beside it. Switching it on twice leaves
// it on.
void SampleLibrary::setOn(bool isOn, const std::string& setting) {
  database_->run(
      isOn ? "INSERT OR IGNORE INTO setting (name) VALUES (:name)" : "DELETE FROM setting WHERE name = :name",
      {{"name", setting}});
  catalogue_->listsDidChange("setting");
}

}
