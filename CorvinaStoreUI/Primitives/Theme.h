// The colours of the system's own interface.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

// Enough for the return types below; whoever calls methods on a returned colour includes
// UIColor.h.
class UIColor;

namespace CorvinaStoreUI {

// Has only static functions and no state, so no instance is needed.
struct Theme {
  // For the host, too.
  static Ref<UIColor> corvinaPurpleColor(), corvinaLightPurpleColor(), appTintColor(), sidebarIconTintColor();
  static Ref<UIColor> backgroundColor(), contentBackgroundColor(), splitDividerColor();

  // Both are clear in the first of their two variants.
  static Ref<UIColor> cardRimLightBorderColor(), cardRimDarkBorderColor();
  static Ref<UIColor> secondaryBackgroundColor(), alternateBackgroundColor(), lockupBackgroundColor(),
      pillBackgroundColor(), blurIconButtonBackgroundColor();
  static Ref<UIColor> primaryTextColor(), secondaryTextColor(), blendedSecondaryTextColor(), subtitleColor(),
      faintTextColor();
  // The title shares the primary text colour, caption and summary the secondary one.
  static Ref<UIColor> episodeTitleColor(), episodeCaptionColor(), episodeSummaryColor();
  static Ref<UIColor> tintedPlatterColor();  // faintly in the tint, behind what has the tint
  static Ref<UIColor> accessoryTintColor(), pageButtonTintColor(), progressTrackColor();
  // Fixed values that don't follow the app's tint.
  static Ref<UIColor> offerButtonBackgroundColor(), offerButtonTintColor();
};

}

}
