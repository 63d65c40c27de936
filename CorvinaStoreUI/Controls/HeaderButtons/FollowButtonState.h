// What a follow button shows, worked out from what its presenter reports.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIContextMenuConfiguration;
class UIView;

namespace MercatorKit {
class FollowButtonPresenter;
struct FollowState;
}

namespace CorvinaStoreUI {

struct FollowButtonState {
  enum class Kind : std::uint8_t { hidden, follow, loading, followed } kind = Kind::hidden;
  enum class AutoDownload : std::uint8_t { off, on, paused } autoDownload = AutoDownload::off;  // once followed
  static FollowButtonState from(const FollowState& state, ZTPodcastEpisodeLimit episodeLimit,
                                CapacityLevel capacityLevel);
  bool isFollowed() const { return kind == Kind::followed; }
  bool isPaused() const { return isFollowed() && autoDownload == AutoDownload::paused; }
  bool changesNothingAfter(const FollowButtonState& state) const;  // hidden and loading are always shown anew
  std::optional<Glyph> glyph() const;  // none while hidden or loading
  std::optional<std::string> accessibilityLabel() const;
};

// The menu of a show that is followed, built when it opens.
Ref<UIContextMenuConfiguration> followMenu(const Ref<UIView>& openedFrom, const Ref<FollowButtonPresenter>& presenter);

}

}
