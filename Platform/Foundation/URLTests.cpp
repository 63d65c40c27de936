/*
 * Checks that sound texts come through parse() unchanged, that hopeless ones are refused and that
 * those in between are repaired, along with query items, file paths and the written form of a
 * UUID. Most tests are tables whose texts are shown when a row fails.
 */
#include "Platform/Foundation/URL.h"

#include <gtest/gtest.h>

#include "Platform/Foundation/UUID.h"

namespace CorvinaKit {

TEST(URL, keepsItsTextAndCutsItsParts) {
  const struct {
    std::string text;
    std::optional<std::string> scheme, host;
    std::string path, last;
  } cases[] = {
      {"HTTPS://Example.com:8080/a%20b/c%C3%A9?x#y", "HTTPS", "Example.com", "/a b/cé", "cé"},
      {"attr-text://Hello%20World#0", "attr-text", "Hello World", "", ""},
      {"attr-text://1:23:45#1", "attr-text", "1:23:45", "", ""},
      {"https://me@example.com/a/?q=/b", "https", "example.com", "/a/", "a"},
      {"file:///tmp/x", "file", std::nullopt, "/tmp/x", "x"},
      {"symbol://#0", "symbol", std::nullopt, "", ""},
      {"0C37E1C2-5A3B-4E8F-9C61-2F6C5E9B7A10", std::nullopt, std::nullopt, "0C37E1C2-5A3B-4E8F-9C61-2F6C5E9B7A10",
       "0C37E1C2-5A3B-4E8F-9C61-2F6C5E9B7A10"},
      {"/", std::nullopt, std::nullopt, "/", ""},
  };
  for (const auto& expected : cases) {
    auto url = URL::parse(expected.text);
    ASSERT_TRUE(url) << expected.text;
    // The text must stay exact, even the capitals of the scheme and host and the port, which
    // host() leaves out.
    EXPECT_EQ(url->absoluteString(), expected.text);
    EXPECT_EQ(url->scheme(), expected.scheme);
    EXPECT_EQ(url->host(), expected.host);
    EXPECT_EQ(url->path(), expected.path);
    EXPECT_EQ(url->lastPathComponent(), expected.last);
  }
  // No getter tested above returns the fragment, yet it must tell two URLs apart.
  EXPECT_NE(URL::parse("a://b#0"), URL::parse("a://b#1"));
}

TEST(URL, refusesWhatIsNone) {
  for (auto text : {"", " ", "https://a b/c", "https://{host}/", "a b", "a\n", "é", "a|b", "{id}", "a#b#c", "100%",
                    "%2", "%zz", "a\"b"})
    EXPECT_EQ(URL::parse(text), std::nullopt) << text;
}

TEST(URL, repairsWhatBrowsersTake) {
  const std::pair<const char*, const char*> cases[] = {
      {" https://a.example/my käse|{1}\n", "https://a.example/my%20k%C3%A4se%7C%7B1%7D"},
      {"https://a.example/100%/%C3%A4#b#c", "https://a.example/100%25/%C3%A4#b%23c"},
      {"https://ida@Bücher.example:80/", "https://ida@xn--bcher-kva.example:80/"},
      {"www.a.example/b", "https://www.a.example/b"},
      {"//a.example/b", "https://a.example/b"},
  };
  // The expected texts are sound, so parse() leaves them as written and the comparison shows what
  // the repair made.
  for (const auto& [text, expected] : cases) EXPECT_EQ(URL::parse(text), URL::parse(expected)) << text;
}

TEST(URL, readsQueryItems) {
  EXPECT_EQ(URL::parse("https://a/b")->queryItems(), std::nullopt);
  EXPECT_EQ(URL::parse("https://a/b?")->queryItems(), std::vector<QueryItem>{});
  EXPECT_EQ(URL::parse("https://a/b?id&q=a%26b=c&e=#x=1")->queryItems(),
            (std::vector<QueryItem>{{"id", std::nullopt}, {"q", "a&b=c"}, {"e", ""}}));
}

TEST(URL, namesAnyFile) {
  auto url = URL::file("/tmp/100% é?#.json");
  // The name holds a percent sign, a question mark and a hash, which must all come back as parts
  // of the path.
  EXPECT_EQ(url.path(), "/tmp/100% é?#.json");
  EXPECT_EQ(URL::parse(url.absoluteString()), url);
}

TEST(UUID, isWrittenInGroups) {
  auto uuid = UUID::random();
  EXPECT_NE(uuid, UUID::random());
  EXPECT_EQ((UUID{{0x0C, 0x37, 0xE1, 0xC2, 0x5A, 0x3B, 0x4E, 0x8F, 0x9C, 0x61, 0x2F, 0x6C, 0x5E, 0x9B, 0x7A, 0x10}})
                .uuidString(),
            "0C37E1C2-5A3B-4E8F-9C61-2F6C5E9B7A10");
}

}
