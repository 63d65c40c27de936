/*
 * Declares a show known by its uuid, with a title that may be unset.
 */
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

/* PodcastDetail derives from this. */
class Podcast : public Model {
 public:
  MERCATOR_PROPERTY(std::string, uuid, setUuid)
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  void read(ModelReader& in) override;
};

}
