// The badges at the trailing edge of an episode's row: bookmark, download and more.
#pragma once

#include <map>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/EpisodeStateControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStyle.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// A glyph button that shows whether an episode is bookmarked. It holds its presenter strongly and
// gives itself to it weakly.
class BookmarkBadge : public GlyphButton, public BookmarkButtonView {
 public:
  void init(const PlayControlsIconsSet& iconsSet);
  void setBookmarkButtonPresenter(Ref<BookmarkButtonPresenter> presenter);  // which shows its state here
  void update(bool isBookmarked) override;
  std::optional<std::string> accessibilityLabel() const override;
  std::optional<std::string> accessibilityValue() const override;

 private:
  void toggle();

  Ref<BookmarkButtonPresenter> bookmarkButtonPresenter_{};
  // Both glyphs are kept from init(), so that update() can switch between them.
  Glyph bookmarked_{}, notBookmarked_{};
};

// Owns the badges and the presenter that decides about them.
class EpisodeStateControlsStackView : public UIStackView {
 public:
  static constexpr CGFloat buttonSize = 28, spacing = 6;
  void init(const PlayControlsIconsSet& style, Ref<EpisodeStateControlsPresenter> episodeStateControlsPresenter,
            NSDirectionalEdgeInsets expandedTapAreaInsets);
  const Ref<BookmarkBadge>& bookmarkBadge() const { return bookmarkBadge_; }
  const Ref<DownloadButton>& downloadBadge() const { return downloadBadge_; }
  const Ref<DynamicContextMenuButton>& moreButton() const { return moreButton_; }
  // Expects one of the three controls above, whose last visibility it remembers.
  void setVisibility(BadgeVisibility visibility, UIView& of, bool animated);
  void layoutSubviews() override;

 private:
  void extendMoreButton();  // its taps reach to the edges of the area in which the row is tapped

  Ref<BookmarkBadge> bookmarkBadge_{};
  Ref<DownloadButton> downloadBadge_{};
  Ref<DynamicContextMenuButton> moreButton_{};
  // The visibility last asked for, by view. The keys are plain pointers, valid because the views
  // are held by the fields above.
  std::map<const UIView*, BadgeVisibility> currentVisibilities_{};
  Ref<EpisodeStateControlsPresenter> presenter_{};
  // Left at its default, the more button keeps its own tap area.
  NSDirectionalEdgeInsets expandedTapAreaInsets_{};
};

}
