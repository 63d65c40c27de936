// A cell whose artwork shows that the pointer is over it.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class ArtworkContainer;

class HoverableLegacyCellWithArtworkContainer : public virtual HoverableView {
 public:
  virtual Ref<ArtworkContainer> artworkContainer() const = 0;
  // Over which the artwork changes its look: all of the view, unless the play button covers the artwork.
  virtual Ref<UIView> hoverTargetView();
  void didApplyHover(bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer) override;
};

}
