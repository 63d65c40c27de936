// The directions in which a page may be held.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

inline UIInterfaceOrientationMask pageOrientations(const UITraitCollection& traits) {  // only tablets are turned
  const auto isTablet = traits.userInterfaceIdiom == UIUserInterfaceIdiom::pad;
  return isTablet ? UIInterfaceOrientationMask::all : UIInterfaceOrientationMask::portrait;
}

}
