// The wide buttons at the bottom of a sheet: a filled one for what it proposes, a plain one that declines.
#pragma once

#include "Platform/Vellum/Controls/Button.h"

namespace CorvinaKit::CorvinaStoreUI {

struct UpsellSheetButtonStyle {
  enum class Flavour { primaryAction, dismiss };
  Flavour flavour = Flavour::primaryAction;
  Vellum::View makeBody(const Vellum::ButtonStyleConfiguration& configuration) const;
};

}
