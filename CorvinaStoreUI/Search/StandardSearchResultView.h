// A show or a channel that a search found.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct StandardSearchResultView {
  std::optional<ArtworkModel> artwork{};
  std::string primary{}, secondary{};
  Vellum::View body() const;
};

struct ChannelSearchResultView {  // its logo is round
  std::optional<ArtworkModel> artwork{};
  std::string primary{}, secondary{};
  Vellum::View body() const;
};

}
