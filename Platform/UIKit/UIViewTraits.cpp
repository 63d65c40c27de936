// Traits, tint and reading direction of views.
#include <algorithm>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/TintDimming.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

struct UIView::Environment {
  UITraitCollection traits{};  // with the tint, resolved
  Ref<UIColor> tint{};  // as it was set, if it was
  Ref<UIColor> tintAbove{};  // what UIColor::tintColor() means in `tint`
  Ref<UIColor> fullTint{};  // resolved, as it is while nothing dims it
  bool isTintDimmed = false;
};

namespace {
unsigned environmentVersion = 0;  // whatever views have kept under an older one is out of date

// A tint with no saturation under these traits is returned as it is; any other, a null one
// included, gives way to the system grey.
Ref<UIColor> dimmedTint(const Ref<UIColor>& tint, const UITraitCollection& traits) {  // white stays white
  const bool isGrey = tint && tint->cgColor(traits).hsb().saturation == 0;
  return isGrey ? tint : UIColor::systemGray();
}
}

// Goes up the chain until it meets a kept environment that is still current, then comes back down,
// copying where a view adds something of its own. Other views share the object of the one above,
// so it must not be altered once it has been returned.
std::shared_ptr<const UIView::Environment> UIView::environment() const {
  // Without a window nothing kept is used: inheritedTraitsDidChange() doesn't raise the version
  // for such a view, so an equal version would prove nothing.
  if (window_ && environment_ && environmentVersion_ == environmentVersion) return environment_;
  auto inherited = above() ? above()->environment() : nullptr;
  auto controller = viewController();
  bool isOwn = !inherited || controller || traitOverrides_ || tintColor_ ||
               tintAdjustmentMode_ != TintAdjustmentMode::automatic ||
               overrideUserInterfaceStyle_ != UIUserInterfaceStyle::unspecified ||
               maximumContentSizeCategory_ != UIContentSizeCategory::unspecified;
  if (isOwn) {
    // The copy brings the tint and the dimming down from above; the steps below replace what this
    // view changes.
    auto own = inherited ? std::make_shared<Environment>(*inherited) : std::make_shared<Environment>();
    auto& traits = own->traits;
    if (controller) {
      traits = controller->traitCollection();
    } else if (!inherited) {
      traits = traitsFromOutside();
    }
    // Read before the overrides, and from the undimmed colour above, so that a tint made from
    // UIColor::tintColor() isn't built on the grey used for dimming.
    auto tintAbove = inherited ? inherited->fullTint : traits.tintColor;
    if (traitOverrides_) traits = traits.applying(*traitOverrides_);
    if (overrideUserInterfaceStyle_ != UIUserInterfaceStyle::unspecified)
      traits.userInterfaceStyle = overrideUserInterfaceStyle_;
    if (maximumContentSizeCategory_ != UIContentSizeCategory::unspecified)
      traits.preferredContentSizeCategory = std::min(traits.preferredContentSizeCategory, maximumContentSizeCategory_);
    if (tintColor_) {
      own->tint = tintColor_;
      own->tintAbove = tintAbove;
    }
    // A tint may itself refer to UIColor::tintColor(). While it is resolved, that must mean the
    // colour above the view that set it, not the tint itself. An inherited tint is resolved again
    // here, so a dynamic one follows this view's style: set on a light parent, it takes its dark
    // form in a child overridden to dark.
    traits.tintColor = own->tint ? own->tintAbove : tintAbove;
    if (own->tint) traits.tintColor = own->tint->resolvedColor(traits);
    own->fullTint = traits.tintColor;
    // Normal ends a dimming that came from above and wins over one in the view's own overrides.
    if (tintAdjustmentMode_ == TintAdjustmentMode::normal) {
      own->isTintDimmed = false;
    } else if (traitOverrides_ && traitOverrides_->value<DimmedTintTrait>()) {
      own->isTintDimmed = true;
    }
    if (own->isTintDimmed) traits.tintColor = dimmedTint(own->fullTint, traits)->resolvedColor(traits);
    inherited = std::move(own);
  }
  if (window_) {
    environment_ = inherited;
    environmentVersion_ = environmentVersion;
  }
  return inherited;
}

UITraitCollection UIView::traitsFromOutside() const { return UITraitCollection::current(); }
UITraitCollection UIView::traitCollection() const { return environment()->traits; }
Ref<const UITraitCollection> UIView::sharedTraits() const {
  auto environment = this->environment();
  // Points into the environment while sharing ownership of all of it, so the traits need no copy
  // and outlive a change of environment.
  return {environment, &environment->traits};
}

// The traits are handed over as a function, so the way up the chain is spared for a block that
// doesn't ask for them. A forced direction needs a changed copy, as the environment may be shared
// with other views.
void UIView::performAsCurrent(const std::function<void()>& block) const {
  auto find = [this]() -> Ref<const UITraitCollection> {
    if (semanticContentAttribute_ == SemanticContentAttribute::unspecified) return sharedTraits();
    auto traits = traitCollection();
    traits.layoutDirection = effectiveUserInterfaceLayoutDirection();
    return std::make_shared<UITraitCollection>(std::move(traits));
  };
  if (auto keep = weak_from_this().lock()) {  // whatever the block does
    // Remembers that this view has painted with the tint, so that a later change of tint repaints
    // it.
    if (UITraitCollection::performAsCurrentLazily(find, block) && UIGraphicsGetCurrentContext()) usesTint_ = true;
  } else {
    // With no shared owner to lock, as in a constructor, the traits are found before the block
    // runs.
    UITraitCollection::performAsCurrent(*find(), block);
  }
}

void UIView::inheritedTraitsDidChange() {
  if (!window_) return;
  // One count serves all views, so environments far from this view go out of date as well and are
  // rebuilt when next asked for.
  environmentVersion++;
  reportTraitsBelow();
}

// What is covered hears of no change, but may be laid out for it. Unless it is told then, it keeps that form once the
// change has been taken back.
void UIView::followTraitsOutOfSight() {
  if (window_ || !environment_) return;
  auto now = environment();
  if (now->traits == std::exchange(environment_, now)->traits) return;
  reportTraitsBelow();
}

void UIView::reportTraitsBelow() {
  auto self = strong(this);
  if (auto controller = viewController()) controller->reportTraits();
  if (reportTraits()) {
    ViewLayout::marginsDidChange(*this);
    setNeedsLayout();
    look().setNeedsDisplay();
  }
  // Goes by index and runs a copy of the handler, since a handler may register another and make
  // the vector move its elements. What was seen is stored before the call, so a report from within
  // the handler compares with the new traits and doesn't repeat this change.
  for (std::size_t i = 0; i < traitHandlers_.size(); i++) {
    auto traits = traitCollection();
    auto changes = traitHandlers_[i].seen.differences(traits) & traitHandlers_[i].traits;
    traitHandlers_[i].seen = std::move(traits);
    if (changes) performAsCurrent(Block(traitHandlers_[i].handler));
  }
  // The list is a copy, so callbacks may change the tree; a view that has left by its turn is
  // skipped.
  for (auto& view : subviews())
    if (view->superview_ == this) view->reportTraitsBelow();
  if (auto mask = mask_) mask->reportTraitsBelow();
}

void UIView::registerForTraitChanges(std::uint32_t traits, Block handler) {
  // Starts from the traits of this moment, so the handler hears of later differences, not of the
  // present state.
  traitHandlers_.push_back({traits, std::move(handler), traitCollection()});
}

UITraitCollection UIView::traitOverrides() const { return traitOverrides_.value_or(UITraitCollection()); }
void UIView::setTraitOverrides(UITraitCollection overrides) {
  // Even an empty collection counts as set: from here on the view has an environment of its own.
  traitOverrides_ = std::move(overrides);
  inheritedTraitsDidChange();
}
UIUserInterfaceStyle UIView::overrideUserInterfaceStyle() const { return overrideUserInterfaceStyle_; }
void UIView::setOverrideUserInterfaceStyle(UIUserInterfaceStyle style) {
  if (std::exchange(overrideUserInterfaceStyle_, style) != style) inheritedTraitsDidChange();
}
void UIView::setMaximumContentSizeCategory(UIContentSizeCategory category) {
  if (std::exchange(maximumContentSizeCategory_, category) != category) inheritedTraitsDidChange();
}

// The attribute isn't put into the environment, so subviews keep their own direction and no change
// of traits is reported.
void UIView::setSemanticContentAttribute(SemanticContentAttribute attribute) {
  if (std::exchange(semanticContentAttribute_, attribute) == attribute) return;
  ViewLayout::marginsDidChange(*this);
  setNeedsLayout();
  look().setNeedsDisplay();
}
bool UIView::isRightToLeft() const {
  return effectiveUserInterfaceLayoutDirection() == UIUserInterfaceLayoutDirection::rightToLeft;
}
UIUserInterfaceLayoutDirection UIView::effectiveUserInterfaceLayoutDirection() const {
  using Direction = UIUserInterfaceLayoutDirection;
  if (semanticContentAttribute_ == SemanticContentAttribute::forceLeftToRight) return Direction::leftToRight;
  if (semanticContentAttribute_ == SemanticContentAttribute::forceRightToLeft) return Direction::rightToLeft;
  auto direction = environment()->traits.layoutDirection;
  return direction == Direction::rightToLeft ? direction : Direction::leftToRight;
}

Ref<UIColor> UIView::inheritedTint() const {
  for (auto* view = this; view; view = view->above())
    if (view->tintColor_) return view->tintColor_;
  return nullptr;
}
Ref<UIColor> UIView::tintColor() const {
  UITraitCollection::didUseTint();
  const auto inherited = inheritedTint();
  const auto tint = inherited ? inherited : UIColor::tintColor();
  const auto environment = this->environment();
  return environment->isTintDimmed ? dimmedTint(tint, environment->traits) : tint;
}
void UIView::setTintColor(Ref<UIColor> color) {
  auto old = inheritedTint();
  tintColor_ = std::move(color);
  // Compared as objects: giving the view the very colour it already inherits tells nobody.
  if (inheritedTint() == old) return;
  environmentVersion++;
  inheritedTintDidChange();
}
// Meant for views with a tint of their own: the colour object stays the same, but what it resolves
// to may not.
static void repaintTint(UIView& view) {
  if (view.usesTint()) view.setNeedsDisplay();
  for (const auto& subview : view.subviews()) repaintTint(*subview);
}
void UIView::inheritedTintDidChange() {
  auto self = strong(this);
  if (usesTint_) look().setNeedsDisplay();
  performAsCurrent([&] { tintColorDidChange(); });
  for (auto& view : subviews())
    if (view->superview_ == this && !view->tintColor_) {
      view->inheritedTintDidChange();
    } else {
      repaintTint(*view);  // its own may be made from this one
    }
}
void UIView::tintColorDidChange() {}

}
