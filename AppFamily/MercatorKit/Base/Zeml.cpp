#include <algorithm>
#include <charconv>
#include <iterator>
#include <string_view>
#include <vector>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIFont.h"

namespace MercatorKit {

static bool isLetter(char character) {
  const char lower = character | 0x20;
  return lower >= 'a' && lower <= 'z';
}

static bool isNameCharacter(char character) {
  return isLetter(character) || (character >= '0' && character <= '9') || character == '-' || character == '_';
}

static std::optional<std::string> namedCharacter(std::string_view name) {
  static const auto& characters = *new std::map<std::string, std::string, std::less<>>([] {
    std::map<std::string, std::string, std::less<>> characters{
        {"amp", "&"},       {"lt", "<"},        {"gt", ">"},          {"quot", "\""},     {"apos", "'"},
        {"ndash", "–"},     {"mdash", "—"},     {"lsquo", "‘"},       {"rsquo", "’"},     {"sbquo", "‚"},
        {"ldquo", "“"},     {"rdquo", "”"},     {"bdquo", "„"},       {"lsaquo", "‹"},    {"rsaquo", "›"},
        {"hellip", "…"},    {"bull", "•"},      {"trade", "™"},       {"euro", "€"},      {"prime", "′"},
        {"Prime", "″"},     {"minus", "−"},     {"larr", "←"},        {"rarr", "→"},      {"hearts", "♥"},
        {"OElig", "Œ"},     {"oelig", "œ"},     {"Scaron", "Š"},      {"scaron", "š"},    {"Yuml", "Ÿ"},
        {"ensp", "\u2002"}, {"emsp", "\u2003"}, {"thinsp", "\u2009"}, {"zwnj", "\u200C"}, {"zwj", "\u200D"}};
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
    for (char32_t i = 0; i < std::size(inOrder); ++i) characters[inOrder[i]] = utf8(std::u32string(1, first + i));
    return characters;
  }());
  const auto found = characters.find(name);
  return found == characters.end() ? std::nullopt : std::optional(found->second);
}

namespace {
struct Tag {
  std::string name{};
  bool isClosing = false;
  MarkAttributes attributes{};
};

class ZemlParser {
 public:
  ZemlParser(std::string_view source, const ZemlConfiguration& configuration)
      : source_(source), font_(configuration.font), emphasizedFont_(configuration.emphasizedFont) {
    if (font_ && !emphasizedFont_) emphasizedFont_ = UIFont::boldSystemFont(font_->pointSize());
  }

  AttributedString parse() {
    while (offset_ < source_.size()) {
      const char character = source_[offset_];
      if (character == '<') {
        if (const auto tag = readTag()) {
          apply(*tag);
          continue;
        }
      } else if (character == '&') {
        if (const auto decoded = readEntity()) {
          write(*decoded);
          continue;
        }
      }
      if (hasText_ || !isWhitespace(character)) write({&character, 1});
      ++offset_;
    }
    while (text_.ends_with('\n')) text_.pop_back();  // of closing tags
    endRun();
    return joinedRuns(0, runs_.size());
  }

 private:
  // The tag here, after which the offset stands; none for text that only looks like one.
  std::optional<Tag> readTag() {
    auto at = offset_ + 1;
    const auto character = [&] { return at < source_.size() ? source_[at] : '\0'; };
    const auto skipSpaces = [&] {
      while (at < source_.size() && isWhitespace(source_[at])) ++at;
    };
    const auto name = [&] {
      const auto start = at;
      while (isNameCharacter(character())) ++at;
      return std::string(source_.substr(start, at - start));
    };

    Tag tag;
    if (character() == '/') tag.isClosing = true, ++at;
    if (!isLetter(character())) return std::nullopt;  // a heart, "<3"
    tag.name = name();
    for (char& letter : tag.name) letter |= 0x20;
    for (skipSpaces(); character() != '>'; skipSpaces()) {
      if (character() == '/') {
        ++at;
        continue;
      }
      const auto key = name();
      if (key.empty()) return std::nullopt;
      skipSpaces();
      std::string value;
      if (character() == '=') {
        ++at;
        skipSpaces();
        const char quote = character();
        const auto end = quote == '"' || quote == '\'' ? source_.find(quote, at + 1) : source_.npos;
        if (end == source_.npos) return std::nullopt;
        value = source_.substr(at + 1, end - at - 1);
        at = end + 1;
      }
      tag.attributes.insert_or_assign(key, std::move(value));
    }
    offset_ = at + 1;
    return tag;
  }

  std::optional<std::string> readEntity() {
    constexpr std::size_t longestEntity = 10;
    const auto end = source_.substr(offset_, longestEntity).find(';');
    if (end == source_.npos) return std::nullopt;
    auto name = source_.substr(offset_ + 1, end - 1);
    std::optional<std::string> text;
    if (name.starts_with('#')) {
      name.remove_prefix(1);
      const bool isHexadecimal = name.starts_with('x') || name.starts_with('X');
      if (isHexadecimal) name.remove_prefix(1);
      std::uint32_t number = 0;
      const auto* last = name.data() + name.size();
      const bool isNumber =
          !name.empty() && std::from_chars(name.data(), last, number, isHexadecimal ? 16 : 10).ptr == last;
      const bool isCharacter = number > 0 && number <= 0x10FFFF && (number < 0xD800 || number > 0xDFFF);
      if (isNumber && isCharacter) text = utf8(std::u32string(1, char32_t(number)));
    } else {
      text = namedCharacter(name);
    }
    if (text) offset_ += end + 1;
    return text;
  }

  void apply(const Tag& tag) {
    if (tag.name == "b" || tag.name == "strong") {
      endRun();
      boldDepth_ += tag.isClosing ? (boldDepth_ > 0 ? -1 : 0) : 1;
    } else if (tag.name == "mark") {
      endRun();
      mark_ = tag.isClosing ? std::nullopt : std::optional(tag.attributes);
    } else if (tag.name == "a") {
      endRun();
      const auto address = tag.attributes.find("href");
      link_ = address == tag.attributes.end() ? std::nullopt : URL::parse(address->second);
    } else if (tag.name == "br") {
      if (hasText_) text_ += '\n';
      if (source_.substr(offset_).starts_with('\n')) ++offset_;
    } else if (tag.name == "p") {
      startParagraph(2);
    } else if (tag.name == "li") {
      startParagraph(1);
      endRun();
      isInListItem_ = !tag.isClosing;
      if (tag.isClosing) return;
      write("• ");
      hasText_ = false;
    }
  }

  // The spaces and lines around it are those of the markup.
  void startParagraph(int lineBreaks) {
    while (!text_.empty() && hasText_ && isWhitespace(text_.back())) text_.pop_back();
    if (std::exchange(hasText_, false) || lineBreaks_ > 0) lineBreaks_ = std::max(lineBreaks_, lineBreaks);
  }

  void write(std::string_view text) {
    text_.append(std::exchange(lineBreaks_, 0), '\n').append(text);
    hasText_ = true;
  }

  void endRun() {
    if (text_.empty()) return;
    TextAttributes attributes;
    if (font_) attributes.insert_or_assign(NSAttributedStringKey::font, boldDepth_ > 0 ? emphasizedFont_ : font_);
    if (mark_) attributes.insert_or_assign(markedAttribute, *mark_);
    if (link_) attributes.insert_or_assign(NSAttributedStringKey::link, *link_);
    if (isInListItem_)
      attributes.insert_or_assign(NSAttributedStringKey::paragraphStyle,
                                  listItemParagraphStyle(font_ ? font_->pointSize() : 0));
    runs_.emplace_back(std::exchange(text_, {}), std::move(attributes));
  }

  AttributedString joinedRuns(std::size_t first, std::size_t last) const {  // in halves: there may be many
    if (first == last) return {};
    if (last - first == 1) return runs_[first];
    const auto middle = (first + last) / 2;
    return joinedRuns(first, middle) + joinedRuns(middle, last);
  }

  std::string_view source_;
  Ref<UIFont> font_, emphasizedFont_;
  std::size_t offset_ = 0;
  std::string text_;
  bool hasText_ = false;  // in this paragraph
  int lineBreaks_ = 0;  // before the next text
  std::vector<AttributedString> runs_;
  int boldDepth_ = 0;
  std::optional<MarkAttributes> mark_;
  std::optional<URL> link_;
  bool isInListItem_ = false;
};
}

Ref<NSAttributedString> attributedString(const std::string& zeml, const ZemlConfiguration& configuration) {
  return make<NSAttributedString>(ZemlParser(zeml, configuration).parse());
}

}
