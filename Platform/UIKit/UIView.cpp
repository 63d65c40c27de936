/*
 * Holds a view's geometry and look in a layer that look() creates on first use, so many getters
 * and setters here pass straight through to it. Changes of frame, bounds and center note the old
 * values, write to the layer and end in didMoveFrom, which resizes hand-placed subviews and
 * informs layout and the safe area. Conversions chain toSuperview() up to the top of a tree and
 * come down by an inverse, and hitTest uses the same step to hand a point to subviews. Recognizers
 * and interactions leave their old view before they join a new one.
 */
#include "Platform/UIKit/UIView.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

UIView::UIView() = default;

// Subviews, the mask and the layer can be held by others and outlive this view, so their pointers
// back to it are cleared here; otherwise they would dangle.
UIView::~UIView() {
  for (auto& view : subviews_) view->superview_ = nullptr;
  if (mask_) mask_->maskOwner_ = nullptr;
  if (layer_) layer_->setView(nullptr);
}

void UIView::init() { init(CGRect()); }
void UIView::init(CGRect frame) {
  UIResponder::init();
  look().setFrame(frame);
}

Ref<CALayer> UIView::makeLayer() { return make<CALayer>(); }
Ref<CALayer> UIView::layer() const {
  look();
  return layer_;
}
// Const getters may be the first to need the layer, hence the const_cast. layer_ is assigned
// before setView, so a call back into look() from there finds the layer instead of making a second
// one.
CALayer& UIView::look() const {
  if (!layer_) {
    auto* self = const_cast<UIView*>(this);
    layer_ = self->makeLayer();
    layer_->setView(self);
  }
  return *layer_;
}

Ref<UIViewController> UIView::viewController() const { return viewController_.lock(); }
void UIView::setViewController(Weak<UIViewController> controller) {
  viewController_ = std::move(controller);
  inheritedTraitsDidChange();
  safeAreaMayHaveChanged();
}

Ref<UIResponder> UIView::next() const {
  if (auto controller = viewController()) return controller;
  return superview();
}

// A view outside a window refuses before the responder's own logic runs.
bool UIView::becomeFirstResponder() { return window_ && UIResponder::becomeFirstResponder(); }

// Place.

CGRect UIView::frame() const { return look().frame(); }
void UIView::setFrame(CGRect frame) {
  auto& layer = look();
  // The old bounds and position must be copied before the layer changes, since didMoveFrom finds
  // out what happened by comparing them with the new ones.
  auto old = std::pair(layer.bounds(), layer.position());
  layer.setFrame(frame);
  didMoveFrom(old.first, old.second);
}
CGRect UIView::bounds() const { return look().bounds(); }
void UIView::setBounds(CGRect bounds) {
  auto& layer = look();
  auto old = layer.bounds();
  layer.setBounds(bounds);
  didMoveFrom(old, layer.position());
}
CGPoint UIView::center() const { return look().position(); }
void UIView::setCenter(CGPoint center) {
  auto& layer = look();
  auto old = layer.position();
  layer.setPosition(center);
  didMoveFrom(layer.bounds(), old);
}
CGAffineTransform UIView::transform() const { return look().transform(); }
void UIView::setTransform(CGAffineTransform transform) { look().setTransform(transform); }

// Common end of the three geometry setters. A change of position or of the bounds' origin leaves
// the subviews' frames alone; a new size resizes them first and then asks for layout, so
// layoutSubviews starts from the stretched frames.
void UIView::didMoveFrom(CGRect bounds, CGPoint center) {
  auto now = look().bounds();
  if (now == bounds && look().position() == center) return;
  if (now.size != bounds.size) {
    resizeSubviews(bounds.size, now.size);
    setNeedsLayout();
  }
  if (viewLayout_ || !isPlacedByHand_ || (superview_ && superview_->viewLayout_)) ViewLayout::frameDidChange(*this);
  if (superview_ && (superview_->reportedSafeArea_ != UIEdgeInsets() || edgesPreservingMargins_))
    safeAreaMayHaveChanged();
}

namespace {
// One axis of a hand-placed view: near margin, length and far margin share what their superview has gained.
struct Span {
  CGFloat start = 0, length = 0;
};
// Shares the change from `from` to `to` among the flexible parts in proportion to their lengths.
// With start 10 and length 80 in 100 growing to 200, a flexible length alone takes the whole 100
// and becomes 180. If just the two margins of 10 are flexible, they take 50 each and the span
// starts at 60.
Span stretched(Span span, CGFloat from, CGFloat to, std::array<bool, 3> isFlexible) {
  std::array<CGFloat, 3> parts{span.start, span.length, from - span.start - span.length};
  CGFloat total = 0, count = 0;
  bool isAnyNegative = false;
  for (std::size_t i = 0; i < parts.size(); i++) {
    if (!isFlexible[i]) continue;
    total += parts[i];
    count++;
    isAnyNegative = isAnyNegative || parts[i] < 0;
  }
  if (count == 0) return span;
  // Proportions fail when the flexible parts add up to zero or one is negative, so the gain is
  // split evenly. Margins of -10 and 30 gaining 100 would otherwise change by -50 and 150; here
  // both gain 50.
  bool isEven = total <= 0 || isAnyNegative;
  for (std::size_t i = 0; i < parts.size(); i++)
    if (isFlexible[i]) parts[i] += (to - from) * (isEven ? 1 / count : parts[i] / total);
  // Shrinking can take more than the length has, and a rectangle must not get a negative one.
  return {parts[0], std::max<CGFloat>(parts[1], 0)};
}
}

// Applies the autoresizing masks after this view's size went from `from` to `to`. Views without a
// mask and views not placed by hand are skipped, as their frames are decided elsewhere.
void UIView::resizeSubviews(CGSize from, CGSize to) {
  using Mask = AutoresizingMask;
  // Setting a subview's frame can run code that changes subviews_, so the loop goes by index and
  // reads the size again on each pass; an iterator could become invalid.
  for (std::size_t i = 0; i < subviews_.size(); i++) {
    auto& view = *subviews_[i];
    auto mask = view.autoresizingMask_;
    if (!mask || !view.isPlacedByHand_) continue;
    // Keeps the subview alive to the end of this pass, even if a call made by setFrame removes it
    // from the array.
    auto keep = subviews_[i];
    auto size = view.look().bounds().size;
    auto center = view.look().position();
    auto x = stretched({center.x - size.width / 2, size.width}, from.width, to.width,
                       {bool(mask & Mask::flexibleLeftMargin), bool(mask & Mask::flexibleWidth),
                        bool(mask & Mask::flexibleRightMargin)});
    auto y = stretched({center.y - size.height / 2, size.height}, from.height, to.height,
                       {bool(mask & Mask::flexibleTopMargin), bool(mask & Mask::flexibleHeight),
                        bool(mask & Mask::flexibleBottomMargin)});
    // Under a transform the frame is the box around the transformed view, not its own size, so
    // bounds and center are set separately. The spans above are likewise worked out from bounds
    // and position.
    if (view.look().transform() == CGAffineTransform()) {
      view.setFrame({x.start, y.start, x.length, y.length});
    } else {
      view.setBounds({view.look().bounds().origin, {x.length, y.length}});
      view.setCenter({x.start + x.length / 2, y.start + y.length / 2});
    }
  }
}

// Look.

Ref<UIColor> UIView::backgroundColor() const { return look().backgroundColor(); }
void UIView::setBackgroundColor(Ref<UIColor> color) { look().setBackgroundColor(std::move(color)); }
CGFloat UIView::alpha() const { return look().opacity(); }
void UIView::setAlpha(CGFloat alpha) { look().setOpacity(alpha); }
bool UIView::isHidden() const { return look().isHidden(); }
// A superview gets the change through setSubviewHidden, so it is the one that applies it; without
// a superview the layer is written directly.
void UIView::setHidden(bool isHidden) {
  if (superview_) {
    superview_->setSubviewHidden(*this, isHidden);
  } else {
    look().setHidden(isHidden);
  }
}
void UIView::setSubviewHidden(UIView& subview, bool isHidden) { subview.look().setHidden(isHidden); }
bool UIView::isOpaque() const { return isOpaque_; }
void UIView::setOpaque(bool isOpaque) { isOpaque_ = isOpaque; }
bool UIView::clipsToBounds() const { return look().masksToBounds(); }
void UIView::setClipsToBounds(bool clips) { look().setMasksToBounds(clips); }
CGFloat UIView::cornerRadius() const { return look().cornerRadius(); }
CGCornerCurve UIView::cornerCurve() const { return look().cornerCurve(); }
void UIView::setCornerRadius(CGFloat radius, CGCornerCurve curve) {
  look().setCornerRadius(radius);
  look().setCornerCurve(curve);
}

Ref<UIView> UIView::mask() const { return mask_; }
void UIView::setMask(Ref<UIView> mask) {
  // Setting the same mask again does nothing, and a mask that this view itself lies below is
  // refused, because that would close a loop in the hierarchy.
  if (mask == mask_ || (mask && isBelow(*mask))) return;
  if (mask) {
    // A mask has one place at a time: it leaves its superview and any other view it masks before
    // it is taken over here.
    mask->removeFromSuperview();
    if (auto* owner = mask->maskOwner_) owner->setMask(nullptr);
    if (mask->superview_ || isBelow(*mask)) return;  // a callback has put it elsewhere
  }
  // The old mask must lose its owner pointer before mask_ is replaced, while it can still be
  // reached. The new one gets its pointer after it is stored.
  if (mask_) mask_->maskOwner_ = nullptr;
  mask_ = std::move(mask);
  look().setMask(mask_ ? mask_->layer() : nullptr);
  if (!mask_) return;
  mask_->maskOwner_ = this;
  mask_->markAbove();
}

UIView::ContentMode UIView::contentMode() const { return contentMode_; }
void UIView::setContentMode(ContentMode mode) {
  if (std::exchange(contentMode_, mode) != mode) setNeedsDisplay();
}
UIView::TintAdjustmentMode UIView::tintAdjustmentMode() const { return tintAdjustmentMode_; }
void UIView::setTintAdjustmentMode(TintAdjustmentMode mode) { tintAdjustmentMode_ = mode; }
std::optional<UIHoverStyle> UIView::hoverStyle() const { return hoverStyle_; }
void UIView::setHoverStyle(std::optional<UIHoverStyle> style) { hoverStyle_ = style; }

void UIView::draw(CGRect) {}
CGRect UIView::drawnArea() const { return look().bounds(); }
void UIView::setNeedsDisplay() { look().setNeedsDisplay(); }

// A display scale of zero or less counts as 1, which also keeps hairline from dividing by zero. At
// scale 2 a hairline is 0.5 points.
static CGFloat scaleOf(const UIView& view) {
  const auto scale = view.traitCollection().displayScale;
  return scale > 0 ? scale : 1;
}
CGFloat roundToViewScale(CGFloat value, const UIView& view) { return roundedToScale(value, scaleOf(view)); }
CGFloat hairline(const UIView& view) { return 1 / scaleOf(view); }
// Takes a rect measured from the leading edge and places it in the view's bounds. In bounds from 0
// to 100, a rect at 10 with width 30 stays at 10, or lands at 100 - 40 = 60 when mirrored.
CGRect leadingRect(CGRect rect, const UIView& in) {
  auto bounds = in.bounds();
  bool isMirrored = in.isRightToLeft();
  return {{isMirrored ? bounds.maxX() - rect.maxX() : bounds.minX() + rect.minX(), bounds.minY() + rect.minY()},
          rect.size};
}

// Conversions: each view knows the way to its superview, so any two in one tree meet at its top.

CGAffineTransform UIView::toSuperview() const {
  auto& layer = look();
  auto bounds = layer.bounds();
  auto anchor = layer.anchorPoint();
  CGPoint middle{bounds.origin.x + bounds.width() * anchor.x, bounds.origin.y + bounds.height() * anchor.y};
  auto t = layer.transform();
  auto [x, y] = layer.position();
  if (t == CGAffineTransform()) return CGAffineTransform::translation(x - middle.x, y - middle.y);
  return CGAffineTransform::translation(-middle.x, -middle.y)
      .concatenating(t)
      .concatenating(CGAffineTransform::translation(x, y));
}

// Collects the steps from this view up to the root and returns the root through `top`. The root's
// own toSuperview is left out, so the result is in the root's coordinates.
CGAffineTransform UIView::toTop(const UIView*& top) const {
  CGAffineTransform all;
  for (top = this; top->above(); top = top->above()) all = all.concatenating(top->toSuperview());
  return all;
}

// A null view means the top of this view's tree. The result is nullopt if the way down to the
// target can't be inverted, for instance when something on it is scaled to zero.
std::optional<CGAffineTransform> UIView::transformTo(const UIView* view) const {
  const UIView *top = nullptr, *otherTop = nullptr;
  auto up = toTop(top);
  if (!view || view == top) return up;
  auto down = view->toTop(otherTop);
  // Views in different trees are related through their roots' frame origins, taken as lying in one
  // shared space. With roots at x 100 and 30, a point at 5 in the first becomes 75 in the second.
  if (top != otherTop)
    up = up.concatenating(CGAffineTransform::translation(top->frame().minX() - otherTop->frame().minX(),
                                                         top->frame().minY() - otherTop->frame().minY()));
  auto inverse = down.inverted();
  return inverse ? std::optional(up.concatenating(*inverse)) : std::nullopt;
}

// A conversion without an inverse gives the zero point, which callers can't tell from a real
// result at the origin.
CGPoint UIView::convertTo(CGPoint point, const UIView* view) const {
  auto way = transformTo(view);
  return way ? way->apply(point) : CGPoint();
}
CGPoint UIView::convertFrom(CGPoint point, const UIView* view) const {
  if (view) return view->convertTo(point, this);
  const UIView* top = nullptr;
  auto way = toTop(top).inverted();
  return way ? way->apply(point) : CGPoint();
}
CGRect UIView::convertTo(CGRect rect, const UIView* view) const {
  auto way = transformTo(view);
  return way ? way->apply(rect) : CGRect();
}
CGRect UIView::convertFrom(CGRect rect, const UIView* view) const {
  if (view) return view->convertTo(rect, this);
  const UIView* top = nullptr;
  auto way = toTop(top).inverted();
  return way ? way->apply(rect) : CGRect();
}
// Conversion to null stops in the root's coordinates, so the window's origin is still to be added;
// outside a window the rect stays relative to the top view.
CGRect UIView::convertToScreen(CGRect rect) const {
  auto inWindow = convertTo(rect, nullptr);
  return window_ ? inWindow.offsetBy(window_->frame().minX(), window_->frame().minY()) : inWindow;
}

// Touches.

bool UIView::isUserInteractionEnabled() const { return isUserInteractionEnabled_; }
void UIView::setUserInteractionEnabled(bool isEnabled) { isUserInteractionEnabled_ = isEnabled; }
// Directional insets are kept as given and resolved at each read, so they follow a later change of
// layout direction.
UIEdgeInsets UIView::hitTestInsets() const {
  const auto* directional = std::get_if<NSDirectionalEdgeInsets>(&hitTestInsets_);
  return directional ? resolved(*directional, effectiveUserInterfaceLayoutDirection())
                     : std::get<UIEdgeInsets>(hitTestInsets_);
}
void UIView::setHitTestInsets(UIEdgeInsets insets) { hitTestInsets_ = insets; }
void UIView::setHasFingerReach(bool has) { hasFingerReach_ = has; }
NSDirectionalEdgeInsets UIView::hitTestDirectionalInsets() const {
  return directional(hitTestInsets(), effectiveUserInterfaceLayoutDirection());
}
void UIView::setHitTestDirectionalInsets(NSDirectionalEdgeInsets insets) { hitTestInsets_ = insets; }

// Returns the frontmost view that takes the point. A point outside this view ends the search at
// once, so parts of subviews that stick out get no touches unless pointInside accepts them.
Ref<UIView> UIView::hitTest(CGPoint point, UIEvent* event) {
  constexpr CGFloat invisible = 0.01;
  if (isHidden() || !isUserInteractionEnabled() || alpha() < invisible || !pointInside(point, event)) return nullptr;
  // Works on a copy because a subview's hitTest may change subviews_ while the loop runs. Going
  // backwards meets the last added, topmost views first.
  auto views = subviews_;
  for (auto view = views.rbegin(); view != views.rend(); ++view) {
    auto inverse = (*view)->toSuperview().inverted();
    // A subview whose transform has no inverse, such as a scale of zero, covers no area to hit.
    if (!inverse) continue;
    if (auto hit = (*view)->hitTest(inverse->apply(point), event)) return hit;
  }
  return strong(this);
}
// With finger reach, a side shorter than 44 is widened equally at both ends. A 20 by 30 view gains
// 12 on the left and right and 7 above and below, so 44 by 44 responds; longer sides gain nothing.
// The mac idiom keeps to the plain insets.
bool UIView::pointInside(CGPoint point, UIEvent*) const {
  if (bounds().inset(hitTestInsets()).contains(point)) return true;
  if (!hasFingerReach_ || traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac) return false;
  constexpr CGFloat leastLength = 44;
  const auto beyond = [](CGFloat length) { return std::max<CGFloat>(leastLength - length, 0) / 2; };
  return bounds().insetBy(-beyond(bounds().width()), -beyond(bounds().height())).contains(point);
}

void UIView::addGestureRecognizer(Ref<UIGestureRecognizer> recognizer) {
  if (!recognizer) return;
  // Taking the recognizer off its old view first keeps it in one list. Adding it again to the same
  // view moves it to the end instead of listing it twice.
  if (auto old = recognizer->view()) old->removeGestureRecognizer(recognizer);
  gestureRecognizers_.push_back(recognizer);
  recognizer->setView(weak(this));
}
void UIView::removeGestureRecognizer(Ref<UIGestureRecognizer> recognizer) {
  // The recognizer's view is cleared only if it was found here, so a stray call can't detach it
  // from another view.
  if (std::erase(gestureRecognizers_, recognizer)) recognizer->setView({});
}
std::vector<Ref<UIGestureRecognizer>> UIView::gestureRecognizers() const { return gestureRecognizers_; }
bool UIView::gestureRecognizerShouldBegin(UIGestureRecognizer&) { return true; }

void UIView::addInteraction(Ref<UIInteraction> interaction) {
  if (!interaction) return;
  // The old view's didMove(nullptr) comes before didMove(this), so the interaction can undo its
  // setup there before starting here.
  if (auto old = interaction->view()) old->removeInteraction(interaction);
  interactions_.push_back(interaction);
  interaction->didMove(this);
}
void UIView::removeInteraction(Ref<UIInteraction> interaction) {
  if (std::erase(interactions_, interaction)) interaction->didMove(nullptr);
}

}
