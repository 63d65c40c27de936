#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"

#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

using Style = ArtworkContainer::Style;

Ref<UIView> HoverableLegacyCellWithArtworkContainer::hoverTargetView() {
  const auto container = artworkContainer();
  return container->style() == Style::immediatePlayLarge ? container : hoverView();
}

void HoverableLegacyCellWithArtworkContainer::didApplyHover(bool isHovering, bool animated,
                                                            UIHoverGestureRecognizer& recognizer) {
  const auto container = artworkContainer();
  const auto target = hoverTargetView();
  const bool isOnTarget = isHovering && target->bounds().contains(recognizer.location(target.get()));
  container->updateHover(isHovering, animated);
  if (container->style() == Style::showcase || container->playAction() || container->contextAction())
    container->artworkView()->setArtworkHoverStyle(isOnTarget ? container->artworkHoverStyle()
                                                              : container->defaultStyle());
}

}
