// A small ring that fills clockwise, or turns while nobody knows how long it will take.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/EpisodeCellState.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class CAShapeLayer;

namespace CorvinaStoreUI {

struct CircularProgressStyle {  // CircularProgressView::Style
  std::optional<CGSize> size{};  // none: the view's
  CGFloat lineWidth = 2;
  std::optional<CGSize> stopGlyphSize{};  // the square within the ring that says "tap to stop"
  CGFloat stopGlyphCornerRadius = 0;
  std::optional<UIFontMetrics> fontMetrics{};  // by which all of it follows the text size
};

class CircularProgressView : public UIView {
 public:
  using Style = CircularProgressStyle;
  using ProgressState = std::optional<CGFloat>;  // from 0 to 1; none: indeterminate
  void init(Style style);
  const Style& style() const { return style_; }
  void setStyle(Style style);
  std::optional<EpisodeCellState> episodeCellState() const { return episodeCellState_; }
  void setEpisodeCellState(std::optional<EpisodeCellState> state);  // none: in the tint colour
  ProgressState progressState() const { return progressState_; }
  void setProgressState(ProgressState state);

  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void didMoveToWindow() override;
  void layoutSubviews() override;

 private:
  bool isSpinning() const { return progressState_.value_or(0) == 0; }
  void updateAppearance();
  void updateColors();
  void updateRotation();

  Style style_{};
  std::optional<EpisodeCellState> episodeCellState_{};
  ProgressState progressState_{};
  Ref<CAShapeLayer> backgroundRing_{}, ring_{}, stopSign_{};
  bool isTurning_ = false;
};

}

}
