// Measuring text is the expensive part of laying out a page. Whoever needs the size of a text asks here, where each is
// measured once.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/NSStringDrawing.h"

namespace CorvinaKit {

class UIFont;
class UILabel;

namespace CorvinaUI {
struct LanguageAwareString;
}

namespace CorvinaStoreUI {

// As boundingRect measures them, remembered until the app enters the background. No text: zero.
CGRect cachedBoundingRect(std::optional<std::string_view> text, CGSize with, std::uint32_t options,
                          const TextAttributes& attributes = {}, const NSStringDrawingContext* context = nullptr);
CGRect cachedBoundingRect(const Ref<NSAttributedString>& text, CGSize with, std::uint32_t options,
                          const NSStringDrawingContext* context = nullptr, const Ref<UIFont>& fontWhereNone = {});

CGRect measuredRect(const UILabel& label, CGSize fitting, const NSStringDrawingContext& context);
CGFloat textHeight(std::string_view text, CGFloat forWidth, const Ref<UIFont>& font, int numberOfLines = 0);

struct CutText {  // of which only some lines show, and then a "more"
  const LanguageAwareString& text;
  int numberOfLines = 1;
  CGFloat width = 0, moreWidth = 0;
  NSLineBreakMode lineBreakMode = NSLineBreakMode::byWordWrapping;
};
// Whether the "more" stands at the left: it stands beside the last line if that is short, or else over its end.
bool endsAtLeft(const CutText& text, UIUserInterfaceLayoutDirection interface);

}

}
