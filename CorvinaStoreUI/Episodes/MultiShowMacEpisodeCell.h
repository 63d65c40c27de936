/*
 * Declares a Mac episode cell that fits artwork in through its base's hooks for setup, text inset
 * and layout, and hands out the artwork view and its container through the two artwork interfaces.
 */
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Episodes/MacEpisodeCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class ArtworkContainer;
class LegacyArtworkWithPlaybackStatusView;

// An episode in a list of several shows, with artwork that plays it.
class MultiShowMacEpisodeCell : public MacEpisodeCell,
                                public LegacyCellWithArtworkView,
                                public HoverableLegacyCellWithArtworkContainer {
 public:
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;
  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }

 protected:
  void setUpViews(const Ref<BaseObjectGraph>& objectGraph) override;
  CGFloat textInset() const override;
  CellLayout rowLayout() override;

 private:
  // This and the container are null until setUpViews has run. applyModel uses them unchecked and
  // gives the model to both, which is why the wrapped view is kept here too.
  Ref<LegacyArtworkWithPlaybackStatusView> artworkView_{};
  Ref<ArtworkContainer> artworkContainer_{};
};

}
