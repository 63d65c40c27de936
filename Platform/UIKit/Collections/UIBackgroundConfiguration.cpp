/*
 * Makes the stock backgrounds for rows and headers, and adapts them to a cell's state. The two row
 * styles switch between clear and a selection colour, while other styles come back as they are.
 * updated() works on a copy, so the configuration it is called on keeps its colour.
 */
#include "Platform/UIKit/Collections/UIBackgroundConfiguration.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICellConfigurationState.h"

namespace CorvinaKit {

UIBackgroundConfiguration UIBackgroundConfiguration::clear() { return {.backgroundColor = UIColor::clear()}; }
UIBackgroundConfiguration UIBackgroundConfiguration::listPlainCell() {
  return {.style = Style::listPlainCell, .backgroundColor = UIColor::clear()};
}
UIBackgroundConfiguration UIBackgroundConfiguration::listSidebarCell() {
  return {.style = Style::listSidebarCell, .backgroundColor = UIColor::clear(), .cornerRadius = 6};
}
UIBackgroundConfiguration UIBackgroundConfiguration::listSidebarHeader() {
  return {.style = Style::listSidebarHeader, .backgroundColor = UIColor::clear()};
}

UIBackgroundConfiguration UIBackgroundConfiguration::updated(const UICellConfigurationState& state) const {
  bool isRow = style == Style::listPlainCell || style == Style::listSidebarCell;
  if (!isRow) return *this;
  // Null stands for the tint colour, which UICollectionViewCell::showBackground() fills in.
  auto selectionColor = style == Style::listPlainCell ? UIColor::tableSelectionColor() : nullptr;
  // A colour that is neither clear nor the selection colour was chosen elsewhere and outlasts
  // every state.
  bool isOwnColor = backgroundColor != UIColor::clear() && backgroundColor != selectionColor;
  if (isOwnColor) return *this;
  auto updated = *this;
  bool isFilled = style == Style::listSidebarCell ? state.isFilled() : state.isSelected || state.isHighlighted;
  updated.backgroundColor = isFilled ? selectionColor : UIColor::clear();
  return updated;
}

}
