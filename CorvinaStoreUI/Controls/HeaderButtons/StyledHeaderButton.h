#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIColor;
class UIVisualEffect;

namespace CorvinaStoreUI {

enum class GlyphButtonStyle : std::uint8_t { default_, blurryBackground, filledBackground };

// Views that a page restyles while the header under them scrolls away. Their tint is the view's.
class StyledHeaderButton {
 public:
  virtual ~StyledHeaderButton() = default;
  virtual void setBlurEffect(Ref<UIVisualEffect> effect) = 0;  // none: no blur
  virtual GlyphButtonStyle style() const = 0;
  virtual void setStyle(GlyphButtonStyle style) = 0;
  virtual Ref<UIColor> platterFillColor() const = 0;
  virtual void setPlatterFillColor(Ref<UIColor> color) = 0;
  virtual std::optional<std::string> vevGroupName() const = 0;  // views with the same name share one blurred background
  virtual void setVevGroupName(std::optional<std::string> name) = 0;
};

}

}
