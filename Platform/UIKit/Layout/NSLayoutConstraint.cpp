/*
 * Holds one relation between two operands and puts it into force. Activating looks for the keeper,
 * the nearest view that contains all the views named, enters the constraint there and with those
 * views, and hands it to the engine that solves for the keeper. keeper_ doubles as the state: a
 * constraint is active while it has one. Deactivating undoes the same entries, so whatever
 * activate adds has to be taken back in deactivate and forgetViews.
 */
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/Format.h"
#include "Platform/UIKit/Layout/LayoutEngine.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void NSLayoutConstraint::init(NSLayoutOperand first, NSLayoutRelation relation, NSLayoutOperand second,
                              CGFloat multiplier, CGFloat constant) {
  first_ = std::move(first);
  second_ = std::move(second);
  relation_ = relation;
  multiplier_ = multiplier;
  constant_ = constant;
}

// Goes in the order of the list, which also decides the activation numbers.
void NSLayoutConstraint::activate(const std::vector<Ref<NSLayoutConstraint>>& constraints) {
  for (const auto& constraint : constraints) constraint->setActive(true);
}
void NSLayoutConstraint::deactivate(const std::vector<Ref<NSLayoutConstraint>>& constraints) {
  for (const auto& constraint : constraints) constraint->setActive(false);
}

// Asking for the state it already has does nothing, so the entries aren't made twice.
void NSLayoutConstraint::setActive(bool isActive) {
  auto keeper = this->keeper();
  if (isActive == bool(keeper)) return;
  if (keeper) {
    deactivate(*keeper);
  } else {
    activate();
  }
}

void NSLayoutConstraint::setConstant(CGFloat constant) {
  if (std::exchange(constant_, constant) == constant) return;
  // Without a keeper the number is only stored.
  if (auto keeper = this->keeper()) LayoutEngine::solving(*keeper).update(*this);
}

void NSLayoutConstraint::setStrength(double strength) {
  if (std::exchange(strength_, strength) == strength) return;
  if (auto keeper = this->keeper()) LayoutEngine::solving(*keeper).update(*this);
}

// Null if no view was set and the first item is gone or has no hosting view.
Ref<UIView> NSLayoutConstraint::directingView() const {
  if (auto view = directingView_.lock()) return view;
  auto item = first_.item.lock();
  return item ? item->hostingView() : nullptr;
}

std::vector<Ref<UILayoutItem>> NSLayoutConstraint::items() const {
  std::vector<Ref<UILayoutItem>> items;
  // Empty operands and items that have ended both lock to null and are left out.
  for (const auto& item : {first_.item, first_.endItem, second_.item, second_.endItem}) {
    if (auto living = item.lock()) items.push_back(std::move(living));
  }
  return items;
}

void NSLayoutConstraint::activate() {
  std::vector<Ref<UIView>> views;
  for (const auto& item : items()) {
    auto view = item->hostingView();
    if (!view) fatalError("A constraint names a layout guide that no view has");
    views.push_back(std::move(view));
  }
  // With no living item it stays inactive, without an error.
  if (views.empty()) return;
  // Climbs from the view of the first item: for labels in two cells of one list that ends at the
  // list. Both fatal checks come before the first entry is made.
  auto keeper = views.front();
  auto containsAll = [&] { return std::ranges::all_of(views, [&](auto& view) { return keeper->contains(*view); }); };
  while (keeper && !containsAll()) keeper = keeper->superview();
  if (!keeper) fatalError("No view contains both items of a constraint");

  static long activations = 0;
  // Each activation gets a new, higher number, also when the same constraint is activated again.
  activation_ = ++activations;
  keeper_ = keeper;
  views_.assign(views.begin(), views.end());
  for (const auto& view : views) view->viewLayout().naming.push_back(this);
  keeper->viewLayout().constraints.push_back(strong(this));
  countCrossings(keeper.get(), 1);
  LayoutEngine::solving(*keeper).add(*this);
}

void NSLayoutConstraint::deactivate(UIView& keeper) {
  // The list of the keeper may hold the last reference, so this one keeps the constraint alive to
  // the end of the method.
  auto self = strong(this);
  LayoutEngine::solving(keeper).remove(*this);
  std::erase(keeper.viewLayout().constraints, self);
  countCrossings(&keeper, -1);
  forgetViews();
}

void NSLayoutConstraint::keeperWillEnd() {
  // There is no keeper to stop at, so the walk goes up until superview() gives none.
  countCrossings(nullptr, -1);
  forgetViews();
}

void NSLayoutConstraint::forgetViews() {
  keeper_.reset();
  for (const auto& each : std::exchange(views_, {})) {
    // A view named by both operands was entered twice; the first erase takes out both.
    if (auto view = each.lock()) std::erase(view->viewLayout().naming, this);
  }
}

// What is in a view, seen from outside it: its subviews and the guides that constraints place in it.
void NSLayoutConstraint::countCrossings(const UIView* keeper, int change) const {
  for (const auto& item : items()) {
    auto* guide = item->layoutGuide();
    // The frame of a view is seen from its superview, so the view itself isn't crossed, but a
    // guide placed inside it is. For a label in a cell, with the list as keeper, only the cell is
    // counted.
    bool isInside = guide && !guide->followsOwner();
    for (auto view = item->hostingView(); view && view.get() != keeper; view = view->superview()) {
      if (isInside) ViewLayout::countCrossing(*view, change);
      isInside = true;
    }
  }
}

bool NSLayoutConstraint::reachesAcross(const UIView& view) const {
  // A view that has ended counts as outside.
  bool isInside = false, isOutside = false;
  for (const auto& each : views_) {
    auto named = each.lock();
    (named && view.contains(*named) ? isInside : isOutside) = true;
  }
  return isInside && isOutside;
}

std::string NSLayoutConstraint::description() const {
  // Indexed by the value of NSLayoutAttribute, so the order must match that enum.
  static constexpr const char* attributes[] = {"",        "left",         "right",        "top",    "bottom",
                                               "leading", "trailing",     "width",        "height", "centerX",
                                               "centerY", "lastBaseline", "firstBaseline"};
  auto describe = [](const NSLayoutOperand& operand) {
    auto item = as<Object>(operand.item.lock());
    return item ? item->description() + "." + attributes[std::size_t(operand.attribute)] : std::string();
  };
  auto second = describe(second_);
  auto relation = relation_ == NSLayoutRelation::equal             ? "="
                  : relation_ == NSLayoutRelation::lessThanOrEqual ? "≤"
                                                                   : "≥";
  // An operand without an item gives an empty text, and then the plus sign is left out too.
  return formatted("%@ %@ %@%@%@", describe(first_), relation, second, second.empty() ? "" : " + ", constant_);
}

}
