/*
 * Keeps living nodes in step with short-lived elements, then sizes, places and draws them.
 * update() evaluates a node where needed and reconcile() matches its new contents with the old
 * children, which carry their state on. Changes in between only leave marks: dirty_ on the node
 * and dirtyBelow_ on the way up, which visitDirty() follows down again. Sizes and item lists are
 * remembered until forgetSizes() drops them, and a node counts as placed only for the tree's
 * present placement number.
 */
#include "Platform/Vellum/Core/Node.h"

#include <algorithm>
#include <string>
#include <unordered_map>

#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::Vellum {

Node::Node() = default;
Node::~Node() = default;

void Node::update(ElementRef element, EnvironmentValues environment) {
  bool sameElement = element == element_;
  if (sameElement && !dirty_ && environment.identical(environment_)) return visitDirty();
  auto old = std::exchange(environment_, std::move(environment));
  element_ = std::move(element);
  // A new environment that the node hasn't read skips evaluate(), yet the steps below still run,
  // because the children must receive it.
  if (!sameElement || dirty_ || readsChanged(old)) {
    dirty_ = false;
    evaluating_ = true;
    UITraitCollection::performAsCurrent(environment_.traits(), [&] { evaluate(); });
    evaluating_ = false;
  }
  dirtyBelow_ = false;
  forgetSizes();
  reconcile();
}

void Node::invalidate() {
  if (evaluating_ || !tree_) return;  // what a body itself sets off doesn't repeat it
  dirty_ = true;
  // Stops at the first ancestor already marked, since the way above it was marked along with it.
  for (auto* node = parent_; node && !node->dirtyBelow_; node = node->parent_) node->dirtyBelow_ = true;
  tree_->nodeChanged();
}

void Node::visitDirty() {
  // Both arguments are taken by value, so update() can exchange the members while it uses them.
  if (dirty_) return update(element_, environment_);
  if (!std::exchange(dirtyBelow_, false)) return;
  for (auto& child : children_)
    if (child) child->visitDirty();
}

// dirtyBelow_ may be out of date once the dirty nodes have been updated on another path. The
// children are asked again and the mark corrected, so that a stale one doesn't cause another
// round.
bool Node::isWaiting() {
  if (dirty_) return true;
  if (dirtyBelow_)
    dirtyBelow_ =
        std::any_of(children_.begin(), children_.end(), [](auto& child) { return child && child->isWaiting(); });
  return dirtyBelow_;
}

void Node::forgetSizes() {
  tree_->layoutChanged();
  for (auto* node = this; node; node = node->parent_) {
    // A node that keeps no sizes hasn't been asked since the last change, so nobody above depends on it.
    if (node != this && node->sizes_.empty() && !node->knowsItems_) break;
    node->sizes_.clear();
    node->knowsItems_ = false;
    // This node's own sizes are gone by now, but those kept above a node that takes its offer stay
    // in use.
    if (node->takesOffer()) break;
  }
}

// A new element first tries the old child in its own place, then the one with its id. If b and c
// remain of a, b, c and b can't continue a, the lookup finds b in place 1 and its node moves to
// place 0. A child that was moved out leaves an empty place, so none is used twice.
void Node::reconcile() {
  auto environment = childEnvironment();
  auto old = std::exchange(children_, {});
  children_.resize(contents_.size());
  std::unordered_map<std::string, std::size_t> places;  // of the old children by id, made when the order differs
  auto placeOf = [&](const std::string& id) {
    if (places.empty())
      for (std::size_t i = 0; i < old.size(); ++i)
        if (auto* key = old[i] ? old[i]->element_->id() : nullptr) places.emplace(*key, i);
    auto found = places.find(id);
    return found == places.end() ? old.size() : found->second;
  };
  for (std::size_t i = 0; i < contents_.size(); ++i) {
    auto& element = contents_[i].element();
    if (!element) continue;
    auto continues = [&](std::size_t place) {
      return place < old.size() && old[place] && element->continues(*old[place]->element_);
    };
    auto place = i;
    if (!continues(place)) place = element->id() ? placeOf(*element->id()) : old.size();
    auto& child = children_[i];
    if (continues(place)) {
      child = std::move(old[place]);
    } else {
      child = element->makeNode();
      // Both must be set before update(), which reports to the tree and walks up the parents when
      // it forgets sizes.
      child->tree_ = tree_;
      child->parent_ = this;
    }
    child->update(element, environment);
  }
  // What wasn't moved out has no successor.
  for (auto& gone : old)
    if (gone) gone->depart();
}

void Node::depart() {
  parent_ = nullptr;
  // The tree takes a strong reference here, so the subtree lives until its disappear() calls have
  // run. This has to come before tree_ is cleared.
  tree_->nodeDeparted(strong(this));
  visit([](Node& node) { node.tree_ = nullptr; });
}

// Lists what a layout sees. A plain child, a flow child with two items and an empty child give
// three items, as flow children are replaced by their own and empty ones are dropped.
const std::vector<Node*>& Node::items() {
  if (knowsItems_) return items_;
  knowsItems_ = true;
  items_.clear();
  for (auto& child : children_) {
    if (!child) continue;
    if (child->isFlow()) {
      auto& inner = child->items();
      items_.insert(items_.end(), inner.begin(), inner.end());
    } else if (!child->isEmpty()) {
      items_.push_back(child.get());
    }
  }
  return items_;
}

Node* Node::only() {
  auto& all = items();
  return all.size() == 1 ? all.front() : nullptr;
}

// Each answer is kept with its proposal, so layouts can ask repeatedly without the whole subtree
// being measured again.
CGSize Node::sizeThatFits(ProposedViewSize proposal) {
  for (auto& [asked, answer] : sizes_)
    if (asked == proposal) return answer;
  auto size = measure(proposal);
  sizes_.emplace_back(proposal, size);
  return size;
}

void Node::place(CGRect frame, ProposedViewSize proposal) {
  frame_ = frame;
  placement_ = tree_->placement();
  placed(proposal);
}

// No node needs to be reset when a layout leaves it out: one placed in layout 4 and skipped in
// layout 5 still holds 4 and no longer matches.
bool Node::isPlaced() const { return tree_ && placement_ == tree_->placement(); }

bool Node::isEmpty() { return items().empty(); }

// A wrapper answers for its item only if it has exactly one; with none or several the neutral
// value stands. The same goes for the next three methods.
double Node::priority() {
  auto* item = only();
  return item ? item->priority() : 0;
}

double Node::zIndex() {
  auto* item = only();
  return item ? item->zIndex() : 0;
}

ViewSpacing Node::spacing() {
  auto* item = only();
  return item ? item->spacing() : ViewSpacing{};
}

const std::any* Node::layoutValue(const std::type_info& key) {
  auto* item = only();
  return item ? item->layoutValue(key) : nullptr;
}

std::optional<Axis> Node::stackOrientation() const { return parent_ ? parent_->stackOrientation() : std::nullopt; }

const std::any* Node::preference(const std::type_info&) const { return nullptr; }
bool Node::hasCallbacks() const { return false; }
void Node::roundEnded() {}
void Node::disappear() {}
void Node::evaluate() {}
bool Node::readsChanged(const EnvironmentValues&) const { return false; }
EnvironmentValues Node::childEnvironment() { return environment_; }
bool Node::takesOffer() const { return false; }

void Node::setContent(View content) {
  contents_.clear();
  contents_.push_back(std::move(content));
}

CGSize Node::measure(ProposedViewSize proposal) {
  if (auto* item = only()) return item->sizeThatFits(proposal);
  // Several items, or none, behave like a stack without spacing; a single one gets the proposal
  // directly.
  return StackLayout{.spacing = 0}.sizeThatFits(proposal, subviewsOf(*this));
}

void Node::placed(ProposedViewSize proposal) {
  if (auto* item = only()) return item->place(frame_, proposal);
  StackLayout{.spacing = 0}.placeSubviews({{}, frame_.size}, proposal, subviewsOf(*this));
}

void Node::present(Canvas& canvas) { presentContent(canvas); }

void Node::presentContent(Canvas& canvas) {
  auto presentChildren = [this](Canvas& canvas) {
    for (auto& child : children_) {
      // Flow children are drawn without asking isPlaced(), because layouts place their items and
      // not the flow nodes themselves. The test is then made for the items further down.
      if (child && child->isFlow()) {
        child->present(canvas);
      } else if (child && child->isPlaced()) {
        canvas.addLayer(child->zIndex(), [&](Canvas& canvas) { child->present(canvas); });
      }
    }
  };
  isFlow() ? presentChildren(canvas) : canvas.addInLayers(presentChildren);
}

}
