#pragma once

#include <string>
#include <vector>

#include "Platform/Graphics/UIFont.h"

class QRawFont;
struct hb_font_t;

namespace CorvinaKit {

// One installed font in one weight, for the .cpp files of this folder. Found by name, so that every machine breaks
// lines alike; another one takes the place of one that is missing, which the log tells.
class FontFace {
 public:
  static const FontFace& of(const UIFontDescriptor& descriptor);
  static const std::vector<const FontFace*>& fallbacks(UIFontWeight weight);  // for other scripts, in order
  // Any that this machine has for the character; null without one.
  static const FontFace* installed(char32_t character, UIFontWeight weight);
  static const FontFace& emoji();

  bool contains(char32_t character) const;
  hb_font_t* shaper() const { return shaper_; }  // gives distances in units of 1 / unitsPerEm
  CGFloat unitsPerEm() const { return unitsPerEm_; }
  CGFloat ascender() const { return ascender_; }  // for size 1, as are the other two
  CGFloat descender() const { return descender_; }
  CGFloat capHeight() const { return capHeight_; }
  const QRawFont& painter(CGFloat size) const;  // until the next call

 private:
  FontFace(const std::string& family, UIFontWeight weight);
  FontFace(const FontFace&) = delete;
  static const FontFace& named(const std::string& family, UIFontWeight weight);

  QRawFont* font_ = nullptr;  // never freed, as all faces
  hb_font_t* shaper_ = nullptr;
  CGFloat unitsPerEm_ = 0, ascender_ = 0, descender_ = 0, capHeight_ = 0;
};

}
