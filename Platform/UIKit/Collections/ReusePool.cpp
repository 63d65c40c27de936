/*
 * Keeps one entry for each pair of element kind and reuse identifier: a maker and the views
 * waiting for reuse. A view taken out gets its identifier here, and its layout attributes supply
 * the kind, which is how put finds the entry again.
 */
#include "Platform/UIKit/Collections/ReusePool.h"

#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

// Adding a name again replaces its entry, along with the views waiting there.
void ReusePool::add(const Name& name, Maker maker) { entries_[name] = {std::move(maker)}; }
bool ReusePool::contains(const Name& name) const { return entries_.contains(name); }

// A waiting view is returned as it is; the frame goes to the maker alone.
std::pair<Ref<UICollectionReusableView>, bool> ReusePool::take(const Name& name, CGRect frame) {
  auto found = entries_.find(name);
  if (found == entries_.end()) fatalError("Nothing is registered for " + name.reuseIdentifier);
  auto& [maker, waiting] = found->second;
  if (!waiting.empty()) {
    auto view = std::move(waiting.back());
    waiting.pop_back();
    return {std::move(view), true};
  }
  auto view = maker(frame);
  view->setReuseIdentifier(name.reuseIdentifier);
  return {std::move(view), false};
}

bool ReusePool::hasFree(const Name& name) const {
  const auto found = entries_.find(name);
  return found != entries_.end() && !found->second.waiting.empty();
}

ReusePool::Name ReusePool::nameOf(const UICollectionReusableView& view) {
  return {view.layoutAttributes().representedElementKind.value_or(""), view.reuseIdentifier()};
}
// A view whose name has no entry is not kept.
void ReusePool::put(const Ref<UICollectionReusableView>& view) {
  auto found = entries_.find(nameOf(*view));
  if (found != entries_.end()) found->second.waiting.push_back(view);
}

}
