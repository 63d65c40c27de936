/*
 * Turns the UTF-16 text of one paragraph into placed glyphs with HarfBuzz and keeps recent results
 * for the next request. shapeParagraph asks the cache first; where it has nothing, or too little,
 * a Shaper fills a new ShapedParagraph. The Shaper's steps build on each other: boundaries and
 * direction levels come first, itemize cuts the text by them into stretches of one font, script
 * and level, and each stretch then becomes a run. The edges hold single widths until the very end,
 * when they are summed into distances from the start.
 */
#include "Platform/Graphics/TextShaper.h"

#include <fribidi/fribidi.h>
#include <harfbuzz/hb.h>

#include <QString>
#include <QTextBoundaryFinder>
#include <algorithm>
#include <unordered_map>
#include <utility>

#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/FontFace.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/WritingDirection.h"

namespace CorvinaKit {

namespace {
// Gives the whole character that begins at this unit. A high surrogate that ends the text has no
// partner to read, so it comes back as it is.
char32_t codePoint(const std::u16string& text, std::size_t at) {
  char16_t unit = text[at];
  if (!QChar::isHighSurrogate(unit) || at + 1 == text.size()) return unit;
  return QChar::surrogateToUcs4(unit, text[at + 1]);
}

// No marks, joiners, emoji or second direction: each unit is a character.
bool isPlain(std::u16string_view text) {
  // Combining marks begin at U+0300, so "é" as one unit is plain, while "e" with a mark after it
  // is not. Empty text is plain too. Plain text skips the search for graphemes and for fallback
  // fonts.
  return std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < 0x300; });
}

// Emoji can be joined without end, and to shape a character takes the square of its length.
constexpr NSInteger longestCharacter = 100;

struct Item {  // shaped in one call
  NSRange range{};
  const TextSpan* span = nullptr;
  const FontFace* face = nullptr;
  int level = 0;
  hb_script_t script = HB_SCRIPT_COMMON;
};

// Serves for one paragraph and one call of run, since items and levels are only ever added. It
// keeps references to the paragraph and the spans, and items point into the spans, so both must
// stay in place until run returns.
class Shaper {
 public:
  Shaper(ShapedParagraph& paragraph, const std::vector<TextSpan>& spans, TextDirection direction)
      : paragraph_(paragraph), text_(paragraph.text), spans_(spans), direction_(direction) {}

  void run(NSInteger units) {
    constexpr NSInteger influence = 40;  // no character changes the look of one so far before it
    // Subtracts from the length rather than adding to units, which is the greatest NSInteger by
    // default and would overflow. With 1000 units of text and 100 asked for, 140 are shaped and
    // 100 count as done; a text of 130 is shaped whole.
    if (NSInteger(text_.size()) - influence > units) {
      paragraph_.shapedLength = units;
      end_ = units + influence;
    } else {
      paragraph_.shapedLength = end_ = NSInteger(text_.size());
    }
    // Fonts have a box for tabs and other control characters.
    for (auto& unit : visibleText_)
      if (unit < 0x20 || (unit >= 0x7F && unit < 0xA0) || unit == 0x2028) unit = ' ';
    findBoundaries();
    findLevels();
    // One more than there are units, so that the far edge of the last one has a place.
    paragraph_.edges.assign(end_ + 1, 0);
    itemize();
    for (const auto& item : items_) shape(item);
    // Until here each edge holds just the width of the character that ends there. Widths of 5 and
    // 7 stand as 0, 5, 7 and become 0, 5, 12.
    for (std::size_t unit = 1; unit < paragraph_.edges.size(); ++unit)
      paragraph_.edges[unit] += paragraph_.edges[unit - 1];
  }

 private:
  void findBoundaries() {
    auto& boundaries = paragraph_.boundaries;
    boundaries.assign(end_ + 1, isPlain_ ? ShapedParagraph::character : 0);
    auto mark = [&](QTextBoundaryFinder::BoundaryType type, ShapedParagraph::Boundary boundary) {
      QTextBoundaryFinder finder(type, reinterpret_cast<const QChar*>(text_.data()), qsizetype(end_));
      for (auto at = finder.position(); at >= 0; at = finder.toNextBoundary()) boundaries[at] |= boundary;
    };
    // The marks set above are enough for an empty text, and there is nothing for the finder to
    // read.
    if (text_.empty()) return;
    mark(QTextBoundaryFinder::Line, ShapedParagraph::line);
    // Starts at 1 because both tests look at the unit before. The test for words comes second, so
    // it has the last word.
    for (NSInteger at = 1; at < end_; ++at) {
      if (isNumberAfterSpace(at)) boundaries[at] |= ShapedParagraph::line;
      if (isInsideWord(at)) boundaries[at] &= ~ShapedParagraph::line;
    }
    if (isPlain_) return;
    mark(QTextBoundaryFinder::Grapheme, ShapedParagraph::character);
    // A character that goes on for 100 units is cut there, or one unit later if the cut would
    // split a surrogate pair. Counting starts again at each boundary, so 250 joined units give
    // pieces of about 100, 100 and 50.
    for (NSInteger start = 0, at = 1; at < end_; ++at) {
      if (at - start >= longestCharacter && !QChar::isLowSurrogate(text_[at]))
        boundaries[at] |= ShapedParagraph::character;
      if (boundaries[at] & ShapedParagraph::character) start = at;
    }
    // Clearing the whole byte removes the line mark as well, so no line can break inside a
    // character.
    for (auto& boundary : boundaries)  // the two disagree about stray marks and joiners
      if (!(boundary & ShapedParagraph::character)) boundary = 0;
  }

  // The finder takes two numbers for one, even with a space between them.
  bool isNumberAfterSpace(NSInteger at) const {
    // In "10 20" a line may break before the 2. In "( 5" it may not, as the last thing before the
    // spaces is an opening bracket, which should stay with its number.
    if (text_[at - 1] != ' ' || !QChar::isDigit(text_[at])) return false;
    auto before = text_.find_last_not_of(u' ', at - 1);
    return before == text_.npos || QChar::category(text_[before]) != QChar::Punctuation_Open;
  }

  // A line may end after the slashes of an address, but not between "AC/" and "DC", nor inside "rock-'n'-roll".
  bool isInsideWord(NSInteger at) const {
    const auto before = text_[at - 1];
    // The test for at < 2 must come before the reads two units back.
    if (at < 2 || (before != '/' && before != '-')) return false;
    const auto isApostrophe = [](char16_t unit) { return unit == '\'' || unit == u'\u2019'; };
    if (before == '-') return isApostrophe(text_[at - 2]) || isApostrophe(text_[at]);
    // Letters are needed on both sides, so the second of two slashes in a row is left to the
    // finder.
    if (!QChar::isLetter(text_[at - 2]) || !QChar::isLetter(text_[at])) return false;
    return !isInAddress(at);
  }

  // Only addresses have dots and colons inside, or are longer than any word.
  bool isInAddress(NSInteger at) const {
    // Looks no further than 100 units to either side, so a long text without spaces doesn't cost a
    // full search at each slash.
    constexpr NSInteger longestWord = 100;
    const auto first = std::max<NSInteger>(0, at - longestWord);
    const auto near = std::u16string_view(text_).substr(std::size_t(first), std::size_t(at - first + longestWord));
    const auto start = near.rfind(u' ', std::size_t(at - first)) + 1;  // 0 without a space
    // Without a space after it the count becomes huge, and substr stops at the end of the window.
    auto word = near.substr(start, near.find(u' ', std::size_t(at - first)) - start);
    if (NSInteger(word.size()) >= longestWord) return true;
    while (!word.empty() && !QChar::isLetterOrNumber(word.back())) word.remove_suffix(1);
    // Closing punctuation has been dropped by now, so "and/or." at the end of a sentence is still
    // a word, while "a.b/c" counts as an address.
    return word.find_first_of(u".:") != word.npos;
  }

  void findLevels() {
    using Direction = UIUserInterfaceLayoutDirection;
    bool isRightToLeft = direction_.base == Direction::rightToLeft;
    // Levels stay empty here, which the other steps read as left to right. Plain text has no
    // right-to-left letters, so only the given directions can turn it round.
    if (isPlain_ && !isRightToLeft &&
        (direction_.base == Direction::leftToRight || direction_.withoutLetters != Direction::rightToLeft))
      return;

    auto length = FriBidiStrIndex(text_.size());
    // One entry for each UTF-16 unit, so that levels can be looked up by the same index as the
    // text. All of the text is used, even if less is shaped, since what comes later can decide the
    // direction of what comes before.
    std::vector<FriBidiChar> characters(text_.begin(), text_.end());
    for (std::size_t at = 0; at + 1 < characters.size(); ++at) {
      if (!QChar::isHighSurrogate(text_[at]) || !QChar::isLowSurrogate(text_[at + 1])) continue;
      characters[at] = codePoint(text_, at);
      characters[at + 1] = 0x200B;  // has no direction and takes that of its neighbour
    }
    std::vector<FriBidiCharType> types(text_.size());
    std::vector<FriBidiBracketType> brackets(text_.size());
    fribidi_get_bidi_types(characters.data(), length, types.data());
    fribidi_get_bracket_types(characters.data(), length, types.data(), brackets.data());
    // A base direction from the caller stands; only an unspecified one is sought in the text, with
    // withoutLetters as the last choice.
    if (direction_.base == Direction::unspecified) {
      const auto first = writingDirection(types);
      isRightToLeft = (first == Direction::unspecified ? direction_.withoutLetters : first) == Direction::rightToLeft;
    }
    paragraph_.level = isRightToLeft;
    levels_.resize(text_.size());
    FriBidiParType base = isRightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    // Returns 0 when it fails, and then the whole text takes the level of the paragraph.
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &base, levels_.data()))
      std::fill(levels_.begin(), levels_.end(), FriBidiLevel(isRightToLeft));
  }

  void itemize() {
    NSInteger start = 0;
    for (const auto& span : spans_) {
      // The span in which the shaped part ends is cut short, and the next one ends the loop.
      auto end = std::min(start + span.length, end_);
      if (start == end) break;
      const auto& descriptor = span.font->fontDescriptor();
      const auto& face = FontFace::of(descriptor);
      auto add = [&](NSInteger from, NSInteger to, const FontFace* face, hb_script_t script) {
        int level = levels_.empty() ? 0 : levels_[from];
        auto* last = items_.empty() ? nullptr : &items_.back();
        // Spaces and punctuation have no script of their own and join what stands before them. In
        // "(a" the bracket opens an item without a script, and the letter joins it and makes it
        // Latin.
        bool isSameScript = last && (script == last->script || script == HB_SCRIPT_COMMON ||
                                     script == HB_SCRIPT_INHERITED || last->script == HB_SCRIPT_COMMON);
        // A character this long starts an item of its own, so two of them never share one costly
        // call.
        const bool isEndless = to - from >= longestCharacter;
        // Images have no face and therefore never merge, not even with each other.
        if (!isEndless && isSameScript && last->span == &span && last->face == face && last->level == level && face) {
          last->range.length = to - last->range.location;
          if (last->script == HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED) last->script = script;
        } else {
          items_.push_back({{from, to - from}, &span, face, level, script});
        }
      };
      if (span.imageWidth) {
        // An image is one item, however many units its span has.
        add(start, end, nullptr, HB_SCRIPT_COMMON);
      } else if (isPlain_ && levels_.empty()) {
        add(start, end, &face, HB_SCRIPT_LATIN);
      } else {
        for (auto at = start, next = at; at < end; at = next) {
          // Goes on to the start of the next character, so that one character is never split
          // between fonts.
          do ++next;
          while (next < end && !paragraph_.startsCharacter(next));
          add(at, next, faceFor(at, next, face, descriptor.weight),
              hb_unicode_script(hb_unicode_funcs_get_default(), codePoint(text_, at)));
        }
      }
      start = end;
    }
  }

  // The first font that has all of the character, a joined emoji as a whole.
  const FontFace* faceFor(NSInteger from, NSInteger to, const FontFace& wanted, UIFontWeight weight) const {
    // Reads the text in which control characters are spaces, so a tab needs no glyph of its own.
    // Joiners, variation selectors and direction marks aren't asked for either, as a font may lack
    // them and still show the character.
    auto contains = [&](const FontFace& face) {
      for (auto at = from; at < to; ++at) {
        auto character = codePoint(visibleText_, at);
        const bool isDirection =
            character == 0x200E || character == 0x200F || (character >= 0x2066 && character <= 0x2069);
        const bool isInvisible = character == 0x200D || (character >= 0xFE00 && character <= 0xFE0F) || isDirection;
        if (!isInvisible && !face.contains(character)) return false;
        if (character > 0xFFFF) ++at;
      }
      return true;
    };
    // U+FE0F asks for the coloured form of a character that also has a plain one, so the emoji
    // font goes before the wanted one.
    bool wantsEmoji = std::find(&text_[from], &text_[to], u'\uFE0F') != &text_[to];
    if (wantsEmoji && contains(FontFace::emoji())) return &FontFace::emoji();
    if (contains(wanted)) return &wanted;
    for (const auto* face : FontFace::fallbacks(weight))
      if (contains(*face)) return face;
    // The last resort looks at the first code point alone. The result is never null, because a
    // null face means an image.
    const auto* installed = FontFace::installed(codePoint(visibleText_, from), weight);
    return installed ? installed : &wanted;
  }

  void shape(const Item& item) {
    auto [start, length] = item.range;
    auto& run =
        paragraph_.runs.emplace_back(ShapedRun{item.range, item.face, item.span->font->pointSize(), item.level, {}});
    if (!item.face) {
      // The first unit takes the full width; further units of the span add nothing.
      paragraph_.edges[start + 1] = *item.span->imageWidth;
      return;
    }

    // One buffer serves all calls without a lock, so paragraphs must be shaped one at a time.
    // Clearing it also drops direction, script and language, which is why they are set again for
    // each item.
    static auto* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    auto* text = reinterpret_cast<const std::uint16_t*>(visibleText_.data());
    // Passes the whole text with a range in it. HarfBuzz then sees the letters around the item,
    // which matters for joined scripts, and its clusters are indexes into the whole text.
    hb_buffer_add_utf16(buffer, text, int(text_.size()), unsigned(start), int(length));
    hb_buffer_set_direction(buffer, item.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, item.script);
    hb_buffer_set_language(buffer, hb_language_from_string("en", 2));
    std::vector<hb_feature_t> features;
    auto turnOff = [&](hb_tag_t tag) { features.push_back({tag, 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}); };
    // Composing marks takes more time than all the rest, even where there are none.
    if (isPlain_) turnOff(HB_TAG('c', 'c', 'm', 'p'));
    // A ligature is a single glyph, so no space could be put between its letters.
    if (item.span->kern != 0) turnOff(HB_TAG('l', 'i', 'g', 'a'));
    hb_shape(item.face->shaper(), buffer, features.data(), unsigned(features.size()));

    unsigned count = 0;
    const auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    // From font units to points: at size 12 with 1000 units per em, an advance of 500 becomes 6.
    auto scale = run.size / item.face->unitsPerEm();
    CGFloat x = 0;
    run.glyphs.reserve(count);
    // Each round takes all glyphs of one cluster, which stand for the same piece of text.
    for (unsigned first = 0, next = 0; first < count; first = next) {
      auto unit = glyphs[first].cluster;
      CGFloat left = x;
      for (; next < count && glyphs[next].cluster == unit; ++next) {
        const auto& place = places[next];
        run.glyphs.push_back({glyphs[next].codepoint, std::int32_t(unit), float(x + place.x_offset * scale),
                              float(-place.y_offset * scale)});
        x += place.x_advance * scale;
      }
      // In visual order, so the text that these glyphs stand for ends where the neighbour's begins.
      bool isRightToLeft = item.level % 2;
      // Three right-to-left characters arrive as clusters 2, 1, 0, and their pieces end at 3, 2
      // and 1. From left to right, clusters 0 and 2 mean that the first piece ends at 2.
      NSInteger end = isRightToLeft ? (first == 0 ? start + length : NSInteger(glyphs[first - 1].cluster))
                                    : (next == count ? start + length : NSInteger(glyphs[next].cluster));
      // At least one, as it is divided by below.
      auto characters = std::max<NSInteger>(1, std::count_if(&paragraph_.boundaries[unit], &paragraph_.boundaries[end],
                                                             [](auto b) { return b & ShapedParagraph::character; }));
      // A strongly negative kern can shrink a cluster to nothing but not below, so edges never run
      // backwards.
      x = std::max(left, x + characters * item.span->kern);
      for (auto at = NSInteger(unit), nextAt = at; at < end; at = nextAt) {
        do ++nextAt;
        while (nextAt < end && !paragraph_.startsCharacter(nextAt));
        // A ligature 10 wide for two characters gives 5 to each, so there is an edge inside it.
        // Units within a character stay at 0 and so share the edge where it starts.
        paragraph_.edges[nextAt] = (x - left) / characters;
      }
    }
  }

  ShapedParagraph& paragraph_;
  const std::u16string& text_;
  // Has the same length as the text, so indexes fit both. It is copied from text_, as isPlain_ is
  // worked out from it, so both must be declared after it.
  std::u16string visibleText_ = text_;
  const std::vector<TextSpan>& spans_;
  TextDirection direction_;
  bool isPlain_ = isPlain(text_);
  NSInteger end_ = 0;  // of what is shaped
  std::vector<FriBidiLevel> levels_;  // none: all run from left to right
  std::vector<Item> items_;
};

// The number of units asked for isn't part of the key: a longer result takes the place of a
// shorter one.
struct ParagraphKey {
  std::u16string text{};
  std::vector<TextSpan> spans{};
  TextDirection direction{};
  bool operator==(const ParagraphKey&) const = default;
};
// Takes in only part of the key to be quick. Paragraphs that differ just in kern share a hash and
// are told apart by comparison.
struct ParagraphKeyHash {
  std::size_t operator()(const ParagraphKey& key) const {
    return hashOf(key.text, key.spans.size(), key.spans.empty() ? nullptr : key.spans.front().font);
  }
};

// Keeps recent paragraphs in two generations. Those that weren't asked for while a whole new one came are let go, a few
// at a time.
class RecentParagraphs {
 public:
  using Entries = std::unordered_map<ParagraphKey, Ref<const ShapedParagraph>, ParagraphKeyHash>;

  Entries::value_type& entry(ParagraphKey key) {
    if (auto found = young_.find(key); found != young_.end()) return *found;
    constexpr std::size_t generationLength = 100000;
    // Each text counts for 20 units more than its length, so that many short ones fill a
    // generation too.
    if (length_ > generationLength) {
      // Reads from the inside out: an empty map becomes young, young becomes old, and old starts
      // to leave.
      leaving_ = std::exchange(old_, std::exchange(young_, {}));
      length_ = 0;
    }
    length_ += key.text.size() + 20;
    // Two for each new entry spread the cost of freeing a generation over many calls.
    for (int i = 0; i < 2 && !leaving_.empty(); ++i) leaving_.erase(leaving_.begin());
    auto known = old_.find(key);
    // A paragraph found among the old ones is shared with the young and so lives on. An unknown
    // one gets a null entry, which the caller fills through the returned reference.
    auto paragraph = known == old_.end() ? nullptr : known->second;
    return *young_.emplace(std::move(key), std::move(paragraph)).first;
  }

 private:
  Entries young_, old_, leaving_;
  std::size_t length_ = 0;  // of the texts since the last generation
};
}

Ref<const ShapedParagraph> shapeParagraph(std::u16string text, std::vector<TextSpan> spans, TextDirection direction,
                                          NSInteger units) {
  static auto& recent = *new RecentParagraphs;
  auto& [key, known] = recent.entry({std::move(text), std::move(spans), direction});
  // If 100 units are known, a request for 80 is served from them, while one for 300 shapes anew
  // from the start. Those who hold the shorter paragraph keep it unchanged.
  if (!known || (known->shapedLength < units && !known->isWhole())) {
    auto paragraph = std::make_shared<ShapedParagraph>();
    paragraph->text = key.text;
    Shaper(*paragraph, key.spans, direction).run(units);
    known = std::move(paragraph);
  }
  return known;
}

}
