// What a listener writes about a show.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"

namespace CorvinaKit::MercatorKit {

struct PodcastReview {
  std::string title{}, body{};
  std::optional<std::string> nickname{};
  double rating = 0;  // 0…1
  JSON metadata{};
  bool isEmpty() const;
};

}
