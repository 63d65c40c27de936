/*
 * Reads play actions from JSON and turns them into the play/pause actions that a button carries
 * out. Each reader lets Action::read take the common fields first and then adds its own. The
 * actions with an EpisodeOffer share readEpisode, which fills in a missing number from the other
 * one, so that episodeIdentifier can later name the state to watch. A button asks action() for
 * what to perform: a play action answers with a new toggle that takes over its fields, while a
 * toggle answers with itself. Library actions go the same way, but name their episode by a UUID.
 */
#include "AppFamily/MercatorKit/Actions/PlayActions.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

static bool readValue(ModelReader& in, EpisodeListSettings& value) {
  in.required("listType", value.listType);
  return true;
}

// Does nothing if there are no metrics data. Later data stay as they are, and a value already
// under the key is replaced.
static void setField(ActionMetrics& metrics, const char* key, JSON value) {  // of the first data
  if (!metrics.data.empty()) metrics.data.front().fields[key] = std::move(value);
}

// A missing offer isn't a document, so an action with nothing but a content number still becomes a
// toggle.
static bool isDocument(const Ref<EpisodeOffer>& offer) {
  return offer && offer->mediaType() == EpisodeMediaType::document;
}

// The offer's number wins: with content number 1 and offer 2 the state is that of 2. If both are
// empty there is no state to name.
static std::optional<EpisodeStateIdentifier> identifierOf(const Ref<EpisodeOffer>& offer, const OrrinId& contentId) {
  if (offer && !offer->orrinId().isEmpty()) return offer->orrinId();
  if (!contentId.isEmpty()) return contentId;
  return std::nullopt;
}

static std::optional<EpisodeStateIdentifier> identifierOf(const std::string& uuid) {
  // The optional is spelled out because the two branches need a common type, which nullopt and a
  // bare identifier don't have.
  return uuid.empty() ? std::nullopt : std::optional<EpisodeStateIdentifier>(uuid);
}

// Either number names the episode, also where the other one is asked for.
static void readEpisode(ModelReader& in, OrrinId& contentId, Ref<EpisodeOffer>& offer) {
  in("contentId", contentId);
  in.required("episodeOffer", offer);
  // Without an offer the content number stays as read, and identifierOf falls back on it.
  if (!offer) return;
  // Content number 7 and an unnamed offer end as 7 and 7, and so does the reverse. If both are
  // given and differ, neither is changed. If both are empty they stay so, which nameEpisode can
  // still mend.
  if (contentId.isEmpty()) contentId = offer->orrinId();
  if (offer->orrinId().isEmpty()) offer->setOrrinId(contentId);
}

void PlayAction::markAsSharedContent() { setField(actionMetrics_, "sharedContent", true); }

// A document has nothing to pause, so the action stays what it is. Otherwise the toggle gets the
// number, the same offer object and the metrics, which is why markAsSharedContent should be called
// before this.
Ref<Action> PlayAction::action() {
  if (isDocument(episodeOffer_)) return strong(this);
  return make<PlayPauseAction>(contentId_, episodeOffer_, actionMetrics_);
}

// Follows the same rule as action(): a document has no playing state, even if its offer has a
// number.
std::optional<EpisodeStateIdentifier> PlayAction::episodeIdentifier() const {
  return isDocument(episodeOffer_) ? std::nullopt : identifierOf(episodeOffer_, contentId_);
}

void PlayAction::read(ModelReader& in) {
  Action::read(in);
  readEpisode(in, contentId_, episodeOffer_);
}

void PlayPauseAction::init() {}

void PlayPauseAction::init(OrrinId orrinId, Ref<EpisodeOffer> episodeOffer, ActionMetrics actionMetrics) {
  contentId_ = std::move(orrinId);
  episodeOffer_ = std::move(episodeOffer);
  actionMetrics_ = std::move(actionMetrics);
}

void PlayPauseAction::markAsSharedContent() { setField(actionMetrics_, "sharedContent", true); }
// Already a toggle, so there is nothing to convert. Unlike PlayAction, it doesn't ask for the
// media type here or in episodeIdentifier.
Ref<Action> PlayPauseAction::action() { return strong(this); }
std::optional<EpisodeStateIdentifier> PlayPauseAction::episodeIdentifier() const {
  return identifierOf(episodeOffer_, contentId_);
}

void PlayPauseAction::read(ModelReader& in) {
  Action::read(in);
  readEpisode(in, contentId_, episodeOffer_);
}

void PlayPauseQueueAction::read(ModelReader& in) {
  Action::read(in);
  readEpisode(in, contentId_, episodeOffer_);
  in("queueEpisodeIds", queueEpisodeIds_);
}

// Gives null for an action of another type as well as for one of these three without an offer, so
// callers can't tell the two apart.
Ref<EpisodeOffer> episodeOfferIn(const Ref<Action>& playAction) {
  if (const auto play = as<PlayAction>(playAction)) return play->episodeOffer();
  if (const auto play = as<PlayPauseAction>(playAction)) return play->episodeOffer();
  const auto queue = as<PlayPauseQueueAction>(playAction);
  return queue ? queue->episodeOffer() : nullptr;
}

// Gives an offer its number from the item around it. An offer that already has one keeps it, and
// readEpisode has already used the action's own contentId, so this matters when the JSON had
// neither. The offer is changed in place, while the action's contentId stays empty; identifierOf
// asks the offer first and so finds the number.
void nameEpisode(ModelReader& item, const Ref<Action>& playAction, const OrrinId& number) {
  const auto offer = episodeOfferIn(playAction);
  if (!offer || !offer->orrinId().isEmpty()) return;
  offer->setOrrinId(number);
  if (number.isEmpty()) item.report("Missing field", "There is no \"orrinId\": its episode can't be paused");
}

// Takes over the fields that both types have. The numbers of episode and channel and the two
// button flags aren't known here, so they keep their defaults unless the toggle itself is read
// from JSON.
Ref<Action> LibraryPlayAction::action() {
  const auto action = make<LibraryPlayPauseAction>();
  action->setEpisodeUuid(episodeUuid_);
  action->setSettings(settings_);
  action->setShowPlayerIfPlaying(showPlayerIfPlaying_);
  action->setForcePlay(forcePlay_);
  action->setActionMetrics(actionMetrics_);
  return action;
}

std::optional<EpisodeStateIdentifier> LibraryPlayAction::episodeIdentifier() const {
  return identifierOf(episodeUuid_);
}

void LibraryPlayAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeUuid", episodeUuid_);
  in("settings", settings_);
  in("showPlayerIfPlaying", showPlayerIfPlaying_);
  in("forcePlay", forcePlay_);
}

// Names what the tap does, not the state it finds: an episode that is playing gives "pause". It
// has to be called after setActionMetrics, as it writes into the data that are there.
void LibraryPlayPauseAction::updateMetrics(bool isPlaying) {
  setField(actionMetrics_, "actionType", isPlaying ? "pause" : "play");
}

Ref<Action> LibraryPlayPauseAction::action() { return strong(this); }
std::optional<EpisodeStateIdentifier> LibraryPlayPauseAction::episodeIdentifier() const {
  return identifierOf(episodeUuid_);
}

void LibraryPlayPauseAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeUuid", episodeUuid_);
  in("settings", settings_);
  in("showPlayerIfPlaying", showPlayerIfPlaying_);
  in("forcePlay", forcePlay_);
  in("episodeOrrinId", episodeOrrinId_);
  in("channelOrrinId", channelOrrinId_);
  in("isSmartPlayButton", isSmartPlayButton_);
  in("isWidgetPlayButton", isWidgetPlayButton_);
}

void PlayStationAction::read(ModelReader& in) {
  Action::read(in);
  in.required("stationUuid", stationUuid_);
  in("episodeUuid", episodeUuid_);
}

void PlayPauseStationAction::read(ModelReader& in) {
  Action::read(in);
  in.required("stationUuid", stationUuid_);
  in("episodeUuid", episodeUuid_);
}

void PodcastPlayAction::read(ModelReader& in) {
  Action::read(in);
  in.required("showId", showId_);
}

void StoreEpisodePlayAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeId", episodeId_);
}

// Gives null unless the address has both an episode number and a time within range. Of repeated
// items the last one counts: "?t=1.5&i=42&i=43" leads to 43 at 1.5.
Ref<SeekToTimestampAndPlayAction> SeekToTimestampAndPlayAction::fromShareURL(const URL& url) {
  std::optional<std::string> episode;
  std::optional<double> timestamp;
  for (const auto& [name, value] : url.queryItems().value_or(std::vector<QueryItem>())) {
    // An "i" without a value clears an earlier one, while a "t" without a value is passed over.
    if (name == "i") episode = value;
    if (name == "t" && value) timestamp = parseDouble(*value);
  }
  // Written as what must hold, so that a NaN fails too: each comparison with it is false.
  const bool isTime = timestamp && *timestamp >= 0 && *timestamp <= longestDuration;
  if (!episode || !OrrinId{*episode}.longValue() || !isTime) return nullptr;
  const auto action = make<SeekToTimestampAndPlayAction>();
  action->setEpisodeId({*episode});
  action->setTimestamp(*timestamp);
  return action;
}

void SeekToTimestampAndPlayAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeId", episodeId_);
  // The same limits as in fromShareURL, so a time from JSON can't go beyond what a shared address
  // may ask for.
  in.inRange("timestamp", timestamp_, 0.0, longestDuration);
}

}
