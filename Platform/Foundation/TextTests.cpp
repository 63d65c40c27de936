#include "Platform/Foundation/Text.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "Platform/Foundation/Locale.h"

namespace CorvinaKit {

TEST(Text, rangesCountUTF16UnitsAndKeepCodePointsWhole) {
  const std::string text = "a😀é\xFFz";  // units: a 1, 😀 2, é 1, the stray byte 1, z 1
  EXPECT_EQ(utf16Length(text), 6);
  const struct {
    NSRange range;
    ByteRange bytes;
  } cases[] = {
      {{0, 1}, {0, 1}},          {{1, 2}, {1, 4}},  {{2, 1}, {1, 4}},  {{1, 1}, {1, 4}},
      {{3, 2}, {5, 3}},          {{2, 0}, {1, 0}},  {{6, 0}, {9, 0}},  {{4, 99}, {7, 2}},
      {{NSNotFound, 5}, {9, 0}}, {{-3, 4}, {0, 1}}, {{3, -2}, {5, 0}},
  };
  for (const auto& [range, bytes] : cases) EXPECT_EQ(byteRange(text, range), bytes) << range.location;
  EXPECT_EQ(utf16Range(text, {1, 4}), (NSRange{1, 2}));
  EXPECT_EQ(utf16Range(text, {2, 1}), (NSRange{1, 2}));
  EXPECT_EQ(utf16Range(text, {7, std::string::npos}), (NSRange{4, 2}));
  EXPECT_EQ(substring(text, {1, 3}), "😀é");
  EXPECT_EQ(replacing(text, {2, 2}, "-"), "a-\xFFz");
  EXPECT_EQ(replacingAll("a--b--", "--", "----"), "a----b----");
  EXPECT_EQ(replacingAll("ab", "", "-"), "ab");
}

TEST(Text, eachByteThatIsNoUTF8BecomesOneReplacement) {
  EXPECT_EQ(codePoints("\xE2\x82"), U"\uFFFD\uFFFD");
  EXPECT_EQ(codePoints("\xC0\xAFx"), U"\uFFFD\uFFFDx");
  EXPECT_EQ(codePoints("\xED\xA0\x80"), U"\uFFFD\uFFFD\uFFFD");
  EXPECT_EQ(codePoints("\xF5\xF4\x90\x80\x80"), U"\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
  EXPECT_EQ(utf8({U"aé€😀\xD800", 5}), "aé€😀\uFFFD");
}

TEST(Text, countsCharactersAsReadersDo) {
  const std::pair<std::string, int> cases[] = {
      {"", 0},
      {"Cafe\u0301", 4},
      {"👩‍👩‍👧‍👦!", 2},
      {"👍🏽👍", 2},
      {"🇩🇪🇫🇷🇯", 3},
      {"❤️", 1},
      {"a\r\nb\n", 4},
      {"क्षि", 2},
      {"\u0301", 1},
      {"🏴󠁧󠁢󠁥󠁮󠁧󠁿", 1},
  };
  for (const auto& [text, count] : cases) EXPECT_EQ(characterCount(text), count) << text;
}

TEST(Text, findsLoosely) {
  EXPECT_EQ(looseRange("Le CAFE\u0301 noir", "cafe"), (NSRange{3, 5}));
  EXPECT_EQ(looseRange("😀 Café", "CAFÉ"), (NSRange{3, 4}));
  EXPECT_EQ(looseRange("Ｐｏｄ", "pod"), (NSRange{0, 3}));
  EXPECT_EQ(looseRange("İstanbul", "istanbul"), (NSRange{0, 8}));
  EXPECT_EQ(looseRange("Die Straße!", "strass"), (NSRange{4, 5}));
  EXPECT_EQ(looseRange("Œuvres", "oeuvre"), (NSRange{0, 5}));
  EXPECT_EQ(looseRange("Café", "tea"), std::nullopt);
  EXPECT_EQ(looseRange("Café", ""), std::nullopt);
  EXPECT_EQ(looseRange("Café", "\u0301"), std::nullopt);
  EXPECT_EQ(looseRange("Decaf, “café”", "caf", true), (NSRange{8, 3}));
  EXPECT_EQ(looseRange("東京の駅", "駅", true), (NSRange{3, 1}));
  EXPECT_EQ(looseRange("தமிழ் மொழி", "மொழி", true), (NSRange{6, 4})) << "not in the word before";
  EXPECT_EQ(looseRange("Decaf", "caf", true), std::nullopt);
}

TEST(Text, isFoundByTheBeginningsOfItsWords) {
  struct Case {
    std::string text;
    std::vector<std::string> found, notFound;
  };
  for (const auto& [text, found, notFound] : {
           Case{"Night Trains", {"train", " NIGHT  tr", "trains, night!", ""}, {"rain", "night boat", "nighttrains"}},
           Case{"Bird O’Clock", {"clock", "o'clock", "oclock", "O’cl"}, {"lock", "ird", "birdo"}},
           Case{"The 23:40 Sleeper", {"23:40", "2340", "40"}, {"340"}},
           Case{"Rock/Hip-Hop d’aujourd’hui",
                {"hip-hop", "hiphop", "aujourd'hui", "aujourdhui", "hui"},
                {"ourd", "hopd"}},
           Case{"Self-help, (not) for all.", {"self-help", "HELP", "not"}, {"elf"}},
           Case{"CAFE\u0301 Ｐｏｄ İstanbul", {"café", "pod", "ｐｏｄ", "istanbul"}, {"stanbul"}},
           Case{"Ночной поезд", {"поезд"}, {"езд"}},
           Case{"東京タワーFMラジオ", {"タワー", "fm", "FMラ", "ーfm"}, {"m"}},
           Case{"아침 뉴스쇼", {"쇼"}, {"a"}},
           Case{"สถานีรถไฟ", {"รถไฟ"}, {"a"}},
           Case{"הגדר והתאנה", {"תאנה"}, {"a"}},
           Case{"हिंदी समाचार", {"समाचार"}, {"a"}},
           Case{"🌊 !", {"🌊", "!"}, {"🌲", "a"}},
       }) {
    const auto searchable = searchableText(text);
    for (const auto& term : found) EXPECT_TRUE(hasWords(searchable, term)) << text << ": " << term;
    for (const auto& term : notFound) EXPECT_FALSE(hasWords(searchable, term)) << text << ": " << term;
  }
}

TEST(Text, sortsAsTheLanguageDoes) {
  std::vector<std::string> titles{"Zebra", "Ägypten", "apfel", "Œuvre"};
  const auto sorted = [&](const std::string& language) {
    Locale::setCurrent({language});
    std::ranges::sort(titles, [](const auto& a, const auto& b) { return localizedCompare(a, b) < 0; });
    return joined(titles, " ");
  };
  EXPECT_EQ(sorted("de"), "Ägypten apfel Œuvre Zebra");
  EXPECT_EQ(sorted("sv"), "apfel Zebra Ägypten Œuvre");
  Locale::setCurrent({});
}

TEST(Text, changesCase) {
  EXPECT_EQ(uppercased("straße, çé ω i"), "STRASSE, ÇÉ Ω I");
  EXPECT_EQ(capitalized("the DAILY (news) don't éCOUTE"), "The Daily (News) Don't Écoute");
  Locale::setCurrent({"tr_TR"});
  EXPECT_EQ(uppercased("izmir"), "İZMİR");
  Locale::setCurrent({});
}

TEST(Text, parsesWholeNumbersOnly) {
  EXPECT_EQ(parseDouble("-1.5e2"), -150);
  for (auto text : {"", " 1", "1 ", "1,5", "1.5x", "one"}) EXPECT_EQ(parseDouble(text), std::nullopt) << text;
  EXPECT_EQ(parseDouble(std::string_view("1\0", 2)), std::nullopt);
}

TEST(Text, escapes) {
  EXPECT_EQ(percentEncodedHost("Hello World/é?"), "Hello%20World%2F%C3%A9%3F");
  EXPECT_EQ(percentEncodedHost("1:23:45"), "1:23:45");
  EXPECT_EQ(percentEncodedHost("\xFF"), std::nullopt);
  EXPECT_EQ(joined({"", "a", "b"}, ", "), ", a, b");
}

}
