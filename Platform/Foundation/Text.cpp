#include "Platform/Foundation/Text.h"

#include <locale.h>
#include <stdlib.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/errorcode.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <wctype.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "Platform/Foundation/Locale.h"

namespace CorvinaKit {

namespace {
constexpr char32_t replacementCharacter = 0xFFFD;
constexpr char32_t joiner = 0x200D;

locale_t unicode() {
  static const locale_t locale = newlocale(LC_ALL_MASK, "C.UTF-8", nullptr);
  return locale;
}

bool isASCIIAlphanumeric(char c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

int utf16Units(char32_t character) { return character > 0xFFFF ? 2 : 1; }

bool isFlagLetter(char32_t character) { return character >= 0x1F1E6 && character <= 0x1F1FF; }

bool isCombiningMark(char32_t character) {
  static const wctype_t combining = wctype_l("combining", unicode());
  return character >= 0x300 && iswctype_l(wint_t(character), combining, unicode());
}

// Marks, skin tones and tags change the character before them.
bool extendsCharacter(char32_t character) {
  return isCombiningMark(character) || (character >= 0x1F3FB && character <= 0x1F3FF) ||
         (character >= 0xE0020 && character <= 0xE007F);
}

void append(std::string& text, char32_t character) {
  if (character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF)) character = replacementCharacter;
  if (character < 0x80) {
    text += char(character);
    return;
  }
  int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  constexpr int leads[] = {0, 0xC0, 0xE0, 0xF0};
  text += char(leads[following] | character >> (6 * following));
  while (following-- > 0) text += char(0x80 | (character >> (6 * following) & 0x3F));
}

// Until `visit` answers false or 0.
template <class Visit> void forEachCharacter(std::string_view text, const Visit& visit) {
  NSRange range;
  char32_t previous = 0;
  for (std::size_t at = 0; at < text.size();) {
    auto [character, length, isValid] = decodeCharacter(text, at);
    bool endsFlag = isFlagLetter(character) && isFlagLetter(previous);
    bool continues = range.length > 0 && (extendsCharacter(character) || character == joiner || previous == joiner ||
                                          endsFlag || (character == '\n' && previous == '\r'));
    if (!continues) {
      if (range.length > 0 && !visit(range)) return;
      range = {range.end(), 0};
    }
    range.length += utf16Units(character);
    previous = endsFlag ? 0 : character;
    at += length;
  }
  if (range.length > 0) visit(range);
}

struct Place {
  NSInteger byte = 0, unit = 0;
};

// Where the whole code points begin and end that lie between two counts of bytes or units.
std::pair<Place, Place> placesAround(std::string_view text, NSInteger first, NSInteger last, NSInteger Place::*count) {
  Place place, start;
  bool isInside = false;
  while (std::size_t(place.byte) < text.size() && (!isInside || place.*count < last)) {
    auto character = decodeCharacter(text, place.byte);
    Place next{place.byte + NSInteger(character.length), place.unit + utf16Units(character.codePoint)};
    if (!isInside && next.*count > first) {
      isInside = true;
      start = place;
      if (last <= first) return {start, start};
    }
    place = next;
  }
  return {isInside ? start : place, place};
}

// Without case, accents and full-width forms: "ss" for "ß", nothing for an accent alone.
std::u32string folded(char32_t character) {
  if (character < 0x80) return {character >= 'A' && character <= 'Z' ? character + ('a' - 'A') : character};
  // Which Unicode doesn't take apart.
  static constexpr std::pair<char32_t, std::u32string_view> whole[] = {{U'æ', U"ae"}, {U'ð', U"d"}, {U'ø', U"o"},
                                                                       {U'þ', U"th"}, {U'đ', U"d"}, {U'ı', U"i"},
                                                                       {U'ł', U"l"},  {U'œ', U"oe"}};
  icu::ErrorCode status;
  static const auto& forms = *icu::Normalizer2::getNFKCCasefoldInstance(status);
  icu::UnicodeString parts;
  if (!forms.getDecomposition(UChar32(character), parts)) parts = UChar32(character);
  std::u32string letters;
  for (int at = 0; at < parts.length(); at = parts.moveIndex32(at, 1)) {
    const auto letter = char32_t(parts.char32At(at));
    const auto found = std::ranges::find(whole, letter, &std::pair<char32_t, std::u32string_view>::first);
    if (found != std::end(whole)) {
      letters += found->second;
    } else if (!isCombiningMark(letter)) {
      letters += letter;
    }
  }
  return letters;
}

bool isAlphanumeric(char32_t character) { return iswalnum_l(wint_t(character), unicode()); }

// Latin, Greek, Cyrillic and Armenian words, and numbers, begin behind a blank. Other scripts have none between words,
// or write short words together with the next one, as Hebrew does with "and".
bool needsBlank(char32_t letter) { return letter < 0x590; }

struct FoldedText {
  std::u32string letters{};
  std::vector<NSInteger> units{};  // where each letter begins, and the end of the text
};

FoldedText foldedText(std::string_view text) {
  FoldedText result;
  NSInteger unit = 0;
  for (const auto character : codePoints(text)) {
    result.letters += folded(character);
    result.units.resize(result.letters.size(), unit);
    unit += utf16Units(character);
  }
  result.units.push_back(unit);
  return result;
}

// Where a word begins, else where one is written together with others.
std::size_t findWord(std::u32string_view word, std::u32string_view in) {
  auto joined = in.npos;
  for (auto found = in.find(word); found != in.npos; found = in.find(word, found + 1)) {
    if (found == 0 || !isAlphanumeric(in[found - 1])) return found;
    if (joined == in.npos && !(needsBlank(in[found]) && needsBlank(in[found - 1]))) joined = found;
  }
  return joined;
}

constexpr char betweenParts = '\'';  // of a word: people write "o'clock" and "oclock", and look for "clock"

bool hasWord(std::string_view text, std::string_view word) {
  const bool needsStart = needsBlank(decodeCharacter(word, 0).codePoint);
  const auto isStart = [](char before) { return before == ' ' || before == '\n' || before == betweenParts; };
  for (auto start = text.find(word[0]); start != text.npos; start = text.find(word[0], start + 1)) {
    if (needsStart && start > 0 && !isStart(text[start - 1])) continue;
    std::size_t found = 0;
    for (auto at = start; at < text.size() && (text[at] == word[found] || text[at] == betweenParts); ++at)
      if (text[at] != betweenParts && ++found == word.size()) return true;
  }
  return false;
}
}

DecodedCharacter decodeCharacter(std::string_view text, std::size_t offset) {
  constexpr DecodedCharacter invalid{replacementCharacter, 1, false};
  auto lead = static_cast<unsigned char>(text[offset]);
  if (lead < 0x80) return {lead, 1};
  std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  if (lead < 0xC2 || lead > 0xF4 || offset + length > text.size()) return invalid;
  char32_t character = lead & (0xFF >> (length + 1));
  for (std::size_t i = 1; i < length; ++i) {
    auto byte = static_cast<unsigned char>(text[offset + i]);
    if ((byte & 0xC0) != 0x80) return invalid;
    character = character << 6 | (byte & 0x3F);
  }
  constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
  if (character < smallest[length] || character > 0x10FFFF || isSurrogate) return invalid;
  return {character, length};
}

bool isUTF8(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    auto character = decodeCharacter(text, at);
    if (!character.isValid) return false;
    at += character.length;
  }
  return true;
}

NSInteger utf16Length(std::string_view text) {
  NSInteger length = 0;
  for (std::size_t at = 0; at < text.size();) {
    auto character = decodeCharacter(text, at);
    length += utf16Units(character.codePoint);
    at += character.length;
  }
  return length;
}

NSInteger characterCount(std::string_view text) {
  NSInteger count = 0;
  forEachCharacter(text, [&](NSRange) { return ++count; });
  return count;
}

NSRange characterRange(std::string_view text, NSInteger unit) {
  NSRange result{0, 0};
  forEachCharacter(text, [&](NSRange character) {
    bool isFound = unit < character.end();
    result = isFound ? character : NSRange{character.end(), 0};
    return !isFound;
  });
  return result;
}

ByteRange byteRange(std::string_view text, NSRange range) {
  auto [start, end] = placesAround(text, range.location, range.end(), &Place::unit);
  return {std::size_t(start.byte), std::size_t(end.byte - start.byte)};
}

NSRange utf16Range(std::string_view text, ByteRange range) {
  auto first = std::min(range.offset, text.size());
  auto last = first + std::min(range.length, text.size() - first);
  auto [start, end] = placesAround(text, NSInteger(first), NSInteger(last), &Place::byte);
  return {start.unit, end.unit - start.unit};
}

std::string substring(std::string_view text, NSRange range) {
  auto bytes = byteRange(text, range);
  return std::string(text.substr(bytes.offset, bytes.length));
}

std::string replacing(std::string_view text, NSRange range, std::string_view replacement) {
  auto bytes = byteRange(text, range);
  return std::string(text).replace(bytes.offset, bytes.length, replacement);
}

std::string replacingAll(std::string_view text, std::string_view what, std::string_view replacement) {
  std::string result;
  while (!what.empty()) {
    auto found = text.find(what);
    if (found == text.npos) break;
    result.append(text.substr(0, found)).append(replacement);
    text.remove_prefix(found + what.size());
  }
  return result.append(text);
}

std::optional<NSRange> looseRange(std::string_view text, std::string_view wanted, bool isWord) {
  const auto searched = foldedText(text);
  const auto letters = foldedText(wanted).letters;
  const auto found = isWord ? findWord(letters, searched.letters) : searched.letters.find(letters);
  if (letters.empty() || found == letters.npos) return std::nullopt;
  const auto start = searched.units[found];
  const auto end = std::ranges::upper_bound(searched.units, searched.units[found + letters.size() - 1]);
  return NSRange{start, *end - start};
}

std::string searchableText(std::string_view text) {
  std::u32string result;
  char32_t gap = U' ', previous = U' ';
  for (const auto letter : foldedText(text).letters) {
    if (isAlphanumeric(letter)) {
      if (gap == 0 && needsBlank(letter) && !needsBlank(previous)) gap = betweenParts;
      if (gap != 0) result += std::exchange(gap, 0);
      result += letter;
      previous = letter;
    } else if (gap != U' ') {
      gap = isWhitespace(letter) ? U' ' : char32_t(betweenParts);
    }
  }
  return result.empty() ? std::string(text) : utf8(result);
}

bool hasWords(std::string_view searchable, std::string_view term) {
  std::u32string word;
  bool hasLetters = false;
  for (const auto letter : foldedText(term).letters + U' ') {
    if (isAlphanumeric(letter)) {
      word += letter;
      hasLetters = true;
    } else if (isWhitespace(letter) && !word.empty() && !hasWord(searchable, utf8(std::exchange(word, {})))) {
      return false;
    }
  }
  return hasLetters || searchable.find(term) != searchable.npos;
}

std::string lowercasedName(std::string_view name) {
  std::string result(name);
  for (char& letter : result)
    if (letter >= 'A' && letter <= 'Z') letter |= 0x20;
  return result;
}

std::string uppercased(std::string_view text) {
  icu::ErrorCode status;
  std::string result;
  icu::StringByteSink<std::string> sink(&result);
  icu::CaseMap::utf8ToUpper(Locale::current().identifier.c_str(), 0, text, sink, nullptr, status);
  return result;
}

std::string capitalized(std::string_view text) {
  icu::ErrorCode status;
  std::string result;
  icu::StringByteSink<std::string> sink(&result);
  icu::CaseMap::utf8ToTitle(Locale::current().identifier.c_str(), 0, nullptr, text, sink, nullptr, status);
  return result;
}

int localizedCompare(std::string_view first, std::string_view second) {
  icu::ErrorCode status;
  const auto& collator = keptForLocale(0, [&](const char* locale) {
    return std::unique_ptr<icu::Collator>(icu::Collator::createInstance(locale, status));
  });
  return collator->compareUTF8(first, second, status);
}

std::string isolated(const std::string& text) {
  const auto runsToTheLeft = [](char32_t character) {
    const auto direction = u_charDirection(UChar32(character));
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
  };
  const bool mayMix = Locale::current().isRightToLeft() || std::ranges::any_of(codePoints(text), runsToTheLeft);
  return text.empty() || !mayMix ? text : "\u2068" + text + "\u2069";
}

bool isWhitespace(char32_t character) {
  return (character >= 0x09 && character <= 0x0D) || character == 0x20 || character == 0x85 || character == 0xA0 ||
         character == 0x1680 || (character >= 0x2000 && character <= 0x200A) || character == 0x2028 ||
         character == 0x2029 || character == 0x202F || character == 0x205F || character == 0x3000;
}

std::string joined(const std::vector<std::string>& parts, std::string_view separator) {
  std::string result;
  for (const auto& part : parts) {
    if (&part != &parts.front()) result += separator;
    result += part;
  }
  return result;
}

std::optional<double> parseDouble(std::string_view text) {
  if (text.empty() || isWhitespace(static_cast<unsigned char>(text.front()))) return std::nullopt;
  std::string number(text);
  char* end = nullptr;
  double value = strtod_l(number.c_str(), &end, unicode());
  return end == number.c_str() + number.size() ? std::optional(value) : std::nullopt;
}

std::string percentEncoded(std::string_view text, std::string_view kept) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string result;
  for (char character : text) {
    if (isASCIIAlphanumeric(character) || kept.find(character) != kept.npos) {
      result += character;
    } else {
      auto byte = static_cast<unsigned char>(character);
      result += {'%', digits[byte >> 4], digits[byte & 0xF]};
    }
  }
  return result;
}

std::optional<std::string> percentEncodedHost(std::string_view text) {
  return isUTF8(text) ? std::optional(percentEncoded(text, "-._~!$&'()*+,;=:[]")) : std::nullopt;
}

std::u32string codePoints(std::string_view text) {
  std::u32string result;
  result.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    auto character = decodeCharacter(text, at);
    result += character.codePoint;
    at += character.length;
  }
  return result;
}

std::string utf8(std::u32string_view codePoints) {
  std::string result;
  result.reserve(codePoints.size());
  for (auto character : codePoints) append(result, character);
  return result;
}

}
