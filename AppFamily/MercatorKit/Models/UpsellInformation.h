// All that the sheet of a subscription offer shows.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/KestrelEngine/Models.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

// Declared out here because the class belongs to CorvinaKit: inside MercatorKit this line would
// declare another class of the same name.
class UIColor;

namespace MercatorKit {

class Action;
// Enough for a list of Refs; UpsellInformation.cpp includes the header, since it asks each plan
// for its title.
class UpsellSubscriptionPlan;

// Both a model read from JSON and a page that hands out its metrics. Setting the plans through the
// setter skips the check for nameless ones, which read() alone makes.
class UpsellInformation : public Model, public PageModel {
 public:
  MERCATOR_PROPERTY(std::string, title, setTitle)
  MERCATOR_PROPERTY(std::string, caption, setCaption)
  MERCATOR_PROPERTY(std::string, ctaTitle, setCtaTitle)
  MERCATOR_PROPERTY(std::optional<std::string>, subtitle, setSubtitle)
  MERCATOR_PROPERTY(std::optional<std::string>, productId, setProductId)
  MERCATOR_PROPERTY(Ref<Action>, ctaAction, setCtaAction)
  MERCATOR_PROPERTY(Ref<Action>, seeAllAction, setSeeAllAction)
  MERCATOR_PROPERTY(std::vector<Ref<UpsellSubscriptionPlan>>, subscriptionPlans, setSubscriptionPlans)
  MERCATOR_PROPERTY(bool, isForConfirmationSheet, setForConfirmationSheet)
  MERCATOR_PROPERTY(Ref<UIColor>, backgroundColor, setBackgroundColor)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, backgroundArtwork, setBackgroundArtwork)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, logoArtwork, setLogoArtwork)
  MERCATOR_PROPERTY(bool, backgroundArtworkIsFromEditorial, setBackgroundArtworkIsFromEditorial)
  MERCATOR_PROPERTY(std::vector<ArtworkModel>, showGridArtworks, setShowGridArtworks)
  MERCATOR_PROPERTY(bool, showGridArtworksHasReferralShow, setShowGridArtworksHasReferralShow)
  bool hasSeveralSubscriptionPlans() const;
  // Returns a copy, so changing the result doesn't change the page.
  PageMetrics pageMetrics() const override;
  void read(ModelReader& in) override;

 protected:
  // Has no public setter, unlike the properties above: it is filled by read(), or by a subclass.
  PageMetrics pageMetrics_;
};

}

}
