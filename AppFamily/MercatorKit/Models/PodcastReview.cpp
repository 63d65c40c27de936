/*
 * Tells whether a review has no content.
 */
#include "AppFamily/MercatorKit/Models/PodcastReview.h"

namespace CorvinaKit::MercatorKit {

// A nickname or metadata alone doesn't count.
bool PodcastReview::isEmpty() const { return title.empty() && body.empty() && rating == 0; }

}
