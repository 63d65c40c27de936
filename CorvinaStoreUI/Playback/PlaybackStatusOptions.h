// What a playback status view may show, and how it looks.
#pragma once

#include <cstdint>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;
class UIImage;

namespace CorvinaStoreUI {

enum class PlaybackStatusBarStyle : std::uint8_t {  // PlaybackStatusView::ProgressBarStyle
  hidden,
  regular,
  legacyEpisodeCell,
  flexibleHorizontalLayout,
  compactHorizontalLayout
};
struct PlaybackStatusBarMetrics {
  CGFloat barHeight = 0, cornerRadius = 0;
  // Of a bar beside the text; one under the text has the minimum width.
  CGFloat maximumBarWidth = 0, minimumBarWidth = 0;
};
PlaybackStatusBarMetrics metrics(PlaybackStatusBarStyle of);

struct PlaybackStatusStyleOptions {  // PlaybackStatusView::StyleOptions
  static constexpr std::uint32_t progress = 1, checkmark = 2, duration = 4, timeRemaining = 8, playedTitle = 16,
                                 playedDate = 32, uppercased = 64;
  static constexpr std::uint32_t abbreviateToFit = 128;  // then without the bar, at last without the text
  static constexpr std::uint32_t stacked = 256;  // the bar under the text
  static constexpr std::uint32_t animated = 1024;
};

struct PlaybackStatusTheme {  // PlaybackStatusView::ThemeOptions
  Ref<UIColor> progressColor{}, trackColor{}, textColor{};
  FontUseCase textFont = IdiomSpecificFontUseCase::playbackStatus();
  Ref<UIColor> playedIndicatorsColor{};
  Ref<UIImage> episodePlayedIcon{};
  bool operator==(const PlaybackStatusTheme&) const = default;
  static const PlaybackStatusTheme &standard(), &tinted(), &muted(), &selected();
};

}

}
