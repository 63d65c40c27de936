/*
 * Keeps a URL as one text and cuts it into parts anew whenever one is asked for. parse() takes a
 * sound text unchanged and otherwise lets repair() mend it, which needs a scheme in the end.
 * parts() yields undecoded views into text_, which hold only until that text changes; the public
 * getters copy them, and decode all but the scheme. Splitting before decoding keeps an escaped
 * separator from counting as a real one.
 */
#include "Platform/Foundation/URL.h"

#include <unicode/bytestream.h>
#include <unicode/errorcode.h>
#include <unicode/idna.h>

#include <algorithm>
#include <filesystem>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

std::optional<int> hexadecimalValue(char c) {
  if (isDigit(c)) return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return std::nullopt;
}

std::optional<char> escapedByte(std::string_view text, std::size_t percent) {
  // Both digits must lie within the text: in "a%2" the sign is at 1, and 1 + 2 reaches the size of
  // 3.
  if (percent + 2 >= text.size()) return std::nullopt;
  auto high = hexadecimalValue(text[percent + 1]), low = hexadecimalValue(text[percent + 2]);
  return high && low ? std::optional(char(*high << 4 | *low)) : std::nullopt;
}

std::string percentDecoded(std::string_view text) {
  std::string result;
  for (std::size_t at = 0; at < text.size(); ++at) {
    auto byte = text[at] == '%' ? escapedByte(text, at) : std::nullopt;
    result += byte.value_or(text[at]);
    if (byte) at += 2;
  }
  return result;
}

// Removes and returns what stands before the first of the characters.
std::string_view takeUntil(std::string_view& text, std::string_view characters) {
  // The character found stays at the front of the remaining text. If there is none, the part is
  // everything and the rest becomes empty.
  auto part = text.substr(0, text.find_first_of(characters));
  text.remove_prefix(part.size());
  return part;
}

std::optional<std::string_view> takeScheme(std::string_view& text) {
  auto colon = text.find(':');
  // The text is left untouched when there is no scheme, so "/a:b" remains a path as a whole.
  if (colon == text.npos || colon == 0 || !isLetter(text.front())) return std::nullopt;
  auto scheme = text.substr(0, colon);
  bool isScheme = std::all_of(scheme.begin(), scheme.end(),
                              [](char c) { return isLetter(c) || isDigit(c) || c == '+' || c == '-' || c == '.'; });
  if (!isScheme) return std::nullopt;
  text.remove_prefix(colon + 1);
  return scheme;
}

// A single colon parts the port; a timestamp such as 1:23:45 is a host.
std::string_view withoutPort(std::string_view host) {
  auto colon = host.find(':');
  if (colon == host.npos || colon + 1 == host.size()) return host;
  auto port = host.substr(colon + 1);
  return std::all_of(port.begin(), port.end(), isDigit) ? host.substr(0, colon) : host;
}

bool mayStandPlain(char c) {
  constexpr std::string_view escaped = "<>\"{}|\\^`";
  // Bytes of 0x80 and above fail either way: a signed char is negative, an unsigned one exceeds
  // 0x7F.
  return c > ' ' && c < 0x7F && escaped.find(c) == escaped.npos;
}

bool isSound(std::string_view text) {
  if (text.empty() || text.starts_with("www.") || text.starts_with("//")) return false;
  for (std::size_t at = 0; at < text.size(); ++at)
    if (!mayStandPlain(text[at]) || (text[at] == '%' && !escapedByte(text, at))) return false;
  return std::count(text.begin(), text.end(), '#') <= 1;
}

// "müller.example" as servers know it. Empty for what is no host's name.
std::string hostForServers(std::string_view host) {
  std::string result(host);
  // ASCII names skip the conversion and so keep their case, as in "Example.com".
  if (std::ranges::any_of(host, [](unsigned char c) { return c >= 0x80; })) {
    icu::ErrorCode status;
    static const auto& names = *icu::IDNA::createUTS46Instance(UIDNA_NONTRANSITIONAL_TO_ASCII, status);
    icu::IDNAInfo info;
    result.clear();
    icu::StringByteSink<std::string> sink(&result);
    names.nameToASCII_UTF8({host.data(), int(host.size())}, sink, info, status);
    if (status.isFailure() || info.hasErrors()) return {};
  }
  return std::ranges::all_of(result, mayStandPlain) ? result : std::string();
}

std::string withEscapes(std::string_view text) {
  std::string result;
  const auto fragment = text.find('#');
  for (std::size_t at = 0; at < text.size(); ++at) {
    const bool isPlain = text[at] == '%' ? escapedByte(text, at).has_value() : mayStandPlain(text[at]);
    // Without a fragment, find() gave npos, and no index is greater. In "/b#c#d" the first sign
    // stays and the second becomes %23.
    const bool isSecondFragment = text[at] == '#' && at > fragment;
    result += isPlain && !isSecondFragment ? std::string(1, text[at]) : percentEncoded(text.substr(at, 1), "");
  }
  return result;
}
}

struct URL::Parts {
  std::optional<std::string_view> scheme{}, query{};
  std::string_view host{}, path{};
};

std::optional<URL> URL::parse(std::string_view text) {
  URL url;
  url.text_ = text;
  return isSound(text) || url.repair() ? std::optional(url) : std::nullopt;
}

bool URL::repair() {
  // Tabs and line breaks go wherever they stand, spaces only at the two ends. One within the text
  // is escaped later, or makes the host invalid.
  std::erase_if(text_, [](char c) { return c == '\t' || c == '\n' || c == '\r'; });
  const auto start = text_.find_first_not_of(' ');
  text_ = start == text_.npos ? "" : text_.substr(start, text_.find_last_not_of(' ') + 1 - start);
  if (text_.starts_with("www.")) text_.insert(0, "//");
  if (text_.starts_with("//")) text_.insert(0, "https:");

  const auto parts = this->parts();
  if (!parts.scheme) return false;
  if (const auto host = parts.host; !host.empty()) {
    const auto name = hostForServers(host);
    if (name.empty()) return false;
    // The host is a view into text_, so its offset is worked out before the replacement, and the
    // parts must not be used after it. User and port around it stay as they are.
    text_.replace(std::size_t(host.data() - text_.data()), host.size(), name);
  }
  // Escaping comes last, or the "ü" of a host would be escaped before it could be converted.
  text_ = withEscapes(text_);
  return true;
}

URL URL::file(const std::string& path) {
  std::error_code failure;
  auto absolute = std::filesystem::absolute(path, failure);
  URL url;
  // '%', '?' and '#' are not among the characters listed, for path() would take them for an
  // escape, a query or a fragment.
  url.text_ = "file://" + percentEncoded(failure ? path : absolute.native(), "-._~!$&'()*+,;=:@/");
  return url;
}

URL::Parts URL::parts() const {
  Parts parts;
  std::string_view rest = text_;
  // Assigning the part taken drops the fragment, so a '?' or ':' behind '#' is not seen below.
  rest = takeUntil(rest, "#");
  parts.scheme = takeScheme(rest);
  if (rest.starts_with("//")) {
    rest.remove_prefix(2);
    auto authority = takeUntil(rest, "/?");
    // Without '@', rfind() gives npos, and adding 1 makes it 0: the whole authority is used.
    parts.host = withoutPort(authority.substr(authority.rfind('@') + 1));
  }
  parts.path = takeUntil(rest, "?");
  // What is left begins with '?'. A bare "?" gives an empty query, which differs from none.
  if (!rest.empty()) parts.query = rest.substr(1);
  return parts;
}

std::optional<std::string> URL::scheme() const {
  auto scheme = parts().scheme;
  return scheme ? std::optional(std::string(*scheme)) : std::nullopt;
}

std::optional<std::string> URL::host() const {
  auto host = parts().host;
  return host.empty() ? std::nullopt : std::optional(percentDecoded(host));
}

std::string URL::path() const { return percentDecoded(parts().path); }

std::string URL::lastPathComponent() const {
  auto path = parts().path;
  while (path.ends_with('/')) path.remove_suffix(1);
  // Decoded after cutting, so a name with %2F in it stays in one piece. For "/" nothing is left.
  return percentDecoded(path.substr(path.rfind('/') + 1));
}

std::optional<std::vector<QueryItem>> URL::queryItems() const {
  auto query = parts().query;
  if (!query) return std::nullopt;
  std::vector<QueryItem> items;
  while (!query->empty()) {
    auto item = takeUntil(*query, "&");
    // Skips the '&'. One at the very end adds no further item, whereas "a&&b" has a nameless one
    // in the middle.
    if (!query->empty()) query->remove_prefix(1);
    auto name = takeUntil(item, "=");
    // "id" has no value, "e=" an empty one, and "q=a%26b=c" has "a&b=c", since only the first '='
    // parts them.
    auto value = item.empty() ? std::nullopt : std::optional(percentDecoded(item.substr(1)));
    items.push_back({percentDecoded(name), value});
  }
  return items;
}

}

std::size_t std::hash<CorvinaKit::URL>::operator()(const CorvinaKit::URL& url) const {
  return std::hash<std::string>()(url.absoluteString());
}
