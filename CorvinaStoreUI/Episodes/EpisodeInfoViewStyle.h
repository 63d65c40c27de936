// What the text of an episode's row is made of, in order, and how many lines it may take.
#pragma once

#include <cstdint>
#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"

namespace CorvinaKit::CorvinaStoreUI {

enum class EpisodeInfoViewElement : std::uint8_t { header, title, description, footer };
FontUseCase fontUseCase(EpisodeInfoViewElement element);
FontUseCase unplayedEpisodeTitleFontUseCase();

enum class EpisodeInfoViewStyle : std::uint8_t {
  singleShow,
  multiShow,
  chart,
  card,
  compactCard,
  macEpisodeList,
  macEpisodeSwoosh
};

struct EpisodeInfoViewComponents {
  std::vector<EpisodeInfoViewElement> elements{};
  int numberOfLines = 0;  // that title and description share
};
EpisodeInfoViewComponents componentsOf(EpisodeInfoViewStyle style);

struct EpisodeInfoViewCapabilities {
  bool hoverable = false;  // the title is a link under the pointer
  bool summaryHTMLParsing = false;
};

}
