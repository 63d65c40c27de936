/*
 * Checks how the store's markup becomes plain or attributed text, and how durations are worded.
 * Tables of sources and results go through attributedString, withoutMarkup and withoutFormatting,
 * while other tests read links, marks, fonts and list styles back from the attributes at given
 * positions. These positions count in the finished text, after tags are gone and spaces are
 * joined.
 */
#include "AppFamily/MercatorKit/Base/Text.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::MercatorKit {
namespace {

// GoogleTest makes a new fixture for each test, so resetFamily runs before each one.
struct TextTest : testing::Test {
  TextTest() { resetFamily(); }
};

TEST_F(TextTest, readsTheStoresMarkup) {
  // Each pair is a source and its text. U+D800 is half of a surrogate pair and the decimal number
  // behind it lies beyond U+10FFFF, so both become U+FFFD, while the unknown name "nope" stays as
  // written. In the nested list the items are one break apart, and only the end of the outer list
  // brings the empty line before "Five".
  const std::pair<const char*, const char*> cases[] = {
      {"plain", "plain"},
      {"<b>bold</b> &amp; <unknown a='1'>known</unknown>", "bold & known"},
      {"<p>One</p><p>Two<br/>Three</p>", "One\n\nTwo\nThree"},
      {"<ul><li>One</li><li>Two</li></ul>", "• One\n• Two"},
      {"&#233;&#xE9;&quot;&nope;&#xD800;&#99999999999;", "éé\"&nope;\uFFFD\uFFFD"},
      {"1 < 2 and <b", "1 < 2 and <b"},
      {"We <3 our listeners -> write", "We <3 our listeners -> write"},
      {"It&rsquo;s 5&ndash;6&nbsp;&euro;&hellip; caf&eacute; &yuml;", "It’s 5–6\u00A0€… café ÿ"},
      {"<p>One</p>\n<p>Two</p>\n\n<ul>\n  <li>Three</li>\n  <li>Four</li>\n</ul>", "One\n\nTwo\n\n• Three\n• Four"},
      {"<ul><li>\n<p>Voilà</p></li></ul><p>Two<br />\nThree \n</p>\n", "• Voilà\n\nTwo\nThree"},
      {"<div>Today’s guest: Anna.</div><div>Follow her.</div>", "Today’s guest: Anna.\nFollow her."},
      {"<DIV class=a>One</DIV>\n<div><br></div>\n<div>Two</div>", "One\n\nTwo"},
      {"<h2>One</h2>Two<p>&nbsp;</p><p><br></p><blockquote>Three</blockquote>", "One\n\nTwo\n\nThree"},
      {"<ul><li><p>One</p></li><li>Two<ul><li>Three</li></ul></li><li>Four</ul>Five",
       "• One\n• Two\n• Three\n• Four\n\nFive"},
      {"<table><tr><td>Soup</td><td>2.50</td></tr><tr><td>Bread</td></tr></table>", "Soup 2.50\nBread"},
      {"a<!-- <p> --> <STYLE>p { x }</Style>b<script>1 < 2 && \"<p>\"</script> \t c", "a b c"},
      {"<p>in the\n  background <b>is </b> it</p>", "in the background is it"},
      {"One\n\n\n\nTwo  <b>three</b>\r\nFour\n", "One\n\nTwo three\nFour"},  // has no tags for lines
      {"<o:p>Anna</o:p> <anna@a.example> <https://a.example/b>", "Anna <anna@a.example> <https://a.example/b>"},
      {"cut off <!-- in a comment", "cut off"},
      {"cut off <a href=x", "cut off"},
      {"<p>cut off <stro", "cut off"},
      {"cut off <style type='text/css'>p { x }", "cut off"},
      {"1 &lt 2 &rlm;&check; &#146; rock&star", "1 < 2 \u200F✓ ’ rock&star"},
      {"<![CDATA[<p style=\"a: \"b\";\">One</p><?xml:namespace prefix = o /><![endif]>Two]]><!DOCTYPE html>",
       "One\n\nTwo"},
      {"<ol><li>One<ul><li>Two</li></ul></li><li>Three</ol><pre>\nFour\n  Five</pre>\nSix\n",
       "1. One\n• Two\n2. Three\n\nFour\nFive\n\nSix"},
      {"<ol start=\"3\"><li>Three</li></ol>", "3. Three"},
      {"use std::vector<int> if a<b, <i>else</i> wait", "use std::vector<int> if a<b, else wait"},
      {"</b></mark>&", "&"},
      {"&#x202E;moc.bank&#8237;", "moc.bank"},  // would show another address
      {"", ""},
  };
  for (const auto& [zeml, text] : cases)
    EXPECT_EQ(attributedString(zeml, {UIFont::systemFont(15)})->string(), text) << zeml;
  // On one line, the breaks that wait between the paragraphs turn into a single space.
  EXPECT_EQ(withoutMarkup("<p>One</p><p>Two"), "One Two");
}

TEST_F(TextTest, leavesTitlesTheirWordsInAngleBrackets) {
  // Each title holds a "<", so none takes the shortcut in plain: the parser itself has to leave
  // them whole.
  for (const std::string title :
       {"std::vector<int> vs std::map<int, T>", "Q&A: <script> Tags", "The <picture> Element", "Why <b> Beats <strong>",
        "XSS: <script>alert(1)</script>", "When a<b and c>d", "<Untitled>", "Love </3", "<!DOCTYPE html>", "a <b"})
    EXPECT_EQ(withoutFormatting(title), title);
  // The spaces at both ends go and the empty line becomes one space, but the no-break space inside
  // the line stays.
  EXPECT_EQ(withoutFormatting(" New&nbsp;season!\n\n<p class=a>With <b>Tom</b> &amp; Jerry</p> "),
            "New\u00A0season! With Tom & Jerry");
  // With false the br remains a line break. The section marks are removed before tags are looked
  // for.
  EXPECT_EQ(withoutFormatting("<![CDATA[<i>One</i><br>Two]]>", false), "One\nTwo");
}

TEST_F(TextTest, readsHostileTextsInOneGo) {  // or this takes hours
  // Each part opens something and leaves it unclosed. "<x" alone gives 250,000 starts, and a scan
  // from each to the end would read over 60 billion characters.
  for (const std::string part : {"<a b='>'", "<a ' ='", "<script>", "<x", "<!--", "&"}) {
    std::string text;
    while (text.size() < 500'000) text += part;
    // The results don't matter here, only that both calls return in reasonable time.
    attributedString(text + "<b>", {});
    withoutFormatting(text + "<b>");
  }
}

TEST_F(TextTest, findsTheAddressesOfLinksHoweverTheyAreWritten) {
  for (const std::string tag :
       {"<a href='https://a.example/?i=1&t=95''>", "<A class=b HREF=\"https://a.example/?i=1&amp;t=95\">",
        "<a @click=\"x\" data-x:y href=https://a.example/?i=1&amp;t=95>"}) {
    // The text is "at 1:35", so the link has to begin at position 3, with the "1".
    const auto text = attributedString("at <i>" + tag + "1:35</a></i>", {})->value();
    const auto attributes = text.attributes(3);
    const auto* link = valueOf<URL>(attributes, NSAttributedStringKey::link);
    ASSERT_TRUE(link) << tag;
    EXPECT_EQ(link->absoluteString(), "https://a.example/?i=1&t=95");
    // endRun puts the waiting space into the run before the link, so position 2 has no link.
    EXPECT_FALSE(valueOf<URL>(text.attributes(2), NSAttributedStringKey::link)) << "the space before it";
  }
}

TEST_F(TextTest, linksLeadToSitesWithoutAScheme) {
  for (const auto& [address, expected] : {std::pair("www.a.example/b", "https://www.a.example/b"),
                                          {"show.com", "https://show.com"},
                                          {"Show.Audio/Tour", "https://Show.Audio/Tour"},
                                          {"show.com:8080/b", "https://show.com:8080/b"},
                                          {"com.show.app://b", ""},
                                          {"Node.js", ""},
                                          {"ida@show.com", "mailto:ida@show.com"},
                                          {"/notes", ""},
                                          {"#top", ""},
                                          {"file:///usr/bin/show.com", ""}}) {
    const auto text = attributedString(std::string("<a href='") + address + "'>here</a>", {})->value();
    const auto attributes = text.attributes(0);
    const auto* link = valueOf<URL>(attributes, NSAttributedStringKey::link);
    EXPECT_EQ(link ? link->absoluteString() : "", expected) << address;
  }
}

TEST_F(TextTest, marksWhatTheStoreHasFound) {
  // The text becomes "no night no", and the b tag splits the marked word into the runs "ni" and
  // "ght".
  const auto text =
      attributedString("no <mark timestamp=\"12.5\">ni<b>ght</b></mark> no", {UIFont::systemFont(15)})->value();
  std::string marked;
  for (const auto& run : text.runs(text.fullRange()))
    if (const auto* attributes = valueOf<MarkAttributes>(*run.attributes, markedAttribute)) {
      EXPECT_EQ(attributes->at("timestamp"), "12.5");
      marked += text.substring(run.range).string();
    }
  // Both runs carry the attributes of the mark, so joined they give the whole word.
  EXPECT_EQ(marked, "night");
  // Position 5 is the "g", the first bold letter. No emphasizedFont is given, so the parser
  // derives one from the size of 15.
  EXPECT_EQ(*valueOf<Ref<UIFont>>(text.attributes(5), NSAttributedStringKey::font), UIFont::boldSystemFont(15));
  const auto linked = attributedString("more <a href='https://a.example/?b=1&c=2'>he<b>re</b></a>.", {})->value();
  // The b tag inside the link doesn't divide it here: the runs are "more ", then "here" at 5 with
  // a length of 4, then the full stop.
  const auto links = linked.runs(NSAttributedStringKey::link, linked.fullRange());
  ASSERT_EQ(links.size(), 3u);
  EXPECT_EQ(links[1].range, (NSRange{5, 4}));
  EXPECT_EQ(links[1].value->as<URL>()->absoluteString(), "https://a.example/?b=1&c=2");

  // An li outside any list still gets a bullet and the list style, whose indent is the font's
  // size, 15.
  const auto list = attributedString("<li>One</li>", {UIFont::systemFont(15)})->value();
  EXPECT_TRUE(isListItem(*valueOf<NSParagraphStyle>(list.attributes(0), NSAttributedStringKey::paragraphStyle)));
}

TEST_F(TextTest, tellsTimes) {
  EXPECT_EQ(Localization::duration(3900), "1 hr, 5 min");
  EXPECT_EQ(Localization::duration(3900, true), "1h 5m");
  EXPECT_EQ(Localization::duration(42, true), "42s");
  // 600 seconds are 10 minutes, and the second argument decides whether the phrase is added.
  EXPECT_EQ(Localization::timeRemaining(600, true, true), "10m left");
  EXPECT_EQ(Localization::timeRemaining(600, false, true), "10m");
  // The first two fail the check in duration. Infinity passes it, and it is lengthText that gives
  // nothing.
  for (const double none : {-1.0, double(NAN), double(INFINITY)}) EXPECT_EQ(Localization::duration(none), std::nullopt);
}

}
}
