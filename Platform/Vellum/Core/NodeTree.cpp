/*
 * Runs a tree in rounds until it comes to rest. Each round evaluates what has changed, places and
 * presents if sizes or the area changed, and then runs the callbacks, which may change views and
 * so ask for another round. Nodes report through nodeChanged(), layoutChanged() and
 * nodeDeparted(); inside the rounds these only leave notes for the loop, outside them a changed
 * node asks the host for a layout.
 */
#include "Platform/Vellum/Core/NodeTree.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/Vellum/Core/Installation.h"

namespace CorvinaKit::Vellum {

namespace {

constexpr int mostRounds = 8;

class RootNode : public Node {
 public:
  // Does the work of Node::update() without its tests, as the root has no element to compare.
  void show(View view, EnvironmentValues environment) {
    setContent(std::move(view));
    environment_ = std::move(environment);
    forgetSizes();
    reconcile();
  }
  bool isEmpty() override { return false; }
};

}

// With a safe area from y 50 to 750 in bounds from 0 to 800, a frame from 50.3 to 150.3 starts
// within the tolerance, so its top moves to 0 and its bottom stays. Taking min and max keeps a
// frame that already lies beyond the bounds from shrinking.
CGRect HostArea::reachingOut(const CGRect& frame) const {
  constexpr CGFloat tolerance = 0.5;
  auto left = frame.minX() <= safe.minX() + tolerance ? std::min(frame.minX(), bounds.minX()) : frame.minX();
  auto top = frame.minY() <= safe.minY() + tolerance ? std::min(frame.minY(), bounds.minY()) : frame.minY();
  auto right = frame.maxX() >= safe.maxX() - tolerance ? std::max(frame.maxX(), bounds.maxX()) : frame.maxX();
  auto bottom = frame.maxY() >= safe.maxY() - tolerance ? std::max(frame.maxY(), bounds.maxY()) : frame.maxY();
  return {left, top, right - left, bottom - top};
}

NodeTree::NodeTree(Block needsLayout) : needsLayout_(std::move(needsLayout)), root_(make<RootNode>()) {
  root_->tree_ = this;
  // Nothing clears this mark on the root, since show() goes past update(). Left set, it would make
  // isWaiting() ask for one round after another.
  root_->dirty_ = false;
}

NodeTree::~NodeTree() {
  // Others may still hold nodes; with tree_ null, their invalidate() does nothing and isPlaced()
  // is false.
  root_->visit([](Node& node) { node.tree_ = nullptr; });
}

void NodeTree::setRootView(View view) {
  view_ = std::move(view);
  viewChanged_ = true;
  nodeChanged();
}

void NodeTree::setTraits(const UITraitCollection& traits) {
  const auto changes = traits.differences(traits_);
  const bool hasNewColors =
      traits.tintColor != traits_.tintColor || traits.value<UIRaisedTrait>() != traits_.value<UIRaisedTrait>();
  if (!changes && !hasNewColors) return;
  traits_ = traits;
  // If only custom traits differ, just their readers are marked. Anything else sends the new
  // traits down from the root in the next evaluate().
  if (changes == UITrait::custom && !hasNewColors) {
    takeCustomTraits();
  } else {
    traitsChanged_ = true;
  }
}

// Nothing looks different by itself: only views that read what has changed are evaluated again.
void NodeTree::takeCustomTraits() {
  std::optional<std::pair<EnvironmentValues, EnvironmentValues>> last;  // most nodes share the traits of the one before
  root_->visit([&](Node& node) {
    const auto before = node.environment_;
    if (last && before.sharesTraits(last->first)) {
      node.environment_.takeTraits(last->second);
    } else {
      node.environment_.setHostTraits(traits_);
    }
    last = {before, node.environment_};
    if (dynamic_cast<InstalledNode*>(&node) && node.readsChanged(before)) node.invalidate();
  });
}

CGSize NodeTree::sizeThatFits(ProposedViewSize proposal) {
  evaluate();
  return root_->sizeThatFits(proposal);
}

void NodeTree::layOut(const HostArea& area, const Present& present) {
  // Refuses calls from inside a round. After giving up, the same area and traits would only repeat
  // the endless change, so it waits for something new.
  if (inRounds_ || (hasGivenUp_ && area == area_ && !traitsChanged_)) return;
  inRounds_ = true;
  std::optional<Animation> animation;  // goes on for what follows from an animated change
  int round = 0;
  do {
    startedWithNewRoot_ = viewChanged_;
    evaluate();
    // Must follow evaluate(), as it asks what is still undone. Changes made later in the round set
    // again_ through nodeChanged().
    again_ = viewChanged_ || root_->isWaiting();
    if (auto transaction = std::exchange(pending_, std::nullopt)) animation = transaction->animation;
    if (std::exchange(layoutChanged_, false) || area != area_) {
      place(area);
      present(*root_, animation);
    }
    // Comes after placing, so that callbacks find out correctly which nodes are placed.
    runCallbacks();
  } while (again_ && ++round < mostRounds);
  inRounds_ = false;
  hasGivenUp_ = again_;
  if (again_)
    Logger("Vellum", "Hosting")
        .error("Views keep changing each other; the layout stopped after %d rounds.", mostRounds);
}

void NodeTree::evaluate() {
  if (std::exchange(evaluating_, true)) return;  // a toolkit view that asks for its size while it is updated
  if (traitsChanged_ || viewChanged_) {
    // Cleared before show(), so a root view set meanwhile raises the flag again and gets a round
    // of its own.
    traitsChanged_ = viewChanged_ = false;
    auto environment = root_->environment();
    environment.setHostTraits(traits_);
    static_cast<RootNode&>(*root_).show(view_, std::move(environment));
  } else {
    root_->visitDirty();
  }
  evaluating_ = false;
}

void NodeTree::place(const HostArea& area) {
  area_ = area;
  placing_ = true;
  // Makes all earlier placements out of date at once, before any node is placed anew.
  ++placement_;
  ProposedViewSize proposal{area.safe.width(), area.safe.height()};
  auto size = root_->sizeThatFits(proposal);
  // Centres the root in the safe area: a width of 100 in one from 0 to 400 starts at 200 - 50 =
  // 150.
  root_->place({{area.safe.midX() - size.width / 2, area.safe.midY() - size.height / 2}, size}, proposal);
  placing_ = false;
}

void NodeTree::runCallbacks() {
  // The list keeps its nodes alive, but an earlier callback may have taken one out of the tree,
  // hence the test.
  for (auto& node : listeners())
    if (node->isAlive()) node->roundEnded();
  // The list is taken out first, so nodes that depart during these calls are kept for a later
  // round.
  for (auto& gone : std::exchange(departed_, {})) gone->visit([](Node& node) { node.disappear(); });
}

std::vector<Ref<Node>> NodeTree::listeners() const {  // a list of its own: callbacks may change the tree
  std::vector<Ref<Node>> listeners;
  root_->visit([&](Node& node) {
    if (node.hasCallbacks()) listeners.push_back(strong(&node));
  });
  return listeners;
}

void NodeTree::setShown(bool shown) {
  if (std::exchange(isShown_, shown) == shown) return;
  hasGivenUp_ = false;
  if (shown) return needsLayout_();
  for (auto& node : listeners()) node->disappear();
}

void NodeTree::nodeChanged() {
  // Changes made while hidden leave no transaction behind, so they don't animate once the tree is
  // shown.
  if (isShown_ && Transaction::isSet()) pending_ = Transaction::current();
  if (inRounds_) {
    again_ = true;
  } else {
    hasGivenUp_ = false;
    needsLayout_();
  }
}

void NodeTree::layoutChanged() {
  // Sizes forgotten during placement come from the placing itself and must not ask for another
  // one.
  if (!placing_) layoutChanged_ = true;
}

void NodeTree::nodeDeparted(Ref<Node> node) { departed_.push_back(std::move(node)); }

}
