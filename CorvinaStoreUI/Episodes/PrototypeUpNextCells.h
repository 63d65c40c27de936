// The cells of Up Next with the score by which each episode got there.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeUpNextCollectionViewCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class UpNextScoreButton;

// A multi-show cell whose text gives way to the button, since spaceBesideText feeds the base's
// rowLayout. The play controls below keep their full width.
class PrototypeUpNextMultiShowEpisodeCell : public MultiShowEpisodeCell {
 public:
  void init(CGRect frame) override;
  const Ref<UpNextScoreButton>& infoButton() const { return infoButton_; }
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void layoutSubviews() override;

 protected:
  CGFloat spaceBesideText() const override;

 private:
  Ref<UpNextScoreButton> infoButton_{};
};

// Here the button is placed over the finished layout. This class overrides nothing to narrow the
// text, and it passes no trailing margin to the button.
class PrototypeUpNextEpisodeCollectionViewCell : public EpisodeUpNextCollectionViewCell {
 public:
  void init(CGRect frame) override;
  const Ref<UpNextScoreButton>& infoButton() const { return infoButton_; }
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void layoutSubviews() override;

 private:
  Ref<UpNextScoreButton> infoButton_{};
};

}
