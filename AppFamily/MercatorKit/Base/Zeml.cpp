#include <algorithm>
#include <charconv>
#include <iterator>
#include <string_view>
#include <vector>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::MercatorKit {

static bool isLetter(char character) {
  const char lower = character | 0x20;
  return lower >= 'a' && lower <= 'z';
}

static bool isNameCharacter(char character) {
  return isLetter(character) || (character >= '0' && character <= '9') ||
         std::string_view("-_:.").find(character) != std::string_view::npos;
}

static bool isSpace(char character) { return character == ' ' || (character >= '\t' && character <= '\r'); }

static std::string lowercased(std::string_view name) {
  std::string lower(name);
  for (char& letter : lower)
    if (isLetter(letter)) letter |= 0x20;
  return lower;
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
struct Entity {
  std::string text{};
  std::size_t length = 0;  // in the source
};

std::optional<Entity> entityAt(std::string_view source) {
  constexpr std::size_t longestEntity = 10;
  const auto end = source.substr(0, longestEntity).find(';');
  if (end == source.npos) return std::nullopt;
  auto name = source.substr(1, end - 1);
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
  return text ? std::optional(Entity{*text, end + 1}) : std::nullopt;
}

std::string withoutEntities(std::string_view source) {
  std::string text;
  while (!source.empty()) {
    const auto entity = source.front() == '&' ? entityAt(source) : std::nullopt;
    const auto plain = std::min(source.find('&', 1), source.size());
    text += entity ? std::string_view(entity->text) : source.substr(0, plain);
    source.remove_prefix(entity ? entity->length : plain);
  }
  return text;
}

struct Element {
  int lineBreaks = 0;  // before and after it; two leave an empty line
  bool isBold = false;
};

Element elementNamed(std::string_view name) {
  static constexpr std::string_view paragraphs[] = {"p",  "blockquote", "dl",    "figure", "hr",
                                                    "ol", "pre",        "table", "ul"};
  static constexpr std::string_view lines[] = {"address", "article", "aside",  "br",      "center",    "dd", "details",
                                               "div",     "dt",      "footer", "form",    "header",    "li", "main",
                                               "nav",     "section", "tr",     "summary", "figcaption"};
  if (name == "b" || name == "strong") return {.isBold = true};
  if (name.size() == 2 && name[0] == 'h' && name[1] >= '1' && name[1] <= '6') return {2, true};
  if (std::ranges::count(paragraphs, name)) return {2};
  return {std::ranges::count(lines, name) ? 1 : 0};
}

struct Tag {
  std::string name{};
  bool isClosing = false;
  MarkAttributes attributes{};
};

class ZemlParser {
 public:
  ZemlParser(std::string_view source, const ZemlConfiguration& configuration)
      : source_(source),
        font_(configuration.font),
        emphasizedFont_(configuration.emphasizedFont),
        isOnOneLine_(configuration.isOnOneLine) {
    if (font_ && !emphasizedFont_) emphasizedFont_ = UIFont::boldSystemFont(font_->pointSize());
  }

  AttributedString parse() {
    keepsLines_ = !hasTagsForLines();
    for (offset_ = 0; offset_ < source_.size();) {
      const char character = source_[offset_];
      if (isSpace(character)) {
        readSpaces();
        continue;
      }
      if (character == '<') {
        if (skipComment()) continue;
        if (const auto tag = readTag()) {
          apply(*tag);
          continue;
        }
      }
      if (const auto entity = character == '&' ? entityAt(source_.substr(offset_)) : std::nullopt) {
        write(entity->text);
        offset_ += entity->length;
        continue;
      }
      const auto end = std::min(source_.find_first_of("<& \t\n\v\f\r", offset_ + 1), source_.size());
      write(source_.substr(offset_, end - offset_));
      offset_ = end;
    }
    hasSpace_ = false;
    endRun();
    return joinedRuns(0, runs_.size());
  }

 private:
  // A text from the web has its lines from tags, and breaks its source anywhere. One without such tags means its lines.
  bool hasTagsForLines() {
    for (auto at = source_.find('<'); at != source_.npos; at = source_.find('<', at + 1)) {
      offset_ = at;
      const auto tag = readTag();
      if (tag && elementNamed(tag->name).lineBreaks > 0) return true;
    }
    return false;
  }

  void readSpaces() {
    int lines = 0;
    for (; offset_ < source_.size() && isSpace(source_[offset_]); ++offset_) lines += source_[offset_] == '\n';
    keepsLines_&& lines > 0 ? breakLines(lines) : addSpace();
  }

  void addSpace() { hasSpace_ = hasText_ && !endsWithSpace_; }

  bool skipComment() {
    if (!source_.substr(offset_).starts_with("<!--")) return false;
    const auto end = source_.find("-->", offset_);
    offset_ = end == source_.npos ? source_.size() : end + 3;
    return true;
  }

  // The tag here, after which the offset stands; none for text that only looks like one.
  std::optional<Tag> readTag() {
    auto at = offset_ + 1;
    const auto character = [&] { return at < source_.size() ? source_[at] : '\0'; };
    const auto skipSpaces = [&] {
      while (isSpace(character())) ++at;
    };
    const auto name = [&] {
      const auto start = at;
      while (isNameCharacter(character())) ++at;
      return lowercased(source_.substr(start, at - start));
    };

    Tag tag;
    if (character() == '/') tag.isClosing = true, ++at;
    if (!isLetter(character())) return std::nullopt;  // a heart, "<3"
    tag.name = name();
    if (tag.name.ends_with(':')) return std::nullopt;  // an address, <https://…>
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
        const bool isQuoted = quote == '"' || quote == '\'';
        if (isQuoted) ++at;
        const auto end = isQuoted ? source_.find(quote, at) : source_.find_first_of("<> \t\n\v\f\r", at);
        if (end == source_.npos) return std::nullopt;
        value = withoutEntities(source_.substr(at, end - at));
        at = end + isQuoted;
      }
      tag.attributes.insert_or_assign(key, std::move(value));
    }
    offset_ = at + 1;
    return tag;
  }

  void apply(const Tag& tag) {
    if (tag.name == "style" || tag.name == "script") return tag.isClosing ? void() : skipElement(tag.name);
    if (tag.name == "td" || tag.name == "th") addSpace();
    const auto element = elementNamed(tag.name);
    if (tag.name == "mark") {
      endRun();
      mark_ = tag.isClosing ? std::nullopt : std::optional(tag.attributes);
    } else if (tag.name == "a") {
      endRun();
      const auto address = tag.attributes.find("href");
      link_ = address == tag.attributes.end() ? std::nullopt : URL::parse(address->second);
    } else if (tag.name == "br") {
      breakLines(lineBreaks_ + 1);
    } else if (tag.name == "li") {
      breakLines(1);
      endRun();
      isInListItem_ = !tag.isClosing;
      if (tag.isClosing) return;
      write("• ");
      hasText_ = false;
    } else if (tag.name == "ul" || tag.name == "ol") {
      if (tag.isClosing) {
        endRun();
        listDepth_ = std::max(0, listDepth_ - 1);
        isInListItem_ = listDepth_ > 0;
      }
      startBlock(element);
      if (!tag.isClosing) ++listDepth_;
    } else if (element.lineBreaks > 0) {
      startBlock(element);
    }
    if (element.isBold) {
      endRun();
      boldDepth_ += tag.isClosing ? (boldDepth_ > 0 ? -1 : 0) : 1;
    }
  }

  void skipElement(const std::string& name) {
    const auto end = "</" + name;
    const auto found = std::search(source_.begin() + std::ptrdiff_t(offset_), source_.end(), end.begin(), end.end(),
                                   [](char a, char b) { return a == b || (isLetter(a) && (a | 0x20) == b); });
    offset_ = std::size_t(found - source_.begin());
  }

  void startBlock(const Element& element) {  // lists are tight
    breakLines(isInListItem_ || listDepth_ > 0 ? 1 : element.lineBreaks);
  }

  void breakLines(int count) {
    constexpr int mostLineBreaks = 2;
    hasSpace_ = false;
    if (std::exchange(hasText_, false) || lineBreaks_ > 0) lineBreaks_ = std::clamp(count, lineBreaks_, mostLineBreaks);
  }

  void write(std::string_view text) {
    constexpr std::string_view noBreakSpace = "\u00A0";  // fills the empty lines of web editors
    while (!hasText_ && text.starts_with(noBreakSpace)) text.remove_prefix(noBreakSpace.size());
    if (text.empty()) return;
    auto& before = text_.empty() && !runs_.empty() ? runs_.back().text : text_;  // or links would begin with a break
    if (hasSpace_) {
      text_ += ' ';
    } else if (!isOnOneLine_) {
      before.append(std::size_t(lineBreaks_), '\n');
    } else if (lineBreaks_ > 0 && !endsWithSpace_) {
      before += ' ';
    }
    lineBreaks_ = 0;
    hasSpace_ = endsWithSpace_ = false;
    hasText_ = true;
    text_ += text;
  }

  void endRun() {
    if (std::exchange(hasSpace_, false)) {
      text_ += ' ';
      endsWithSpace_ = true;
    }
    if (text_.empty()) return;
    TextAttributes attributes;
    if (font_) attributes.insert_or_assign(NSAttributedStringKey::font, boldDepth_ > 0 ? emphasizedFont_ : font_);
    if (mark_) attributes.insert_or_assign(markedAttribute, *mark_);
    if (link_) attributes.insert_or_assign(NSAttributedStringKey::link, *link_);
    if (isInListItem_ && !isOnOneLine_)
      attributes.insert_or_assign(NSAttributedStringKey::paragraphStyle,
                                  listItemParagraphStyle(font_ ? font_->pointSize() : 0));
    runs_.push_back({std::exchange(text_, {}), std::move(attributes)});
  }

  AttributedString joinedRuns(std::size_t first, std::size_t last) const {  // in halves: there may be many
    if (first == last) return {};
    if (last - first == 1) return {runs_[first].text, runs_[first].attributes};
    const auto middle = (first + last) / 2;
    return joinedRuns(first, middle) + joinedRuns(middle, last);
  }

  struct Run {
    std::string text{};
    TextAttributes attributes{};
  };

  std::string_view source_;
  Ref<UIFont> font_, emphasizedFont_;
  bool isOnOneLine_ = false;
  bool keepsLines_ = false;  // those of the source
  std::size_t offset_ = 0;
  std::string text_;
  bool hasText_ = false;  // in this line
  bool hasSpace_ = false;  // before the next text, as are the line breaks
  bool endsWithSpace_ = false;  // the run before
  int lineBreaks_ = 0;
  std::vector<Run> runs_;
  int boldDepth_ = 0;
  std::optional<MarkAttributes> mark_;
  std::optional<URL> link_;
  bool isInListItem_ = false;
  int listDepth_ = 0;
};
}

Ref<NSAttributedString> attributedString(const std::string& zeml, const ZemlConfiguration& configuration) {
  return make<NSAttributedString>(ZemlParser(zeml, configuration).parse());
}

std::string withoutMarkup(const std::string& zeml, bool isOnOneLine) {
  const bool hasNone = zeml.find_first_of("<&\t\n\v\f\r") == zeml.npos && zeml.find("  ") == zeml.npos &&
                       !zeml.starts_with(' ') && !zeml.ends_with(' ');
  if (hasNone) return zeml;  // as nearly all titles
  return ZemlParser(zeml, {.isOnOneLine = isOnOneLine}).parse().string();
}

}
