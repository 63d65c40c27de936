/*
 * Lets a toolkit view take part in layout as a node. Its size comes from its intrinsic size, the
 * offer and its priorities, and presenting puts it on the canvas at the node's frame. Overrides
 * from the environment reach the view before it is measured or presented, as its size may depend
 * on them.
 */
#include "Platform/UIKit/UIView.h"
#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Canvas.h"

namespace CorvinaKit::Vellum {

namespace {

// Gives way to the offer only where the view's priority on that side is below 750.
CGFloat length(CGFloat own, std::optional<CGFloat> offered, UILayoutPriority hugging, UILayoutPriority resistance) {
  constexpr UILayoutPriority firm = 750;
  // A negative length means the view has no size of its own on that side.
  if (own < 0) return offered.value_or(0);
  if (!offered) return own;
  // With 60 of its own and 100 offered, hugging 250 gives 100 and hugging 750 keeps 60.
  return (*offered > own ? hugging : resistance) < firm ? *offered : own;
}

}

HostedNode::~HostedNode() = default;

void HostedNode::host(Ref<UIView> view) {
  view_ = std::move(view);
  if (!view_) fatalError("A view can't be represented by nothing.");
}

void HostedNode::passOnEnvironment() {
  if (environment_.identical(passedOn_)) return;
  passedOn_ = environment_;
  auto& overrides = environment_.overrides();
  view_->setTraitOverrides(overrides);
  view_->setTintColor(overrides.tintColor);
}

CGSize HostedNode::measure(ProposedViewSize proposal) {
  passOnEnvironment();
  auto own = view_->intrinsicContentSize();
  auto side = [&](CGFloat intrinsic, std::optional<CGFloat> offered, UIAxis axis) {
    return length(intrinsic, offered, view_->contentHuggingPriority(axis),
                  view_->contentCompressionResistancePriority(axis));
  };
  return {side(own.width, proposal.width, UIAxis::horizontal), side(own.height, proposal.height, UIAxis::vertical)};
}

void HostedNode::present(Canvas& canvas) {
  passOnEnvironment();
  // Compared before the view is added with its new frame, while its bounds still have the old
  // size.
  bool isResized = canvas.animation() && view_->superview() && view_->bounds().size != frame().size;
  canvas.add(view_, frame());
  if (isResized) view_->layoutIfNeeded();  // what is inside moves along
}

void NodeTree::hostedViewChanged(const UIView& view) {
  if (evaluating_) return;  // it is measured afterwards anyway
  root_->visit([&](Node& node) {
    auto* hosted = dynamic_cast<HostedNode*>(&node);
    // A change deep inside a hosted view counts too, since the size of the whole may depend on it.
    if (!hosted || !hosted->hostedView()->contains(view)) return;
    hosted->forgetSizes();
    layoutChanged_ = true;
    nodeChanged();
  });
}

}
