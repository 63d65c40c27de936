/*
 * Splits a text into paragraphs at its line breaks and fills lines from them, at full size first
 * and then smaller if that is allowed. Each attempt starts with an empty result_; addLines appends
 * to its lines and contents in step, shaping a paragraph when it is first reached, and placeLines
 * then aligns the lines and applies the scale. Shaped text, spans and heights stay in paragraphs_
 * for the next attempt. The contents point into that vector, so whoever uses them has to hold on
 * to what takeParagraphs hands over.
 */
#include "Platform/Graphics/LineBreaker.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

using Direction = UIUserInterfaceLayoutDirection;
using Key = NSAttributedStringKey;

namespace {
constexpr CGFloat unlimited = 100000;
constexpr CGFloat tolerance = 0.001;  // sums of widths differ in the last digits

// A side of zero or less, or of 100000 and more, means no limit. Infinity stays infinite when
// divided by the scale.
CGFloat limit(CGFloat side) { return side > 0 && side < unlimited ? side : HUGE_VAL; }

bool isLineBreak(char16_t unit) { return unit == '\n' || unit == '\r' || unit == 0x2028 || unit == 0x2029; }

std::u16string utf16(std::string_view text) {
  std::u16string result;
  result.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    auto character = decodeCharacter(text, at);
    auto code = character.codePoint;
    if (code > 0xFFFF) {
      // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 contributes after the shift: U+1F600 becomes
      // 0xD83D and 0xDE00.
      result += char16_t(0xD7C0 + (code >> 10));
      result += char16_t(0xDC00 | (code & 0x3FF));
    } else {
      result += char16_t(code);
    }
    at += character.length;
  }
  return result;
}

LineHeight heightOf(const UIFont& font) { return {font.ascender(), -font.descender()}; }

// Without an offset the image stands on the baseline with its full height.
LineHeight heightOf(const UIImage& image) {
  auto below = image.baselineOffsetFromBottom().value_or(0);
  return {image.size().height - below, below};
}

// Takes the greatest height above and below the baseline separately, as they may come from
// different spans. The search finds the first span that ends behind from. An empty range adds
// nothing up and gets the height of the last span.
LineHeight heightOf(const TextParagraph& paragraph, NSInteger from, NSInteger to) {
  LineHeight result;
  auto span = std::ranges::upper_bound(paragraph.heights, from, {}, &SpanHeight::end);
  for (auto start = from; span != paragraph.heights.end() && start < to; start = span++->end) {
    result.above = std::max(result.above, span->height.above);
    result.below = std::max(result.below, span->height.below);
  }
  return result.total() > 0 ? result : paragraph.heights.back().height;
}

NSInteger withoutSpacesAtEnd(const ShapedParagraph& text, NSInteger from, NSInteger to) {
  while (to > from && isWhitespace(text.text[to - 1])) --to;
  return to;
}

NSInteger startOfCharacter(const ShapedParagraph& text, NSInteger at) {
  while (at > 0 && !text.startsCharacter(at)) --at;
  return at;
}

// The end of the most whole characters that fit.
NSInteger fittingEnd(const ShapedParagraph& text, NSInteger from, CGFloat width) {
  // The edges ascend, and the last one not beyond the width ends the line: with edges 0, 10, 20,
  // 30 and a width of 25 the search finds 30, and the answer is 2. If nothing fits, or the width
  // is negative, it is from.
  auto beyond = std::upper_bound(text.edges.begin() + from, text.edges.end(), text.edges[from] + width + tolerance);
  return startOfCharacter(text, std::max<NSInteger>(from, beyond - text.edges.begin() - 1));
}

struct Break {
  NSInteger end = 0, next = 0;  // spaces between the two hang over the edge
};

// Goes back from what fits to the nearest place where a break is allowed. If 4 units of "ab cd"
// fit and a break may come before the c, next is 3 and end is 2.
std::optional<Break> breakLine(const ShapedParagraph& text, NSInteger from, CGFloat width) {  // none: shape more
  auto end = NSInteger(text.text.size());
  auto fitting = fittingEnd(text, from, width);
  if (fitting == end) return Break{end, end};
  // Spaces may hang over the edge, so a word that just fits isn't moved to the next line because
  // of the space behind it.
  auto next = fitting;
  while (next < end && text.text[next] == ' ') ++next;
  // Beyond the shaped part, breaks can't be judged yet.
  if (next > text.shapedLength) return std::nullopt;
  while (next > from && !text.mayBreakBefore(next)) --next;
  if (next == from) {  // within a word, after one character at least
    // Taking at least one character, however narrow the line, is what lets the loop in addLines
    // come to an end.
    next = fitting;
    while (next == from || !text.startsCharacter(next)) ++next;
    if (next > text.shapedLength) return std::nullopt;
  }
  return Break{withoutSpacesAtEnd(text, from, next), next};
}
}

CGFloat LineContent::width() const {
  const auto& text = *paragraph->shaped;
  return text.width(from, to) + (dots ? dots->edges.back() + text.width(tailFrom, tailTo) : 0);
}

LineBreaker::LineBreaker(const AttributedString& text, const NSTextContainer& container, const TextDefaults& defaults)
    : text_(text), container_(container), defaults_(defaults), units_(utf16(text.string())) {
  auto length = NSInteger(units_.size());
  for (NSInteger start = 0; start < length;) {
    auto end = std::find_if(units_.begin() + start, units_.end(), isLineBreak) - units_.begin();
    // A pair of \r and \n is one line break: in "a\r\nb" the first paragraph has end 1 and next 3.
    // Without a line break, next equals end, which placeLines uses to tell whether the text ends
    // with one.
    bool isPair = end + 1 < length && units_[end] == '\r' && units_[end + 1] == '\n';
    TextParagraph paragraph{start, end, std::min(length, end + 1 + isPair)};
    // After U+2028 the paragraph goes on: it takes the style of the one before, and later its
    // direction, and gets no indent of a first line.
    if (start > 0 && units_[start - 1] == 0x2028) {
      paragraph.continuesParagraph = true;
      paragraph.style = paragraphs_.back().style;
    } else if (auto* style = valueOf<NSParagraphStyle>(text.attributes(start), Key::paragraphStyle)) {
      paragraph.style = *style;
    }
    start = paragraph.next;
    paragraphs_.push_back(std::move(paragraph));
  }
}

TextLines LineBreaker::lines() {
  auto result = lines(1);
  auto smallest = defaults_.minimumScaleFactor;
  if (!result.isTruncated || !(smallest > 0 && smallest < 1)) return result;
  if (container_.maximumNumberOfLines == 1) {
    const auto& line = result.contents.front();
    // For a single line the scale follows from the widths: 125 in a container of 100 gives 0.8.
    // The last edge is that of the full paragraph, because unitsToShape asks for all of it when
    // the text may shrink.
    auto width = line.indent + line.paragraph->shaped->edges.back();
    return lines(std::clamp(limit(container_.size.width) / width, smallest, 1.0));
  }
  // The bound lies one step below the smallest scale so that this scale itself is tried: for 0.72
  // the attempts end with 0.75 and 0.72. If that is still too large, the last result stays
  // truncated.
  for (CGFloat scale = 0.95; result.isTruncated && scale > smallest - 0.05; scale -= 0.05)
    result = lines(std::max(scale, smallest));
  return result;
}

TextLines LineBreaker::lines(CGFloat scale) {
  result_ = {};
  result_.scale = scale;
  // The container grows instead of the text shrinking: a width of 100 at scale 0.5 is filled as if
  // it were 200. So the shaped text can be used again at any scale.
  width_ = limit(container_.size.width) / scale;
  height_ = limit(container_.size.height) / scale;
  for (auto& paragraph : paragraphs_)
    if (!addLines(paragraph)) break;
  placeLines();
  return std::move(result_);
}

// Fills spans and heights in step, with ends counted from the start of the paragraph. addLines
// takes spans that aren't empty as a sign that this was done.
void LineBreaker::findSpans(TextParagraph& paragraph) {
  auto standard = defaults_.font ? defaults_.font : UIFont::systemFont(17);
  auto length = paragraph.end - paragraph.start;
  NSInteger end = 0;
  // Of an empty line, the line break says how high it is.
  for (const auto& run : text_.runs({paragraph.start, std::max<NSInteger>(1, length)})) {
    auto* font = valueOf<Ref<UIFont>>(*run.attributes, Key::font);
    auto* kern = valueOf<double>(*run.attributes, Key::kern);
    auto* attachment = valueOf<NSTextAttachment>(*run.attributes, Key::attachment);
    TextSpan span{run.range.length, font && *font ? *font : standard, kern ? *kern : 0};
    auto height = heightOf(*span.font);
    // An image counts only for a run that is exactly one U+FFFC, the character that stands for an
    // object. The line keeps at least the height of its font.
    if (attachment && attachment->image && run.range.length == 1 && units_[run.range.location] == 0xFFFC) {
      span.imageWidth = attachment->image->size().width;
      auto image = heightOf(*attachment->image);
      height = {std::max(height.above, image.above), std::max(height.below, image.below)};
    }
    paragraph.spans.push_back(std::move(span));
    end += run.range.length;
    paragraph.heights.push_back({end, height});
  }
}

// The paragraph must be an element of paragraphs_, since one that continues another looks at its
// neighbour in front. That one is shaped by then, as lines are added in order.
void LineBreaker::shape(TextParagraph& paragraph, NSInteger units) {
  TextDirection direction{paragraph.style.baseWritingDirection, defaults_.layoutDirection};
  if (paragraph.continuesParagraph)
    direction.base = (&paragraph - 1)->shaped->level ? Direction::rightToLeft : Direction::leftToRight;
  auto text = units_.substr(paragraph.start, paragraph.end - paragraph.start);
  paragraph.shaped = shapeParagraph(std::move(text), paragraph.spans, direction, units);
}

// Of a long text that is cut after some lines, only these are shaped. Too small an answer costs another attempt.
NSInteger LineBreaker::unitsToShape(const TextParagraph& paragraph) const {
  constexpr auto all = std::numeric_limits<NSInteger>::max();
  constexpr CGFloat narrowLetter = 0.4;  // to the font's size
  auto mode = lineBreakMode(paragraph);
  bool showsEnd = mode == NSLineBreakMode::byClipping || mode == NSLineBreakMode::byTruncatingMiddle;
  bool mayShrink = defaults_.minimumScaleFactor > 0 && defaults_.minimumScaleFactor < 1;
  // Clipping runs on to the end of the paragraph, truncating in the middle measures from there,
  // and shrinking needs the full width, so a part wouldn't do.
  if (showsEnd || mayShrink) return all;
  const auto& font = *paragraph.spans.front().font;
  auto lines = height_ / font.lineHeight() + 1;
  if (container_.maximumNumberOfLines > 0) lines = std::min<CGFloat>(lines, container_.maximumNumberOfLines);
  // Two lines of width 200 at 10 points give 2 * 200 / (0.4 * 10) = 100 units. Where a side has no
  // limit this can be infinite, hence the comparison before the conversion.
  auto units = lines * width_ / (narrowLetter * font.pointSize());
  return units < unlimited ? NSInteger(units) : all;
}

// Returns false once the text is cut, and then no further paragraph may be added. The loop runs at
// least once, so an empty paragraph gets a line, too.
bool LineBreaker::addLines(TextParagraph& paragraph) {
  if (paragraph.spans.empty()) findSpans(paragraph);
  auto length = paragraph.end - paragraph.start;
  NSInteger from = 0;
  do {
    auto& lines = result_.lines;
    // Checked before a line is made, so the last line is truncated only if there is more to show.
    if (container_.maximumNumberOfLines > 0 && int(lines.size()) >= container_.maximumNumberOfLines) {
      truncateLastLine();
      return false;
    }
    if (!paragraph.shaped) shape(paragraph, unitsToShape(paragraph));
    bool isFirst = from == 0 && !paragraph.continuesParagraph;
    LineContent content{.paragraph = &paragraph, .from = from};
    content.indent = isFirst ? paragraph.style.firstLineHeadIndent : paragraph.style.headIndent;
    auto found = breakLine(*paragraph.shaped, from, available(content));
    while (!found) {
      // Doubling keeps the number of attempts small, and the 1 makes it grow even from zero.
      shape(paragraph, 2 * paragraph.shaped->shapedLength + 1);
      found = breakLine(*paragraph.shaped, from, available(content));
    }
    auto [end, next] = *found;
    content.to = end;

    auto height = heightOf(paragraph, from, next);
    auto top = result_.size.height;
    if (!lines.empty()) {
      top += result_.contents.back().paragraph->style.lineSpacing;
      // The first line is kept however high it is. With a height of 50, lines of 20 and a spacing
      // of 5, the second ends at 45 and the third would end at 70, so two remain.
      if (top + height.total() > height_ + 0.5) {
        truncateLastLine();
        return false;
      }
    }
    lines.push_back({.rect = {0, top, 0, height.total()},
                     .baseline = top + height.above,
                     .endsWithinWord = next < length && !paragraph.shaped->mayBreakBefore(next)});
    result_.contents.push_back(std::move(content));
    result_.size.height = top + height.total();
    from = next;
  } while (from < length);
  return true;
}

// Word wrapping in the paragraph's style counts as no choice of its own; then the container
// decides.
NSLineBreakMode LineBreaker::lineBreakMode(const TextParagraph& paragraph) const {
  auto mode = paragraph.style.lineBreakMode;
  return mode == NSLineBreakMode::byWordWrapping ? container_.lineBreakMode : mode;
}

// Needs at least one line in result_. With word wrapping the line stays as it is and is only
// marked.
void LineBreaker::truncateLastLine() {
  auto& line = result_.contents.back();
  const auto& text = *line.paragraph->shaped;
  auto length = NSInteger(text.text.size());
  result_.isTruncated = result_.lines.back().isTruncated = true;
  auto mode = lineBreakMode(*line.paragraph);
  if (mode == NSLineBreakMode::byWordWrapping) return;
  if (mode == NSLineBreakMode::byClipping) {
    line.to = length;
    return;
  }

  auto span = line.paragraph->spans.begin();
  // Finds the span of the line's last unit, whose font the dots get: with spans of 3 and 4 units
  // and a line up to 5, it is the second.
  for (auto end = span->length; end < line.to; end += span->length) ++span;
  line.dots = shapeParagraph(u"…", {{1, span->font}}, {});
  auto width = available(line) - line.dots->edges.back();
  // If the rest of the paragraph fits beside the dots, what is missing lies in later paragraphs,
  // and the dots go to the end instead.
  if (mode == NSLineBreakMode::byTruncatingMiddle && text.width(line.from, length) > width) {
    line.tailFrom = line.tailTo = length;
    line.to = withoutSpacesAtEnd(text, line.from, fittingEnd(text, line.from, width / 2));
    // The beginning may use less than its half, as it ends with a whole character and without
    // spaces. The tail gets what is left over.
    width -= text.width(line.from, line.to);
    while (line.tailFrom > line.to && text.width(line.tailFrom - 1, length) <= width) --line.tailFrom;
    // The tail grew by single units, so it may start inside a character or with a space.
    while (line.tailFrom < length && (!text.startsCharacter(line.tailFrom) || text.text[line.tailFrom] == ' '))
      ++line.tailFrom;
  } else {
    line.to = withoutSpacesAtEnd(text, line.from, fittingEnd(text, line.from, width));
  }
}

bool LineBreaker::startsAtRight(const TextParagraph& paragraph) const {
  auto direction = paragraph.style.baseWritingDirection;
  return (direction == Direction::unspecified ? defaults_.layoutDirection : direction) == Direction::rightToLeft;
}

void LineBreaker::placeLines() {
  auto& [lines, contents, endCaret, size, scale, isTruncated] = result_;
  for (const auto& content : contents) size.width = std::max(size.width, content.indent + content.width());
  // Without a limit, the widest line gives the width within which the others are aligned.
  auto width = std::isinf(width_) ? size.width : width_;

  auto left = [&](const NSParagraphStyle& style, bool startsAtRight, CGFloat indent, CGFloat used, bool runsToLeft) {
    auto alignment = style.alignment == NSTextAlignment::natural ? defaults_.alignment : style.alignment;
    auto free = width - indent - used;
    // Where text starts at the right, the indent lies there: it makes the free space smaller but
    // doesn't move the left edge.
    auto start = startsAtRight ? 0 : indent;
    // A line of 130 in a width of 100 starts at -30 if it runs to the left, and at its indent or 0
    // otherwise.
    if (free < 0) return runsToLeft ? start + free : start;  // of a clipped line the beginning shows
    if (alignment == NSTextAlignment::center) return start + free / 2;
    // In an interface that starts at the right, texts of the other direction do so, too.
    bool isLeadingRight = startsAtRight || defaults_.layoutDirection == Direction::rightToLeft;
    bool isAtRight = alignment == NSTextAlignment::right || (alignment != NSTextAlignment::left && isLeadingRight);
    return isAtRight ? start + free : start;
  };
  for (std::size_t i = 0; i < lines.size(); ++i) {
    auto& line = lines[i];
    const auto& content = contents[i];
    const auto& paragraph = *content.paragraph;
    auto used = content.width();
    bool runsToLeft = paragraph.shaped->level;
    auto x = left(paragraph.style, startsAtRight(paragraph), content.indent, used, runsToLeft);
    // With a tail, the range also covers the units that the dots replace.
    auto last = content.dots && content.tailFrom < content.tailTo ? content.tailTo : content.to;
    line.range = {paragraph.start + content.from, last - content.from};
    line.direction = runsToLeft ? Direction::rightToLeft : Direction::leftToRight;
    line.rect = {0, line.rect.minY() * scale, width * scale, line.rect.height() * scale};
    // The place and height were scaled in the line above, so here only x and used still need it.
    line.usedRect = {x * scale, line.rect.minY(), used * scale, line.rect.height()};
    line.baseline *= scale;
  }

  if (paragraphs_.empty() || paragraphs_.back().next > paragraphs_.back().end) {
    static const TextParagraph empty;
    const auto& paragraph = paragraphs_.empty() ? empty : paragraphs_.back();
    // The last paragraph has no heights if the lines were cut before it was reached.
    auto height = paragraph.heights.empty() ? heightOf(defaults_.font ? *defaults_.font : *UIFont::systemFont(17))
                                            : paragraph.heights.back().height;
    auto x = left(paragraph.style, startsAtRight(paragraph), 0, 0, false);
    // This has to come before the size is scaled below, or the scale would count twice.
    endCaret = {x * scale, (size.height + paragraph.style.lineSpacing) * scale, 0, height.total() * scale};
  }
  size = {size.width * scale, size.height * scale};
}

}
