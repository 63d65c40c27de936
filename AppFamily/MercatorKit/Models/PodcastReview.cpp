#include "AppFamily/MercatorKit/Models/PodcastReview.h"

namespace MercatorKit {

bool PodcastReview::isEmpty() const { return title.empty() && body.empty() && rating == 0; }

}
