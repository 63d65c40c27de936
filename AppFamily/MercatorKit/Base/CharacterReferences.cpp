/*
 * Replaces character references by their characters in one pass from left to right. At each "&" a
 * number or a name is tried at the start of what is left of the source, and what fits neither is
 * copied as it stands. A character that was put in is not looked at again, so "&amp;lt;" becomes
 * "&lt;". Direction overrides go last, which also catches those written as numbers, such as
 * "&#8238;".
 */
#include "AppFamily/MercatorKit/Base/CharacterReferences.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <functional>
#include <iterator>
#include <map>
#include <optional>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

namespace {
using Names = std::map<std::string_view, char32_t>;

// The map is never deleted, so it can still be used while other static objects are being
// destroyed.
const Names& namesWithSemicolon() {
  static const auto& names = *new Names{
      {"apos", U'\''},     {"ndash", U'–'},       {"mdash", U'—'},     {"lsquo", U'‘'},    {"rsquo", U'’'},
      {"sbquo", U'‚'},     {"ldquo", U'“'},       {"rdquo", U'”'},     {"bdquo", U'„'},    {"lsaquo", U'‹'},
      {"rsaquo", U'›'},    {"hellip", U'…'},      {"bull", U'•'},      {"trade", U'™'},    {"euro", U'€'},
      {"prime", U'′'},     {"Prime", U'″'},       {"minus", U'−'},     {"larr", U'←'},     {"rarr", U'→'},
      {"uarr", U'↑'},      {"darr", U'↓'},        {"infin", U'∞'},     {"check", U'✓'},    {"star", U'☆'},
      {"starf", U'★'},     {"hearts", U'♥'},      {"OElig", U'Œ'},     {"oelig", U'œ'},    {"Scaron", U'Š'},
      {"scaron", U'š'},    {"Yuml", U'Ÿ'},        {"lrm", U'\u200E'},  {"rlm", U'\u200F'}, {"ensp", U'\u2002'},
      {"emsp", U'\u2003'}, {"thinsp", U'\u2009'}, {"zwnj", U'\u200C'}, {"zwj", U'\u200D'}};
  return names;
}

const Names& names() {  // the oldest ones, which also count without a semicolon
  static const auto& all = *new Names([] {
    // The place in the list gives the character: "copy" is at 9, so it is 0xA0 + 9 = 0xA9, "©".
    // The assertion below notices a name too many or too few, but not two that changed places.
    constexpr char32_t first = 0xA0;
    static constexpr const char* inOrder[] = {
        "nbsp",   "iexcl",  "cent",   "pound",  "curren", "yen",    "brvbar", "sect",   "uml",    "copy",   "ordf",
        "laquo",  "not",    "shy",    "reg",    "macr",   "deg",    "plusmn", "sup2",   "sup3",   "acute",  "micro",
        "para",   "middot", "cedil",  "sup1",   "ordm",   "raquo",  "frac14", "frac12", "frac34", "iquest", "Agrave",
        "Aacute", "Acirc",  "Atilde", "Auml",   "Aring",  "AElig",  "Ccedil", "Egrave", "Eacute", "Ecirc",  "Euml",
        "Igrave", "Iacute", "Icirc",  "Iuml",   "ETH",    "Ntilde", "Ograve", "Oacute", "Ocirc",  "Otilde", "Ouml",
        "times",  "Oslash", "Ugrave", "Uacute", "Ucirc",  "Uuml",   "Yacute", "THORN",  "szlig",  "agrave", "aacute",
        "acirc",  "atilde", "auml",   "aring",  "aelig",  "ccedil", "egrave", "eacute", "ecirc",  "euml",   "igrave",
        "iacute", "icirc",  "iuml",   "eth",    "ntilde", "ograve", "oacute", "ocirc",  "otilde", "ouml",   "divide",
        "oslash", "ugrave", "uacute", "ucirc",  "uuml",   "yacute", "thorn",  "yuml"};
    static_assert(std::size(inOrder) == 0x100 - first);
    Names names{{"amp", U'&'}, {"lt", U'<'}, {"gt", U'>'}, {"quot", U'"'}};
    for (char32_t i = 0; i < std::size(inOrder); ++i) names[inOrder[i]] = first + i;
    return names;
  }());
  return all;
}

struct Reference {
  char32_t character = 0;
  std::size_t length = 0;  // in the source
};

// Numbers from 0x80 to 0x9F are read as Windows-1252 has them: 146 is 0x92, at place 18, so "’".
// Zero, which stands for no character, becomes U+FFFD.
char32_t characterNumbered(std::uint32_t number) {
  constexpr std::u32string_view ofOldEditors = U"€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008DŽ\u008F\u0090‘’“”•–—˜™š›œ\u009DžŸ";
  constexpr std::uint32_t first = 0x80;
  if (number >= first && number - first < ofOldEditors.size()) return ofOldEditors[number - first];
  return number > 0 ? number : 0xFFFD;
}

std::optional<Reference> numberAtStart(std::string_view source) {  // "&#8217;", "&#x2019;"
  const bool isHexadecimal = source.substr(2, 1) == "x" || source.substr(2, 1) == "X";
  const auto digits = source.substr(2 + isHexadecimal);
  std::uint32_t number = 0;
  // Digits that don't fit into 32 bits are still all passed over but leave the number at 0, so
  // such a reference ends as U+FFFD and no digits stay behind in the text.
  const auto* end = std::from_chars(digits.data(), digits.data() + digits.size(), number, isHexadecimal ? 16 : 10).ptr;
  if (end == digits.data()) return std::nullopt;
  // The length leaves out the ";", which the caller drops: 6 for "&#8217;".
  return Reference{characterNumbered(number), std::size_t(end - source.data())};
}

std::optional<Reference> nameAtStart(std::string_view source) {
  const auto isInName = [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
  };
  const auto end = std::size_t(std::find_if_not(source.begin() + 1, source.end(), isInName) - source.begin());
  const auto name = source.substr(1, end - 1), next = source.substr(end, 1);
  if (next == "=") return std::nullopt;  // in an address: "?a=1&copy=2"
  for (const auto* known : {&names(), &namesWithSemicolon()}) {
    const auto found = known->find(name);
    if (found != known->end() && (next == ";" || known == &names())) return Reference{found->second, end};
  }
  return std::nullopt;
}
}

std::string withoutOverrides(std::string text) {
  // The text is only rebuilt for a mark that is in it.
  for (const auto* mark : {"\u202D", "\u202E"})
    if (text.find(mark) != text.npos) text = replacingAll(text, mark, "");
  return text;
}

std::string withoutCharacterReferences(std::string_view source) {
  std::string text;
  while (!source.empty()) {
    const auto reference = source.starts_with("&#")  ? numberAtStart(source)
                           : source.starts_with('&') ? nameAtStart(source)
                                                     : std::nullopt;
    // The search starts behind the first character, so an "&" that begins no reference is copied
    // with what follows it, and each round takes at least one character. "a&b&lt;" goes in three
    // steps: "a", "&b" and "<".
    const auto plain = std::min(source.find('&', 1), source.size());
    text += reference ? utf8({&reference->character, 1}) : source.substr(0, plain);
    source.remove_prefix(reference ? reference->length : plain);
    // Only one ";" belongs to the reference. A second one is text.
    if (reference && source.starts_with(';')) source.remove_prefix(1);
  }
  return withoutOverrides(std::move(text));
}

}
