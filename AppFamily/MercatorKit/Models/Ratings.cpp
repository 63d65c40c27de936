/*
 * Reads the average, the total and the counts per star, and keeps the counts only if they fit.
 */
#include "AppFamily/MercatorKit/Models/Ratings.h"

#include <algorithm>
#include <limits>

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void Ratings::read(ModelReader& in) {
  constexpr std::size_t stars = 5;
  ShelfModel::read(in);
  in.inRange("average", average_, 0.0f, float(stars));
  // Read before the counts, which are capped by it.
  in.inRange("total", total_, 0, std::numeric_limits<int>::max());
  std::optional<std::vector<unsigned>> counts;
  in("countsPerStar", counts);
  if (counts && counts->size() == stars) {
    countsPerStar_.emplace();
    // With a total of 10, counts 12, 3, 0, 0, 0 become 10, 3, 0, 0, 0. The cap also keeps the cast
    // to int in range.
    for (const auto count : *counts) countsPerStar_->push_back(int(std::min(count, unsigned(total_))));
  } else if (counts) {
    in.report("Wrong value", "countsPerStar should have a count for each star");
  }
}

}
