#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UICollectionView;

namespace CorvinaStoreUI {

class CollectionViewProvider;

// Lies empty behind a collection view, which keeps it at its own size. So it learns of each new size, and tells the
// view provider, who sets the margins of the page.
class CollectionViewBackgroundAdjustHackView : public UIView {
 public:
  void init(Weak<CollectionViewProvider> viewProvider, Weak<UICollectionView> collectionView);
  void layoutSubviews() override;
  void safeAreaInsetsDidChange() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  struct Seen {
    CGSize size{};
    UIUserInterfaceSizeClass horizontalSizeClass = UIUserInterfaceSizeClass::unspecified;
    bool operator==(const Seen&) const = default;
  };
  Weak<CollectionViewProvider> viewProvider_;
  Weak<UICollectionView> collectionView_;
  std::optional<Seen> seen_;
};

}

}
