#include "Platform/UIKit/Controls/UIButtonConfiguration.h"

#include "Platform/Graphics/UIColor.h"

UIButtonConfiguration UIButtonConfiguration::plain() { return {}; }
UIButtonConfiguration UIButtonConfiguration::gray() {
  UIButtonConfiguration configuration;
  configuration.background.backgroundColor = UIColor::secondarySystemFill();
  return configuration;
}
