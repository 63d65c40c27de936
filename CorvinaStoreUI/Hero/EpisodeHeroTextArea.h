// Caption, title and summary of an episode's hero. It is as high as the longest texts would make it.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/EnvironmentValues.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Color.h"

namespace CorvinaKit::CorvinaStoreUI {

// Apart from the episode, what it needs comes from the environment, so it must stand where cell
// size, type size, object graph and tint are set.
struct EpisodeHeroTextArea {
  Ref<LegacyEpisodeLockup> episode{};
  Vellum::Environment<CellSizeKey> cellSize{};
  Vellum::Environment<Vellum::DynamicTypeSizeKey> dynamicTypeSize{};
  Vellum::Environment<ObjectGraphKey> graph{};
  // heroCard() tints its chin with the variant's ivoColor, so a text area inside that chin reads
  // here the colour that its texts stand on.
  Vellum::Environment<Vellum::TintKey> ground{};
  Vellum::View body() const;

 private:
  struct TextStyles {
    CUITextStyle caption{}, title{}, summary{};
  };
  TextStyles textStyles() const;
  // The title may be missing; the summary is passed in any case.
  Vellum::View titleAndSummary(const std::optional<std::string>& title, const AttributedString& summary) const;
};

}
