// What a page asks of a kind of cell before any cell exists. A cell type answers in static members; for each that it
// leaves out stands the default below:
//
//   struct BrickCollectionViewCell : UICollectionViewCell, TypedShelfUIKitCell<Brick> {
//     static ShelfCellHeight cellHeight(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
//     static constexpr auto fixedHeightPosition = ShelfCellFixedHeightPosition::below;
//     …
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellHeight.h"
#include "CorvinaStoreUI/Cells/ShelfCellListSeparatorMode.h"
#include "CorvinaStoreUI/Cells/ShelfVellumCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaStoreUI {

enum class ShelfCellFixedHeightPosition { below, none, above };  // of the absolute part, seen from the proportional one

struct ShelfGridRowSpacing {
  enum class Kind { fixed, standard, gutter } kind = Kind::standard;
  CGFloat length = 0;  // fixed only
  bool operator==(const ShelfGridRowSpacing&) const = default;
};

struct ShelfCell {
  using ItemPresentation = ModernShelf::ItemPresentation;
  using Traits = UITraitCollection;

  ShelfCellHeight (*cellHeight)(const ItemPresentation& of, const Traits& traits);  // never asked of lists
  // Goes by the shelf's first item: cellHeight(of, traits, item). Null unless the type has it.
  ShelfCellHeight (*cellHeightOfItem)(const ItemPresentation& of, const Traits& traits, const ModernShelf::Item& item);
  ShelfCellFixedHeightPosition fixedHeightPosition = ShelfCellFixedHeightPosition::none;
  std::optional<Dimension> (*spacingAbove)(const ItemPresentation& following, const Traits& traits);  // none
  std::optional<Dimension> (*spacingBelow)(const ItemPresentation& of, const Traits& traits);  // none
  std::optional<UIPreviewParameters> (*contextMenuPreviewParameters)(CGRect bounds);  // none
  bool contextMenuFlag = false;
  bool (*hidesNextHeaderSeparator)(const ItemPresentation& of);  // false

  // Lists. A type with a separator mode and without usesListLayout is always one, and needs no height.
  bool (*usesListLayout)(const ItemPresentation& of, const Traits& traits);  // false
  ShelfCellListSeparatorMode listSeparatorMode{};

  // Grids.
  ShelfGridRowSpacing (*rowSpacing)(const ItemPresentation& of, const Traits& traits);  // standard
  bool showsRowSeparators = false;
  CGFloat (*rowSeparatorLeadingInset)(const ItemPresentation& of, const Traits& traits);  // 0
  bool usesEstimatedHeight = false, ignoresLayoutMargins = false;  // vertical ones

  void (*registerOn)(UICollectionView& collectionView, const std::string& reuseIdentifier);

  // Declarative cells only; null for those of the toolkit.
  Vellum::View (*makeView)(const ItemPresentation& itemPresentation, const ModernShelf::Item& item) = nullptr;
  InteractionContext::View (*interactionContextView)(const ItemPresentation& itemPresentation,
                                                     const ModernShelf::Item& item) = nullptr;
  bool isDeclarative() const { return makeView != nullptr; }
};

void registerDeclarativeCell(UICollectionView& collectionView, const std::string& reuseIdentifier);

template <class Cell> ShelfCell makeShelfCell() {
  using Presentation = ShelfCell::ItemPresentation;
  using Traits = ShelfCell::Traits;
  constexpr bool hasHeight = requires(const Presentation& of, const Traits& traits) { Cell::cellHeight(of, traits); };
  constexpr bool choosesList = requires(const Presentation& of, const Traits& traits) {
    Cell::usesListLayout(of, traits);
  };
  constexpr bool hasSeparatorMode = requires { Cell::listSeparatorMode; };
  static_assert(hasHeight || hasSeparatorMode, "A cell that isn't always a row of a list says how high it is.");
  static_assert(!choosesList || hasSeparatorMode, "A cell that may be a row of a list has a listSeparatorMode.");

  ShelfCell cell{};
  cell.cellHeight = [](const Presentation& of, const Traits& traits) -> ShelfCellHeight {
    if constexpr (hasHeight) return Cell::cellHeight(of, traits);
    fatalError(typeName<Cell>() + " is a list only cell");
  };
  if constexpr (requires(const Presentation& of, const Traits& traits, const ModernShelf::Item& item) {
                  Cell::cellHeight(of, traits, item);
                })
    cell.cellHeightOfItem = [](const Presentation& of, const Traits& traits, const ModernShelf::Item& item) {
      return Cell::cellHeight(of, traits, item);
    };
  if constexpr (requires { Cell::fixedHeightPosition; }) cell.fixedHeightPosition = Cell::fixedHeightPosition;
  cell.spacingAbove = [](const Presentation& following, const Traits& traits) -> std::optional<Dimension> {
    if constexpr (requires { Cell::spacingAbove(following, traits); }) return Cell::spacingAbove(following, traits);
    return std::nullopt;
  };
  cell.spacingBelow = [](const Presentation& of, const Traits& traits) -> std::optional<Dimension> {
    if constexpr (requires { Cell::spacingBelow(of, traits); }) return Cell::spacingBelow(of, traits);
    return std::nullopt;
  };
  cell.contextMenuPreviewParameters = [](CGRect bounds) -> std::optional<UIPreviewParameters> {
    if constexpr (requires { Cell::contextMenuPreviewParameters(bounds); })
      return Cell::contextMenuPreviewParameters(bounds);
    return std::nullopt;
  };
  if constexpr (requires { Cell::contextMenuFlag; }) cell.contextMenuFlag = Cell::contextMenuFlag;
  cell.hidesNextHeaderSeparator = [](const Presentation& of) -> bool {
    if constexpr (requires { Cell::hidesNextHeaderSeparator(of); }) return Cell::hidesNextHeaderSeparator(of);
    return false;
  };

  cell.usesListLayout = [](const Presentation& of, const Traits& traits) -> bool {
    if constexpr (choosesList) return Cell::usesListLayout(of, traits);
    return hasSeparatorMode;
  };
  if constexpr (hasSeparatorMode) cell.listSeparatorMode = Cell::listSeparatorMode;

  cell.rowSpacing = [](const Presentation& of, const Traits& traits) -> ShelfGridRowSpacing {
    if constexpr (requires { Cell::rowSpacing(of, traits); }) return Cell::rowSpacing(of, traits);
    return {};
  };
  if constexpr (requires { Cell::showsRowSeparators; }) cell.showsRowSeparators = Cell::showsRowSeparators;
  cell.rowSeparatorLeadingInset = [](const Presentation& of, const Traits& traits) -> CGFloat {
    if constexpr (requires { Cell::rowSeparatorLeadingInset(of, traits); })
      return Cell::rowSeparatorLeadingInset(of, traits);
    return 0;
  };
  if constexpr (requires { Cell::usesEstimatedHeight; }) cell.usesEstimatedHeight = Cell::usesEstimatedHeight;
  if constexpr (requires { Cell::ignoresLayoutMargins; }) cell.ignoresLayoutMargins = Cell::ignoresLayoutMargins;

  if constexpr (ShelfVellumCell<Cell>) {
    cell.registerOn = &registerDeclarativeCell;
    cell.makeView = &makeShelfVellumCell<Cell>;
    cell.interactionContextView = &shelfInteractionContextView<Cell>;
  } else {
    cell.registerOn = [](UICollectionView& collectionView, const std::string& reuseIdentifier) {
      collectionView.registerCell<Cell>(reuseIdentifier);
    };
  }
  return cell;
}

template <class Cell> const ShelfCell& shelfCell() {  // the answers of one cell type
  static const auto& answers = *new auto(makeShelfCell<Cell>());
  return answers;
}

}
