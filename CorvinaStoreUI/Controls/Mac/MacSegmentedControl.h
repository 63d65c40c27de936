// A row of segments for the Mac, drawn with the host's pictures. It looks inactive while its window is.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIImage;

namespace CorvinaStoreUI {

class ControlSegment;
struct ControlSegmentState {
  bool isSelected = false, isHighlighted = false, isInactive = false;  // the last: in a window that isn't the key one
  bool operator==(const ControlSegmentState&) const = default;
};

class MacSegmentedControl : public UIControl {
 public:
  enum class Style : std::uint8_t { chrome, content, clear };
  struct Item {
    std::optional<std::string> title{};  // with a glyph only spoken
    Ref<UIImage> glyph{};
  };
  void init(Style style, const std::vector<Item>& items);
  bool allowsDeselection() const { return allowsDeselection_; }  // false
  void setAllowsDeselection(bool allows) { allowsDeselection_ = allows; }
  std::optional<int> selectedSegmentIndex() const;
  void setSelectedSegmentIndex(std::optional<int> index);  // in code never sends valueChanged

  bool beginTracking(UITouch& touch, UIEvent* event) override;
  bool continueTracking(UITouch& touch, UIEvent* event) override;
  void endTracking(UITouch* touch, UIEvent* event) override;
  void cancelTracking(UIEvent* event) override;
  void didMoveToWindow() override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;

 private:
  std::optional<int> segmentAt(CGPoint point) const;
  void highlight(std::optional<int> index) { mark(&ControlSegmentState::isHighlighted, index); }
  void mark(bool ControlSegmentState::*what, std::optional<int> index);  // marks this segment and no other
  void updateWindowState();

  std::vector<Ref<ControlSegment>> segments_{};
  bool allowsDeselection_ = false;
};

}

}
