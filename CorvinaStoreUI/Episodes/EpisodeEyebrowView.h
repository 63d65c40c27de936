// The small line above an episode's title: a checkmark once it was played, the now-playing mark, and the caption.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImageView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class EpisodeEyebrowView : public UIView {
 public:
  void init(Ref<UIView> nowPlayingMark);  // may be none
  const Ref<DynamicTypeLabel>& label() const { return label_; }
  void setCaption(std::optional<std::string> caption);
  void setPlayed(bool isPlayed);
  bool showsNowPlayingMark() const;
  void setShowsNowPlayingMark(bool shows);
  void setColor(const Ref<UIColor>& color);  // the checkmark keeps its own

  CGSize sizeThatFits(CGSize size) const override;  // takes the whole width
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void layoutSubviews() override;

 private:
  void updateCheckmarkSize();
  CGFloat widthBeforeCaption() const;
  void contentDidChange();

  Ref<UIView> nowPlayingMark_{};
  Ref<UIImageView> checkmark_{};  // from the first played episode on
  Ref<DynamicTypeLabel> label_{};
};

}

}
