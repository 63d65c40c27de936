// One segment of a MacSegmentedControl.
#pragma once

#include <cstdint>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Mac/MacSegmentedControl.h"

namespace CorvinaKit {

class UIImageView;
class UILabel;

namespace CorvinaStoreUI {

class ControlSegment : public UIView {
 public:
  // In reading order: from right to left, left means the right end. backgroundAssetName swaps the
  // two.
  enum class Position : std::uint8_t { left, middle, right };
  using ControlState = ControlSegmentState;
  // Creates the subviews, so setControlState and hasTitle must not be called before it.
  void init(MacSegmentedControl::Style style, Position position, const MacSegmentedControl::Item& item);
  const ControlState& controlState() const { return controlState_; }
  // Redraws only if the state differs.
  void setControlState(ControlState state);
  bool hasTitle() const;

  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  std::optional<CGPath> accessibilityPath() const override;

 private:
  // None if nothing is to be drawn behind the segment.
  std::optional<std::string> backgroundAssetName() const;
  // Reads style, position and state afresh, so it has to run after any of them changes.
  void updateAppearance();

  MacSegmentedControl::Style style_ = MacSegmentedControl::Style::chrome;
  Position position_ = Position::left;
  ControlState controlState_{};
  Ref<UIImageView> backgroundImageView_{}, glyphImageView_{};
  // Its text is none when the item has a glyph, which is how hasTitle tells the two apart.
  Ref<UILabel> label_{};
};

}

}
