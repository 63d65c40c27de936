// All that the page of a channel tells.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

// Comes from Model and not ShelfModel, since it describes a whole page.
class ChannelDetail : public Model {
 public:
  // The one key that read() requires; title and storeUrl can be absent, so check them before use.
  MERCATOR_PROPERTY(std::string, uuid, setUuid)
  MERCATOR_PROPERTY(std::optional<std::string>, title, setTitle)
  MERCATOR_PROPERTY(std::optional<URL>, storeUrl, setStoreUrl)
  MERCATOR_PROPERTY(bool, keepsStorePage, setKeepsStorePage)
  void read(ModelReader& in) override;
};

}
