#pragma once

#include <functional>

#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "CorvinaStoreUI/Text/Mark.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit::CorvinaStoreUI {

// The tinted place behind a marked piece of text, which takes the taps. MarkedLabel makes them.
class MarkButton : public UIControl, public HoverableView {
 public:
  enum class Style { none, interactive, labelActive, hovered, touchDown };
  void init(Mark mark);
  const Mark& mark() const { return mark_; }  // the part of the mark that stands on one line
  void setMark(Mark mark) { mark_ = std::move(mark); }
  Style style() const { return style_; }
  void setStyleDidChange(std::function<void(MarkButton&)> handler) { styleDidChange_ = std::move(handler); }
  void setLabelActive(bool isActive);

  void setHighlighted(bool isHighlighted) override;
  void setUserInteractionEnabled(bool isEnabled) override;
  void setHovering(bool isHovering) override;
  bool animateHoverChanges() const override { return false; }

 private:
  void updateAppearance();

  Mark mark_{};
  std::function<void(MarkButton&)> styleDidChange_{};
  Style style_ = Style::none;
  bool isLabelActive_ = false;
};

}
