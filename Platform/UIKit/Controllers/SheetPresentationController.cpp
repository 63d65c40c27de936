/*
 * Works out where a sheet stands and which traits its contents get. In a container of regular
 * width the sheet floats in the middle; otherwise it is a card that reaches down to the bottom
 * edge. The base class asks for the look and the frame when the presentation begins and again when
 * the container lays out, so both follow a window that changes its size. What a form's content
 * needs is measured once, at the beginning.
 */
#include "Platform/UIKit/Controllers/SheetPresentationController.h"

#include <algorithm>

#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/UIKit/Controllers/Presentation.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat pageWidth = 720, pageMargin = 44;
constexpr CGSize defaultFormSize{540, 620};
constexpr CGFloat formMargin = 20, topMargin = 10;
}

bool SheetPresentationController::isForm() const {
  return presentedViewController()->modalPresentationStyle() == UIModalPresentationStyle::formSheet;
}
// Asks the base class for the traits, because the override below calls every form compact and no
// form would float.
bool SheetPresentationController::isWide() const {
  return UIPresentationController::traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::regular;
}
UITraitCollection SheetPresentationController::traitCollection() const {
  auto traits = UIPresentationController::traitCollection();
  if (isForm()) traits.horizontalSizeClass = UIUserInterfaceSizeClass::compact;
  traits.setValue<UIRaisedTrait>(true);
  return traits;
}
SheetPresentationController::Look SheetPresentationController::look() const {
  return {.dimming = 0.3,
          .cornerRadius = 10,
          .corners = isWide() ? UIRectCorner::allCorners : UIRectCorner::topLeft | UIRectCorner::topRight,
          .closesOnTapBeside = true};
}

void SheetPresentationController::presentationTransitionWillBegin() {
  if (isForm()) {
    // Must come before the base call, which already asks for the frame. An empty size is ignored,
    // so the default remains.
    auto size = pageShownBy(presentedViewController())->view()->systemLayoutSizeFitting({});
    if (size.width > 0 && size.height > 0) sizeOfContent_ = size;
  }
  StandardPresentationController::presentationTransitionWillBegin();
}

// Width and height are chosen apart: a preferred size of 0 by 200 changes the height alone.
CGSize SheetPresentationController::formSize() const {
  auto preferred = presentedViewController()->preferredContentSize();
  auto size = sizeOfContent_.value_or(defaultFormSize);
  if (preferred.width > 0) size.width = preferred.width;
  if (preferred.height > 0) size.height = preferred.height;
  return size;
}

CGRect SheetPresentationController::frameOfPresentedViewInContainerView() {
  auto container = containerView();
  auto [width, height] = container->bounds().size;
  if (!isWide()) {
    auto top = container->safeAreaInsets().top + topMargin;
    return {0, top, width, std::max<CGFloat>(height - top, 0)};
  }
  auto size = isForm() ? formSize() : CGSize{pageWidth, height - 2 * pageMargin};
  // The inner max keeps the upper bound from falling below zero, which clamp requires. A form that
  // wants 300 by 2000 in a window of 1000 by 800 gets 300 by 760.
  size.width = std::clamp<CGFloat>(size.width, 0, std::max<CGFloat>(width - (isForm() ? 2 * formMargin : 0), 0));
  size.height = std::clamp<CGFloat>(size.height, 0, std::max<CGFloat>(height - 2 * formMargin, 0));
  return {roundToViewScale((width - size.width) / 2, *container),
          roundToViewScale((height - size.height) / 2, *container), size.width, size.height};
}

}
