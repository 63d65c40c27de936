// An episode as a large card that plays it and opens its menu.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// Holds only a reference to the model and two environment values, so a copy is cheap and shows the
// same episode.
struct EpisodeHero {
  using ModelType = LegacyEpisodeLockup;
  // The presentation is not used; the card depends on the episode alone.
  EpisodeHero(const ModernShelf::ItemPresentation&, Ref<LegacyEpisodeLockup> episode) : episode_(std::move(episode)) {}
  Vellum::View body() const;

  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static InteractionContext::View interactionContextView(const ModernShelf::ItemPresentation& of,
                                                         const Ref<LegacyEpisodeLockup>& episode);

 private:
  // Empty if there is no badge or a feature hides it, and the card then gets no border text.
  std::optional<std::string> borderString() const;  // "SUBSCRIBERS"
  Vellum::View textArea() const;
  void performTitleAction() const;

  Ref<LegacyEpisodeLockup> episode_;
  // Neither this nor the runner is set by the constructor; they are read in body and at a tap.
  Vellum::Environment<ObjectGraphKey> graph_{};
  Vellum::Environment<NearestActionRunnerKey> nearestActionRunner_{};
};

}
