/*
 * Describes an episode by its ids, title, type, numbers and entitlement state, as values that
 * Episode.cpp reads from a document.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

/* An optional member tells an absent value from a given one, so an episode number of 0 differs
   from none. For uuid and orrinId only an empty value can show that. */
class Episode : public Model {
 public:
  MERCATOR_PROPERTY(std::string, uuid, setUuid)
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(OrrinId, orrinId, setOrrinId)
  MERCATOR_PROPERTY(std::optional<OrrinId>, channelOrrinId, setChannelOrrinId)
  MERCATOR_PROPERTY(EpisodeType, episodeType, setEpisodeType)
  MERCATOR_PROPERTY(bool, showTypeIsSerial, setShowTypeIsSerial)
  MERCATOR_PROPERTY(std::optional<int>, showTypeSetting, setShowTypeSetting)
  MERCATOR_PROPERTY(std::optional<std::int64_t>, episodeNumber, setEpisodeNumber)
  MERCATOR_PROPERTY(std::optional<std::int64_t>, seasonNumber, setSeasonNumber)
  MERCATOR_PROPERTY(ZTEpisodeEntitlementState, episodeEntitlementState, setEpisodeEntitlementState)
  void read(ModelReader& in) override;
};

}
