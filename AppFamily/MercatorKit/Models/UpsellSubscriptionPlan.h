// A price and its period.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// The name is enough for the Ref below; the .cpp includes LibraryActions.h to read one.
class ChannelOfferAction;

// The title is a plain string and the subtitle optional, so "no title" is an empty text but "no
// subtitle" is an absent one.
class UpsellSubscriptionPlan : public Model {
 public:
  MERCATOR_PROPERTY(std::string, title, setTitle)
  MERCATOR_PROPERTY(std::string, ctaTitle, setCtaTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, subtitle, setSubtitle)
  MERCATOR_PROPERTY(std::optional<std::string>, callout, setCallout)
  MERCATOR_PROPERTY(bool, isRecommended, setRecommended)
  MERCATOR_PROPERTY(Ref<ChannelOfferAction>, offerAction, setOfferAction)
  void read(ModelReader& in) override;
};

}
