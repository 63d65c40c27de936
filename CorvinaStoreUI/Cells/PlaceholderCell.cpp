/*
 * Shows an item by its title or identifier, with the name of its kind below. Vertical
 * presentations become plain list rows, others rounded tiles 120 points high. configure() has to
 * run before applyShelfItem(), which takes the kind from the presentation stored there.
 */
#include "CorvinaStoreUI/Cells/PlaceholderCell.h"

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {
namespace {

using ItemKind = ModernShelf::ItemKind;

// Asked for both the layout and the background, so the two agree.
bool isPlaceholderRow(const ModernShelf::ItemPresentation& presentation) {
  return presentation.orientation == ModernShelf::ItemPresentation::Orientation::vertical;
}

}

ShelfCell PlaceholderCell::shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection&) {
  if (isPlaceholderRow(of)) return {.layout = ShelfList{}};
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 120}}};
}

void PlaceholderCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  presentation_ = presentation;
  auto background = UIBackgroundConfiguration::listPlainCell();
  if (!isPlaceholderRow(presentation)) {
    background = UIBackgroundConfiguration::clear();
    background.backgroundColor = UIColor::secondarySystemBackground();
    background.cornerRadius = 10;
  }
  setBackgroundConfiguration(background);
}

void PlaceholderCell::applyShelfItem(const ModernShelf::Item& shelfItem) {
  auto content = defaultContentConfiguration();
  const auto lockup = as<LegacyLockup>(shelfItem);
  // A lockup without a title falls back to its identifier, as does an item that is no
  // LegacyLockup.
  content.text = lockup && lockup->title() ? lockup->title() : shelfItem->identifier();
  content.secondaryText = caseName(presentation_.itemKind);
  setContentConfiguration(content);
}

}
