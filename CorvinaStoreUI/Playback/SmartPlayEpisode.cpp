/*
 * Copies the values a play button needs out of either kind of episode model into one plain struct.
 * Both from() overloads go through the same template, which asks of a model just the accessors it
 * calls.
 */
#include "CorvinaStoreUI/Playback/SmartPlayEpisode.h"

#include "AppFamily/MercatorKit/Models/Episode.h"
#include "AppFamily/MercatorKit/Models/Headers.h"

namespace CorvinaKit::CorvinaStoreUI {

template <class Model> static SmartPlayEpisode summary(const Model& model, std::optional<std::string> uuid) {
  // An empty orrinId becomes nullopt here, while the uuid passes through unchanged, even when
  // empty.
  return {.type = model.episodeType(),
          .showType = model.showTypeIsSerial() ? ShowType::serial : ShowType::episodic,
          .entitlementState = model.episodeEntitlementState(),
          .orrinId = model.orrinId().isEmpty() ? std::nullopt : std::optional(model.orrinId()),
          .channelOrrinId = model.channelOrrinId(),
          .uuid = std::move(uuid),
          .number = model.episodeNumber(),
          .seasonNumber = model.seasonNumber(),
          .title = model.title()};
}

SmartPlayEpisode SmartPlayEpisode::from(const Episode& episode) {
  auto result = summary(episode, episode.uuid());
  // The header overload leaves this field at nullopt.
  result.showTypeSetting = episode.showTypeSetting();
  return result;
}
SmartPlayEpisode SmartPlayEpisode::from(const EpisodeHeader& header) { return summary(header, header.uuid()); }

}
