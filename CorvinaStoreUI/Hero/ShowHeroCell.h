// A show as a large card that plays, and follows the show or opens its menu.
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// Keeps only the model and reads the object graph from the environment, so services are looked up
// when body() runs and not in the constructor, which ignores the item presentation. The static
// members need no cell.
struct ShowHeroCell {
  using ModelType = ShowHero;
  ShowHeroCell(const ModernShelf::ItemPresentation&, Ref<ShowHero> model) : model_(std::move(model)) {}
  Vellum::View body() const;

  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static InteractionContext::View interactionContextView(const ModernShelf::ItemPresentation&, const Ref<ShowHero>&) {
    return InteractionContext::View::showHero;
  }

 private:
  // Must not be null, since body() dereferences it without a check.
  Ref<ShowHero> model_;
  Vellum::Environment<ObjectGraphKey> objectGraph_{};
};

}
