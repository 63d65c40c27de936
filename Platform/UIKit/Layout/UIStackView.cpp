/*
 * Places a row or column of views by turning the stack's settings into layout constraints; it sets
 * no frames itself. Changes to the list, to custom spacings or to what is hidden only ask for an
 * update, and updateConstraints then drops the stack's constraints and builds them again, one way
 * for visible views and another for hidden ones. Their strengths decide what gives way when not
 * all can hold. Callbacks may drop the stack in the middle of a change, so insertArrangedSubview
 * and setSubviewHidden hold a reference to it.
 */
#include "Platform/UIKit/Layout/UIStackView.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Platform/UIKit/Layers/AnimationBlock.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutEngine.h"

namespace CorvinaKit {

namespace {
using Attribute = NSLayoutAttribute;
using Relation = NSLayoutRelation;

// Just below the required constraints, so that one between two arranged views can override the stack.
constexpr double order = 999.99999, farEdges = 999.99998;
// A hidden view's size beats even required constraints, which stand at 1000. leastSize is above
// loosely, so shrinking the stack comes before drawing a view to an edge.
constexpr double hiddenSize = 1001, equalCentres = 149, leastSize = 49, loosely = 48;
constexpr CGFloat systemSpacing = 8;

struct Attributes {
  Attribute near, far, center, length;
};
Attributes attributesOf(UIStackView::Axis axis) {
  if (axis == UIStackView::Axis::horizontal) {
    return {Attribute::leading, Attribute::trailing, Attribute::centerX, Attribute::width};
  }
  return {Attribute::top, Attribute::bottom, Attribute::centerY, Attribute::height};
}
UIStackView::Axis across(UIStackView::Axis axis) {
  return axis == UIStackView::Axis::horizontal ? UIStackView::Axis::vertical : UIStackView::Axis::horizontal;
}
}

void UIStackView::init(CGRect frame) {
  UIView::init(frame);
  setDirectionalLayoutMargins({});
  setNeedsUpdateConstraints();  // an empty one has constraints too
}
void UIStackView::init(const std::vector<Ref<UIView>>& arrangedSubviews) {
  UIView::init();
  setArrangedSubviews(arrangedSubviews);
}
void UIStackView::init(Axis axis, Alignment alignment, CGFloat spacing) {
  UIView::init();
  axis_ = axis;
  alignment_ = alignment;
  spacing_ = spacing;
}

// Arranged views.

bool UIStackView::isArranged(const UIView& view) const {
  return std::ranges::any_of(arranged_, [&](const auto& each) { return each.get() == &view; });
}

void UIStackView::setArrangedSubviews(std::vector<Ref<UIView>> views) {
  for (const auto& view : arrangedSubviews()) {
    if (std::ranges::find(views, view) == views.end()) view->removeFromSuperview();
  }
  // Each view moves to the end in turn, which also reorders those already there: [a, b] set to {b,
  // a} stays [a, b] after the first step and becomes [b, a] after the second.
  for (const auto& view : views) addArrangedSubview(view);
}
void UIStackView::addArrangedSubview(Ref<UIView> view) {
  insertArrangedSubview(std::move(view), int(arranged_.size()));
}
void UIStackView::insertArrangedSubview(Ref<UIView> view, int at) {
  if (!view || view->contains(*this)) return;
  const auto self = strong(this);
  if (view->superview().get() != this) addSubview(view);
  if (view->superview().get() != this) return;  // a callback has taken it out again
  // The position counts without the view itself: moving a to 2 in [a, b, c] leaves [b, c] and
  // gives [b, c, a]. Positions outside the list become its start or end.
  std::erase(arranged_, view);
  arranged_.insert(arranged_.begin() + std::clamp(at, 0, int(arranged_.size())), view);
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  setNeedsUpdateConstraints();
}

void UIStackView::willRemoveSubview(UIView& subview) {
  UIView::willRemoveSubview(subview);
  // The key is a bare address; left behind, it would give its spacing to a later view at the same
  // place in memory.
  customSpacings_.erase(&subview);
  if (std::erase_if(arranged_, [&](const auto& view) { return view.get() == &subview; })) setNeedsUpdateConstraints();
}

void UIStackView::setCustomSpacing(CGFloat spacing, const UIView& after) {
  if (!isArranged(after)) return;
  const auto [place, isNew] = customSpacings_.try_emplace(&after, spacing);
  // A new entry already holds the spacing, so the exchange sees no difference and isNew has to ask
  // for the update.
  if (std::exchange(place->second, spacing) != spacing || isNew) setNeedsUpdateConstraints();
}

// In an animation the views slide from where they stand to where the change puts them.
void UIStackView::setSubviewHidden(UIView& subview, bool isHidden) {
  if (!isArranged(subview) || subview.isHidden() == isHidden) {
    UIView::setSubviewHidden(subview, isHidden);
    return;
  }
  const Ref<UIView> self = strong(this), keep = strong(&subview);  // the layout may drop both
  auto block = AnimationBlock::current();
  auto host = strong(&LayoutEngine::hostOf(*this));
  // Settles pending changes first, outside the animation, so that the views start from where they
  // should stand and only the hiding is animated.
  if (block) UIView::performWithoutAnimation([&] { host->layoutIfNeeded(); });
  UIView::setSubviewHidden(subview, isHidden);
  setNeedsUpdateConstraints();
  if (!block) return;
  if (isHidden) subview.layer()->stayVisibleWhileAnimating();
  // The new frames have to be set while the block is still open, or the views would not slide with
  // it.
  block->beforeEnd.push_back([host] { host->layoutIfNeeded(); });
}

std::vector<Ref<UIView>> UIStackView::visibleViews() const {
  std::vector<Ref<UIView>> visible;
  std::ranges::copy_if(arranged_, std::back_inserter(visible), [](const auto& view) { return !view->isHidden(); });
  return visible;
}

// Constraints.

void UIStackView::updateConstraints() {
  NSLayoutConstraint::deactivate(std::exchange(constraints_, {}));
  hiddenSizes_.clear();
  auto visible = visibleViews();
  arrangeInOrder(visible);
  align(visible);
  Ref<UIView> behind;
  // behind is the last visible view so far, so hidden ones in a row all wait at the same place;
  // before the first visible view it is null.
  for (const auto& view : arranged_) {
    if (view->isHidden()) {
      putAway(view, behind);
    } else {
      behind = view;
    }
  }
  auto self = Ref<UILayoutItem>(strong(this));
  for (auto axis : {Axis::horizontal, Axis::vertical}) {
    // Pulls the stack down to what its views need, and an empty one down to nothing.
    constrain({self, {}, attributesOf(axis).length}, Relation::equal, {}, 0, leastSize);
  }
  NSLayoutConstraint::activate(constraints_);
  UIView::updateConstraints();
}

// Only collects the constraint; updateConstraints activates them all together at its end. With an
// empty second operand the constant is a plain length.
Ref<NSLayoutConstraint> UIStackView::constrain(const NSLayoutOperand& first, Relation relation,
                                               const NSLayoutOperand& second, CGFloat constant, double strength) {
  auto constraint = make<NSLayoutConstraint>(first, relation, second, 1, constant);
  constraint->setStrength(strength);
  constraint->setDirectingView(weak(this));
  constraints_.push_back(constraint);
  return constraint;
}

CGFloat UIStackView::spacingAfter(const UIView& view) const {
  auto custom = customSpacings_.find(&view);
  return custom == customSpacings_.end() ? spacing_ : custom->second;
}

void UIStackView::arrangeInOrder(const std::vector<Ref<UIView>>& views) {
  if (views.empty()) return;
  auto along = attributesOf(axis_);
  auto box = edges();
  constrain({views.front(), {}, along.near}, Relation::equal, {box, {}, along.near}, 0, order);
  constrain({views.back(), {}, along.far}, Relation::equal, {box, {}, along.far}, 0, farEdges);
  bool isSpread = distribution_ == Distribution::equalSpacing || distribution_ == Distribution::equalCentering;
  for (std::size_t i = 1; i < views.size(); ++i) {
    const auto &view = views[i], &previous = views[i - 1];
    // Neighbours here are visible ones, so the custom spacing of a hidden view goes unused while
    // it is hidden.
    auto spacing = spacingAfter(*previous);
    bool isSystem = spacing == spacingUseSystem;
    // By baseline the spacing runs from the last baseline above to the first one below. With the
    // upper view at 15, both baselines 8 down and a spacing of 20, the lower view lands at 15 + 8
    // + 20 - 8 = 35.
    bool isByBaseline = isBaselineRelative_ && axis_ == Axis::vertical && !isSystem;
    if (isSystem) spacing = isBaselineRelative_ ? 0 : systemSpacing;
    constrain({view, {}, isByBaseline ? Attribute::firstBaseline : along.near},
              isSpread ? Relation::greaterThanOrEqual : Relation::equal,
              {previous, {}, isByBaseline ? Attribute::lastBaseline : along.far}, spacing, order);
    if (distribution_ == Distribution::fillEqually) {
      constrain({view, {}, along.length}, Relation::equal, {views.front(), {}, along.length}, 0, order);
    }
    // The first gap is the measure for the others and needs no constraint of its own. In a width
    // of 300, views of 50, 60 and 70 leave 120, which makes two gaps of 60.
    if (!isSpread || i == 1) continue;
    // Centres can be equally far apart only while the gaps allow it, so that rule is weak and the
    // least spacing wins over it.
    bool isByCentre = distribution_ == Distribution::equalCentering;
    auto from = isByCentre ? along.center : along.far, to = isByCentre ? along.center : along.near;
    constrain({previous, view, from, to}, Relation::equal, {views[0], views[1], from, to}, 0,
              isByCentre ? equalCentres : order);
  }
}

void UIStackView::align(const std::vector<Ref<UIView>>& views) {
  auto box = edges();
  auto side = attributesOf(across(axis_));
  for (const auto& view : views) {
    auto hold = [&](Attribute attribute, Relation relation, double strength) {
      constrain({view, {}, attribute}, relation, {box, {}, attribute}, 0, strength);
    };
    const bool namesBaseline = alignment_ == Alignment::firstBaseline || alignment_ == Alignment::lastBaseline;
    const bool isByBaseline = namesBaseline && axis_ == Axis::horizontal;
    const bool isNear = alignment_ == Alignment::fill || alignment_ == Alignment::leading ||
                        (namesBaseline && !isByBaseline);  // below each other they have none in common
    bool isFar = alignment_ == Alignment::fill || alignment_ == Alignment::trailing;
    // An edge the views are not aligned to is still a bound that keeps them inside. With fill both
    // edges are equalities, and the near one is the stronger.
    hold(side.near, isNear ? Relation::equal : Relation::greaterThanOrEqual, isNear ? order : farEdges);
    hold(side.far, isFar ? Relation::equal : Relation::lessThanOrEqual, isFar && !isNear ? order : farEdges);
    if (alignment_ == Alignment::center) hold(side.center, Relation::equal, order);
    if (!isByBaseline) continue;
    // Baselines are tied to the first view's, and the loose pull to the near edge raises the group
    // as far as the bounds let it: with baselines at 8 and 20 the views stand at 12 and 0.
    auto baseline = alignment_ == Alignment::firstBaseline ? Attribute::firstBaseline : Attribute::lastBaseline;
    if (view != views.front()) {
      constrain({view, {}, baseline}, Relation::equal, {views.front(), {}, baseline}, 0, order);
    }
    hold(side.near, Relation::equal, loosely);
  }
}

// A hidden view waits, without length, where it would come in again, and holds the stack open on neither axis.
void UIStackView::putAway(const Ref<UIView>& view, const Ref<UIView>& behind) {
  auto along = attributesOf(axis_), side = attributesOf(across(axis_));
  auto box = edges();
  // The spacing is left out, so behind a view that ends at 50 the hidden one waits at 50.
  if (behind) {
    constrain({view, {}, along.near}, Relation::equal, {behind, {}, along.far}, 0, order);
  } else {
    constrain({view, {}, along.near}, Relation::equal, {box, {}, along.near}, 0, order);
  }
  constrain({view, {}, along.length}, Relation::equal, {}, 0, hiddenSize);
  // It has the width of the stack as a number: a constraint between the two would work both ways.
  hiddenSizes_.push_back(constrain({view, {}, side.length},
                                   alignment_ == Alignment::fill ? Relation::equal : Relation::lessThanOrEqual, {},
                                   lengthAcross(), hiddenSize));
  bool isNear = alignment_ != Alignment::trailing && alignment_ != Alignment::center;
  if (isNear) constrain({view, {}, side.near}, Relation::equal, {box, {}, side.near}, 0, loosely);
  if (alignment_ == Alignment::center) {
    constrain({view, {}, side.center}, Relation::equal, {box, {}, side.center}, 0, loosely);
  }
  if (alignment_ == Alignment::trailing) {
    constrain({view, {}, side.far}, Relation::equal, {box, {}, side.far}, 0, loosely);
  }
}

void UIStackView::layoutSubviews() {
  // No constraint ties this number to the stack, so it has to be renewed whenever the stack may
  // have changed size.
  for (const auto& constraint : hiddenSizes_) constraint->setConstant(lengthAcross());
  UIView::layoutSubviews();
}

CGFloat UIStackView::lengthAcross() {
  auto size = (isMarginsRelative_ ? layoutMarginsGuide()->layoutFrame() : bounds()).size;
  return axis_ == Axis::vertical ? size.width : size.height;
}

Ref<UILayoutItem> UIStackView::edges() {
  if (isMarginsRelative_) return layoutMarginsGuide();
  return strong(this);
}

// Baselines.

Ref<UIView> UIStackView::baselineView(bool isFirst) {
  auto views = visibleViews();
  if (views.empty()) return strong(this);
  if (axis_ == Axis::vertical) return isFirst ? views.front() : views.back();
  if (alignment_ == (isFirst ? Alignment::firstBaseline : Alignment::lastBaseline))
    return views.front();  // all share it
  // Without a shared baseline the tallest view counts, measured at its present width; of equals,
  // the first.
  return *std::ranges::max_element(views, {}, [](const auto& view) {
    return view->sizeThatFits({view->bounds().width(), std::numeric_limits<CGFloat>::max()}).height;
  });
}
Ref<UIView> UIStackView::viewForFirstBaselineLayout() { return baselineView(true); }
Ref<UIView> UIStackView::viewForLastBaselineLayout() { return baselineView(false); }

}
