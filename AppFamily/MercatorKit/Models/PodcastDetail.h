// All that the page of a show tells.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Models/Podcast.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

class PodcastDetail : public Podcast {
 public:
  MERCATOR_PROPERTY(std::optional<URL>, storeUrl, setStoreUrl)
  void read(ModelReader& in) override;
};

}
