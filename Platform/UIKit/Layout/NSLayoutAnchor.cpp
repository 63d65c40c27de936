/*
 * Turns anchors into constraints. An anchor is an operand, an item with one of its attributes, and
 * the methods pair two of them, or one with a constant, through the helper constraint(). The
 * anchor types let the compiler refuse pairs that make no sense, such as a horizontal edge with a
 * vertical one. What comes out is not active yet: it affects no layout until it is activated.
 */
#include "Platform/UIKit/Layout/NSLayoutAnchor.h"

#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
using Attribute = NSLayoutAttribute;

// The caller picks type and attribute separately, so the two must fit: a vertical attribute in an
// x anchor would get past the type checks. The item is held weakly, so an anchor doesn't keep its
// view or guide alive.
template <class Anchor> Anchor anchor(UILayoutItem& item, Attribute attribute) {
  Anchor anchor;
  anchor.item = weak(&item);
  anchor.attribute = attribute;
  return anchor;
}

Ref<NSLayoutConstraint> constraint(const NSLayoutOperand& first, NSLayoutRelation relation,
                                   const NSLayoutOperand& second, CGFloat multiplier, CGFloat constant) {
  return make<NSLayoutConstraint>(first, relation, second, multiplier, constant);
}
}

// Edges have no multiplier, so 1 is passed: leading equal to trailing with a constant of 8 means
// leading = trailing + 8.
template <class Axis>
Ref<NSLayoutConstraint> NSLayoutAnchor<Axis>::constraintEqualTo(const NSLayoutAnchor& anchor, CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::equal, anchor, 1, constant);
}
template <class Axis>
Ref<NSLayoutConstraint> NSLayoutAnchor<Axis>::constraintGreaterThanOrEqualTo(const NSLayoutAnchor& anchor,
                                                                             CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::greaterThanOrEqual, anchor, 1, constant);
}
template <class Axis>
Ref<NSLayoutConstraint> NSLayoutAnchor<Axis>::constraintLessThanOrEqualTo(const NSLayoutAnchor& anchor,
                                                                          CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::lessThanOrEqual, anchor, 1, constant);
}
// The template methods are defined in this file, so other files can link only to the axes that are
// instantiated here.
template struct NSLayoutAnchor<XAxis>;
template struct NSLayoutAnchor<YAxis>;

// The multiplier applies to the second dimension before the constant is added: with 2 and 10, a
// height of 50 asks for a width of 110.
Ref<NSLayoutConstraint> NSLayoutDimension::constraintEqualTo(const NSLayoutDimension& dimension, CGFloat multiplier,
                                                             CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::equal, dimension, multiplier, constant);
}
Ref<NSLayoutConstraint> NSLayoutDimension::constraintGreaterThanOrEqualTo(const NSLayoutDimension& dimension,
                                                                          CGFloat multiplier, CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::greaterThanOrEqual, dimension, multiplier, constant);
}
Ref<NSLayoutConstraint> NSLayoutDimension::constraintLessThanOrEqualTo(const NSLayoutDimension& dimension,
                                                                       CGFloat multiplier, CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::lessThanOrEqual, dimension, multiplier, constant);
}
// The empty operand has no item, so the constraint names only the item of this dimension, and the
// multiplier has nothing to act on.
Ref<NSLayoutConstraint> NSLayoutDimension::constraintEqualToConstant(CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::equal, {}, 1, constant);
}
Ref<NSLayoutConstraint> NSLayoutDimension::constraintGreaterThanOrEqualToConstant(CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::greaterThanOrEqual, {}, 1, constant);
}
Ref<NSLayoutConstraint> NSLayoutDimension::constraintLessThanOrEqualToConstant(CGFloat constant) const {
  return constraint(*this, NSLayoutRelation::lessThanOrEqual, {}, 1, constant);
}

// leading and trailing are passed on as such, not turned into left or right here.
NSLayoutXAxisAnchor UILayoutItem::leadingAnchor() { return anchor<NSLayoutXAxisAnchor>(*this, Attribute::leading); }
NSLayoutXAxisAnchor UILayoutItem::trailingAnchor() { return anchor<NSLayoutXAxisAnchor>(*this, Attribute::trailing); }
NSLayoutXAxisAnchor UILayoutItem::leftAnchor() { return anchor<NSLayoutXAxisAnchor>(*this, Attribute::left); }
NSLayoutXAxisAnchor UILayoutItem::rightAnchor() { return anchor<NSLayoutXAxisAnchor>(*this, Attribute::right); }
NSLayoutXAxisAnchor UILayoutItem::centerXAnchor() { return anchor<NSLayoutXAxisAnchor>(*this, Attribute::centerX); }
NSLayoutYAxisAnchor UILayoutItem::topAnchor() { return anchor<NSLayoutYAxisAnchor>(*this, Attribute::top); }
NSLayoutYAxisAnchor UILayoutItem::bottomAnchor() { return anchor<NSLayoutYAxisAnchor>(*this, Attribute::bottom); }
NSLayoutYAxisAnchor UILayoutItem::centerYAnchor() { return anchor<NSLayoutYAxisAnchor>(*this, Attribute::centerY); }
// Baselines are y anchors, so they can be tied to a top or bottom as well as to each other.
NSLayoutYAxisAnchor UILayoutItem::firstBaselineAnchor() {
  return anchor<NSLayoutYAxisAnchor>(*this, Attribute::firstBaseline);
}
NSLayoutYAxisAnchor UILayoutItem::lastBaselineAnchor() {
  return anchor<NSLayoutYAxisAnchor>(*this, Attribute::lastBaseline);
}
// Both have the same type, so a width can be tied to a height.
NSLayoutDimension UILayoutItem::widthAnchor() { return anchor<NSLayoutDimension>(*this, Attribute::width); }
NSLayoutDimension UILayoutItem::heightAnchor() { return anchor<NSLayoutDimension>(*this, Attribute::height); }

}
