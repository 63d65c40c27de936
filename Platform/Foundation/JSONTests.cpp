/*
 * Checks which texts the parser refuses, how typed reading treats missing or mismatched members,
 * and how values are changed, compared and written.
 */
#include "Platform/Foundation/JSON.h"

#include <gtest/gtest.h>

#include "Platform/Foundation/Any.h"

namespace CorvinaKit {

TEST(JSON, refusesWhatIsBroken) {
  // Deep enough to exhaust the stack if nesting were followed without a limit. The closed variant
  // is valid JSON and fails for its depth alone.
  const std::string open(100'000, '['), objects = [] {
    std::string text;
    for (int i = 0; i < 100'000; ++i) text += "{\"a\":";
    return text;
  }();
  const std::string cases[] = {
      "",
      "{\"title\": \"Wav",
      "[1, 2",
      "\"\\",
      "\"\xFF\"",
      "[1e999]",
      "[1] 2",
      open,
      open + std::string(100'000, ']'),
      objects,
  };
  for (const auto& text : cases) {
    auto parsed = parseJSON(text);
    EXPECT_FALSE(parsed) << text.substr(0, 20);
    EXPECT_FALSE(parsed.error()->description().empty());
  }
}

TEST(JSON, readsWhatIsUnusual) {
  // Too large for 64 bits, so it is read as a double.
  EXPECT_EQ(parseJSON("123456789012345678901234567890").value().number(), 123456789012345678901234567890.0);
  std::string brackets(100'000, '[');
  // The brackets stand in a text behind an escaped quote and must not count as nesting.
  EXPECT_EQ(parseJSON("\"\\\"" + brackets + "\"").value(), "\"" + brackets);
  // Exactly the deepest level allowed; its description has one character per bracket.
  auto deepest = parseJSON(std::string(512, '[') + std::string(512, ']'));
  ASSERT_TRUE(deepest);
  EXPECT_EQ(describe(deepest.value()).size(), 1024u);
}

TEST(JSON, isReadByTypeWithoutFailing) {
  auto show =
      parseJSON(R"({"title": "Waves", "count": 3, "isNew": true, "seasons": [1], "artist": {"id": "7"}})").value();
  EXPECT_EQ(stringAt(show, "title"), "Waves");
  EXPECT_EQ(stringAt(show, "count"), std::nullopt);
  EXPECT_EQ(numberAt(show, "count"), 3);
  EXPECT_EQ(numberAt(show, "isNew"), 1);
  EXPECT_EQ(numberAt(show, "title"), std::nullopt);
  EXPECT_EQ(arrayAt(show, "seasons")->size(), 1u);
  EXPECT_EQ(arrayAt(show, "artist"), std::nullopt);
  EXPECT_EQ(stringAt(objectAt(show, "artist").value(), "id"), "7");
  EXPECT_EQ(stringAt(show, "missing"), std::nullopt);
  // Values that aren't objects have no members and answer like an object without the key.
  for (const JSON& other : {JSON(), JSON("title"), JSON::array({1})}) EXPECT_EQ(stringAt(other, "title"), std::nullopt);
}

TEST(JSON, keepsItsMembersInOrderAndOnce) {
  // "b" appears twice and the later 2 wins, which equals the 2.0 built below.
  const auto read = parseJSON(R"({"b": 1, "a": {"c": [true, 0.5]}, "b": 2})").value();
  JSON built{{"b", 2.0}};
  built["a"]["c"].push_back(true);
  built["a"]["c"].push_back(0.5);
  EXPECT_EQ(read, built);
  EXPECT_EQ(read.dump(), R"({"a":{"c":[true,0.5]},"b":2})");
  EXPECT_TRUE(read["x"]["y"].isNull());
  built.erase("a");
  built.erase("x");
  // "b" exists, so the 3 is ignored.
  built.emplace("b", 3);
  built.update({{"0", nullptr}});
  EXPECT_EQ(built, (JSON{{"0", nullptr}, {"b", 2}}));
  EXPECT_NE(built, (JSON{{"0", nullptr}, {"c", 2}}));
  // Above the signed 64-bit range of about 9.2e18, so it is kept as a double.
  EXPECT_EQ(JSON(18'000'000'000'000'000'000u).number(), 18e18);
}

TEST(JSON, isDescribedCompactly) {
  EXPECT_EQ(describe(JSON("plain")), "plain");
  EXPECT_EQ(describe(JSON{{"a", {1, 2.0, nullptr}}}), R"({"a":[1,2.0,null]})");
  EXPECT_EQ(describe(JSON::array({"\xFF"})), "[\"\uFFFD\"]");
  EXPECT_EQ(describe(std::optional<JSON>(JSON("plain"))), "plain");
  EXPECT_EQ(Any(JSON(1)), Any(JSON(1)));
}

}
