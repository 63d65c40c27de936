// How the text of one paragraph becomes glyphs with widths, before it is broken into lines. For the .cpp files of this
// folder.
#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class FontFace;
class UIFont;

struct TextSpan {  // neighbouring characters that are shaped alike
  NSInteger length = 0;
  Ref<UIFont> font{};
  CGFloat kern = 0;
  std::optional<CGFloat> imageWidth{};  // of the image that stands in place of the text
  bool operator==(const TextSpan&) const = default;
};

struct TextDirection {
  UIUserInterfaceLayoutDirection base = UIUserInterfaceLayoutDirection::unspecified;  // that of the first letter
  UIUserInterfaceLayoutDirection withoutLetters = UIUserInterfaceLayoutDirection::leftToRight;
  bool operator==(const TextDirection&) const = default;
};

struct ShapedGlyph {
  std::uint32_t index = 0;
  std::int32_t unit = 0;  // of the text, where its character begins
  float x = 0, y = 0;  // from the left end of the run's baseline, y pointing down
};

struct ShapedRun {  // of one font and direction
  NSRange range{};
  const FontFace* face = nullptr;  // null for an image
  CGFloat size = 0;
  int level = 0;  // of embedded directions; odd ones run right to left
  std::vector<ShapedGlyph> glyphs{};  // from left to right
};

struct ShapedParagraph {
  std::u16string text{};
  int level = 0;  // 1: right to left
  NSInteger shapedLength = 0;  // long texts are shaped only as far as they are shown; the lists below may end there
  std::vector<ShapedRun> runs{};  // in the order of the text
  std::vector<CGFloat> edges{};  // how wide the text before each unit is; one more than there are units

  bool isWhole() const { return shapedLength == NSInteger(text.size()); }
  CGFloat width(NSInteger from, NSInteger to) const { return edges[to] - edges[from]; }
  bool startsCharacter(NSInteger unit) const { return boundaries[unit] & character; }
  bool mayBreakBefore(NSInteger unit) const { return boundaries[unit] & line; }

  enum Boundary : std::uint8_t { character = 1, line = 2 };
  std::vector<std::uint8_t> boundaries{};  // before each unit and at the end
};

// Shapes the first units of the text at least, as they are within the whole. Recent paragraphs are kept, since most
// texts are measured several times, laid out and then drawn.
Ref<const ShapedParagraph> shapeParagraph(std::u16string text, std::vector<TextSpan> spans, TextDirection direction,
                                          NSInteger units = std::numeric_limits<NSInteger>::max());

}
