/*
 * Compares all attributes of a cell as one string, for an episode, a plain lockup and a model that
 * is neither. It also pins the spelling of two automation identifiers and the number of product
 * page cases.
 */
#include "CorvinaStoreUI/Shelves/ShelfItemAutomation.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(ShelfItemAutomation, saysWhatACellShows) {
  resetSystem();
  const auto attributes = [](const Ref<ModernShelfItem>& item) {
    // A new cell each time, so no attributes remain from the item before.
    const auto cell = make<UICollectionViewCell>();
    ModernShelf shelf;
    shelf.identifier = "shelf";
    // Item 2 of section 1, which gives index=2 and shelfIndex=1. The kind is passed as episode for
    // all three items, so they share the same start.
    applyShelfItemAutomationSemantics(*cell, shelf, ModernShelf::ItemKind::episode, item, IndexPath(2, 1));
    std::string text;
    // dump puts quotes around strings but not around numbers, booleans or null.
    for (const auto& [key, value] : automationSemantics(*cell).attributes) text += key + "=" + value.dump() + " ";
    return text;
  };
  const auto episode = make<LegacyEpisodeLockup>();
  episode->setOrrinId({"7"});
  episode->setExplicit(true);
  const auto show = make<LegacyLockup>();
  show->setOrrinId({"8"});
  const auto other = make<ShelfModel>();
  other->setIdentifier("nine");
  const std::string start = "type=\"shelfItem\" itemKind=\"episode\" ";
  // No duration has been set, hence the null.
  EXPECT_EQ(attributes(episode), start +
                                     "id=\"7\" parentId=\"shelf\" index=2 isExplicit=true shelfIndex=1 isEpisode=true "
                                     "duration=null mediaType=\"audio\" ");
  EXPECT_EQ(attributes(show), start + "id=\"8\" parentId=\"shelf\" index=2 isExplicit=false shelfIndex=1 ");
  // Not a lockup, so index and isExplicit are missing.
  EXPECT_EQ(attributes(other), start + "id=\"nine\" parentId=\"shelf\" shelfIndex=1 ");

  EXPECT_EQ(automationIdentifier(ProductPageID::showTitle), "corvina.productPage.showTitle");
  EXPECT_EQ(automationIdentifier(ShelfItemSubcomponentID::playControls), "corvina.shelfItemSubComponent.playControls");
  EXPECT_EQ(allCases<ProductPageID>().size(), 18);
}

}
}
