#include "AppFamily/MercatorKit/Base/Text.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIFont.h"

namespace MercatorKit {
namespace {

struct TextTest : testing::Test {
  TextTest() { resetFamily(); }
};

TEST_F(TextTest, readsTheStoresMarkup) {
  const std::pair<const char*, const char*> cases[] = {
      {"plain", "plain"},
      {"<b>bold</b> &amp; <unknown a='1'>known</unknown>", "bold & known"},
      {"<p>One</p><p>Two<br/>Three</p>", "One\n\nTwo\nThree"},
      {"<ul><li>One</li><li>Two</li></ul>", "• One\n• Two"},
      {"&#233;&#xE9;&quot;&nope;&#xD800;&#99999999999;", "éé\"&nope;&#xD800;&#99999999999;"},
      {"1 < 2 and <b", "1 < 2 and <b"},
      {"We <3 our listeners -> write", "We <3 our listeners -> write"},
      {"It&rsquo;s 5&ndash;6&nbsp;&euro;&hellip; caf&eacute; &yuml;", "It’s 5–6\u00A0€… café ÿ"},
      {"<p>One</p>\n<p>Two</p>\n\n<ul>\n  <li>Three</li>\n  <li>Four</li>\n</ul>", "One\n\nTwo\n\n• Three\n• Four"},
      {"<ul><li>\n<p>Voilà</p></li></ul><p>Two<br />\nThree \n</p>\n", "• Voilà\n\nTwo\nThree"},
      {"<a href=x>", "<a href=x>"},
      {"<mark timestamp=\"1", "<mark timestamp=\"1"},
      {"</b></mark>&", "&"},
      {"", ""},
  };
  for (const auto& [zeml, text] : cases)
    EXPECT_EQ(attributedString(zeml, {UIFont::systemFont(15)})->string(), text) << zeml;
}

TEST_F(TextTest, marksWhatTheStoreHasFound) {
  const auto text =
      attributedString("no <mark timestamp=\"12.5\">ni<b>ght</b></mark> no", {UIFont::systemFont(15)})->value();
  std::string marked;
  for (const auto& run : text.runs(text.fullRange()))
    if (const auto* attributes = valueOf<MarkAttributes>(run.attributes, markedAttribute)) {
      EXPECT_EQ(attributes->at("timestamp"), "12.5");
      marked += text.substring(run.range).string();
    }
  EXPECT_EQ(marked, "night");
  EXPECT_EQ(*valueOf<Ref<UIFont>>(text.attributes(5), NSAttributedStringKey::font), UIFont::boldSystemFont(15));
  const auto linked = attributedString("more <a href='https://a.example/?b=1&c=2'>he<b>re</b></a>.", {})->value();
  const auto links = linked.runs(NSAttributedStringKey::link, linked.fullRange());
  ASSERT_EQ(links.size(), 3u);
  EXPECT_EQ(links[1].range, (NSRange{5, 4}));
  EXPECT_EQ(links[1].value->as<URL>()->absoluteString(), "https://a.example/?b=1&c=2");

  const auto list = attributedString("<li>One</li>", {UIFont::systemFont(15)})->value();
  EXPECT_TRUE(isListItem(*valueOf<NSParagraphStyle>(list.attributes(0), NSAttributedStringKey::paragraphStyle)));
}

TEST_F(TextTest, tellsTimes) {
  EXPECT_EQ(Localization::duration(3900), "1 hr, 5 min");
  EXPECT_EQ(Localization::duration(3900, true), "1h 5m");
  EXPECT_EQ(Localization::duration(42, true), "42s");
  EXPECT_EQ(Localization::timeRemaining(600, true, true), "10m left");
  EXPECT_EQ(Localization::timeRemaining(600, false, true), "10m");
  for (const double none : {-1.0, double(NAN), double(INFINITY)}) EXPECT_EQ(Localization::duration(none), std::nullopt);
}

}
}
