// What a page knows of a kind of item before any cell exists. Each cell type fills in a ShelfCell, for a presentation
// of the shelf and for traits. Only the layout, and in a grid the height, must be stated:
//
//   class BrickCollectionViewCell : public UICollectionViewCell, public TypedShelfUIKitCell<Brick> {
//    public:
//     static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
//
//   ShelfCell BrickCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
//     return {.layout = ShelfGrid{.columns = Grid::f, .cellHeight = {.fractionOfWidth = 20.0 / 41}}};
//   }
//
// A row of a list says `.layout = ShelfList{}`. App/ShelfCellTypes.cpp names the kinds that a type shows.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <variant>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellHeight.h"
#include "CorvinaStoreUI/Cells/ShelfCellListSeparatorMode.h"
#include "CorvinaStoreUI/Cells/ShelfVellumCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Where the part with a fixed height lies, seen from the artwork, whose height follows the width.
enum class ShelfCellFixedHeightPosition { below, none, above };

struct ShelfGridRowSpacing {
  enum class Kind { fixed, standard, gutter } kind = Kind::standard;
  CGFloat length = 0;  // fixed only
  bool operator==(const ShelfGridRowSpacing&) const = default;
};

struct ShelfGrid {  // items beside each other, all of the same height
  Grid columns = Grid::staticNumberOfColumns(1);
  ShelfCellHeight cellHeight;  // without initialiser, so that nobody forgets it
  // For cells whose height goes by the shelf's first item; used in place of cellHeight as soon as there is one.
  ShelfCellHeight (*cellHeightOfItem)(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits,
                                      const ModernShelf::Item& item) = nullptr;
  ShelfCellFixedHeightPosition fixedHeightPosition = ShelfCellFixedHeightPosition::none;
  ShelfGridRowSpacing rowSpacing{};
  bool showsRowSeparators = false;
  CGFloat rowSeparatorLeadingInset = 0;
  bool usesEstimatedHeight = false, ignoresLayoutMargins = false;  // unless the shelf scrolls sideways
  bool growsSideways = false;  // the highest cell of a shelf that scrolls sideways makes room for itself
};

struct ShelfList {  // rows below each other, which know their own heights
  ShelfCellListSeparatorMode separatorMode{};
  bool offersSwipeActions = false;  // swiping a row offers the actions of its episode
};

struct ShelfCell {
  std::variant<ShelfGrid, ShelfList> layout;
  std::optional<Dimension> spacingAbove{}, spacingBelow{};  // to other shelves
  bool hidesNextHeaderSeparator = false;
  bool contextMenuFlag = false;
  std::optional<UIPreviewParameters> (*contextMenuPreviewParameters)(CGRect bounds) = nullptr;

  const ShelfGrid* grid() const { return std::get_if<ShelfGrid>(&layout); }  // null for a list
  const ShelfList* list() const { return std::get_if<ShelfList>(&layout); }
};

struct ShelfCellType {  // a cell type as a value
  ShelfCell (*shelfCell)(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits) = nullptr;
  void (*registerOn)(UICollectionView& collectionView, const std::string& reuseIdentifier) = nullptr;

  // Declarative cells only; null for those of the toolkit.
  Vellum::View (*makeView)(const ModernShelf::ItemPresentation& itemPresentation,
                           const ModernShelf::Item& item) = nullptr;
  InteractionContext::View (*interactionContextView)(const ModernShelf::ItemPresentation& itemPresentation,
                                                     const ModernShelf::Item& item) = nullptr;
  bool isDeclarative() const { return makeView != nullptr; }
};

void registerDeclarativeCell(UICollectionView& collectionView, const std::string& reuseIdentifier);

template <class Cell> const ShelfCellType& shelfCellType() {
  static_assert(
      requires(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits) {
        { Cell::shelfCell(of, traits) } -> std::same_as<ShelfCell>;
      },
      "A cell type says how shelves show it: static ShelfCell shelfCell(of, traits)");
  if constexpr (ShelfVellumCell<Cell>) {
    static constexpr ShelfCellType type{&Cell::shelfCell, &registerDeclarativeCell, &makeShelfVellumCell<Cell>,
                                        &shelfInteractionContextView<Cell>};
    return type;
  } else {
    static constexpr ShelfCellType type{&Cell::shelfCell,
                                        [](UICollectionView& collectionView, const std::string& reuseIdentifier) {
                                          collectionView.registerCell<Cell>(reuseIdentifier);
                                        }};
    return type;
  }
}

}
