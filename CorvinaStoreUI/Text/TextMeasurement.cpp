/*
 * Measures texts through a cache keyed by a hash of what goes into the measurement. The public
 * functions gather text, size, options, attributes and drawing context into a CacheKey and pass a
 * closure that does the real measuring. Labels and plain strings are brought into that form first.
 * The last function measures nothing through the cache: it works out at which side a cut text
 * ends.
 */
#include "CorvinaStoreUI/Text/TextMeasurement.h"

#include <algorithm>
#include <limits>
#include <string>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using TextKey = NSAttributedStringKey;

class CacheKey {  // the hash alone stands for the text, so the cache holds no copies
 public:
  CacheKey(std::string_view text, CGSize size, std::uint32_t options) {
    add(text);
    add(float(size.width));
    add(float(size.height));
    add(options);
  }

  template <class T> void add(const T& value) { mix(std::hash<T>()(value)); }

  void add(const TextAttributes& attributes) {
    for (const auto& [key, value] : attributes) {
      add(key.name);
      if (const auto hash = value.hash()) mix(*hash);
    }
  }

  // A field that sways the measurement but is not added here would let two different contexts
  // share one cached rectangle.
  void add(const NSStringDrawingContext& context) {
    const CGFloat lengths[] = {context.minimumScaleFactor,   context.actualScaleFactor, context.baselineOffset,
                               context.scaledBaselineOffset, context.scaledLineHeight,  context.firstBaselineOffset};
    const int counts[] = {context.wantsNumberOfLineFragments, context.numberOfLineFragments,
                          context.maximumNumberOfLines,       context.wantsBaselineOffset,
                          context.wantsScaledBaselineOffset,  context.wantsScaledLineHeight};
    for (const auto length : lengths) add(length);
    for (const auto count : counts) add(count);
  }

  std::uint64_t value() const { return hash_; }

 private:
  // Each value is mixed into the result of those before it, so the order of the calls counts.
  // Multiplying by an odd number loses no bits, and the shift then brings the high ones down into
  // the low half.
  void mix(std::uint64_t value) {
    hash_ = (hash_ ^ value) * 0x9e3779b97f4a7c15;
    hash_ ^= hash_ >> 32;
  }

  std::uint64_t hash_ = 0x2545f4914f6cdd1d;
};

// The static belongs to the template instance, and each closure has its own type, so plain and
// attributed texts get separate caches. Neither cache is ever freed.
template <class Measure> CGRect cached(const CacheKey& key, const Measure& measure) {
  static const auto& cache = *new auto(make<Cache<std::uint64_t, CGRect>>(true));
  return cache->get(key.value(), measure);
}

AttributedString withFontEverywhere(AttributedString text, const Ref<UIFont>& font) {
  for (const auto& run : text.runs(TextKey::font, text.fullRange()))
    if (!run.value) text.addAttribute(TextKey::font, font, run.range);
  return text;
}

}

CGRect cachedBoundingRect(std::optional<std::string_view> text, CGSize size, std::uint32_t options,
                          const TextAttributes& attributes, const NSStringDrawingContext* context) {
  // No text gives an empty rectangle, whereas an empty string is still measured.
  if (!text) return {};
  CacheKey key(*text, size, options);
  key.add(attributes);
  if (context) key.add(*context);
  return cached(key, [&] { return boundingRect(std::string(*text), size, options, attributes, context); });
}

CGRect cachedBoundingRect(const Ref<NSAttributedString>& text, CGSize size, std::uint32_t options,
                          const NSStringDrawingContext* context, const Ref<UIFont>& fontWhereNone) {
  if (!text) return {};
  CacheKey key(text->string(), size, options);
  for (const auto& run : text->value().runs()) {
    // Where a run starts has to be in the key: "abc" with its second run from 1 or from 2 has the
    // same characters and the same attributes in the same order.
    key.add(run.range.location);
    key.add(*run.attributes);
  }
  if (fontWhereNone) key.add(fontWhereNone);
  if (context) key.add(*context);
  return cached(key, [&] {
    // Fonts are filled in only inside the closure, so the text is not copied just to look up a
    // key.
    const auto& own = text->value();
    return boundingRect(fontWhereNone ? withFontEverywhere(own, fontWhereNone) : own, size, options, context);
  });
}

CGRect measuredRect(const UILabel& label, CGSize size, const NSStringDrawingContext& context) {
  constexpr auto options = NSStringDrawingOptions::usesLineFragmentOrigin;
  if (const auto attributed = label.attributedText())
    return cachedBoundingRect(attributed, size, options, &context, label.font());
  return cachedBoundingRect(label.text(), size, options, {{TextKey::font, label.font()}}, &context);
}

CGFloat textHeight(std::string_view text, CGFloat width, const Ref<UIFont>& font, int numberOfLines) {
  // Gives no height to an empty text, instead of leaving it to the measurement.
  if (text.empty()) return 0;
  const NSStringDrawingContext context{.maximumNumberOfLines = numberOfLines};
  const TextAttributes attributes{{TextKey::font, font}, {TextKey::paragraphStyle, wordWrappingParagraphStyle()}};
  return cachedBoundingRect(text, {width, std::numeric_limits<CGFloat>::max()},
                            NSStringDrawingOptions::usesLineFragmentOrigin, attributes, &context)
      .height();
}

// True if the end of the last shown line, where something moreWidth wide is to go, is at the left.
// If the text runs the way the interface does, its direction decides alone.
bool endsAtLeft(const CutText& cut, UIUserInterfaceLayoutDirection interface) {
  using Direction = UIUserInterfaceLayoutDirection;
  const auto& [text, numberOfLines, width, moreWidth, lineBreakMode] = cut;
  const int last = std::max(numberOfLines - 1, 0);
  const bool runsToLeft = text.writingDirection(last, width, lineBreakMode) == Direction::rightToLeft;
  const bool standsAtRight = interface == Direction::rightToLeft;  // as all lines do there, whichever way they run
  if (runsToLeft == standsAtRight) return runsToLeft;
  const auto layout = make<TextLayout>(text.text, NSTextContainer{.size = {width, 0}, .lineBreakMode = lineBreakMode});
  const auto& lines = layout->lines();
  // Text running right in a right-to-left interface stands at the right edge, so free space is at
  // the left. With width 300, moreWidth 60 and a last line of 220, the 80 left over are enough and
  // the answer is true; with a line of 260 they are not, and the text's own direction decides. A
  // text with too few lines counts as having no room.
  const bool hasRoom = int(lines.size()) > last && width - lines[std::size_t(last)].usedRect.width() >= moreWidth;
  return hasRoom ? standsAtRight : runsToLeft;
}

}
