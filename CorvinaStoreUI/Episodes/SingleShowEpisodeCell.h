#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class CachingArtworkView;

// An episode on the page of its show: its text, artwork if it has its own, and the play controls below both.
class SingleShowEpisodeCell : public EpisodeRowCell {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  const Ref<CachingArtworkView>& artworkView() const { return artworkView_; }  // hidden without artwork

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;

 protected:
  CellLayout rowLayout() override;

 private:
  Ref<CachingArtworkView> artworkView_{};
};

}
