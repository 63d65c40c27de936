/*
 * Finds the markup in a text in three steps: tags are cut out one "<" after the other, opening and
 * closing ones of a name are paired, and then those that look like plain text for the given use
 * are dropped. Pairing has to come before the choice, which relies on it. The sources of the tags
 * are views into the text that was passed in, so that text must outlive them.
 */
#include "AppFamily/MercatorKit/Base/MarkupTags.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Base/CharacterReferences.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

namespace {
constexpr std::string_view behindNames = "/<> \t\n\v\f\r";

bool isLetter(char character) {
  // Setting this bit turns capitals into small letters and moves the neighbours "@" and "[" to
  // places outside a to z.
  const char lower = character | 0x20;
  return lower >= 'a' && lower <= 'z';
}

// Without the last mark the whole text is taken, so a comment left open hides all that follows.
std::string_view upTo(std::string_view last, std::string_view text) {
  const auto found = text.find(last);
  return found == text.npos ? text : text.substr(0, found + last.size());
}

std::string_view upToClosingTag(const std::string& name, std::string_view text) {
  const auto tag = "</" + name;
  // Only letters are compared without regard to case. For other characters the added bit could
  // turn a control character into "<" or "/".
  const auto isSame = [](char a, char b) { return a == b || (isLetter(a) && (a | 0x20) == b); };
  return {text.begin(), std::search(text.begin(), text.end(), tag.begin(), tag.end(), isSame)};
}

// The text ends with a ">". One in the quotes of a value doesn't end a tag, and one quote too many doesn't matter.
std::size_t lengthOfTag(std::string_view text) {
  // Since the text ends with ">", each search up to the end of the loop finds something.
  auto at = text.find_first_of("<>=", 1);
  if (text[at] == '<') return 0;  // "if a<b, <i>then</i> …"
  for (; text[at] != '>'; at = text.find_first_of(">=", at + 1)) {
    const auto value = text.find_first_not_of(markupSpace, at + 1);
    const bool isQuoted = text[value] == '"' || text[value] == '\'';
    // A quoted value is jumped over as a whole. In a tag "a" with title="a>b", the "=" is at 8 and
    // the quotes are at 9 and 13, so the ">" at 11 is passed and the one at 14 ends the tag, with
    // a length of 15. A quote that is never closed is taken as an ordinary character.
    const auto closingQuote = isQuoted ? text.find(text[value], value + 1) : text.npos;
    if (closingQuote != text.npos) at = closingQuote;
  }
  return at + 1;
}

// The end is that of the last ">". Without a source for what is no tag, such as a heart, "<3".
MarkupTag tagAt(std::size_t start, std::string_view source, std::size_t end, MarkupUse use) {
  // A ">" follows somewhere behind the start, so the characters read below by their index exist.
  const auto text = source.substr(start);
  if (text.starts_with("<!--")) return {upTo("-->", text)};
  if (text[1] == '!' || text[1] == '?') return {isLetter(text[2]) || text[2] == '[' ? upTo(">", text) : ""};

  const bool isClosing = text[1] == '/';
  const auto name = text.substr(1 + isClosing, text.find_first_of(behindNames, 1 + isClosing) - 1 - isClosing);
  if (name.empty() || !isLetter(name.front())) return {};
  // The text is cut at the last ">" because lengthOfTag relies on ending with one. A length of 0
  // leaves the source empty, and the caller then takes the "<" as text.
  const MarkupTag tag{text.substr(0, lengthOfTag(text.substr(0, end - start))), lowercasedName(name), isClosing};
  const bool isCode = !isClosing && (tag.name == "script" || tag.name == "style");
  // In notes, a script or style is hidden together with its code. The closing tag isn't included
  // and is found next, as a tag of its own.
  return isCode && use == MarkupUse::notes ? MarkupTag{upToClosingTag(tag.name, text)} : tag;
}

bool isFormat(std::string_view name) {
  static constexpr std::string_view inLines[] = {
      "a", "abbr", "big",   "body", "cite",   "code", "del", "em",    "font", "html", "i",     "img", "ins", "mark",
      "q", "s",    "small", "span", "strike", "sub",  "sup", "tbody", "td",   "th",   "thead", "u",   "wbr"};
  const auto element = markupElementNamed(name);
  return element.isBold || element.lineBreaks > 0 || std::ranges::count(inLines, name) > 0;
}

bool isMarkup(const MarkupTag& tag, MarkupUse use) {
  // A name ends at the first slash, so an address in angle brackets has a name like "https:".
  if (tag.name.ends_with(':')) return false;  // <https://a.example>
  const auto rest = tag.behindName();
  const bool isSure = tag.isInPair || rest.find('=') != rest.npos;
  if (use == MarkupUse::title) return isFormat(tag.name) && (isSure || tag.name == "br");
  // Notes are less strict than titles: an attribute, a closing tag or a comment is enough. A known
  // name alone only counts with nothing but spaces and slashes behind it, which keeps "a<b and
  // c>d" as text.
  return isSure || tag.isClosing || tag.name.empty() ||
         (isFormat(tag.name) && rest.find_first_not_of(behindNames) == rest.npos);
}

void findPairs(std::vector<MarkupTag>& tags) {
  // One stack for each name: a closing tag goes with the latest open one of its own name, even if
  // tags of other names cross it. Keys and pointers lead into the vector, so it must not change
  // its size in here.
  std::map<std::string_view, std::vector<MarkupTag*>> open;
  for (auto& tag : tags) {
    auto& sameName = open[tag.name];
    if (!tag.isClosing) {
      sameName.push_back(&tag);
    } else if (!sameName.empty()) {
      tag.isInPair = sameName.back()->isInPair = true;
      sameName.pop_back();
    }
  }
}

// Servers that shorten texts leave half a tag at the end.
bool isHalfTag(std::string_view text, bool isBehindTags) {
  // A lone "<" or "</" at the end counts as a possible tag too. It is still only taken as one
  // behind real tags, since "a <b" alone may be meant as it stands.
  const auto name = text.find_first_not_of("</");
  const bool isTag = name == text.npos || isLetter(text[name]);
  return text.starts_with("<!--") || (isTag && (isBehindTags || text.find('=') != text.npos));
}
}

// Counts on the name being as long in small letters as it is in the source.
std::string_view MarkupTag::behindName() const { return source.substr(1 + isClosing + name.size()); }

std::map<std::string, std::string> MarkupTag::attributes() const {
  std::map<std::string, std::string> attributes;
  auto rest = behindName();
  // Drops the ">", with which the source has to end.
  rest.remove_suffix(1);
  const auto skip = [&](std::string_view characters) {
    rest.remove_prefix(std::min(rest.find_first_not_of(characters), rest.size()));
  };
  const auto take = [&](std::size_t length) {
    const auto taken = rest.substr(0, length);
    rest.remove_prefix(taken.size());
    return taken;
  };
  for (skip(behindNames); !rest.empty(); skip(behindNames)) {
    // The search starts at 1, so a key has at least one character. Even a stray "=" is used up and
    // the loop moves on.
    const auto key = take(rest.find_first_of("=/> \t\n\v\f\r", 1));
    std::string_view value;
    skip(markupSpace);
    if (rest.starts_with('=')) {
      take(1);
      skip(markupSpace);
      const bool isQuoted = rest.starts_with('"') || rest.starts_with('\'');
      // A quoted value ends with the same kind of quote, another one only at a space, so the
      // slashes of an address stay in it.
      const auto end = isQuoted ? std::string_view(take(1)) : markupSpace;
      value = take(rest.find_first_of(end));
      if (isQuoted) take(1);
    }
    // The first of two attributes with the same name wins, as emplace doesn't replace it.
    attributes.emplace(lowercasedName(key), withoutCharacterReferences(value));
  }
  return attributes;
}

std::string MarkupTag::attribute(const std::string& key) const {
  const auto all = attributes();
  const auto found = all.find(key);
  return found == all.end() ? "" : found->second;
}

std::vector<MarkupTag> markupTags(std::string_view source, MarkupUse use) {
  std::vector<MarkupTag> tags;
  // Without any ">" this is npos + 1, which is 0: the loop is skipped and everything from the
  // first "<" on counts as the rest.
  const auto end = source.rfind('>') + 1;
  auto at = source.find('<');
  for (; at < end; at = source.find('<', at)) {
    auto tag = tagAt(at, source, end, use);
    // Goes behind a whole tag, so a "<" in its values or in a comment isn't tried. Behind a "<"
    // that is no tag it goes on by one.
    at += std::max<std::size_t>(tag.source.size(), 1);
    if (!tag.source.empty()) tags.push_back(std::move(tag));
  }
  findPairs(tags);
  std::erase_if(tags, [&](const MarkupTag& tag) { return !isMarkup(tag, use); });
  const auto rest = source.substr(std::min(at, source.size()));
  if (use == MarkupUse::notes && !rest.empty() && isHalfTag(rest, !tags.empty())) tags.push_back({rest});
  return tags;
}

MarkupElement markupElementNamed(std::string_view name) {
  static constexpr std::string_view paragraphs[] = {"p",  "blockquote", "dl",    "figure", "hr",
                                                    "ol", "pre",        "table", "ul"};
  static constexpr std::string_view lines[] = {"address", "article", "aside",  "br",      "center",    "dd", "details",
                                               "div",     "dt",      "footer", "form",    "header",    "li", "main",
                                               "nav",     "section", "tr",     "summary", "figcaption"};
  if (name == "b" || name == "strong") return {.isBold = true};
  // "hr" has two letters as well, but falls through to the paragraphs, for "r" is no digit from 1
  // to 6.
  if (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6') return {2, true};
  if (std::ranges::count(paragraphs, name)) return {2};
  return {std::ranges::count(lines, name) ? 1 : 0};
}

}
