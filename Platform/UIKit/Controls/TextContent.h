#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/TextLayout.h"

namespace CorvinaKit {

class UIFont;
class UIView;

// The text of a label or text view, with the font and alignment of what has none of its own. Measuring and showing have
// a layout each, so that a view which is measured again and again doesn't lose what it shows.
class TextContent {
 public:
  std::optional<std::string> text() const;  // of an attributed text: its plain characters
  Ref<NSAttributedString> attributedText() const { return attributedText_; }  // none after setText
  bool setText(std::optional<std::string> text);  // whether it has changed
  bool setAttributedText(Ref<NSAttributedString> text);
  const AttributedString& value() const { return value_; }
  void addLook(const std::function<void(AttributedString&)>& change);  // to what is shown, not to the text that was set

  Ref<UIFont> font;  // system 17
  NSTextAlignment alignment = NSTextAlignment::natural;

  TextContent();
  Ref<TextLayout> layout(const NSTextContainer& container, const UIView& view, CGFloat minimumScaleFactor = 1) const;

  struct Fitting {  // a view that has just the size for the text
    CGSize size{};  // rounded up to the pixel
    CGFloat firstBaselineFromTop = 0, lastBaselineFromBottom = 0;
  };
  Fitting fitting(const NSTextContainer& container, const UIView& view) const;

 private:
  Ref<TextLayout> layout(NSLayoutManager& manager, const NSTextContainer& container, const UIView& view) const;

  Ref<NSAttributedString> attributedText_{};
  AttributedString value_{};
  bool isSet_ = false;
  Ref<NSLayoutManager> shown_, measured_;
};

}
