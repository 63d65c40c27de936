#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/NSCollectionLayoutSection.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

class UICollectionViewCompositionalLayout;

namespace CorvinaStoreUI {

class ShelfBackgroundFillView;

// Lies behind a whole shelf. Its element kind says which background it shows, all but the colour of hexColorFaded:
// that one is set before it is displayed.
class ShelfBackgroundView : public UICollectionReusableView {
 public:
  static void registerOn(UICollectionViewCompositionalLayout& layout);  // a kind for each kind of background
  static NSCollectionLayoutDecorationItem layout(const ModernShelf::Background& background);

  const std::optional<ModernShelf::Background>& background() const { return background_; }
  void setBackground(std::optional<ModernShelf::Background> background);
  void applyLayoutAttributes(const UICollectionViewLayoutAttributes& attributes) override;

 private:
  std::optional<ModernShelf::Background> background_{};
  Ref<ShelfBackgroundFillView> backgroundFill_{};  // from the first background on
};

}

}
