#pragma once

#include <cstdint>

#include "CorvinaStoreUI/Headers/EpisodeHeaderLabel.h"

namespace CorvinaKit::CorvinaStoreUI {

enum class EpisodeHeaderEntitlementDisplayStyle : std::uint8_t { oneLine, twoLines };

// Beside the play button: whether the listener's subscription covers the episode, or when it was played.
class EpisodeHeaderEntitlementDisplay : public EpisodeHeaderLabel {
 public:
  void init(EpisodeHeaderEntitlementDisplayStyle style);

 protected:
  void show(const Ref<EpisodeHeader>& episodeHeader, const EpisodePlayState* state) override;

 private:
  std::string subscriptionText(const Ref<EpisodeHeader>& episodeHeader) const;

  EpisodeHeaderEntitlementDisplayStyle style_ = EpisodeHeaderEntitlementDisplayStyle::oneLine;
};

}
