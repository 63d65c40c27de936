/*
 * Holds what a subscription banner shows and does: a generic copy, further texts that may be
 * absent, and one action each for going ahead and for dismissing.
 */
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;

/* Not a ClickableModel, as it has two actions to choose from and no single clickAction. */
class EpisodeUpsellBannerModel : public ShelfModel {
 public:
  /* A plain string and so never absent, only empty. */
  MERCATOR_PROPERTY(std::string, genericUpsellCopy, setGenericUpsellCopy)
  MERCATOR_PROPERTY(std::optional<std::string>, subscriptionTitle, setSubscriptionTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, showSpecificUpsellCopy, setShowSpecificUpsellCopy)
  MERCATOR_PROPERTY(std::optional<std::string>, artworkURL, setArtworkURL)
  MERCATOR_PROPERTY(std::optional<std::string>, channelOrrinId, setChannelOrrinId)
  MERCATOR_PROPERTY(std::optional<std::string>, eligibilityType, setEligibilityType)
  MERCATOR_PROPERTY(Ref<Action>, primaryAction, setPrimaryAction)
  MERCATOR_PROPERTY(Ref<Action>, dismissAction, setDismissAction)
  void read(ModelReader& in) override;
};

}
