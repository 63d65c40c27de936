/*
 * Finds links by walking a UTF-8 text once from the left and asking at each character whether an
 * address starts there. findAddress() tries a scheme, then a mailbox, then a bare host, which has
 * to pass isSite() to be told from file names and missing spaces. Phone numbers have a scan of
 * their own, based on how digits are grouped. Both scans give byte offsets to LinkCollector, which
 * turns them into UTF-16 ranges and therefore needs them in ascending order. webAddress() uses the
 * same search with looser rules, but for a text that is nothing else.
 */
#include "Platform/UIKit/Controls/DataDetector.h"

#include <algorithm>
#include <optional>
#include <string>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
// These tests are for ASCII only, so the bytes of a longer UTF-8 character never pass them.
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isInHost(char c) { return isDigit(c) || isLetter(c) || c == '-' || c == '.'; }
bool isInMailbox(char c) { return isInHost(c) || c == '_' || c == '+' || c == '%'; }

std::string_view leading(std::string_view text, bool (*belongs)(char)) {
  return text.substr(0, std::find_if_not(text.begin(), text.end(), belongs) - text.begin());
}

// Typographic punctuation, symbols, and the scripts of East Asia, which go on without a space behind an address.
// Letters of other scripts may be a part of it.
bool endsAddress(char32_t character) {
  // "é" is U+00E9, just past the first range, so "café" stays whole. "。" (U+3002), "“" (U+201C)
  // and "…" (U+2026) are inside a range and end the address.
  static constexpr std::pair<char32_t, char32_t> outside[] = {{0x80, 0xBF},     {0x1100, 0x11FF},  {0x2000, 0x2BFF},
                                                              {0x2E80, 0xA4CF}, {0xAC00, 0xD7FF},  {0xF900, 0xFAFF},
                                                              {0xFE30, 0xFFFF}, {0x1F000, 0x3FFFF}};
  return character <= ' ' || character == '<' || character == '>' || character == '"' ||
         std::ranges::any_of(outside,
                             [&](auto range) { return character >= range.first && character <= range.second; });
}

// Tells whether an address right behind this character would be the middle of a word. A Japanese
// character is not in the way, so "番組show.fm" has a link; a slash is, so "AC/DC.com" has none.
bool continuesWord(char32_t character) {
  return character < 0x80 ? isInMailbox(char(character)) || character == '@' || character == '/'
                          : !endsAddress(character);
}

// The full stop of the sentence and the bracket around an address don't belong to it.
std::string_view withoutPunctuationAtEnd(std::string_view word) {
  // Negative if there are more closing than opening brackets, and that many may be cut off at the
  // end.
  const auto unclosed = [&](char opening, char closing) {
    return std::ranges::count(word, opening) - std::ranges::count(word, closing);
  };
  auto round = unclosed('(', ')'), square = unclosed('[', ']');
  // "x_(y))" has one bracket too many: the count is -1, the last one goes, the count is 0 and the
  // next one stays. The brackets of "x_(y)" are balanced and are kept.
  for (; !word.empty(); word.remove_suffix(1)) {
    const char last = word.back();
    const bool isLooseBracket = (last == ')' && round++ < 0) || (last == ']' && square++ < 0);
    if (!isLooseBracket && std::string_view(".,;:!?'*").find(last) == std::string_view::npos) break;
  }
  return word;
}

std::string_view addressAtStart(std::string_view text) {
  std::size_t end = 0;
  while (end < text.size()) {
    // Steps by whole characters, so the end never falls inside a multibyte one.
    const auto character = decodeCharacter(text, end);
    if (endsAddress(character.codePoint)) break;
    end += character.length;
  }
  return withoutPunctuationAtEnd(text.substr(0, end));
}

// Asks for a dot with something before it, no empty part and an ending of at least two letters.
// "a.fm" passes with 4 - 1 > 2, "a.b" fails with 3 - 1, and "3.50" fails for its digits.
bool isHost(std::string_view host) {
  const auto dot = host.rfind('.');
  if (dot == host.npos || dot == 0 || host.front() == '.' || host.find("..") != host.npos) return false;
  return host.size() - dot > 2 && std::ranges::all_of(host.substr(dot + 1), isLetter);
}

// Hosts have any ending but these: "forms.gle/x", "wdr.koeln/x", but "Node.js/Express". Moldova's and Paraguay's, which
// files have, too, are hosts'.
constexpr std::string_view fileEndings =
    " aac aif aiff apk asp aspx avi bak bat bin bmp cfg cpp cs css csv cxx dat deb dll dmg doc docx epub exe flac gif"
    " go gz heic hpp htm html ico ini iso jar java jpeg jpg js json jsp jsx kt log lua mjs mkv mov mpeg mpg msi odp"
    " ods odt ogg opml opus pdf php png ppt pptx psd rar rb rpm rss rst rtf scss shtml sql srt svg swift tar tex tgz"
    " tif tiff toml ts tsv tsx txt vtt vue wav webm webp wma wmv xhtml xls xlsx xml xz yaml yml zip ";

// "We close the season.It was fun" has no site: an ending is written small, or with a whole name in capitals. Without a
// path behind it, it has to be one that is hardly a word: "youtu.be/x", but not "youtu.be".
bool isSite(std::string_view host, bool hasPath) {
  static constexpr std::string_view plainEndings =
      " com org net edu gov info io fm co tv me app dev eu uk de fr es it nl au ca ";
  if (!isHost(host)) return false;
  const auto name = lowercasedName(host);
  // Only a host without any small letter has its ending lowered: "SHOW.COM" is looked up as "com",
  // while "season.It" keeps "It" and is refused.
  const bool isShouted = std::ranges::none_of(host, [](char c) { return c >= 'a' && c <= 'z'; });
  const auto ending = (isShouted ? std::string_view(name) : host).substr(host.rfind('.') + 1);
  // The spaces on both sides make it a search for a whole entry, so that "c" is not found inside
  // "doc".
  const auto isAmong = [word = " " + std::string(ending) + " "](std::string_view endings) {
    return endings.find(word) != endings.npos;
  };
  return (name.starts_with("www.") && name.find('.', 4) != name.npos) ||
         (hasPath ? ending == lowercasedName(ending) && !isAmong(fileEndings) : isAmong(plainEndings));
}

// Looks at what stands right behind a host. A slash begins a path and is fine, but an apostrophe
// with a letter makes it a word, as in "v1.2.it's". An apostrophe that merely closes a quotation
// is no obstacle.
bool goesOnAsWord(std::string_view text) {
  if (text.empty() || text.front() == '/') return false;
  for (const std::string_view apostrophe : {"'", "’"})
    if (text.starts_with(apostrophe)) return text.size() > apostrophe.size() && isLetter(text[apostrophe.size()]);
  return continuesWord(decodeCharacter(text, 0).codePoint);
}

// The text is a view into the searched text and gives the link's length; the url is what it leads
// to, with a scheme added where there was none.
struct Address {
  std::string_view text{};
  std::string url{};
};

// Looks for an address exactly at the start of text, which must not be empty because its first
// character is read. isMeant says that the user entered an address, which loosens the rules for a
// bare host.
std::optional<Address> findAddress(std::string_view text, bool isInWord, bool isMeant = false) {
  for (const std::string_view scheme : {"http://", "https://"}) {
    if (lowercasedName(text.substr(0, scheme.size())) != scheme) continue;
    const auto address = addressAtStart(text);
    if (address.size() <= scheme.size()) return std::nullopt;
    return Address{address, std::string(scheme) + std::string(address.substr(scheme.size()))};
  }
  if (isInWord || !(isLetter(text.front()) || isDigit(text.front()))) return std::nullopt;

  const auto hostAt = [&](std::size_t at) { return withoutPunctuationAtEnd(leading(text.substr(at), isInHost)); };
  const auto mailbox = leading(text, isInMailbox).size();
  if (text.substr(mailbox).starts_with('@')) {
    const auto host = hostAt(mailbox + 1);
    // A mailbox without a proper host, as "a@show", ends the search here; its first half isn't
    // tried as a site.
    if (!isHost(host)) return std::nullopt;
    const auto address = text.substr(0, mailbox + 1 + host.size());
    return Address{address, "mailto:" + std::string(address)};
  }
  const auto host = hostAt(0);
  const auto behind = text.substr(host.size(), 2);
  // A slash alone is no path: a character that can belong to an address has to follow it.
  const bool hasPath = behind.size() == 2 && behind[0] == '/' && !endsAddress(std::uint8_t(behind[1]));
  // A meant address has its host lowered and is judged as if it had a path. So "show.audio" passes
  // without being in the plain list, while "main.cpp" is still taken for a file.
  if (!isSite(isMeant ? lowercasedName(host) : std::string(host), hasPath || isMeant) ||
      goesOnAsWord(text.substr(leading(text, isInHost).size())))
    return std::nullopt;
  const auto address = addressAtStart(text);
  return Address{address, "https://" + std::string(address)};
}

// Counts on from the last link: a text may be full of them.
class LinkCollector {
 public:
  explicit LinkCollector(std::string_view text) : text_(text) {}
  void add(std::size_t offset, std::size_t length, std::string_view address) {
    const auto url = URL::parse(address);
    // Returning before the counters move is fine: the next call simply counts over the skipped
    // text as well.
    if (!url) return;
    const auto start = unit_ + utf16Length(text_.substr(byte_, offset - byte_));
    links_.push_back({{start, utf16Length(text_.substr(offset, length))}, *url});
    byte_ = offset + length;
    unit_ = links_.back().range.end();
  }
  std::vector<DetectedLink> takeLinks() { return std::move(links_); }

 private:
  std::string_view text_;
  std::size_t byte_ = 0;
  NSInteger unit_ = 0;
  std::vector<DetectedLink> links_;
};
}

std::vector<DetectedLink> detectWebAddresses(std::string_view text) {
  LinkCollector links(text);
  bool isInWord = false;
  for (std::size_t at = 0; at < text.size();) {
    if (const auto address = findAddress(text.substr(at), isInWord)) {
      links.add(at, address->text.size(), address->url);
      at += address->text.size();
      // What directly follows a link can't begin another without a scheme, until a character that
      // ends the word has passed.
      isInWord = true;
    } else {
      const auto character = decodeCharacter(text, at);
      isInWord = continuesWord(character.codePoint);
      at += character.length;
    }
  }
  return links.takeLinks();
}

// The address has to cover the whole text, so "show.fm now" gives nothing. The empty text is
// sorted out first because findAddress() reads the first character.
std::optional<URL> webAddress(std::string_view text) {
  const auto address = text.empty() ? std::nullopt : findAddress(text, false, true);
  return address && address->text.size() == text.size() ? URL::parse(address->url) : std::nullopt;
}

std::vector<DetectedLink> detectPhoneNumbers(std::string_view text) {
  constexpr std::string_view separators = " -.()/";
  LinkCollector links(text);
  for (std::size_t at = 0; at < text.size(); ++at) {
    bool startsNumber = isDigit(text[at]) || text[at] == '+' || text[at] == '(';
    // Keeps a number from starting inside an identifier, a longer number or a path.
    bool isInWord = at > 0 && (isLetter(text[at - 1]) || isDigit(text[at - 1]) || text[at - 1] == '/');
    if (!startsNumber || isInWord) continue;

    std::string digits;
    std::vector<int> groups;
    std::size_t end = at;
    // end stays just behind the last digit, so separators that follow are left out of the link. A
    // digit that doesn't stand at end opens a new group: "(555) 010-4477" gives 3, 3 and 4. Up to
    // three separators in a row are allowed, and a fourth ends the number.
    for (auto next = at + (text[at] == '+'); next < text.size(); ++next) {
      if (isDigit(text[next])) {
        if (groups.empty() || end != next) groups.push_back(0);
        ++groups.back();
        digits += text[next];
        end = next + 1;
      } else if (separators.find(text[next]) == separators.npos || next > end + 2) {
        break;
      }
    }
    // With a plus the total of digits counts and the grouping doesn't. Without one only the
    // grouping tells a number from a date or a range of years: "2019-2020" gives 4 and 4 and is
    // refused.
    bool isInternational = text[at] == '+' && digits.size() >= 8 && digits.size() <= 15;
    bool isNational = groups == std::vector{3, 3, 4} || groups == std::vector{1, 3, 3, 4};
    bool endsInWord = end < text.size() && (isLetter(text[end]) || text[end] == ':');
    if ((isInternational || isNational) && !endsInWord)
      links.add(at, end - at, (text[at] == '+' ? "tel:+" : "tel:") + digits);
    // Goes on behind the digits just read, whether they were a number or not, so the tail of a
    // refused one isn't tried again. The subtraction makes up for the loop's own step.
    at = std::max(at, end - (end > at));
  }
  return links.takeLinks();
}

}
