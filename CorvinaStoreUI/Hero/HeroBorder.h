// A bright rim around a hero that holds a short text in the upper trailing corner. Without a text there is no rim.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/EnvironmentValues.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct HeroBorder {
  explicit HeroBorder(std::optional<std::string> borderString) : borderString_(std::move(borderString)) {}
  Vellum::View body(const Vellum::View& content) const;

 private:
  Vellum::View label() const, rim() const, backdrop() const;

  std::optional<std::string> borderString_;
  Vellum::State<CGSize> textSize_{};  // with its padding
  Vellum::ScaledMetric textFontSize_{10};
  Vellum::Environment<CellSizeKey> cellSize_{};
  Vellum::Environment<Vellum::LayoutDirectionKey> layoutDirection_{};
};

}
