// How listeners have rated a show.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

// After read, countsPerStar has five entries or is left as it was.
class Ratings : public ShelfModel {
 public:
  // On the scale of 0 to 5 stars, unlike PodcastReview's rating of 0 to 1.
  MERCATOR_PROPERTY(float, average, setAverage)
  MERCATOR_PROPERTY(int, total, setTotal)
  MERCATOR_PROPERTY(std::optional<std::vector<int>>, countsPerStar, setCountsPerStar)  // five stars first
  void read(ModelReader& in) override;
};

}
