/*
 * Carries the background of a shelf through the collection layout to the view that paints it.
 * layout() turns the kind into an element kind, and applyLayoutAttributes finds that string in the
 * same list to get the kind back. registerOn has to run on a layout before it uses such items. The
 * painting itself is left to the fill view.
 */
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundFillView.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

using Background = ModernShelf::Background;

namespace {

// The position in the list is the value of the kind, in both directions, so allCases must give the
// kinds in order of value, from 0 and without gaps.
const std::vector<std::string>& elementKinds() {  // by Background::Kind
  static const auto& kinds = *new auto([] {
    std::vector<std::string> kinds;
    for (const auto kind : allCases<Background::Kind>())
      kinds.push_back(typeName<ShelfBackgroundView>() + caseName(kind));
    return kinds;
  }());
  return kinds;
}

}

void ShelfBackgroundView::registerOn(UICollectionViewCompositionalLayout& layout) {
  for (const auto& kind : elementKinds()) layout.registerDecorationView<ShelfBackgroundView>(kind);
}

NSCollectionLayoutDecorationItem ShelfBackgroundView::layout(const Background& background) {
  return NSCollectionLayoutDecorationItem::background(elementKinds()[std::size_t(background.kind)]);
}

void ShelfBackgroundView::setBackground(std::optional<Background> background) {
  background_ = std::move(background);
  // Made once and then kept, so a reused view only changes its fill.
  if (!backgroundFill_) addFillingSubview(*this, backgroundFill_ = make<ShelfBackgroundFillView>());
  backgroundFill_->setBackground(background_);
}

void ShelfBackgroundView::applyLayoutAttributes(const UICollectionViewLayoutAttributes& attributes) {
  UICollectionReusableView::applyLayoutAttributes(attributes);
  // Cells stay at 0 unless moved, so this keeps the background beneath them.
  layer()->setZPosition(-1);
  const auto found = std::ranges::find(elementKinds(), attributes.representedElementKind);
  // An element kind from elsewhere leaves the background as it was.
  if (found == elementKinds().end()) return;
  const auto kind = Background::Kind(found - elementKinds().begin());
  // The element kind carries no colour, so setting hexColorFaded from it would wipe out the one
  // set from outside.
  if (kind != Background::Kind::hexColorFaded) setBackground(Background{kind});
}

void ShelfBackgroundFillView::setBackground(const std::optional<Background>& background) {
  if (background == background_) return;
  background_ = background;
  // Removed on every change, so that going from a gradient to a plain colour leaves nothing on
  // top.
  if (gradientView_) std::exchange(gradientView_, nullptr)->removeFromSuperview();
  setBackgroundColor(background ? background->color() : nullptr);
  if (background && background->kind == Background::Kind::featuredGradient) {
    const auto color = UIColor::secondarySystemBackground();
    addFillingSubview(*this, gradientView_ = make<GradientView>());
    // Starts from the same colour at alpha 0, so that the fade keeps its hue.
    gradientView_->setGradient(Gradient{.colors = {color->withAlphaComponent(0), color}});
  }
}

}
