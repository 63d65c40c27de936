// A show in the store, as following it needs it.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

class ShowOffer : public Model {
 public:
  MERCATOR_PROPERTY(OrrinId, orrinId, setOrrinId)
  MERCATOR_PROPERTY(std::optional<URL>, feedUrl, setFeedUrl)
  MERCATOR_PROPERTY(std::optional<std::string>, location, setLocation)
  MERCATOR_PROPERTY(std::optional<ContentRating>, contentRating, setContentRating)
  MERCATOR_PROPERTY(std::optional<ShowType>, showType, setShowType)
  void read(ModelReader& in) override;
  std::optional<OrrinId> number() const;  // none: a feed that isn't in the store
  EpisodeStateIdentifier identifier() const;  // its number, or else the address of its feed
};

}
