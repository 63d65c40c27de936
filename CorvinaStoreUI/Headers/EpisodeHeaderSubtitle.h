#pragma once

#include <cstdint>
#include <string>

#include "CorvinaStoreUI/Headers/EpisodeHeaderLabel.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

enum class EpisodeHeaderSubtitleTextStyle : std::uint8_t { capitalizedFirstLetter, uppercased };

// When an episode was published, its number, and how much of it is left to hear.
class EpisodeHeaderSubtitle : public EpisodeHeaderLabel {
 public:
  void init(EpisodeHeaderSubtitleTextStyle style, const Ref<BaseObjectGraph>& asPartOf);

 protected:
  void show(const Ref<EpisodeHeader>& episodeHeader, const EpisodePlayState* state) override;

 private:
  EpisodeHeaderSubtitleTextStyle style_ = EpisodeHeaderSubtitleTextStyle::capitalizedFirstLetter;
  std::string explicitSymbol_{};
};

}

}
