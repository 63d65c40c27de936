/*
 * Reads one plan of an offer. Title and subtitle may both be missing here; UpsellInformation
 * decides whether that will do, as only it knows how many plans there are.
 */
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"

#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void UpsellSubscriptionPlan::read(ModelReader& in) {
  Model::read(in);
  in("title", asLine(title_));
  in("ctaTitle", asLine(ctaTitle_));
  in("subtitle", asLine(subtitle_));
  in("callout", asLine(callout_));
  in("isRecommended", isRecommended_);
  in("offerAction", offerAction_);
}

}
