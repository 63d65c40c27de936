/*
 * Fills lockup models from a ModelReader and answers questions about them. Reading runs down the
 * class chain: a library episode calls the episode's read, which calls the general lockup's, so
 * inherited fields are set before a subclass uses them. The free functions at the end take any
 * lockup and derive its state identifier or its impression fields.
 */
#include "AppFamily/MercatorKit/Models/Lockups.h"

#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

Ref<Action> LegacyLockup::clickAction() const { return clickAction_; }
void LegacyLockup::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }
// The icon doubles as the artwork of the lockup.
std::optional<ArtworkModel> LegacyLockup::artworkModel() const { return icon_; }

void LegacyLockup::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", asLine(title_));
  in("ordinal", ordinal_);
  in("eyebrow", asLine(eyebrow_));
  in("titleAccessibilityLabel", asLine(titleAccessibilityLabel_));
  in("subtitles", asLine(subtitles_));
  in("orrinId", orrinId_);
  in("icon", icon_);
  in("isExplicit", isExplicit_);
  in("isDisabled", isDisabled_);
  in("clickAction", clickAction_);
  in("playAction", playAction_);
  in("contextAction", contextAction_);
  in("subtitleAction", subtitleAction_);
}

// Lets the reader build a model with the given maker, then narrows it to a lockup. A model of
// another type is reported as a mismatch and gives null. A null model also gives null, but without
// a further report from here.
Ref<LegacyLockup> readLockup(ModelReader& in, ModelMaker ofPlace) {
  const auto model = in.model(ofPlace);
  const auto lockup = as<LegacyLockup>(model);
  if (model && !lockup) in.mismatch("a show, a channel or an episode");
  return lockup;
}

// Turns a name into the matching alternative of the list context. A new context needs both an
// enumerator and a case here. If the name can't be taken, value stays as it was.
static bool readValue(ModelReader& in, EyebrowBuilder::ListContext& value) {  // only its name
  enum class Name { single, episodeSearchResult, hearken, episodeHeaderSubtitle } name = Name::single;
  if (!in.take(name)) return false;
  switch (name) {
    case Name::single:
      value = EyebrowBuilder::Single{};
      break;
    case Name::episodeSearchResult:
      value = EyebrowBuilder::EpisodeSearchResult{};
      break;
    case Name::hearken:
      value = EyebrowBuilder::Hearken{};
      break;
    case Name::episodeHeaderSubtitle:
      value = EyebrowBuilder::EpisodeHeaderSubtitle{};
      break;
  }
  return true;
}

static bool readValue(ModelReader& in, EpisodeHearkenReason& value) {
  std::optional<double> score;
  in("prototypedUpNextScore", score);
  // Without a score the reason keeps its earlier value, so an empty object is accepted and changes
  // nothing.
  if (score) value.value = EpisodeHearkenReason::PrototypedUpNextScore{*score};
  // The mismatch is reported only if the value is no object; otherwise the short circuit returns
  // true.
  return in.json().isObject() || in.mismatch("an object");
}

EyebrowFacts LegacyEpisodeLockup::eyebrowFacts() const { return eyebrowFactsOf(*this, caption_); }

void LegacyEpisodeLockup::read(ModelReader& in) {
  LegacyLockup::read(in);
  in("showTitle", asLine(showTitle_));
  in("caption", asLine(caption_));
  in("summary", summary_);
  in("secondSummary", secondSummary_);
  in("transcript", transcript_);
  // Durations are read against the bounds 0 and longestDuration.
  in.inRange("duration", duration_, 0.0, longestDuration);
  in("mediaType", mediaType_);
  in("episodeType", episodeType_);
  in("seasonNumber", seasonNumber_);
  in("episodeNumber", episodeNumber_);
  in("episodeEntitlementState", episodeEntitlementState_);
  in("showDisplayType", showDisplayType_);
  in("titleAction", titleAction_);
  in("summaryAction", summaryAction_);
  in("listContext", listContext_);
  in("hearkenReason", hearkenReason_);
  in("showUberArtwork", showUberArtwork_);
  in("dedupedEpisodeArtwork", dedupedEpisodeArtwork_);
  in("playedTextStyle", playedTextStyle_);
  // Comes last because it needs playAction_ and orrinId_, both filled by LegacyLockup::read above.
  nameEpisode(in, playAction_, orrinId_);
}

// The key is the show's uuid, so episodes with the same podcastUuid share one artwork key.
std::string LibraryEpisodeLockup::artworkKey() const { return podcastUuid_; }

void LibraryEpisodeLockup::read(ModelReader& in) {
  LegacyEpisodeLockup::read(in);
  in.required("uuid", uuid_);
  in("podcastUuid", podcastUuid_);
}

// Picks the identifier under which an episode's state is found. A library episode with uuid "A"
// gives "A" even if it also has an orrinId; with an empty uuid it falls back to the orrinId. If
// that is empty too, the result is nullopt, which callers must handle.
std::optional<EpisodeStateIdentifier> episodeStateIdentifier(const LegacyLockup& lockup) {
  const auto* episode = dynamic_cast<const LibraryEpisodeLockup*>(&lockup);
  if (episode && !episode->uuid().empty()) return episode->uuid();
  if (!lockup.orrinId().isEmpty()) return lockup.orrinId();
  return std::nullopt;
}

std::optional<ImpressionMetrics> generateItemLevelImpressionFields(const LegacyLockup& lockup, int impressionIndex,
                                                                   std::string parentId,
                                                                   std::optional<InteractionContext::View> view) {
  // An empty parentId means no parent and is passed on as nullopt, not as an empty string.
  return impressionMetrics(lockup, impressionIndex, parentId.empty() ? std::nullopt : std::optional(parentId), view);
}

}
