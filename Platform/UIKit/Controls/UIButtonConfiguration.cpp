/*
 * Builds the ready-made button configurations: plain is a default-constructed one, and gray
 * differs from it only in its background colour.
 */
#include "Platform/UIKit/Controls/UIButtonConfiguration.h"

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

UIButtonConfiguration UIButtonConfiguration::plain() { return {}; }
UIButtonConfiguration UIButtonConfiguration::gray() {
  UIButtonConfiguration configuration;
  configuration.background.backgroundColor = UIColor::secondarySystemFill();
  return configuration;
}

}
