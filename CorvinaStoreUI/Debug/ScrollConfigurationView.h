// The form in which a developer tries where a page's bar and header change while they scroll.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ScrollConfigurationView {
  std::string baseKey{};  // of the numbers in the user defaults
  Vellum::View body() const;
};

}
