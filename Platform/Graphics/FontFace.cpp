/*
 * Finds installed fonts through Qt and opens each for two uses: HarfBuzz reads its tables to
 * measure and shape, and a QRawFont paints. Every face comes from named, which makes it once for a
 * family and weight and keeps it for good, so pointers to faces may be stored anywhere. The sized
 * fonts that painter hands out are dropped from time to time and may not be stored. Measures are
 * divided by unitsPerEm_, which makes them fit any size.
 */
#include "Platform/Graphics/FontFace.h"

#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include <QFont>
#include <QFontDatabase>
#include <QRawFont>
#include <initializer_list>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <utility>

#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/QtRuntime.h"

namespace CorvinaKit {

namespace {
constexpr const char *text = "Inter", *display = "Inter Display", *emojis = "Noto Color Emoji";
// The last three: Chinese, Japanese and Korean; Indian scripts; Thai and more of India.
constexpr const char* otherScripts[] = {"DejaVu Sans", "WenQuanYi Micro Hei", "FreeSans", "FreeSerif"};

// For the letters that Japanese and Korean share with Chinese and draw in shapes of their own: what the machine has for
// the interface's language. None in other languages.
std::optional<std::string> fontOfSharedLetters() {
  const auto language = Locale::current().language();
  if (language != "ja" && language != "ko") return {};
  const auto writing = language == "ja" ? QFontDatabase::Japanese : QFontDatabase::Korean;
  // With a writing system given, Qt names the font it prefers for that system, which need not be
  // the one asked for.
  return QRawFont::fromFont(QFont(text), writing).familyName().toStdString();
}

// All at once, so that none goes unnoticed until a text of its script turns up.
void reportMissingFonts() {
  // Qt's font database can't be asked before its GUI application exists.
  startQt();
  std::vector<const char*> families{text, display, emojis};
  families.insert(families.end(), std::begin(otherScripts), std::end(otherScripts));
  for (const char* family : families)
    if (!QFontDatabase::hasFamily(family))
      Logger("Graphics", "Fonts").error("The font %{public}s is missing on this machine", std::string(family));
}

hb_blob_t* readTable(hb_face_t*, hb_tag_t tag, void* font) {
  // The tag holds four letters, the first in the highest byte: 0x68656164 becomes "head".
  const char name[] = {char(tag >> 24), char(tag >> 16), char(tag >> 8), char(tag), 0};
  // HarfBuzz reads the bytes in place, so the array lives on the heap until the blob's callback
  // deletes it. A table that the font lacks gives an empty blob.
  auto* table = new QByteArray(static_cast<QRawFont*>(font)->fontTable(name));
  return hb_blob_create(table->constData(), unsigned(table->size()), HB_MEMORY_MODE_READONLY, table,
                        [](void* data) { delete static_cast<QByteArray*>(data); });
}

CGFloat metric(hb_font_t* font, hb_ot_metrics_tag_t tag) {
  hb_position_t value = 0;
  hb_ot_metrics_get_position_with_fallback(font, tag, &value);
  return value;
}
}

FontFace::FontFace(const std::string& family, UIFontWeight weight) {
  QFont wanted(QString::fromStdString(family));
  wanted.setPixelSize(16);
  wanted.setWeight(QFont::Weight(weight));
  wanted.setHintingPreference(QFont::PreferNoHinting);
  // Qt must not slip in glyphs of other fonts: which font follows is decided by fallbacks and
  // installed.
  wanted.setStyleStrategy(QFont::NoFontMerging);
  wanted.setFamilies({wanted.family(), text, otherScripts[0]});  // the first that is there
  font_ = new QRawFont(QRawFont::fromFont(wanted));

  // The face calls readTable with font_ whenever it needs a table, so font_ has to live as long as
  // shaper_.
  auto* face = hb_face_create_for_tables(readTable, font_, nullptr);
  unitsPerEm_ = hb_face_get_upem(face);
  // Without a scale of its own, the font answers in the face's units per em, as the divisions
  // below expect.
  shaper_ = hb_font_create(face);
  hb_font_make_immutable(shaper_);
  if (hb_codepoint_t smile = 0; family == emojis && hb_font_get_nominal_glyph(shaper_, U'😀', &smile)) {
    // The font's widths are for larger pictures than those that are painted at a size.
    auto painted = font_->advancesForGlyphIndexes({smile}).front().x() / font_->pixelSize();
    // If the font says 2500 units and the picture is painted 1.25 times the size wide, the em
    // becomes 2000 units, and 2500 / 2000 gives 1.25 again. This has to precede the three metrics,
    // which are divided by it.
    if (painted > 0) unitsPerEm_ = hb_font_get_glyph_h_advance(shaper_, smile) / painted;
  }
  ascender_ = metric(shaper_, HB_OT_METRICS_TAG_HORIZONTAL_ASCENDER) / unitsPerEm_;
  descender_ = metric(shaper_, HB_OT_METRICS_TAG_HORIZONTAL_DESCENDER) / unitsPerEm_;
  capHeight_ = metric(shaper_, HB_OT_METRICS_TAG_CAP_HEIGHT) / unitsPerEm_;
}

const FontFace& FontFace::named(const std::string& family, UIFontWeight weight) {
  static auto& faces = *new std::map<std::pair<std::string, UIFontWeight>, const FontFace*>;
  // Runs before the first face is made, so Qt is also started by then.
  if (faces.empty()) reportMissingFonts();
  // The key is the family asked for, even if the constructor had to take another.
  auto& face = faces[{family, weight}];
  if (!face) face = new FontFace(family, weight);
  return *face;
}

const FontFace& FontFace::of(const UIFontDescriptor& descriptor) {
  return named(descriptor.design == UIFontDesign::compact ? display : text, descriptor.weight);
}

const FontFace& FontFace::emoji() { return named(emojis, UIFontWeight::regular); }

const std::vector<const FontFace*>& FontFace::fallbacks(UIFontWeight weight) {
  auto list = [](std::initializer_list<UIFontWeight> weights) {
    // Emoji come first: the others draw some of them in black and white.
    std::vector faces{&emoji()};
    std::vector<std::string> families(std::begin(otherScripts), std::end(otherScripts));
    // Goes before the Chinese font, which would otherwise win for the shared letters.
    if (const auto own = fontOfSharedLetters()) families.insert(families.begin() + 1, *own);
    // All families in bold come before any in regular, so a bold text takes a regular face only
    // for what no bold one has.
    for (const auto weight : weights)
      for (const auto& family : families) faces.push_back(&named(family, weight));
    return faces;
  };
  const bool isBold = weight >= UIFontWeight::semibold;  // which has fewer scripts
  return keptForLocale(isBold, [&](const char*) {
    return isBold ? list({UIFontWeight::bold, UIFontWeight::regular}) : list({UIFontWeight::regular});
  });
}

const FontFace* FontFace::installed(char32_t character, UIFontWeight weight) {
  static auto& known = *new std::map<std::pair<char32_t, UIFontWeight>, const FontFace*>;
  // A new entry starts as null and stays so if the search fails; thus a character that no font has
  // is searched for once per weight.
  const auto [entry, isNew] = known.try_emplace({character, weight});
  if (!isNew) return entry->second;
  // Number 0 stands for any writing system and has no script to compare.
  for (int system = 1; system < QFontDatabase::WritingSystemsCount; ++system) {
    const auto writing = QFontDatabase::WritingSystem(system);
    const auto sample = QFontDatabase::writingSystemSample(writing).toUcs4();
    // Narrows the search to writing systems whose sample starts in the character's own script: a
    // Greek letter doesn't go through the Thai fonts.
    if (sample.isEmpty() || QChar::script(sample.front()) != QChar::script(character)) continue;
    for (const auto& family : QFontDatabase::families(writing)) {
      const auto* face = &named(family.toStdString(), weight);
      // Being listed for a writing system doesn't promise this one character, so the face itself
      // is asked.
      if (face->contains(character)) return entry->second = face;
    }
  }
  return nullptr;
}

bool FontFace::contains(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(shaper_, character, &glyph);
}

const QRawFont& FontFace::painter(CGFloat size) const {
  static auto& fonts = *new std::map<std::pair<const FontFace*, CGFloat>, QRawFont>;
  auto found = fonts.find({this, size});
  if (found != fonts.end()) return found->second;
  // This ends all references handed out before, for other faces too.
  if (fonts.size() >= 200) fonts.clear();  // shrinking and growing texts ask for ever new sizes
  // A copy, since font_ keeps its size and still serves HarfBuzz.
  QRawFont font = *font_;
  font.setPixelSize(size);
  return fonts[{this, size}] = font;
}

}
