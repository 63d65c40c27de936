/*
 * Runs a layout object as a node of the tree. The node passes the object its subviews and a cache
 * for measuring, and the same cache again for placing. The layout works in its own coordinates,
 * with the leading top corner at zero; LayoutSubview::place() turns them into frames by mirroring
 * where needed and adding the container's origin.
 */
#include "Platform/Vellum/Layout/Layout.h"

namespace CorvinaKit::Vellum {

namespace {

class LayoutNode : public NodeOf<LayoutElement> {
 public:
  bool isEmpty() override {
    // A layout that wraps its first child is empty when that child is missing or has nothing to
    // show.
    if (!self().wrapsFirst) return false;
    auto& first = children_.front();
    return !first || (first->element()->isFlow() ? first->items().empty() : first->isEmpty());
  }
  double priority() override { return 0; }  // priorities inside this layout don't count outside
  double zIndex() override { return 0; }
  const std::any* layoutValue(const std::type_info&) override { return nullptr; }
  ViewSpacing spacing() override {
    auto own = self().spacing(subviewsOf(*this));
    return own ? *own : Node::spacing();
  }
  std::optional<Axis> stackOrientation() const override {
    auto own = self().stackOrientation();
    return own ? own : Node::stackOrientation();
  }

 protected:
  void evaluate() override {
    contents_ = self().contents;
    // The cache survives a change of contents, so a layout has to refresh what it stores there
    // when it measures.
    if (!cache_.has_value()) cache_ = self().makeCache();
  }
  CGSize measure(ProposedViewSize proposal) override {
    return self().sizeThatFits(proposal, subviewsOf(*this), cache_);
  }
  void placed(ProposedViewSize proposal) override {
    if (cache_.has_value()) measure(proposal);  // the cache must speak of this proposal, not of the last trial
    self().placeSubviews({{}, frame().size}, proposal, subviewsOf(*this), cache_);
  }

 private:
  std::any cache_;
};

}

void LayoutSubview::place(CGPoint at, ProposedViewSize proposal, Alignment anchor) const {
  auto size = node_->sizeThatFits(proposal);
  auto& frame = container_->frame();
  // In a container 300 wide, a view 40 wide centred at 100 gets its corner at 80, or mirrored at
  // 300 - 80 - 40 = 180.
  CGPoint corner{at.x - anchor.x() * size.width, at.y - anchor.y() * size.height};
  if (container_->environment().isRightToLeft()) corner.x = frame.width() - corner.x - size.width;
  node_->place({{frame.minX() + corner.x, frame.minY() + corner.y}, size}, proposal);
}

LayoutSubviews subviewsOf(Node& container) {
  LayoutSubviews subviews;
  auto& items = container.items();
  subviews.reserve(items.size());
  for (auto* item : items) subviews.emplace_back(*item, container);
  return subviews;
}

Ref<Node> LayoutElement::makeNode() const { return make<LayoutNode>(); }

}
