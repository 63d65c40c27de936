#include "Platform/Graphics/TextLayout.h"

#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>
#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/FontFace.h"
#include "Platform/Graphics/LargeLetters.h"
#include "Platform/Graphics/LineBreaker.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

using Key = NSAttributedStringKey;

// Characters that stand side by side on a line, in one font and direction.
struct TextPart {
  const ShapedParagraph* text = nullptr;
  const ShapedRun* run = nullptr;
  NSInteger from = 0, to = 0;  // in units of the text
  NSInteger start = 0;  // what `from` is in the whole text; for dots, the character before them
  int level = 0;
  bool isDots = false;
  CGFloat x = 0, scale = 1;

  bool isRightToLeft() const { return level % 2; }
  CGFloat width() const { return text->width(from, to) * scale; }
  CGFloat edge(NSInteger unit) const {  // where the character begins
    auto distance = text->width(from, unit) * scale;
    return isRightToLeft() ? x + width() - distance : x + distance;
  }
  NSInteger nextCharacter(NSInteger unit) const {
    do ++unit;
    while (unit < to && !text->startsCharacter(unit));
    return unit;
  }
};

namespace {
void addParts(std::vector<TextPart>& parts, const TextParagraph& paragraph, NSInteger from, NSInteger to) {
  const auto& text = *paragraph.shaped;
  auto run = std::partition_point(text.runs.begin(), text.runs.end(),
                                  [&](const ShapedRun& run) { return run.range.end() <= from; });
  for (; run != text.runs.end() && run->range.location < to; ++run) {
    auto start = std::max(from, run->range.location);
    parts.push_back({&text, &*run, start, std::min(to, run->range.end()), paragraph.start + start, run->level});
  }
}

// What has been embedded in the other direction is turned round, the innermost first.
void putInVisualOrder(std::vector<TextPart>& parts) {
  int highest = 0;
  for (const auto& part : parts) highest = std::max(highest, part.level);
  for (int level = highest; level > 0; --level) {
    auto isEmbedded = [&](const TextPart& part) { return part.level >= level; };
    for (auto first = parts.begin(); first != parts.end();) {
      first = std::find_if(first, parts.end(), isEmbedded);
      auto last = std::find_if_not(first, parts.end(), isEmbedded);
      std::reverse(first, last);
      first = last;
    }
  }
}

CGColor colorOf(const TextAttributes& attributes, const Key& key, CGColor missing) {
  auto* color = valueOf<Ref<UIColor>>(attributes, key);
  return color && *color ? (*color)->cgColor() : missing;
}

// Letters stand on whole pixels, and at parts of them along the line. The painter cuts off what is less than the part
// it knows, towards zero: left of and above the picture's edge, or after another sum, a letter would be a pixel beside.
QPointF onPixels(QPointF place, const QTransform& toPixels) {
  if (toPixels.type() > QTransform::TxScale) return place;
  constexpr double parts = 64, imprecision = 0.01;
  const auto pixel = toPixels.map(place);
  const auto part = std::floor(pixel.x() * parts + imprecision);
  return toPixels.inverted().map(
      QPointF((part + std::copysign(2 * imprecision, part)) / parts, std::floor(pixel.y() + 0.5 + imprecision)));
}

void drawGlyphs(CGContext& context, const TextPart& part, NSInteger from, NSInteger to, CGPoint baseline,
                CGColor color) {
  const auto& run = *part.run;
  // The part may show only a piece of the run.
  auto hidden =
      run.level % 2 ? part.text->width(part.to, run.range.end()) : part.text->width(run.range.location, part.from);
  QVector<quint32> indexes;
  QVector<QPointF> places;
  for (const auto& glyph : run.glyphs) {
    if (glyph.unit < from || glyph.unit >= to) continue;
    indexes.push_back(glyph.index);
    places.push_back({baseline.x + part.x + (glyph.x - hidden) * part.scale, baseline.y + glyph.y * part.scale});
  }
  QGlyphRun glyphs;
  const auto& font = run.face->painter(run.size * part.scale);
  glyphs.setRawFont(font);
  glyphs.setGlyphIndexes(indexes);
  context.paintLetters([&](QPainter& painter) {
    for (auto& place : places) place = onPixels(place, painter.transform());
    const bool haveOutlines = run.face != &FontFace::emoji();  // those are pictures
    if (haveOutlines && areLettersLarge(painter, font))
      return paintLargeLetters(painter, font, indexes, places, qColor(color));
    glyphs.setPositions(places);
    painter.setPen(qColor(color));
    painter.drawGlyphRun({}, glyphs);
  });
}
}

void TextLayout::init(const AttributedString& text, const NSTextContainer& container, const TextDefaults& defaults) {
  text_ = text;
  LineBreaker breaker(text_, container, defaults);
  lines_ = std::make_shared<TextLines>(breaker.lines());
  paragraphs_ = std::make_shared<std::vector<TextParagraph>>(breaker.takeParagraphs());
}

const std::vector<TextLine>& TextLayout::lines() const { return lines_->lines; }
CGSize TextLayout::size() const { return lines_->size; }
bool TextLayout::isTruncated() const { return lines_->isTruncated; }
CGFloat TextLayout::scaleFactor() const { return lines_->scale; }

std::vector<TextPart> TextLayout::parts(std::size_t line) const {
  const auto& content = lines_->contents[line];
  const auto& paragraph = *content.paragraph;
  std::vector<TextPart> parts;
  addParts(parts, paragraph, content.from, content.to);
  if (content.dots) {
    auto before = paragraph.start + std::max(content.from, content.to - 1);
    parts.push_back({content.dots.get(), &content.dots->runs.front(), 0, 1, before, paragraph.shaped->level, true});
    addParts(parts, paragraph, content.tailFrom, content.tailTo);
  }
  putInVisualOrder(parts);
  auto x = lines()[line].usedRect.minX();
  for (auto& part : parts) {
    part.x = x;
    part.scale = lines_->scale;
    x += part.width();
  }
  return parts;
}

std::vector<CGRect> TextLayout::enclosingRects(NSRange characters) const {
  std::vector<CGRect> rects;
  for (auto i = lineOf(characters.location); i < lines().size(); ++i) {
    const auto& line = lines()[i];
    if (line.range.location >= characters.end()) break;
    const TextPart* last = nullptr;
    auto parts = this->parts(i);
    for (const auto& part : parts) {
      auto offset = part.start - part.from;
      auto from = std::max(part.from, characters.location - offset), to = std::min(part.to, characters.end() - offset);
      if (from >= to || part.isDots) continue;
      auto left = std::min(part.edge(from), part.edge(to)), right = std::max(part.edge(from), part.edge(to));
      if (last && last->isRightToLeft() == part.isRightToLeft() && left - rects.back().maxX() < 0.01) {
        rects.back().size.width = right - rects.back().minX();
      } else {
        rects.push_back({left, line.rect.minY(), right - left, line.rect.height()});
      }
      last = &part;
    }
  }
  return rects;
}

std::optional<NSInteger> TextLayout::characterIndex(CGPoint at) const {
  for (std::size_t i = 0; i < lines().size(); ++i) {
    if (!lines()[i].usedRect.contains(at)) continue;
    for (const auto& part : parts(i)) {
      if (at.x < part.x || at.x >= part.x + part.width()) continue;
      auto unit = part.from;
      auto isBeyond = [&](NSInteger next) {
        return part.isRightToLeft() ? at.x < part.edge(next) : at.x >= part.edge(next);
      };
      for (auto next = part.nextCharacter(unit); next < part.to && isBeyond(next); next = part.nextCharacter(next))
        unit = next;
      return part.start + unit - part.from;
    }
  }
  return std::nullopt;
}

std::size_t TextLayout::lineOf(NSInteger character) const {
  const auto next =
      std::ranges::upper_bound(lines(), character, {}, [](const TextLine& line) { return line.range.location; });
  return std::max<std::size_t>(next - lines().begin(), 1) - 1;
}

UIUserInterfaceLayoutDirection TextLayout::direction(NSInteger at) const {
  return lines().empty() ? UIUserInterfaceLayoutDirection::leftToRight : lines()[lineOf(at)].direction;
}

CGRect TextLayout::caretRect(NSInteger before) const {
  auto endCaret = lines_->endCaret;
  if (lines().empty() || (before >= text_.length() && endCaret.height() > 0)) return endCaret;
  const auto index = lineOf(before);
  const auto& line = lines()[index];
  const auto parts = this->parts(index);
  const TextPart* holder = nullptr;  // the last one in the order of the text, wherever it stands
  for (const auto& part : parts)
    if (!part.isDots && part.start <= before && (!holder || part.start > holder->start)) holder = &part;
  const auto x =
      holder ? holder->edge(std::min(before - holder->start + holder->from, holder->to)) : line.usedRect.minX();
  return {x, line.rect.minY(), 0, line.rect.height()};
}

NSInteger TextLayout::caretIndex(CGPoint nearest) const {
  auto endCaret = lines_->endCaret;
  if (lines().empty() || (endCaret.height() > 0 && nearest.y >= endCaret.minY())) return text_.length();
  auto below = std::find_if(lines().begin(), lines().end() - 1,
                            [&](const TextLine& line) { return nearest.y < line.rect.maxY(); });
  auto index = below->range.location;
  CGFloat smallest = HUGE_VAL;
  for (const auto& part : parts(below - lines().begin())) {
    if (part.isDots) continue;
    for (auto unit = part.from;; unit = part.nextCharacter(unit)) {
      auto distance = std::abs(part.edge(unit) - nearest.x);
      if (distance < smallest) {
        smallest = distance;
        index = part.start + unit - part.from;
      }
      if (unit >= part.to) break;
    }
  }
  return index;
}

void TextLayout::draw(CGContext& context, CGPoint at, const Ref<UIColor>& textColor) const {
  auto visible = context.clipBounds();
  for (std::size_t i = 0; i < lines().size(); ++i) {
    const auto& line = lines()[i];
    // Accents and italics may reach out of their line.
    if (at.y + line.rect.maxY() + line.rect.height() < visible.minY()) continue;
    if (at.y + line.rect.minY() - line.rect.height() > visible.maxY()) break;
    for (const auto& part : parts(i)) draw(part, context, {at.x, at.y + line.baseline}, textColor);
  }
}

void TextLayout::draw(const TextPart& part, CGContext& context, CGPoint baseline, const Ref<UIColor>& textColor) const {
  auto standard = (textColor ? textColor : UIColor::label())->cgColor();
  for (const auto& run : text_.runs({part.start, part.to - part.from})) {
    auto from = run.range.location - part.start + part.from, to = from + run.range.length;
    auto color = colorOf(*run.attributes, Key::foregroundColor, standard);
    auto left = baseline.x + std::min(part.edge(from), part.edge(to));
    auto width = std::abs(part.edge(to) - part.edge(from));
    if (part.run->face) {
      drawGlyphs(context, part, from, to, baseline, color);
    } else if (auto* attachment = valueOf<NSTextAttachment>(*run.attributes, Key::attachment)) {
      auto size = attachment->image->size();
      auto below = attachment->image->baselineOffsetFromBottom().value_or(0);
      const CurrentContext current(context);
      context.setFillColor(color);
      attachment->image->draw(CGRect(left, baseline.y - (size.height - below) * part.scale, size.width * part.scale,
                                     size.height * part.scale));
    }
    auto* underline = valueOf<double>(*run.attributes, Key::underlineStyle);
    if (!underline || *underline == 0) continue;
    auto size = part.run->size * part.scale;
    context.saveGState();
    context.setFillColor(colorOf(*run.attributes, Key::underlineColor, color));
    context.fill(CGRect(left, baseline.y + size * 0.1, width, size * 0.06));
    context.restoreGState();
  }
}

Ref<TextLayout> NSLayoutManager::layout() {
  const bool isKnown =
      layout_ && text == laidOutText_ && container == laidOutContainer_ && defaults == laidOutDefaults_;
  laidOutText_ = text;  // even if it is the same: copies of one text are compared at once
  if (isKnown) return layout_;
  laidOutContainer_ = container;
  laidOutDefaults_ = defaults;
  return layout_ = make<TextLayout>(text, container, defaults);
}

}
