// How text becomes lines. For the .cpp files of this folder.
#pragma once

#include <string>
#include <vector>

#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/TextShaper.h"

namespace CorvinaKit {

struct LineHeight {
  CGFloat above = 0, below = 0;  // the baseline
  CGFloat total() const { return above + below; }
};

struct SpanHeight {
  NSInteger end = 0;  // of the span, in its paragraph
  LineHeight height{};
};

struct TextParagraph {  // up to the next line break
  NSInteger start = 0, end = 0, next = 0;  // the line break lies between the last two
  bool continuesParagraph = false;  // the line break before it doesn't start a new paragraph
  NSParagraphStyle style{};

  // These are there once a line was made from it.
  Ref<const ShapedParagraph> shaped{};
  std::vector<TextSpan> spans{};
  std::vector<SpanHeight> heights{};  // of each span
};

struct LineContent {  // in units of the paragraph
  const TextParagraph* paragraph = nullptr;
  NSInteger from = 0, to = 0;
  Ref<const ShapedParagraph> dots{};  // where text was left out
  NSInteger tailFrom = 0, tailTo = 0;  // what is shown behind the dots
  CGFloat indent = 0;
  CGFloat width() const;
};

struct TextLines {
  std::vector<TextLine> lines{};
  std::vector<LineContent> contents{};  // of each line
  CGRect endCaret{};  // for an empty text, or behind a line break at the very end
  CGSize size{};
  CGFloat scale = 1;  // of all sizes above to those of the shaped text
  bool isTruncated = false;
};

class LineBreaker {
 public:
  LineBreaker(const AttributedString& text, const NSTextContainer& container, const TextDefaults& defaults);
  TextLines lines();  // shrinks the text where the defaults allow it
  std::vector<TextParagraph> takeParagraphs() { return std::move(paragraphs_); }  // what the lines point to

 private:
  TextLines lines(CGFloat scale);
  bool addLines(TextParagraph& paragraph);
  void truncateLastLine();
  void placeLines();
  void findSpans(TextParagraph& paragraph);
  void shape(TextParagraph& paragraph, NSInteger units);
  NSInteger unitsToShape(const TextParagraph& paragraph) const;
  NSLineBreakMode lineBreakMode(const TextParagraph& paragraph) const;
  CGFloat available(const LineContent& line) const { return width_ - line.indent; }
  bool startsAtRight(const TextParagraph& paragraph) const;

  const AttributedString& text_;
  const NSTextContainer& container_;
  const TextDefaults& defaults_;
  std::u16string units_;
  std::vector<TextParagraph> paragraphs_;

  TextLines result_;  // what follows is of one attempt, in sizes of the shaped text
  CGFloat width_ = 0, height_ = 0;
};

}
