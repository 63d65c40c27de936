#include "Platform/UIKit/Testing.h"

#include "Platform/Foundation/Testing.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/UIAccessible.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIResponder.h"
#include "Platform/UIKit/UIScreen.h"

void resetUIKit() {
  UIApplication::shared()->reset();
  UIResponder::dropFirstResponder();
  UIScreen::main()->reset();
  UIAccessibility::reset();
  UIPasteboard::general().setString(std::nullopt);
  resetFoundation();
}
