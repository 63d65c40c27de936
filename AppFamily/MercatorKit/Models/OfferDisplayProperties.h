// Which show a follow button is for, and what it says.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class ModelReader;
class ShowOffer;

struct OfferDisplayProperties {
  enum class Kind { podcast, episode } kind = Kind::podcast;
  Ref<ShowOffer> showOffer{};
  std::optional<std::string> title{};
};
bool readValue(ModelReader& in, OfferDisplayProperties& value);

}
