// How the play controls of a row are arranged, and their glyphs.
#pragma once

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/DownloadButton.h"

namespace CorvinaKit::CorvinaStoreUI {

enum class PlayControlsStyle {
  full,  // the play button and the badges
  oldFull,  // a round play glyph, the playback status and the badges
  compact,  // the status over its bar, and the badges
  onlyProgress,
  onlyBadges
};

struct PlayControlsIconsSet {
  Glyph bookmarked{}, notBookmarked{};
  DownloadButtonStyle downloadButtonStyle{};
  Glyph more{};
  static const PlayControlsIconsSet &medium(), &large();
};

}
