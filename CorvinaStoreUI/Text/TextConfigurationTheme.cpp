/*
 * Builds the default theme on the first call and hands out the same object from then on. It is
 * allocated and never freed, so references to it stay valid even while the program shuts down.
 */
#include "CorvinaStoreUI/Text/TextConfigurationTheme.h"

#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

const TextConfigurationTheme& TextConfigurationTheme::defaultTheme() {
  static const auto& theme = *new TextConfigurationTheme{.fillColor = Theme::offerButtonBackgroundColor(),
                                                         .strokeColor = Theme::offerButtonBackgroundColor(),
                                                         .highlightColor = UIColor::white(),
                                                         .textColor = Theme::offerButtonTintColor(),
                                                         .textHighlightColor = Theme::offerButtonTintColor()};
  return theme;
}

}
