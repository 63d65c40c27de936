// What the play button of a page's header needs to know of the episode that it plays.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"

namespace CorvinaKit {

namespace MercatorKit {
class Episode;
class EpisodeHeader;
}

namespace CorvinaStoreUI {

enum class SmartPlayContext { episodePage, showPage };
enum class SmartPlayPlatformContext { carDisplay, iOS };

struct SmartPlayEpisode {
  EpisodeType type = EpisodeType::unknown;
  ShowType showType = ShowType::episodic;
  ZTEpisodeEntitlementState entitlementState = ZTEpisodeEntitlementState::none;
  std::optional<OrrinId> orrinId{}, channelOrrinId{};
  std::optional<std::string> uuid{};  // in the library; an empty one counts as none
  std::optional<std::int64_t> number{}, seasonNumber{};
  std::optional<std::string> title{};
  std::optional<int> showTypeSetting{};
  static SmartPlayEpisode from(const Episode& episode);
  static SmartPlayEpisode from(const EpisodeHeader& header);
};

}

}
