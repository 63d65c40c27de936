// The tags in a text, as browsers find them, with all the slips that people and editors leave there.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace CorvinaKit::MercatorKit {

inline constexpr std::string_view markupSpace = " \t\n\v\f\r";

struct MarkupTag {
  std::string_view source{};
  std::string name{};  // in small letters; none for what only hides its source, such as a comment
  bool isClosing = false;
  bool isInPair = false;

  std::string_view behindName() const;
  std::map<std::string, std::string> attributes() const;
  std::string attribute(const std::string& key) const;  // empty if it has none
};

enum class MarkupUse {
  notes,
  title  // or a listener's own words: "std::vector<int>" and "The <b> Tag" are none, only "<b>New</b>" is
};

// What is no markup, such as "<3", "a<b and c>d" or "<https://a.example>", isn't among them. The time grows with the
// text, whatever a hostile one leaves open.
std::vector<MarkupTag> markupTags(std::string_view source, MarkupUse use);

struct MarkupElement {
  int lineBreaks = 0;  // before and after it; two leave an empty line
  bool isBold = false;
};
MarkupElement markupElementNamed(std::string_view name);

}
