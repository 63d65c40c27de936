// The link from an episode to its show.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class PodcastDetail;

struct ShowLinkInfo {
  enum class Kind { show, showTitle, newEpisodes, newerEpisodes, moreEpisodes } kind = Kind::show;
  int count = 0;  // of the last three
  Ref<PodcastDetail> podcast{};
};

}
