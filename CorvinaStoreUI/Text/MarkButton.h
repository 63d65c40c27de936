#pragma once

#include <functional>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Cells/HoverableView.h"
#include "Platform/Foundation/NSRange.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaStoreUI {

struct Mark {
  NSRange charRange{};  // of a button: its piece on one line
  MarkAttributes attributes{};
  bool operator==(const Mark&) const = default;
};

// The tinted place behind a marked piece of text, which takes the taps. MarkedLabel makes them.
class MarkButton : public UIControl, public HoverableView {
 public:
  enum class Style { none, interactive, labelActive, hovered, touchDown };
  void init(Mark mark);
  const Mark& mark() const { return mark_; }
  void setMark(Mark mark) { mark_ = std::move(mark); }
  Style style() const { return style_; }
  void setStyleDidChange(std::function<void(MarkButton&)> handler) { styleDidChange_ = std::move(handler); }
  void setLabelActive(bool isActive);
  void updateAppearance();

  void setHighlighted(bool isHighlighted) override;
  void setUserInteractionEnabled(bool isEnabled) override;
  bool isHovering() const override { return isHovering_; }
  void setHovering(bool isHovering) override;
  bool animateHoverChanges() const override { return false; }

 private:
  Mark mark_{};
  std::function<void(MarkButton&)> styleDidChange_{};
  Style style_ = Style::none;
  bool isLabelActive_ = false, isHovering_ = false;
};

}
