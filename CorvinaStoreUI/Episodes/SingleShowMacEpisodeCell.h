#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/MacEpisodeCell.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"

namespace CorvinaKit::CorvinaStoreUI {

class GlyphButton;

// An episode in a list of its show. The pointer brings a play button into the margin.
class SingleShowMacEpisodeCell : public MacEpisodeCell, public PlayControlsPresenterDelegate {
 public:
  const Ref<GlyphButton>& playPauseButton() const { return playPauseButton_; }
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void setSelected(bool isSelected) override;
  void setHovering(bool isHovering) override;
  void playControlsPresenterDidUpdate(PlayControlsPresenter& presenter, PlayButtonState state) override;
  void layoutSubviews() override;

 protected:
  void setUpViews(const Ref<BaseObjectGraph>& objectGraph) override;
  CGFloat backgroundOverhang() const override { return 28; }  // behind the button

 private:
  void updatePlayPauseButton();

  Ref<GlyphButton> playPauseButton_{};
};

}
