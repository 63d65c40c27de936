/*
 * Builds the dotted identifiers of page parts from enum case names, and describes a shelf item to
 * interface tests through its cell. The description starts with what every item has, gains
 * attributes if the item is a lockup or an episode, and goes to the cell in one call at the end.
 */
#include "CorvinaStoreUI/Debug/AutomationIdentifiers.h"

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaStoreUI {

std::string accessibilityIdentifier(ProductPageID id) { return "corvina.productPage." + caseName(id); }
std::string accessibilityIdentifier(ShelfItemSubcomponentID id) {
  return "corvina.shelfItemSubComponent." + caseName(id);
}

void applyShelfItemAutomationSemantics(UICollectionViewCell& cell, const ModernShelfItem& item,
                                       ModernShelf::ItemKind itemKind, const std::string& shelfIdentifier,
                                       const IndexPath& indexPath) {
  const auto* lockup = dynamic_cast<const LegacyLockup*>(&item);
  // An episode is a lockup too, so it passes both casts and gets both sets of attributes.
  const auto* episode = dynamic_cast<const LegacyEpisodeLockup*>(&item);
  auto semantics = AutomationSemantics::shelfItem(
      caseName(itemKind), lockup ? lockup->orrinId().stringValue : item.identifier(), shelfIdentifier);
  if (lockup) {
    semantics = semantics.attribute("index", indexPath.item()).attribute("isExplicit", lockup->isExplicit());
  }
  semantics = semantics.attribute("shelfIndex", indexPath.section());
  if (episode) {
    semantics = semantics.attribute("isEpisode", true)
                    .attribute("duration", episode->duration() ? JSON(*episode->duration()) : JSON())
                    .attribute("mediaType", caseName(episode->mediaType()));
  }
  setAutomationSemantics(cell, semantics);
}

}
