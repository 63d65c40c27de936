/*
 * Ties the fields of a struct to the node it is copied for. While an Installation exists it is the
 * innermost one, and a field that finds its own address inside the covered copy gets its slot,
 * environment and subscriptions from that node. Installations nest and must end in reverse order,
 * as each puts back the one before it.
 */
#include "Platform/Vellum/Core/Installation.h"

#include <algorithm>
#include <functional>

#include "Platform/Foundation/Combine/Published.h"

namespace CorvinaKit::Vellum {

namespace {

Installation* innermost = nullptr;

}

void Slot::changed() const {
  // The slot doesn't keep its node alive; a change after the node is gone does nothing.
  if (auto living = node.lock()) living->invalidate();
}

bool InstalledNode::readsChanged(const EnvironmentValues& previous) const {
  return std::any_of(reads_.begin(), reads_.end(), [&](SameValue same) { return !same(previous, environment_); });
}

Installation::Installation(InstalledNode& node, const void* copy, std::size_t size)
    : node_(node), begin_(static_cast<const std::byte*>(copy)), size_(size), outer_(std::exchange(innermost, this)) {}

Installation::~Installation() { innermost = outer_; }

// Without this test, copying a struct would also bind the fields captured in its closures, and a child's button would
// change the child's state in place of its parent's.
Installation* Installation::covering(const void* field) {
  if (!innermost) return nullptr;
  // Plain < has no specified result for pointers into different objects, while std::less orders
  // them all. With a start of 1000 and a size of 16, 1000 to 1015 are inside and 1016 is not.
  std::less<const std::byte*> before;
  auto* at = static_cast<const std::byte*>(field);
  return !before(at, innermost->begin_) && before(at, innermost->begin_ + innermost->size_) ? innermost : nullptr;
}

void Installation::observe(const Combine::ObservableObjectPublisher& willChange) {
  node_.subscriptions_.push_back(willChange.sink([node = node()] {
    if (auto living = node.lock()) living->invalidate();
  }));
}

const EnvironmentValues& Installation::environment(InstalledNode::SameValue same) {
  node_.reads_.push_back(same);
  return node_.environment();
}

std::shared_ptr<Slot>& Installation::slotAt(const void* field) {
  // The key is the offset in the struct, not the address, so the next copy finds the same slot
  // wherever it lies.
  return node_.slots_[static_cast<const std::byte*>(field) - begin_];
}

Weak<Node> Installation::node() const { return weak<Node>(&node_); }

}
