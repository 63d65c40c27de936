/*
 * Checks the identifier strings, then tags fresh cells with a plain lockup and an episode and
 * compares the semantics read back. The episode's expectation extends the lockup's, so it also
 * proves that an episode keeps the lockup attributes.
 */
#include "CorvinaStoreUI/Debug/AutomationIdentifiers.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaStoreUI {
namespace {

TEST(AutomationIdentifiersTest, ACellSaysWhichItemItShows) {
  resetSystem();
  EXPECT_EQ(accessibilityIdentifier(ProductPageID::showTitle), "corvina.productPage.showTitle");
  EXPECT_EQ(accessibilityIdentifier(ShelfItemSubcomponentID::artworkWithPlaybackStatusView),
            "corvina.shelfItemSubComponent.artworkWithPlaybackStatusView");

  const auto attributes = [](LegacyLockup& item) {
    // The two identifiers differ to show which one wins: "42" is expected, not "own".
    item.setIdentifier("own");
    item.setOrrinId({"42"});
    const auto cell = make<UICollectionViewCell>();
    // Item 2 and section 1 differ, so swapping index and shelfIndex would fail the test.
    applyShelfItemAutomationSemantics(*cell, item, ModernShelf::ItemKind::episode, "shelf", IndexPath(2, 1));
    return automationSemantics(*cell);
  };
  const auto lockup = AutomationSemantics::shelfItem("episode", "42", "shelf")
                          .attribute("index", 2)
                          .attribute("isExplicit", false)
                          .attribute("shelfIndex", 1);
  EXPECT_EQ(attributes(*make<LegacyLockup>()), lockup);
  EXPECT_EQ(attributes(*make<LegacyEpisodeLockup>()),
            lockup.attribute("isEpisode", true).attribute("duration", nullptr).attribute("mediaType", "audio"));
}

}
}
