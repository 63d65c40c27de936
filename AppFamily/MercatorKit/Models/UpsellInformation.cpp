/*
 * Reads the sheet of an offer and sorts out its plans on the way. Where there is a choice of
 * plans, those that couldn't be told apart by title or subtitle are dropped and reported.
 */
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::MercatorKit {

// Counts what is left after read() has dropped plans, so it may be false though the JSON held two.
bool UpsellInformation::hasSeveralSubscriptionPlans() const { return subscriptionPlans_.size() > 1; }
PageMetrics UpsellInformation::pageMetrics() const { return pageMetrics_; }

void UpsellInformation::read(ModelReader& in) {
  Model::read(in);
  in("title", asLine(title_));
  in("caption", asLine(caption_));
  in("ctaTitle", asLine(ctaTitle_));
  in("subtitle", asLine(subtitle_));
  in("productId", productId_);
  in("ctaAction", ctaAction_);
  in("seeAllAction", seeAllAction_);
  in("subscriptionPlans", subscriptionPlans_);
  const auto isNameless = [](const auto& plan) { return plan->title().empty() && !plan->subtitle(); };
  // The count is tested before anything is erased. A single plan without title and subtitle stays;
  // of "Monthly" and a nameless one, only "Monthly" does; two nameless ones leave the list empty.
  if (hasSeveralSubscriptionPlans() && std::erase_if(subscriptionPlans_, isNameless) > 0)
    in.report("Missing field", "Only a single plan needs neither \"title\" nor \"subtitle\"");
  in("isForConfirmationSheet", isForConfirmationSheet_);
  in("backgroundColor", backgroundColor_);
  in("backgroundArtwork", backgroundArtwork_);
  in("logoArtwork", logoArtwork_);
  in("backgroundArtworkIsFromEditorial", backgroundArtworkIsFromEditorial_);
  in("showGridArtworks", showGridArtworks_);
  in("showGridArtworksHasReferralShow", showGridArtworksHasReferralShow_);
  in("pageMetrics", pageMetrics_);
}

}
