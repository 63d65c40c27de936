// What the heroes of shows and episodes have in common: a large rounded card with a picture, whose lower end carries
// texts and buttons. Each hero adds those.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"
#include "CorvinaStoreUI/Playback/PlayButtonPresenter.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCell;

// The badge stands in the rim.
Vellum::View heroCard(const HeroBackgroundVariant& variant, const std::string& title, const Vellum::View& chin,
                      std::optional<std::string> badge = {});
Vellum::View heroButtonRow(Vellum::View playButton, Vellum::View other);  // the first gets the room that is left
Vellum::View heroPlayButton(std::optional<PlayButtonData> data, const Ref<BaseObjectGraph>& graph);
ShelfCell heroShelfCell();

}
