// Stands in a page in place of a shelf that couldn't be loaded.
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/ErrorModel.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

struct UITraitCollection;

namespace CorvinaStoreUI {

struct ErrorCell {
  using ModelType = ErrorModel;
  ErrorCell(const ModernShelf::ItemPresentation& itemPresentation, Ref<ErrorModel> model);
  Vellum::View body() const;

  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static InteractionContext::View interactionContextView(const ModernShelf::ItemPresentation& itemPresentation,
                                                         const Ref<ErrorModel>& model);

 private:
  Vellum::ScaledMetric messageToButtonSpace{13};
  Ref<ErrorModel> model;
};

}

}
