// Decides which badges an episode's row shows, and tints them for the state of the row.
#pragma once

#include "AppFamily/MercatorKit/Buttons/BookmarkButtonPresenter.h"
#include "AppFamily/MercatorKit/Buttons/DownloadButtonPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "CorvinaStoreUI/Controls/EpisodeCellState.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace MercatorKit {
class EpisodeControllerProtocol;
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class EpisodeStateControlsStackView;

// The stack view turns notVisible into zero alpha and notInLayout into a hidden view as well,
// which gives up its room.
enum class BadgeVisibility { visible, notVisible, notInLayout };  // notVisible keeps its place
enum class EpisodeStateControlsLayoutType {
  flexible,  // a badge that has nothing to say leaves the row
  static_  // it leaves a gap
};

// The stack view holds this presenter strongly and is held weakly in return, so that the two don't
// keep each other alive. The same goes for the two button presenters, which get this object as a
// weak delegate.
class EpisodeStateControlsPresenter : public Object,
                                      public BookmarkButtonPresenterDelegate,
                                      public DownloadButtonPresenterDelegate,
                                      public ContextMenuConfigurationProvider {
 public:
  // Call it once before configure(): the episode controller comes out of the graph here, and the
  // graph is kept to make the button presenters of each episode.
  void init(EpisodeStateControlsLayoutType layoutType, Ref<BaseObjectGraph> graph);
  // Replaces both button presenters and hands them to the badges, so it can be called again when
  // the row shows another episode. Hovering and selection are kept.
  void configure(Ref<LegacyEpisodeLockup> episode);
  void setEpisodeStateControlsView(Weak<EpisodeStateControlsStackView> view) { view_ = std::move(view); }
  const Ref<LegacyEpisodeLockup>& episode() const { return episode_; }
  bool isHoveringOverSuperview() const { return isHovering_; }
  void setHoveringOverSuperview(bool isHovering);
  bool isSuperviewSelected() const { return isSelected_; }
  void setSuperviewSelected(bool isSelected);
  EpisodeCellState cellState() const;  // selected comes before hovering
  // Can be called at any time, also without a view or an episode.
  void update(bool animated);

  void didWireView(BookmarkButtonPresenter& presenter, EpisodeBookmarkState initialState) override;
  void stateDidChange(BookmarkButtonPresenter& presenter, EpisodeBookmarkState state) override;
  void didWireView(DownloadButtonPresenter& presenter, DownloadButtonState initialState) override;
  void stateDidChange(DownloadButtonPresenter& presenter, DownloadButtonState state) override;
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(const PresentationSource& presentationSource,
                                                           const InteractionContext& interactionContext) override;

 private:
  // Maps a badge that isn't shown to the gap or the removal that layoutType_ asks for.
  BadgeVisibility visibility(bool isShown) const;
  void updateTints(EpisodeStateControlsStackView& view) const;

  Weak<EpisodeStateControlsStackView> view_{};
  EpisodeStateControlsLayoutType layoutType_ = EpisodeStateControlsLayoutType::flexible;
  // hasMenu_ is asked for once per configure(), so a menu that comes or goes later shows with the
  // next one.
  bool isHovering_ = false, isSelected_ = false, hasMenu_ = false;
  Ref<LegacyEpisodeLockup> episode_{};
  // Null for an episode without an identifier, which therefore can't be bookmarked.
  Ref<BookmarkButtonPresenter> bookmarkButtonPresenter_{};
  Ref<DownloadButtonPresenter> downloadButtonPresenter_{};
  Ref<BaseObjectGraph> graph_{};
  Ref<EpisodeControllerProtocol> episodeController_{};
};

}

}
