#include "CorvinaStoreUI/Cells/PlaceholderCell.h"

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {

bool PlaceholderCell::usesListLayout(const ModernShelf::ItemPresentation& of, const UITraitCollection&) {
  return of.orientation == ModernShelf::ItemPresentation::Orientation::vertical ||
         of.itemKind == ModernShelf::ItemKind::searchHint;
}

void PlaceholderCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  presentation_ = presentation;
  auto background = UIBackgroundConfiguration::listPlainCell();
  if (!usesListLayout(presentation, traitCollection())) {
    background = UIBackgroundConfiguration::clear();
    background.backgroundColor = UIColor::secondarySystemBackground();
    background.cornerRadius = 10;
  }
  setBackgroundConfiguration(background);
}

void PlaceholderCell::applyShelfItem(const ModernShelf::Item& shelfItem) {
  auto content = defaultContentConfiguration();
  const auto lockup = as<LegacyLockup>(shelfItem);
  content.text = lockup && lockup->title() ? lockup->title() : shelfItem->identifier();
  content.secondaryText = caseName(presentation_.itemKind);
  setContentConfiguration(content);
}

}
