/*
 * Shows an action as a list row, with its title and glyph as content and its extra text, chevron
 * and editing controls as accessories. configure() stores the item kind, then applyModel() stores
 * the action and builds both parts with showContent() and updateAccessories(). Later changes of
 * state, traits or flags run one or both again from the stored fields. In the library,
 * updateConfiguration() also paints a selected row through isPainted_, which turns both parts
 * white.
 */
#include "CorvinaStoreUI/Cells/LinkListCell.h"

#include <utility>
#include <vector>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

using ItemKind = ModernShelf::ItemKind;
using Style = ActionPresentationStyle;

ShelfCell LinkListCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // Goes with separatorExtent(), which works out where the line starts and ends.
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::custom}}};
}

void LinkListCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  setTintAdjustmentMode(TintAdjustmentMode::normal);  // behind an alert the glyph keeps its colour as the title does
}

void LinkListCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  // Redraws nothing, so it has to come before applyModel() for the font to suit the kind.
  kind_ = presentation.itemKind;
}

void LinkListCell::applyModel(const Ref<Action>& model) {
  action_ = model;
  showContent();
  updateAccessories();
}

Ref<UIFont> LinkListCell::font() const {
  if (isMac(traitCollection())) return Fonts::title3();
  return kind_ == ItemKind::linkListBody ? Fonts::body() : Fonts::title2();
}

void LinkListCell::showContent() {
  // A change of traits or state may come before the first model.
  if (!action_) return;
  const auto style = action_->presentationStyle();
  // If a style has both flags, the tint wins over the secondary colour; a painted row ignores
  // both.
  const auto titleColor = style & Style::tintedTitle      ? Theme::appTintColor()
                          : style & Style::secondaryColor ? UIColor::secondaryLabel()
                                                          : UIColor::label();
  const auto font = this->font();
  // Starts afresh each time, so a row reused for an action without artwork doesn't keep the old
  // glyph.
  auto content = UIListContentConfiguration::cell();
  content.text = action_->title();
  content.textProperties = {.font = font, .color = isPainted_ ? UIColor::systemWhite() : titleColor};
  if (action_->artwork()) content.image = SystemGlyph::load(*action_->artwork());
  content.imageProperties = {
      .tintColor = isPainted_ ? UIColor::systemWhite() : Theme::appTintColor(),
      .preferredSymbolConfiguration = UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::medium)};
  setContentConfiguration(content);
}

void LinkListCell::updateConfiguration(const UICellConfigurationState& state) {
  UICollectionViewListCell::updateConfiguration(state);
  // Rows elsewhere keep the look that the base gives them.
  if (!isInLibrary()) return;
  const bool isPainted = !state.isEditing && (state.isSelected || state.isHighlighted);
  // Rebuilds only when the painting changes: a row that goes from highlighted to selected was
  // painted already and needs just its background.
  if (std::exchange(isPainted_, isPainted) != isPainted) {
    showContent();
    updateAccessories();
  }
  auto background = state.isEditing ? UIBackgroundConfiguration::clear() : UIBackgroundConfiguration::listPlainCell();
  if (isPainted) background.backgroundColor = Theme::appTintColor();
  setBackgroundConfiguration(background);
}

void LinkListCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  showContent();  // the glyph is as large as the text
  // The width class can decide whether there is a chevron.
  if (previous && previous->horizontalSizeClass != traitCollection().horizontalSizeClass) updateAccessories();
}

// Accessories.

bool LinkListCell::hasChevron() const {
  // A cell without an action counts as having no style, and so no chevron.
  const auto style = action_ ? action_->presentationStyle() : Style::none;
  return (style & Style::chevron) || ((style & Style::chevronInCompactWidth) && isCompact(traitCollection()));
}

void LinkListCell::updateAccessories() {
  using Accessory = UICellAccessory;
  using Shown = Accessory::DisplayedState;
  // Null leaves the accessory its usual colour while the row isn't painted.
  const auto whitened = [this](CGFloat alpha) {
    return isPainted_ ? UIColor::systemWhite()->withAlphaComponent(alpha) : nullptr;
  };
  // Builds the whole list anew from the fields, so an accessory that no longer applies drops out
  // by not being added.
  std::vector<Accessory> accessories;
  if (isInLibrary()) accessories.push_back({.kind = Accessory::Kind::reorder, .displayed = Shown::whenEditing});
  if (action_ && action_->accessoryText())
    accessories.push_back({.kind = Accessory::Kind::label,
                           .displayed = Shown::whenNotEditing,
                           .options = {.tintColor = whitened(0.7), .font = font()},
                           .text = *action_->accessoryText()});
  if (hasChevron())
    accessories.push_back({.displayed = Shown::whenNotEditing, .options = {.tintColor = whitened(0.5)}});
  if (itemIsDeletable_)
    accessories.push_back({.kind = Accessory::Kind::delete_,
                           .displayed = Shown::whenEditing,
                           .actionHandler = weakly(this, [](LinkListCell& cell) {
                             // The cell is held weakly because it owns the accessory. The handler
                             // is looked up at the tap, so setDeletionUITriggered() needn't
                             // rebuild the list.
                             if (const auto handler = cell.deletionUITriggered_) handler(strong(&cell));
                           })});
  if (shouldDisplayMultiSelectUI_)
    accessories.push_back({.kind = Accessory::Kind::multiselect, .displayed = Shown::whenEditing});
  setAccessories(std::move(accessories));
}

void LinkListCell::setItemIsDeletable(bool isDeletable) {
  // Setting the same value again costs no rebuild.
  if (std::exchange(itemIsDeletable_, isDeletable) != isDeletable) updateAccessories();
}
void LinkListCell::setDeletionUITriggered(std::function<void(const Ref<UIResponder>&)> handler) {
  deletionUITriggered_ = std::move(handler);
}
void LinkListCell::setShouldDisplayMultiSelectUI(bool should) {
  if (std::exchange(shouldDisplayMultiSelectUI_, should) != should) updateAccessories();
}

// From margin to margin; below rows that lead on, to the edge of a narrow page.
ClosedRange<CGFloat> LinkListCell::separatorExtent(SeparatorEdge, const NSDirectionalEdgeInsets&) const {
  auto margins = directionalLayoutMargins();
  // Trailing is the right edge or the left one, depending on the direction. In a compact row 390
  // wide with margins of 20, the line runs from 20 to 390, or from 0 to 370 from right to left.
  // Without a chevron, and in a row of another kind, it runs from 20 to 370.
  if (isCompact(traitCollection()) && (hasChevron() || kind_ == ItemKind::linkListBody)) margins.trailing = 0;
  const auto line = bounds().inset(resolved(margins, effectiveUserInterfaceLayoutDirection()));
  return {line.minX(), line.maxX()};
}

}
