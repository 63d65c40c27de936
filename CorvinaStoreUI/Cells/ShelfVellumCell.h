// Shelf cells that are written as declarative views. A cell of the toolkit hosts them.
#pragma once

#include <concepts>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellMismatch.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// A cell type qualifies when it can be built from a presentation and a model, and when it names
// its interaction context view through a static function of the same two. That answer is thus had
// without building the view.
template <class Cell>
concept ShelfVellumCell = Vellum::ComposedView<Cell> &&
    requires(const ModernShelf::ItemPresentation& itemPresentation, const Ref<typename Cell::ModelType>& model) {
  Cell(itemPresentation, model);
  { Cell::interactionContextView(itemPresentation, model) } -> std::same_as<InteractionContext::View>;
};

// The item has to hold the cell's own model type. Another type ends in fatalError, where a cell of
// the toolkit logs it and goes on, so callers get a model that is not null.
template <ShelfVellumCell Cell> Ref<typename Cell::ModelType> shelfCellModel(const ModernShelf::Item& item) {
  using Model = typename Cell::ModelType;
  auto model = as<Model>(item);
  if (!model) fatalError(shelfCellMismatch(typeName<Cell>(), typeName<Model>(), item));
  return model;
}
template <ShelfVellumCell Cell>
Vellum::View makeShelfVellumCell(const ModernShelf::ItemPresentation& itemPresentation, const ModernShelf::Item& item) {
  return Cell(itemPresentation, shelfCellModel<Cell>(item));
}
// Takes the model by the same way as makeShelfVellumCell, so a wrong item stops here too.
template <ShelfVellumCell Cell>
InteractionContext::View shelfInteractionContextView(const ModernShelf::ItemPresentation& itemPresentation,
                                                     const ModernShelf::Item& item) {
  return Cell::interactionContextView(itemPresentation, shelfCellModel<Cell>(item));
}

}
