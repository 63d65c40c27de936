// A station of the library: a list of episodes that keeps itself up to date.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

class StationDetail : public Model {
 public:
  MERCATOR_PROPERTY(std::string, uuid, setUuid)
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(int, episodeCount, setEpisodeCount)
  void read(ModelReader& in) override;
};

}
