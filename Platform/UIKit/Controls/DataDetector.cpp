#include "Platform/UIKit/Controls/DataDetector.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "Platform/Foundation/Text.h"

namespace {
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isInHost(char c) { return isDigit(c) || isLetter(c) || c == '-' || c == '.'; }
bool endsWord(char c) { return static_cast<unsigned char>(c) <= ' ' || c == '<' || c == '>' || c == '"'; }

// The full stop of the sentence and the bracket around an address don't belong to it.
std::string_view withoutPunctuationAtEnd(std::string_view word) {
  auto count = [&](char c) { return std::count(word.begin(), word.end(), c); };
  while (!word.empty()) {
    char last = word.back();
    bool isLooseBracket = (last == ')' && count('(') < count(')')) || (last == ']' && count('[') < count(']'));
    if (!isLooseBracket && std::string_view(".,;:!?'*").find(last) == std::string_view::npos) break;
    word.remove_suffix(1);
  }
  return word;
}

bool isSite(std::string_view word) {
  static constexpr std::array<std::string_view, 22> endings = {"com", "org", "net", "edu", "gov", "info", "io", "fm",
                                                               "co",  "tv",  "me",  "app", "dev", "eu",   "uk", "de",
                                                               "fr",  "es",  "it",  "nl",  "au",  "ca"};
  auto host = word.substr(0, std::find_if_not(word.begin(), word.end(), isInHost) - word.begin());
  bool isWhole =
      host.size() == word.size() || std::string_view("/?#:").find(word[host.size()]) != std::string_view::npos;
  auto dot = host.rfind('.');
  if (!isWhole || dot == host.npos || dot == 0 || host.front() == '.' || host.find("..") != host.npos) return false;
  return std::find(endings.begin(), endings.end(), host.substr(dot + 1)) != endings.end();
}

std::optional<URL> webAddress(std::string_view word) {
  bool hasScheme = word.starts_with("http://") || word.starts_with("https://");
  if (hasScheme) return word.find("://") + 3 < word.size() ? URL::parse(word) : std::nullopt;
  bool isAddress = isSite(word) || (word.starts_with("www.") && word.find('.', 4) != word.npos);
  return isAddress ? URL::parse("https://" + std::string(word)) : std::nullopt;
}
}

std::vector<DetectedLink> detectWebAddresses(std::string_view text) {
  std::vector<DetectedLink> links;
  for (std::size_t at = 0; at < text.size();) {
    if (endsWord(text[at]) || text[at] == '(' || text[at] == '[') {
      ++at;
      continue;
    }
    auto end = std::find_if(text.begin() + at, text.end(), endsWord) - text.begin();
    auto word = withoutPunctuationAtEnd(text.substr(at, end - at));
    if (auto url = webAddress(word)) links.push_back({utf16Range(text, {at, word.size()}), *url});
    at = end;
  }
  return links;
}

std::vector<DetectedLink> detectPhoneNumbers(std::string_view text) {
  constexpr std::string_view separators = " -.()/";
  std::vector<DetectedLink> links;
  for (std::size_t at = 0; at < text.size(); ++at) {
    bool startsNumber = isDigit(text[at]) || text[at] == '+' || text[at] == '(';
    bool isInWord = at > 0 && (isLetter(text[at - 1]) || isDigit(text[at - 1]) || text[at - 1] == '/');
    if (!startsNumber || isInWord) continue;

    std::string digits;
    std::vector<int> groups;
    std::size_t end = at;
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
    bool isInternational = text[at] == '+' && digits.size() >= 8 && digits.size() <= 15;
    bool isNational = groups == std::vector{3, 3, 4} || groups == std::vector{1, 3, 3, 4};
    bool endsInWord = end < text.size() && (isLetter(text[end]) || text[end] == ':');
    if ((isInternational || isNational) && !endsInWord) {
      auto url = URL::parse((text[at] == '+' ? "tel:+" : "tel:") + digits);
      if (url) links.push_back({utf16Range(text, {at, end - at}), *url});
    }
    at = std::max(at, end - (end > at));
  }
  return links;
}
