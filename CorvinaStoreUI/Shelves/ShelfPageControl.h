// Lies over a shelf that scrolls sideways: lockups fade out under the page margins, where the paging buttons appear
// while the pointer is over the shelf. What it covers between the margins stays free for touches.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

class UIHoverGestureRecognizer;

namespace CorvinaStoreUI {

class GradientView;
class PageButtonsControl;
class ShelfBackgroundFillView;

class ShelfPageControl : public UICollectionReusableView, public HoverableView {
 public:
  static constexpr const char* elementKind = "PlayControls";
  using UICollectionReusableView::init;
  void init(CGRect frame) override;
  const Ref<PageButtonsControl>& pageControls() const { return pageControls_; }
  const std::optional<ModernShelf::Background>& shelfBackground() const { return shelfBackground_; }
  void setShelfBackground(std::optional<ModernShelf::Background> background);  // none: the system's
  UIEdgeInsets verticalButtonInsets() const { return verticalButtonInsets_; }
  void setVerticalButtonInsets(UIEdgeInsets insets);  // top and bottom, so that the buttons stand beside the artwork
  void setHovering(bool isHovering) override;  // shows the buttons
  Ref<UIHoverGestureRecognizer> hoverGestureRecognizer() override { return hoverRecognizer_; }

  bool pointInside(CGPoint point, UIEvent* event) const override;
  void layoutMarginsDidChange() override;
  void layoutSubviews() override;
  void didMoveToSuperview() override;
  void prepareForReuse() override;

 private:
  void updateButtonInsets();
  std::optional<CGRect> keepToShelf(CGRect& band) const;  // gives the shelf's background, if it has one

  Ref<PageButtonsControl> pageControls_{};
  Ref<ShelfBackgroundFillView> leftBackground_{}, rightBackground_{};
  Ref<GradientView> leftBackgroundMask_{}, rightBackgroundMask_{};
  std::optional<ModernShelf::Background> shelfBackground_{};
  UIEdgeInsets verticalButtonInsets_{};
  Ref<UIHoverGestureRecognizer> hoverRecognizer_{};
};

}

}
