#include "Platform/Graphics/TextLayout.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <map>

#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/TextShaper.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using Key = NSAttributedStringKey;
using Options = NSStringDrawingOptions;
constexpr auto rightToLeft = UIUserInterfaceLayoutDirection::rightToLeft;

const std::string latin = "The harbour station never stopped broadcasting, told by the people who kept it on air.";
const std::string hebrew = "תחנת הרדיו של הנמל לא הפסיקה לשדר, מפי האנשים שהחזיקו אותה באוויר כל השנים.";

Ref<TextLayout> layOut(const AttributedString& text, const NSTextContainer& container,
                       const TextDefaults& defaults = {}) {
  return make<TextLayout>(text, container, defaults);
}

// What each line shows, with dots where it is truncated.
std::vector<std::string> shownLines(const AttributedString& text, const NSTextContainer& container) {
  std::vector<std::string> result;
  auto layout = layOut(text, container);
  for (const auto& line : layout->lines())
    result.push_back(text.substring(line.range).string() + (line.isTruncated ? "…" : ""));
  return result;
}

TEST(TextLayout, isAsHighAsItsLines) {
  auto font = UIFont::systemFont(17.5);
  AttributedString mixed("Mixed ", {{Key::font, UIFont::systemFont(11)}});
  mixed.append(AttributedString(latin, {{Key::font, font}}));
  for (const auto& text :
       {AttributedString(latin, {{Key::font, font}}), AttributedString(hebrew, {{Key::font, font}}), mixed,
        AttributedString("漢字かな交じり文を折り返す、長い題名の例。もう一行、さらに一行。それでも終わらない長い題名。",
                         {{Key::font, font}})}) {
    for (int limit : {1, 2, 3, 0}) {
      NSTextContainer container{{200, 0}, limit, NSLineBreakMode::byTruncatingTail};
      auto layout = layOut(text, container);
      auto lines = layout->lines().size();
      EXPECT_EQ(lines, limit ? limit : lines) << text.string();
      EXPECT_GE(lines, std::size_t(limit ? limit : 3));
      EXPECT_NEAR(layout->size().height, lines * font->lineHeight(), 1e-9);
      EXPECT_LE(layout->size().width, 200);
      EXPECT_EQ(layout->isTruncated(), limit != 0);

      NSStringDrawingContext context{.maximumNumberOfLines = limit};
      auto measured = boundingRect(text, {200, 1}, Options::usesLineFragmentOrigin, &context).size;
      EXPECT_EQ(measured.height, layout->size().height);
      if (!limit) {
        EXPECT_EQ(measured, layout->size());
      }
    }
  }
}

TEST(TextLayout, wrapsAtWordsAndBreaksLongOnes) {
  auto width = textSize("one two", {}).width;
  EXPECT_THAT(shownLines({"one two   three"}, {{width, 0}}), ElementsAre("one two", "three"));
  EXPECT_THAT(shownLines({"one two-x"}, {{width, 0}}), ElementsAre("one", "two-x"));
  EXPECT_THAT(shownLines({"by AC/DC"}, {{textSize("by AC/D", {}).width, 0}}), ElementsAre("by", "AC/DC"));
  EXPECT_THAT(shownLines({"by AC/DC.”"}, {{textSize("by AC/D", {}).width, 0}}), ElementsAre("by", "AC/DC.”"));
  EXPECT_THAT(shownLines({"x.org/ab/cd"}, {{textSize("x.org/ab/c", {}).width, 0}}), ElementsAre("x.org/ab/", "cd"));
  EXPECT_THAT(shownLines({"a rock-'n'-roll"}, {{textSize("a rock-'n'-ro", {}).width, 0}}),
              ElementsAre("a", "rock-'n'-roll"));
  EXPECT_THAT(shownLines({"1999 2024"}, {{textSize("1999 20", {}).width, 0}}), ElementsAre("1999", "2024"));
  EXPECT_THAT(shownLines({"Top 100 2024"}, {{textSize("Top 100 20", {}).width, 0}}), ElementsAre("Top 100", "2024"));
  EXPECT_THAT(shownLines({"a wwwwwwwwwwwwwww"}, {{textSize("wwwww", {}).width, 0}}),
              ElementsAre("a", "wwwww", "wwwww", "wwwww"));
  EXPECT_THAT(shownLines({"ab"}, {{0.5, 0}}), ElementsAre("a", "b"));
  EXPECT_THAT(shownLines({"👨‍👩‍👧‍👦👨‍👩‍👧‍👦e\u0301e"}, {{0.5, 0}}),
              ElementsAre("👨‍👩‍👧‍👦", "👨‍👩‍👧‍👦", "e\u0301", "e"));
  EXPECT_THAT(shownLines({"a\r\n\nb\u2028c"}, {}), ElementsAre("a", "", "b", "c"));
}

TEST(TextLayout, isQuickWithEndlessWords) {  // it took minutes
  std::string word;
  for (int i = 0; i < 200000; ++i) word += "a/";
  EXPECT_EQ(layOut(word, NSTextContainer{{textSize("a/a/a", {}).width, 0}})->lines().at(0).range.length, 4);
}

TEST(TextLayout, hasLettersForEachScriptInEachWeight) {
  const std::pair<const char*, std::u16string> cases[] = {
      {"Bengali", u"শুভ সকাল"}, {"Tamil", u"காலை வணக்கம்"},  {"Gujarati", u"સુપ્રભાત"}, {"Malayalam", u"സുപ്രഭാതം"},
      {"Odia", u"ଶୁଭ ସକାଳ"},    {"Amharic", u"እንደምን አደሩ"}, {"Telugu", u"శుభోదయం"},   {"Kannada", u"ಶುಭೋದಯ"},
      {"Burmese", u"မင်္ဂလာပါ"}, {"Khmer", u"អរុណសួស្តី"},      {"styled", u"𝐓𝐡𝐞 𝓢𝓱𝓸𝔀"}, {"Japanese", u"おはよう"}};
  for (const auto& [script, text] : cases)
    for (const auto weight : {UIFontWeight::regular, UIFontWeight::semibold, UIFontWeight::heavy}) {
      const auto shaped = shapeParagraph(text, {{NSInteger(text.size()), UIFont::systemFont(17, weight)}}, {});
      for (const auto& run : shaped->runs)
        for (const auto& glyph : run.glyphs) EXPECT_NE(glyph.index, 0u) << "a box in place of " << script;
    }
}

TEST(TextLayout, drawsSharedLettersAsTheLanguageDoes) {
  const auto face = [](const std::string& language, CGFloat size) {  // in another size, or the first would be kept
    Locale::setCurrent({language});
    return shapeParagraph(u"直", {{1, UIFont::systemFont(size)}}, {})->runs.at(0).face;
  };
  const auto* chinese = face("zh", 17);
  EXPECT_EQ(face("en", 18), chinese);
  EXPECT_NE(face("ja", 19), chinese);
  Locale::setCurrent({});
}

TEST(TextLayout, keepsMixedLinesInTheOrderOfTheInterface) {
  const auto order = [](const std::string& line) {  // of the letters and digits, from left to right
    const auto layout = layOut(line, NSTextContainer{}, TextDefaults{.layoutDirection = rightToLeft});
    std::map<CGFloat, std::string> found;
    const auto length = utf16Length(line);
    for (NSInteger at = 0; at < length; ++at)
      if (const auto letter = substring(line, {at, 1}); letter[0] > ' ' && letter[0] < 0x7F)
        found[layout->enclosingRects({at, 1}).at(0).minX()] = letter;
    std::string all;
    for (const auto& [x, letter] : found) all += letter;
    return all;
  };
  Locale::setCurrent({"he"});
  EXPECT_EQ(order(isolated("E") + " / " + isolated("1.9K") + " / " + isolated("שלום 5")), "5/1.9K/E");
  Locale::setCurrent({});
  EXPECT_EQ(isolated("1.9K"), "1.9K") << "has nothing to mix with in English";
  EXPECT_EQ(isolated("שלום"), "\u2068שלום\u2069");
}

TEST(TextLayout, endsTheLastLineAsToldWhenTextIsLeftOver) {
  using Mode = NSLineBreakMode;
  auto width = textSize("one two th…", {}).width;
  auto shown = [&](const std::string& text, Mode mode, int limit = 1) {
    return shownLines(text, {{width, 0}, limit, mode});
  };
  EXPECT_THAT(shown("one two three", Mode::byTruncatingTail), ElementsAre("one two th…"));
  EXPECT_THAT(shown("one two three", Mode::byWordWrapping), ElementsAre("one two…"));
  EXPECT_THAT(shown("one two three", Mode::byClipping), ElementsAre("one two three…"));
  EXPECT_THAT(shown("a\nb", Mode::byTruncatingTail), ElementsAre("a…"));
  EXPECT_THAT(shown("a\n", Mode::byTruncatingTail), ElementsAre("a"));
  EXPECT_THAT(shown("one two three one two three", Mode::byTruncatingTail, 2), ElementsAre("one two", "three one…"));

  auto middle = layOut("one two three one two three", NSTextContainer{{width, 0}, 1, Mode::byTruncatingMiddle});
  EXPECT_EQ(middle->lines()[0].range, (NSRange{0, 27}));
  EXPECT_LE(middle->size().width, width);
  EXPECT_GT(middle->size().width, 0.8 * width);
  EXPECT_TRUE(middle->enclosingRects({9, 4}).empty());
  EXPECT_EQ(middle->enclosingRects({0, 27}).size(), 2u);

  AttributedString said("one two three",
                        {{Key::paragraphStyle, NSParagraphStyle{.lineBreakMode = Mode::byTruncatingTail}}});
  EXPECT_THAT(shownLines(said, {{width, 0}, 1}), ElementsAre("one two th…"));
}

TEST(TextLayout, leavesOutLinesThatStickOut) {
  auto full = layOut(latin, NSTextContainer{{200, 0}});
  auto lines = full->lines().size();
  auto at = [&](CGFloat height) {
    return layOut(latin, NSTextContainer{{200, height}, 0, NSLineBreakMode::byTruncatingTail});
  };
  EXPECT_EQ(at(full->size().height - 0.5)->lines().size(), lines);
  EXPECT_FALSE(at(full->size().height - 0.5)->isTruncated());
  EXPECT_EQ(at(full->size().height - 1)->lines().size(), lines - 1);
  EXPECT_TRUE(at(full->size().height - 1)->lines().back().isTruncated);
  EXPECT_EQ(at(3)->lines().size(), 1u);
}

TEST(TextLayout, setsRightToLeftTextFromTheRight) {
  NSTextContainer container{{200, 0}, 1, NSLineBreakMode::byTruncatingTail};
  auto layout = layOut(hebrew, container, TextDefaults{.layoutDirection = rightToLeft});
  const auto& line = layout->lines()[0];
  EXPECT_EQ(line.direction, rightToLeft);
  EXPECT_NEAR(line.usedRect.maxX(), 200, 1e-9);
  auto shown = layout->enclosingRects(line.range);
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_NEAR(shown[0].maxX(), 200, 1e-9);
  EXPECT_GT(shown[0].minX(), line.usedRect.minX() + 5);  // the dots stand there

  // A Latin text in such an interface stands at the right and is still read from the left.
  auto foreign = layOut("Hello!", container, TextDefaults{.layoutDirection = rightToLeft});
  EXPECT_NEAR(foreign->lines()[0].usedRect.maxX(), 200, 1e-9);
  EXPECT_GT(foreign->caretRect(5).minX(), foreign->caretRect(0).minX());
  AttributedString english("One line\nand more");
  english.addAttribute(Key::paragraphStyle,
                       NSParagraphStyle{.baseWritingDirection = UIUserInterfaceLayoutDirection::leftToRight},
                       english.fullRange());
  const auto paragraphs = layOut(english, NSTextContainer{{200, 0}}, TextDefaults{.layoutDirection = rightToLeft});
  for (const auto& line : paragraphs->lines()) EXPECT_NEAR(line.usedRect.maxX(), 200, 1e-9);
}

TEST(TextLayout, clipsTextAtItsEndWhateverTheInterface) {
  NSTextContainer container{{100, 0}, 1, NSLineBreakMode::byClipping};
  for (auto interface : {UIUserInterfaceLayoutDirection::leftToRight, rightToLeft})
    for (auto alignment : {NSTextAlignment::natural, NSTextAlignment::center, NSTextAlignment::right}) {
      TextDefaults defaults{.alignment = alignment, .layoutDirection = interface};
      EXPECT_EQ(layOut(latin, container, defaults)->lines()[0].usedRect.minX(), 0);
      EXPECT_NEAR(layOut(hebrew, container, defaults)->lines()[0].usedRect.maxX(), 100, 1e-9);
    }
}

TEST(TextLayout, findsPlacesInMixedText) {
  AttributedString text("abc שלום 12 xyz");  // the Hebrew word and the number change places
  auto layout = layOut(text, NSTextContainer{});
  EXPECT_EQ(layout->enclosingRects({2, 4}).size(), 2u);
  EXPECT_EQ(layout->enclosingRects({0, 3}).size(), 1u);
  for (NSInteger i = 0; i < text.length(); ++i) {
    auto rects = layout->enclosingRects({i, 1});
    ASSERT_EQ(rects.size(), 1u) << i;
    EXPECT_EQ(layout->characterIndex({rects[0].midX(), 5}), i);
    if (i != 4 && i != 9 && i != 11) {  // where directions meet, one place stands for two
      EXPECT_EQ(layout->caretIndex({layout->caretRect(i).minX(), 5}), i);
    }
  }
  EXPECT_LT(layout->enclosingRects({7, 1})[0].minX(), layout->enclosingRects({4, 1})[0].minX());
  EXPECT_FALSE(layout->characterIndex({layout->size().width + 1, 5}));
  EXPECT_FALSE(layout->characterIndex({1, layout->size().height + 1}));

  auto wrapped = layOut("one two", NSTextContainer{{textSize("one t", {}).width, 0}});
  EXPECT_EQ(wrapped->enclosingRects({0, 7}).size(), 2u);
  EXPECT_GT(wrapped->caretRect(4).minY(), wrapped->caretRect(3).minY());
  EXPECT_EQ(wrapped->caretIndex({1000, 1000}), 7);
}

TEST(TextLayout, movesTheCaretToTheLeftThroughHebrew) {
  const std::string words = "שלום עולם טוב";
  const auto layout = layOut(words, NSTextContainer{{300, 0}}, TextDefaults{.layoutDirection = rightToLeft});
  for (NSInteger i = 1; i <= utf16Length(words); ++i)
    EXPECT_LT(layout->caretRect(i).minX(), layout->caretRect(i - 1).minX()) << i;
  EXPECT_EQ(layout->caretRect(utf16Length(words)).minX(), layout->lines()[0].usedRect.minX());
}

TEST(TextLayout, hasACaretBehindTheLastLineBreak) {
  auto layout = layOut("a\n", NSTextContainer{});
  EXPECT_EQ(layout->lines().size(), 1u);
  EXPECT_EQ(layout->caretRect(2).minY(), layout->size().height);
  EXPECT_EQ(layout->caretIndex({0, 1000}), 2);
  auto empty = layOut("", NSTextContainer{{100, 0}}, TextDefaults{.alignment = NSTextAlignment::center});
  EXPECT_TRUE(empty->lines().empty());
  EXPECT_EQ(empty->size(), CGSize{});
  EXPECT_EQ(empty->caretRect(0), CGRect(50, 0, 0, UIFont::systemFont(17)->lineHeight()));
}

TEST(TextLayout, alignsAndIndentsByParagraph) {
  NSParagraphStyle style{.lineSpacing = 4, .firstLineHeadIndent = 20, .headIndent = 10};
  AttributedString text(latin, {{Key::paragraphStyle, style}});
  auto layout = layOut(text, NSTextContainer{{200, 0}});
  const auto& lines = layout->lines();
  EXPECT_EQ(lines[0].usedRect.minX(), 20);
  EXPECT_EQ(lines[1].usedRect.minX(), 10);
  EXPECT_NEAR(lines[1].rect.minY(), UIFont::systemFont(17)->lineHeight() + 4, 1e-9);
  EXPECT_NEAR(layout->size().height, lines.back().rect.maxY(), 1e-9);

  // The style says nothing about the alignment, so the label does.
  auto centered = layOut(AttributedString("x", {{Key::paragraphStyle, NSParagraphStyle{.lineSpacing = 3}}}),
                         NSTextContainer{{200, 0}}, TextDefaults{.alignment = NSTextAlignment::center});
  EXPECT_NEAR(centered->lines()[0].usedRect.midX(), 100, 1e-9);
}

TEST(TextLayout, shrinksUntilTheTextFits) {
  auto width = textSize(latin, {}).width;
  TextDefaults defaults{.minimumScaleFactor = 0.5};
  auto single = layOut(latin, NSTextContainer{{width * 0.8, 0}, 1, NSLineBreakMode::byTruncatingTail}, defaults);
  EXPECT_NEAR(single->scaleFactor(), 0.8, 1e-6);
  EXPECT_FALSE(single->isTruncated());
  EXPECT_NEAR(single->size().width, width * 0.8, 0.01);
  auto several = layOut(latin, NSTextContainer{{width * 0.4, 0}, 2, NSLineBreakMode::byTruncatingTail}, defaults);
  EXPECT_FALSE(several->isTruncated());
  EXPECT_LT(several->scaleFactor(), 1);
  auto tiny = layOut(latin, NSTextContainer{{width * 0.3, 0}, 1, NSLineBreakMode::byTruncatingTail}, defaults);
  EXPECT_EQ(tiny->scaleFactor(), 0.5);
  EXPECT_TRUE(tiny->isTruncated());
}

TEST(TextLayout, takesAnyWidthAndAnyText) {
  auto width = textSize(latin, {}).width;
  for (CGFloat side :
       {0.0, -1.0, std::nan(""), std::numeric_limits<double>::infinity(), std::numeric_limits<double>::max()})
    EXPECT_EQ(layOut(latin, NSTextContainer{{side, side}})->size().width, width);

  std::string broken = "caf\xC3 \xFF\xFE \xF0\x9F\x98 end";
  EXPECT_EQ(layOut(broken, NSTextContainer{})->lines()[0].range.length, AttributedString(broken).length());

  AttributedString joined("half \xE2\x82");
  joined.append("\xAC a euro");
  EXPECT_EQ(layOut(joined, NSTextContainer{})->lines()[0].range.length, joined.length());

  AttributedString strayAccent("a \u0301b");  // a line may end before the accent, but a character can't
  EXPECT_EQ(layOut(strayAccent, NSTextContainer{{1, 0}})->lines().size(), 3u);

  std::string thai = "สวัสดีครับ हिन्दी \x01\x02\t\u202E\u2066x\u0300\u0300\u0300";
  EXPECT_GT(layOut(thai, NSTextContainer{{40, 0}})->lines().size(), 1u);

  std::string word(100000, 'm'), text;
  while (text.size() < 100000) text += latin + (text.size() % 7 ? " " : "\n");
  for (const auto& long_ : {word, text}) {
    auto layout = layOut(long_, NSTextContainer{{350, 0}});
    EXPECT_GT(layout->lines().size(), 1000u);
    EXPECT_GE(layout->lines().back().range.end(), NSInteger(long_.size()) - 1);
  }
  std::string crowd;
  for (int i = 0; i < 10'000; ++i) crowd += "👩\u200D";
  EXPECT_GT(layOut(crowd, NSTextContainer{{350, 0}})->lines().size(), 100u) << "joined without end, it would be one";
}

TEST(TextLayout, cutsALongTextAsIfItKnewAllOfIt) {
  const std::string texts[] = {latin,
                               hebrew,
                               latin + " (" + hebrew + ") " + latin,
                               hebrew + " (12, 34 " + latin + ") " + hebrew,
                               "1234 5678 90 " + hebrew,
                               "灯台の守り人は夜に手紙を読む。海と波の音が聞こえる、",
                               "👩‍👧‍👦🇳🇱🇧🇪 🍲 e\u0301\u0323 fin🎧 ",
                               "สวัสดีครับ हिन्दी की किताब "};
  int number = 0;
  for (const auto& text : texts) {
    for (const auto mode : {NSLineBreakMode::byWordWrapping, NSLineBreakMode::byTruncatingTail,
                            NSLineBreakMode::byTruncatingMiddle, NSLineBreakMode::byClipping}) {
      for (const CGFloat width : {3, 90, 200}) {
        for (const int lines : {1, 3}) {
          std::string long_ = text + std::to_string(++number);  // that nobody has shaped before
          while (long_.size() < 2000) long_ += text;
          SCOPED_TRACE(long_);
          const NSTextContainer container{{width, 0}, lines, mode};
          const auto first = layOut(long_, container);
          layOut(long_, {});  // shapes all of it
          const auto second = layOut(long_, container);
          ASSERT_EQ(first->lines().size(), second->lines().size());
          for (std::size_t i = 0; i < first->lines().size(); ++i) {
            const auto &line = first->lines()[i], &known = second->lines()[i];
            EXPECT_EQ(line.range, known.range);
            EXPECT_EQ(line.usedRect, known.usedRect);
            EXPECT_EQ(first->enclosingRects(line.range), second->enclosingRects(known.range));
          }
        }
      }
    }
  }
}

TEST(TextLayout, keepsWhatWasLaidOut) {
  auto manager = make<NSLayoutManager>();
  manager->text = latin;
  manager->container.size.width = 200;
  auto first = manager->layout();
  manager->text = AttributedString(latin);
  EXPECT_EQ(manager->layout(), first);
  manager->container.maximumNumberOfLines = 2;
  EXPECT_NE(manager->layout(), first);
}

TEST(TextLayout, paintsWhatItMeasures) {
  for (auto direction : {UIUserInterfaceLayoutDirection::leftToRight, rightToLeft}) {
    // Upright letters at both ends, so that the ink reaches nearly to the edges.
    AttributedString text(direction == rightToLeft ? "םהרדיו של הנמלם" : "Harbour\nHarbourH");
    auto layout = layOut(text, {{200, 0}, 2, NSLineBreakMode::byTruncatingTail}, {.layoutDirection = direction});
    auto used = layout->lines().back().usedRect.offsetBy(10, 5);
    Painting painting(direction == rightToLeft ? "text-hebrew" : "text-latin", {220, 60}, [&](CGContext& context) {
      layout->draw(context, {10, 5}, UIColor::black());
    });
    auto ink = painting.inkedArea();
    EXPECT_NEAR(ink.minX(), used.minX(), 2.5);
    EXPECT_NEAR(ink.maxX(), used.maxX(), 2.5);
    EXPECT_NEAR(ink.maxY(), 5 + layout->lines().back().baseline, 0.51);
    EXPECT_GT(ink.minY(), 5);
  }
}

TEST(TextLayout, paintsTheLookOfEachRun) {
  AttributedString text("■", {{Key::foregroundColor, UIColor::rgb(1, 0, 0)}});
  text.append(AttributedString("■■", {{Key::underlineStyle, 1}, {Key::underlineColor, UIColor::rgb(0, 0, 1)}}));
  auto layout = layOut(text, {});
  Painting painting("text-runs", layout->size(),
                    [&](CGContext& context) { layout->draw(context, {}, UIColor::rgb(0, 1, 0)); });
  auto colorOf = [&](NSInteger character) {
    auto rect = layout->enclosingRects({character, 1}).front();
    return painting.color({rect.midX(), layout->lines()[0].baseline - 5});
  };
  EXPECT_EQ(colorOf(0), (CGColor{1, 0, 0, 1}));
  EXPECT_EQ(colorOf(1), (CGColor{0, 1, 0, 1}));
  EXPECT_EQ(painting.color({layout->enclosingRects({2, 1})[0].midX(), layout->lines()[0].baseline + 2.2}).blue, 1);
}

TEST(TextLayout, paintsLargeLettersAlikeWhereverTheyStand) {
  const AttributedString text("■Hj", {{Key::font, UIFont::systemFont(90)}});
  const auto layout = layOut(text, {});
  const auto paint = [&](CGFloat x, CGFloat moved, const std::vector<CGRect>& parts) {
    return Painting("text-large", {150, 120}, [&](CGContext& context) {
      for (const auto& part : parts) {
        context.saveGState();
        context.clip(part);
        context.concatenate(CGAffineTransform::translation(moved, 0));
        layout->draw(context, {x, 0}, UIColor::rgb(1, 0, 0)->withAlphaComponent(0.5));
        context.restoreGState();
      }
    });
  };
  const auto whole = paint(-30.3, 0, {{0, 0, 150, 120}});  // it begins beyond the edge
  EXPECT_PRED2(isNear, whole.color({5, layout->lines()[0].baseline - 30}), (CGColor{1, 0, 0, 0.5}));
  EXPECT_EQ(paint(9.7, -40, {{0, 0, 150, 120}}), whole);
  EXPECT_EQ(paint(-30.3, 0, {{0, 0, 60, 120}, {60, 0, 90, 47}, {60, 47, 90, 73}}), whole);
}

TEST(TextLayout, paintsEmojiInTheirColorsHoweverLarge) {
  for (const CGFloat size : {30, 90}) {
    const auto layout = layOut(AttributedString("🟥", {{Key::font, UIFont::systemFont(size)}}), {});
    const auto square = layout->enclosingRects({0, 2}).front();
    const Painting painting("text-emoji", layout->size(),
                            [&](CGContext& context) { layout->draw(context, {}, UIColor::black()); });
    EXPECT_GT(painting.inkedArea().width(), 0.7 * square.width()) << size;
    const auto color = painting.color({square.midX(), square.midY()});
    EXPECT_GT(color.red, 3 * color.blue) << size;
  }
}

TEST(TextLayout, setsImagesLikeLetters) {
  auto symbol = UIImage::systemNamed("chevron.right", UIImageSymbolConfiguration::withFont(UIFont::systemFont(17)));
  for (auto direction : {UIUserInterfaceLayoutDirection::leftToRight, rightToLeft}) {
    bool isMirrored = direction == rightToLeft;
    AttributedString text(isMirrored ? "תחנת הרדיו\u00A0" : "Harbour station\u00A0");
    text.append(AttributedString(NSTextAttachment{symbol}));
    auto last = text.length() - 1;
    TextDefaults defaults{.layoutDirection = direction};
    auto whole = layOut(text, {}, defaults);
    auto image = whole->enclosingRects({last, 1}).front(), word = whole->enclosingRects({0, last}).front();
    EXPECT_NEAR(image.width(), symbol->size().width, 1e-9);
    EXPECT_TRUE(isMirrored ? image.maxX() <= word.minX() + 0.01 : image.minX() >= word.maxX() - 0.01);

    // Without room for it, it takes the last word along.
    auto narrow = layOut(text, {{whole->size().width - 1, 0}}, defaults);
    ASSERT_EQ(narrow->lines().size(), 2u);
    EXPECT_GT(narrow->lines()[1].range.length, 4);
  }

  auto tall = UIGraphicsImageRenderer({10, 50}).image([] { UIRectFill({0, 0, 10, 50}); });
  auto layout = layOut(AttributedString(NSTextAttachment{tall}) + "x", {});
  EXPECT_NEAR(layout->size().height, 50 - UIFont::systemFont(17)->descender(), 1e-9);
  Painting painting("text-images", layout->size(),
                    [&](CGContext& context) { layout->draw(context, {}, UIColor::black()); });
  EXPECT_EQ(painting.inkedArea().minX(), 0);
  EXPECT_EQ(painting.inkedArea().minY(), 0);
  EXPECT_EQ(painting.color({5, 49.5}).alpha, 1);
  EXPECT_EQ(painting.color({5, 51}).alpha, 0);
}
}

}
