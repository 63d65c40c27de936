#include "Platform/Foundation/URL.h"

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
  auto part = text.substr(0, text.find_first_of(characters));
  text.remove_prefix(part.size());
  return part;
}

std::optional<std::string_view> takeScheme(std::string_view& text) {
  auto colon = text.find(':');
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
}

struct URL::Parts {
  std::optional<std::string_view> scheme{}, query{};
  std::string_view host{}, path{};
};

std::optional<URL> URL::parse(std::string_view text) {
  if (text.empty() || std::count(text.begin(), text.end(), '#') > 1) return std::nullopt;
  constexpr std::string_view refused = "<>\"{}|\\^`";
  for (std::size_t at = 0; at < text.size(); ++at) {
    char character = text[at];
    bool isPlain = character > ' ' && character < 0x7F && refused.find(character) == refused.npos;
    if (!isPlain || (character == '%' && !escapedByte(text, at))) return std::nullopt;
  }
  URL url;
  url.text_ = text;
  return url;
}

URL URL::file(const std::string& path) {
  std::error_code failure;
  auto absolute = std::filesystem::absolute(path, failure);
  URL url;
  url.text_ = "file://" + percentEncoded(failure ? path : absolute.native(), "-._~!$&'()*+,;=:@/");
  return url;
}

URL::Parts URL::parts() const {
  Parts parts;
  std::string_view rest = text_;
  rest = takeUntil(rest, "#");
  parts.scheme = takeScheme(rest);
  if (rest.starts_with("//")) {
    rest.remove_prefix(2);
    auto authority = takeUntil(rest, "/?");
    parts.host = withoutPort(authority.substr(authority.rfind('@') + 1));
  }
  parts.path = takeUntil(rest, "?");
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
  return percentDecoded(path.substr(path.rfind('/') + 1));
}

std::optional<std::vector<QueryItem>> URL::queryItems() const {
  auto query = parts().query;
  if (!query) return std::nullopt;
  std::vector<QueryItem> items;
  while (!query->empty()) {
    auto item = takeUntil(*query, "&");
    if (!query->empty()) query->remove_prefix(1);
    auto name = takeUntil(item, "=");
    auto value = item.empty() ? std::nullopt : std::optional(percentDecoded(item.substr(1)));
    items.push_back({percentDecoded(name), value});
  }
  return items;
}

}

std::size_t std::hash<CorvinaKit::URL>::operator()(const CorvinaKit::URL& url) const {
  return std::hash<std::string>()(url.absoluteString());
}
