#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Headers that look alike share an element kind, under which they are reused. Known from the first layout with such a
// header on.
struct ShelfHeaderKind {
  using Registration = UICollectionView::SupplementaryRegistration<ModernTitleHeaderView>;
  std::string elementKind;
  Registration registration;

  static const ShelfHeaderKind& of(bool forceHideButton, ModernTitleHeaderView::SeparatorOptions separator,
                                   const ModernTitleHeaderView::Style& style);
  static const ShelfHeaderKind* find(const std::string& elementKind);
};

}
