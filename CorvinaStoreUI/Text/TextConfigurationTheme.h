// The colours of an offer button that shows a text.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIColor;

namespace CorvinaStoreUI {

struct TextConfigurationTheme {
  Ref<UIColor> fillColor{}, strokeColor{}, highlightColor{}, textColor{}, textHighlightColor{};
  static const TextConfigurationTheme& defaultTheme();
  bool operator==(const TextConfigurationTheme&) const = default;
};

}

}
