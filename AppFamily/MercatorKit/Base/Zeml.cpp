/*
 * Turns the store's markup into attributed or plain text. markupTags finds the tags, then
 * ZemlParser walks the source in order, handing the text between tags to read and each tag to
 * apply. Spaces and line breaks are held back until a later word or the end of a run settles them.
 * Text with the same attributes gathers in text_ and endRun closes it into runs_, so endRun has to
 * come before a change of bold, mark, link or list item. One parser serves one text, as parse
 * doesn't reset its state.
 */
#include <algorithm>
#include <charconv>
#include <ranges>
#include <string_view>
#include <vector>

#include "AppFamily/MercatorKit/Base/CharacterReferences.h"
#include "AppFamily/MercatorKit/Base/MarkupTags.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/DataDetector.h"

namespace CorvinaKit::MercatorKit {

namespace {
std::optional<URL> linkTo(const std::string& address) {
  const auto url = URL::parse(address);
  if (!url || mayBeOpened(*url)) return url;
  return url->host() ? std::nullopt : webAddress(address);  // "example.com" lacks only its scheme
}

class ZemlParser {
 public:
  explicit ZemlParser(const ZemlConfiguration& configuration)
      : font_(configuration.font),
        emphasizedFont_(configuration.emphasizedFont),
        isOnOneLine_(configuration.isOnOneLine) {
    if (font_ && !emphasizedFont_) emphasizedFont_ = UIFont::boldSystemFont(font_->pointSize());
  }

  AttributedString parse(std::string_view source, MarkupUse use) {
    const auto tags = markupTags(source, use);
    // A text from the web has its lines from tags, and breaks its source anywhere. One without such tags means its
    // lines.
    keepsLines_ =
        std::ranges::none_of(tags, [](const auto& tag) { return markupElementNamed(tag.name).lineBreaks > 0; });
    std::size_t at = 0;
    for (const auto& tag : tags) {
      // A tag's source is a view into the whole source, so the difference of the pointers is its
      // offset. This needs the tags in document order.
      const auto start = std::size_t(tag.source.data() - source.data());
      read(source.substr(at, start - at));
      apply(tag);
      at = start + tag.source.size();
    }
    read(source.substr(at));
    // Drops a space at the end. Waiting line breaks go unwritten too, since only write puts them
    // out.
    hasSpace_ = false;
    endRun();
    AttributedString text;
    for (auto& run : runs_) text = std::move(text) + AttributedString(std::move(run.text), std::move(run.attributes));
    return text;
  }

 private:
  void read(std::string_view source) {
    // References are resolved after the tags were found, so a "<" that comes from one can't start
    // a tag.
    const auto text = withoutCharacterReferences(source);
    for (std::size_t at = 0, end = 0; at < text.size(); at = end) {
      const bool isWord = markupSpace.find(text[at]) == markupSpace.npos;
      end =
          std::min(isWord ? text.find_first_of(markupSpace, at) : text.find_first_not_of(markupSpace, at), text.size());
      const auto part = std::string_view(text).substr(at, end - at);
      // "\r\n" counts as one break. Four in a row ask for 4, which breakLines cuts to 2.
      const auto lines = std::ranges::count(part, '\n');
      if (isWord) {
        write(part);
      } else if (keepsLines_ && lines > 0) {
        breakLines(int(lines));
      } else {
        addSpace();
      }
    }
  }

  void addSpace() { hasSpace_ = hasText_ && !endsWithSpace_; }

  void apply(const MarkupTag& tag) {
    // Keeps table cells apart, as in "Soup 2.50". At the start of a line addSpace does nothing.
    if (tag.name == "td" || tag.name == "th") addSpace();
    const auto element = markupElementNamed(tag.name);
    if (tag.name == "mark") {
      endRun();
      mark_ = tag.isClosing ? std::nullopt : std::optional(tag.attributes());
    } else if (tag.name == "a") {
      endRun();
      link_ = linkTo(tag.attribute("href"));
    } else if (tag.name == "br") {
      // Asks for one more than already waits: after a div with "One" 1 is waiting, and a br in the
      // next, empty div makes it 2, an empty line.
      breakLines(lineBreaks_ + 1);
    } else if (tag.name == "li") {
      breakLines(1);
      // The text so far has to get its style before isInListItem_ changes.
      endRun();
      isInListItem_ = !tag.isClosing;
      if (!tag.isClosing) startItem();
    } else if (tag.name == "ul" || tag.name == "ol") {
      if (tag.isClosing) {
        endRun();
        if (!lists_.empty()) lists_.pop_back();
        // After an inner list the text is back in the item of the outer one.
        isInListItem_ = !lists_.empty();
      }
      // Runs after pop_back and before push_back, so an outermost list gets the element's own
      // breaks and an inner one just 1.
      startBlock(element);
      if (!tag.isClosing) lists_.push_back({.isNumbered = tag.name == "ol", .next = firstNumber(tag)});
    } else if (element.lineBreaks > 0) {
      startBlock(element);
      // False is also the value from before: pre has line breaks of its own here, so parse had
      // started with false.
      if (tag.name == "pre") keepsLines_ = !tag.isClosing;
    }
    if (element.isBold) {
      endRun();
      // A stray closing tag leaves the depth at 0. Below that, the next bold text would come out
      // plain.
      boldDepth_ += tag.isClosing ? (boldDepth_ > 0 ? -1 : 0) : 1;
    }
  }

  static int firstNumber(const MarkupTag& list) {  // one that goes on behind a paragraph says where
    const auto start = list.attribute("start");
    int number = 1;
    // from_chars leaves number at 1 if there are no digits or the value doesn't fit an int.
    std::from_chars(start.data(), start.data() + start.size(), number);
    return number;
  }

  void startItem() {
    const bool isNumbered = !lists_.empty() && lists_.back().isNumbered;
    write(isNumbered ? std::to_string(lists_.back().next++) + ". " : "• ");
    // The marker doesn't count as text, so a paragraph right behind it starts no new line: "•
    // Voilà".
    hasText_ = false;
  }

  void startBlock(const MarkupElement& element) {  // lists are tight
    breakLines(isInListItem_ || !lists_.empty() ? 1 : element.lineBreaks);
  }

  void breakLines(int count) {
    constexpr int mostLineBreaks = 2;
    hasSpace_ = false;
    // At the very start there is no text and nothing waits, so the request is ignored and no text
    // begins with a break. Otherwise the larger request wins, up to 2: the end of one paragraph
    // and the start of the next make 2, not 4.
    if (std::exchange(hasText_, false) || lineBreaks_ > 0) lineBreaks_ = std::clamp(count, lineBreaks_, mostLineBreaks);
  }

  void write(std::string_view text) {
    constexpr std::string_view noBreakSpace = "\u00A0";  // fills the empty lines of web editors
    while (!hasText_ && text.starts_with(noBreakSpace)) text.remove_prefix(noBreakSpace.size());
    // A line with nothing but no-break spaces counts as empty, and its breaks go on waiting.
    if (text.empty()) return;
    auto& before = text_.empty() && !runs_.empty() ? runs_.back().text : text_;  // or links would begin with a break
    // A space and line breaks never wait together: breakLines clears hasSpace_ and hasText_, and
    // without hasText_ addSpace adds none.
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
    // The space goes to the run that ends, so a link or mark behind it starts with its own first
    // word.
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

  struct Run {
    std::string text{};
    TextAttributes attributes{};
  };

  struct List {
    bool isNumbered = false;
    // Wider than the int from firstNumber, so counting on from the largest start doesn't overflow.
    std::int64_t next = 1;
  };

  Ref<UIFont> font_, emphasizedFont_;
  bool isOnOneLine_ = false;
  bool keepsLines_ = false;  // those of the source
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
  std::vector<List> lists_;  // the innermost last
};
}

// Feeds leave the marks of a section in texts.
static std::string withoutSections(const std::string& text) {
  constexpr std::string_view start = "<![CDATA[", end = "]]>";
  return text.find(start) == text.npos ? text : replacingAll(replacingAll(text, start, ""), end, "");
}

static AttributedString parsed(const std::string& source, MarkupUse use, const ZemlConfiguration& configuration) {
  // parse works on views of the text, and the string from withoutSections lives until it has
  // returned.
  return ZemlParser(configuration).parse(withoutSections(source), use);
}

static std::string plain(const std::string& source, MarkupUse use, bool isOnOneLine) {
  // One of these characters, two spaces in a row or a space at either end means work for the
  // parser. Otherwise the source is returned as it is.
  const bool hasNone = source.find_first_of("<&\t\n\v\f\r") == source.npos && source.find("  ") == source.npos &&
                       !source.starts_with(' ') && !source.ends_with(' ');
  return hasNone ? source : parsed(source, use, {.isOnOneLine = isOnOneLine}).string();  // as nearly all titles
}

Ref<NSAttributedString> attributedString(const std::string& zeml, const ZemlConfiguration& configuration) {
  return make<NSAttributedString>(parsed(zeml, MarkupUse::notes, configuration));
}

std::string withoutMarkup(const std::string& zeml) { return plain(zeml, MarkupUse::notes, true); }

// MarkupUse::title lets "The <picture> Element" keep its word in angle brackets.
std::string withoutFormatting(const std::string& title, bool isOnOneLine) {
  return plain(title, MarkupUse::title, isOnOneLine);
}

}
