/*
 * Shows a label's content as a list row: plain text in the label colour, or the title of an action
 * in the app's tint colour. The two cell types differ only in the separators that their
 * shelfCell() asks for.
 */
#include "CorvinaStoreUI/Cells/LabelCell.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell LabelCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
}

ShelfCell LabelWithoutTopSeparatorCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {ShelfCellListSeparatorMode::Placement::never()}}};
}

void LabelCell::applyModel(const Ref<MercatorKit::Label>& model) {
  auto content = defaultContentConfiguration();
  const auto action = actionIn(model->content());
  // The string is read only when actionIn() found no action, since std::get throws if the variant
  // holds another type.
  content.text = action ? action->title() : std::get<std::string>(model->content());
  content.textProperties.color = action ? Theme::appTintColor() : UIColor::label();
  content.textProperties.font = Platform::preferred(Fonts::body, Fonts::title3)();
  setContentConfiguration(content);
}

}
