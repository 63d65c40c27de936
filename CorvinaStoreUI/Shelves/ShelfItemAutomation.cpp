/*
 * Gathers attributes that identify a shelf item, more of them for lockups and episodes, and sets
 * them on its cell in one go at the end.
 */
#include "CorvinaStoreUI/Shelves/ShelfItemAutomation.h"

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

void applyShelfItemAutomationSemantics(UICollectionViewCell& cell, const ModernShelf& shelf, ModernShelf::ItemKind kind,
                                       const Ref<ModernShelfItem>& item, const IndexPath& indexPath) {
  const auto lockup = as<LegacyLockup>(item);
  // Anything but a lockup is asked for its own identifier, so the item must not be null.
  const auto id = lockup ? lockup->orrinId().stringValue : item->identifier();
  auto semantics = AutomationSemantics::shelfItem(caseName(kind), id, shelf.identifier);
  if (lockup) semantics = semantics.attribute("index", indexPath.item()).attribute("isExplicit", lockup->isExplicit());
  // The order of these calls is the order in which the attributes are read back.
  semantics = semantics.attribute("shelfIndex", indexPath.section());
  if (const auto episode = as<LegacyEpisodeLockup>(item)) {
    semantics = semantics.attribute("isEpisode", true)
                    .attribute("duration", episode->duration() ? JSON(*episode->duration()) : JSON())
                    .attribute("mediaType", caseName(episode->mediaType()));
  }
  setAutomationSemantics(cell, std::move(semantics));
}

}
