/*
 * Bundles small steps for views: constraints, placing by baseline, shadows and text attributes.
 * The constraint helpers first stop the view's autoresizing mask from making constraints, because
 * these would compete with the new ones, and then activate theirs at once.
 */
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

void addConstraintsFillingSuperview(UIView& view) {
  const auto superview = view.superview();
  // Leaves before the mask is touched, so a view without a superview can still be laid out by its
  // frame.
  if (!superview) return;
  view.setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(fullSizeSubviewConstraints(*superview, strong(&view)));
}

void addConstraintsFillingSuperview(UIView& view, const NSDirectionalEdgeInsets& insets) {
  const auto superview = view.superview();
  if (!superview) return;
  view.setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(layoutMarginsSubviewConstraints(*superview, strong(&view), insets, UIRectEdge::none));
}

// Each call adds constraints and removes none, so a second call with another size would contradict
// the first.
void addSizeConstraints(UIView& view, CGSize size) {
  view.setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(sizeConstraints(view, size));
}

void disableTranslatesAutoresizingMaskIntoConstraints(std::initializer_list<Ref<UIView>> on) {
  for (const auto& view : on)
    if (view) view->setTranslatesAutoresizingMaskIntoConstraints(false);
}

void placeByBaseline(UIView& view, CGPoint baselineStart, CGSize size) {
  // The size has to be set before the baseline is asked for. Then a baseline wanted at 100 that
  // lies 30 below the top puts the top at 70.
  view.setFrame({view.frame().origin, size});
  view.setFrame({{baselineStart.x, baselineStart.y - view.firstBaselineFromTop()}, size});
}

void applyShadow(UIView& view, Ref<UIColor> color, CGFloat radius, CGSize offset) {
  const auto layer = view.layer();
  layer->setShadowColor(std::move(color));
  layer->setShadowRadius(radius);
  layer->setShadowOffset(offset);
  // A layer's shadow opacity is 0 by default, so nothing would show without this. At 1, the
  // colour's own alpha decides how strong the shadow is.
  layer->setShadowOpacity(1);
}

bool hasDifferentTextSize(const UITraitCollection& traits, const std::optional<UITraitCollection>& comparedTo) {
  // Nothing to compare with counts as no difference.
  return comparedTo && comparedTo->preferredContentSizeCategory != traits.preferredContentSizeCategory;
}

const NSParagraphStyle& wordWrappingParagraphStyle() {
  // Made once and never destroyed, so the returned reference stays valid.
  static const auto& style = *new NSParagraphStyle{.lineBreakMode = NSLineBreakMode::byWordWrapping};
  return style;
}

}
