/*
 * Answers questions about device, windows and scroll position, and builds the constraints that tie
 * a subview to its container. Some helpers only return constraints, which the caller activates
 * once both views share a hierarchy; constrainFullSizeSubview() does the adding and activating
 * itself. addFillingSubview() goes without explicit constraints and relies on autoresizing.
 */
#include "AppFamily/CorvinaUI/Layout.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaUI {

bool isMac() { return Platform::current().isMac; }

bool isMac(const UITraitCollection& traits) { return traits.userInterfaceIdiom == UIUserInterfaceIdiom::mac; }

bool isCompact(const UITraitCollection& traits) {
  return traits.horizontalSizeClass == UIUserInterfaceSizeClass::compact;
}

bool isLow(const UITraitCollection& traits) { return traits.verticalSizeClass == UIUserInterfaceSizeClass::compact; }

// Changes the constraint it is given and hands the same one back, so a call can stand inside a
// list of constraints.
Ref<NSLayoutConstraint> withPriority(Ref<NSLayoutConstraint> constraint, UILayoutPriority priority) {
  constraint->setPriority(priority);
  return constraint;
}

// Positive insets move each side inwards, hence the minus signs at bottom and right: in a view 300
// wide, left 2 and right 4 leave 294.
static std::vector<Ref<NSLayoutConstraint>> edgeConstraints(UIView& subview, UILayoutItem& item, UIEdgeInsets insets) {
  return {subview.topAnchor().constraintEqualTo(item.topAnchor(), insets.top),
          subview.leftAnchor().constraintEqualTo(item.leftAnchor(), insets.left),
          subview.bottomAnchor().constraintEqualTo(item.bottomAnchor(), -insets.bottom),
          subview.rightAnchor().constraintEqualTo(item.rightAnchor(), -insets.right)};
}

void constrainFullSizeSubview(UIView& view, Ref<UIView> subview, bool useLayoutMargins, UIEdgeInsets insets) {
  // Adding comes first, since the constraints need a common ancestor when they are activated. A
  // subview already in place is not added again, which keeps its position among its siblings.
  if (subview->superview().get() != &view) view.addSubview(subview);
  // Otherwise the autoresizing mask would be turned into constraints that compete with these.
  subview->setTranslatesAutoresizingMaskIntoConstraints(false);
  NSLayoutConstraint::activate(useLayoutMargins ? edgeConstraints(*subview, *view.layoutMarginsGuide(), insets)
                                                : edgeConstraints(*subview, view, insets));
}

std::vector<Ref<NSLayoutConstraint>> sizeConstraints(UIView& view, CGSize size) {
  return {view.widthAnchor().constraintEqualToConstant(size.width),
          view.heightAnchor().constraintEqualToConstant(size.height)};
}

// Leaves the hierarchy, the autoresizing flag and activation to the caller.
std::vector<Ref<NSLayoutConstraint>> fullSizeSubviewConstraints(UIView& view, Ref<UIView> subview,
                                                                UIEdgeInsets insets) {
  return edgeConstraints(*subview, view, insets);
}

std::vector<Ref<NSLayoutConstraint>> layoutMarginsSubviewConstraints(UIView& view, Ref<UIView> subview,
                                                                     NSDirectionalEdgeInsets insets,
                                                                     std::uint32_t edges) {
  const auto margins = view.layoutMarginsGuide();
  // A set bit in edges ties that side to the layout margins, a clear one to the view's own edge.
  // The left and right bits stand for leading and trailing.
  const auto item = [&](std::uint32_t edge) -> UILayoutItem& {
    if (edges & edge) return *margins;
    return view;
  };
  return {subview->topAnchor().constraintEqualTo(item(UIRectEdge::top).topAnchor(), insets.top),
          subview->leadingAnchor().constraintEqualTo(item(UIRectEdge::left).leadingAnchor(), insets.leading),
          subview->bottomAnchor().constraintEqualTo(item(UIRectEdge::bottom).bottomAnchor(), -insets.bottom),
          subview->trailingAnchor().constraintEqualTo(item(UIRectEdge::right).trailingAnchor(), -insets.trailing)};
}

void addArrangedSubviews(UIStackView& stack, std::vector<Ref<UIView>> views) {
  for (const auto& view : views) stack.addArrangedSubview(view);
}

void addConstrainedSubviews(UIView& view, std::vector<Ref<UIView>> subviews) {
  for (const auto& subview : subviews) subview->setTranslatesAutoresizingMaskIntoConstraints(false);
  addSubviews(view, std::move(subviews));
}

void addSubviews(UIView& view, std::vector<Ref<UIView>> subviews) {
  for (const auto& subview : subviews) view.addSubview(subview);
}

void addFillingSubview(UIView& view, Ref<UIView> subview) {
  subview->setTranslatesAutoresizingMaskIntoConstraints(true);
  // The mask only carries later size changes of the container over, so the frame has to match the
  // bounds to begin with.
  subview->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  subview->setFrame(view.bounds());
  view.addSubview(subview);
}

Ref<UIViewController> appRootViewController() {
  const auto window = UIApplication::shared()->delegateWindow();
  return window ? window->rootViewController() : nullptr;
}

Ref<UIViewController> topViewController() {
  Ref<UIViewController> top;
  // Without a key window the result is null. Otherwise the walk starts at its root and follows
  // presented controllers to the last one.
  for (const auto& window : UIApplication::shared()->windows())
    if (window->isKeyWindow()) top = window->rootViewController();
  while (top && top->presentedViewController()) top = top->presentedViewController();
  return top;
}

// At rest the offset is minus the top inset, so -44 for an inset of 44. Being pulled down further
// counts as well, and epsilon absorbs rounding.
bool isScrolledToTop(const UIScrollView& view) {
  return view.contentOffset().y <= -view.adjustedContentInset().top + epsilon;
}

}
