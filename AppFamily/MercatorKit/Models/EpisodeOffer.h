// An episode in the store, as playing and downloading it need it.
#pragma once

#include <cstdint>
#include <optional>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// Enough for the Ref below; EpisodeOffer.cpp needs the full type to read one.
class ShowOffer;

// Check each value before use: the optional ones can be absent, showOffer can be null and orrinId
// can be empty, since read() requires none of them.
class EpisodeOffer : public Model {
 public:
  MERCATOR_PROPERTY(OrrinId, orrinId, setOrrinId)
  MERCATOR_PROPERTY(std::optional<EpisodeMediaType>, mediaType, setMediaType)
  MERCATOR_PROPERTY(std::optional<double>, duration, setDuration)
  MERCATOR_PROPERTY(std::optional<EpisodeType>, episodeType, setEpisodeType)
  MERCATOR_PROPERTY(std::optional<std::int64_t>, seasonNumber, setSeasonNumber)
  MERCATOR_PROPERTY(std::optional<std::int64_t>, episodeNumber, setEpisodeNumber)
  MERCATOR_PROPERTY(Ref<ShowOffer>, showOffer, setShowOffer)
  void read(ModelReader& in) override;
};

}
