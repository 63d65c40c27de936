/*
 * Checks the stored settings against the standard defaults, both through their own functions and
 * by writing raw values under the literal keys. Using literals also pins the key names, since a
 * renamed key would no longer match what is stored here. Much of it concerns values of the wrong
 * kind, which must read as if nothing were there.
 */
#include "CorvinaStoreUI/Primitives/UserDefaults.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct UserDefaultsTest : testing::Test {
  // The reference below is taken before this body runs, so the tests need the reset to empty the
  // standard defaults and not replace the object.
  UserDefaultsTest() { resetFamily(); }
  NSUserDefaults& defaults = *NSUserDefaults::standard();
};

TEST_F(UserDefaultsTest, keepsTheLastTabThatHasAName) {
  EXPECT_EQ(mostRecentTabIdentifier(defaults), std::nullopt);
  setMostRecentTabIdentifier(defaults, StoreTab::Identifier::charts);
  EXPECT_EQ(defaults.string("mostRecentTabIdentifier"), "charts");
  setMostRecentTabIdentifier(defaults, std::nullopt);
  // Storing none in between has left the charts entry alone.
  EXPECT_EQ(mostRecentTabIdentifier(defaults), StoreTab::Identifier::charts);
  // A capital letter, an empty text and a number: names must match exactly.
  for (const auto& other : {JSON("Search"), JSON(""), JSON(2)}) {
    defaults.set("mostRecentTabIdentifier", other);
    EXPECT_EQ(mostRecentTabIdentifier(defaults), std::nullopt) << other;
  }
}

TEST_F(UserDefaultsTest, restoresOnlyAWindowThatWasStored) {
  // A fraction and a negative origin have to survive the way through text.
  const CGRect frame(10.5, -20, 1200, 800);
  setLastMainWindowFrame(defaults, frame);
  EXPECT_EQ(lastMainWindowFrame(defaults), frame);
  setLastMainWindowFrame(defaults, std::nullopt);
  EXPECT_FALSE(defaults.object("lastMainWindowFrame"));
  // A text cut off in the middle, an empty one and a number; none may come back as a zero
  // rectangle.
  for (const auto& damaged : {JSON("{{10, 20}, {1200"), JSON(""), JSON(7)}) {
    defaults.set("lastMainWindowFrame", damaged);
    EXPECT_EQ(lastMainWindowFrame(defaults), std::nullopt) << damaged;
  }
}

TEST_F(UserDefaultsTest, readsTextsAsNumbersAndSwitchesOnlyWhereItMust) {
  EXPECT_EQ(sidebarColumnWidth(defaults), 220);
  setSidebarColumnWidth(defaults, 301.5);
  EXPECT_EQ(sidebarColumnWidth(defaults), 301.5);
  // Replaces the number 301.5 by a text, which is ignored in favour of the default.
  defaults.set("sidebarColumnWidth", "301");
  EXPECT_EQ(sidebarColumnWidth(defaults), 220);

  const struct {
    const char* key;
    bool (*read)(const NSUserDefaults&);
    bool understandsTexts;
  } switches[] = {{"debugNotificationsEnabled", debugNotificationsEnabled, true},
                  {"debugNetworkErrorOnDownload", episodeDownloadErrorEnabled, false},
                  {"debugGestureEnabled", debugGestureEnabled, false},
                  {"demoScrollTabsToTop", demoScrollTabsToTop, false},
                  {"demoMode", demoMode, false}};
  // Takes each switch through three states under one key: missing, a true boolean, then the text
  // "true", which only the first switch takes as on.
  for (const auto& [key, read, understandsTexts] : switches) {
    EXPECT_FALSE(read(defaults)) << key;
    defaults.set(key, true);
    EXPECT_TRUE(read(defaults)) << key;
    defaults.set(key, "true");
    EXPECT_EQ(read(defaults), understandsTexts) << key;
  }
}

}
}
