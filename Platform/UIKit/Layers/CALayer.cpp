/*
 * Keeps a layer's look and its place in the tree. Setters of geometry bring numbers into range and
 * then write through place or change: both ask for a repaint, change also gives the layer a new
 * version, and with a key they first tell the running animation block. The frame isn't stored but
 * computed from bounds, anchor point, transform and position. A table of key paths leads value and
 * setValue to the same getters and setters. Layers own their sublayers and mask, while the
 * pointers back up are plain ones that have to be cleared when the tie ends.
 */
#include "Platform/UIKit/Layers/CALayer.h"

#include <algorithm>
#include <cmath>
#include <concepts>
#include <map>
#include <tuple>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/LayerAnimations.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
// Frames come out of divisions by measured sizes; whatever they give, positions stay numbers that can be added.
CGFloat inRange(CGFloat value) {
  constexpr CGFloat farAway = 1e9;
  // Asked first because clamp lets a value that isn't a number through. So 0 / 0 becomes 0, and 1
  // / 0 becomes 1e9.
  return std::isnan(value) ? 0 : std::clamp(value, -farAway, farAway);
}
CGPoint inRange(CGPoint point) { return {inRange(point.x), inRange(point.y)}; }
CGRect inRange(const CGRect& rect) {
  // Sizes can't be negative either: a width of -5 becomes 0.
  return {inRange(rect.origin),
          {std::max<CGFloat>(inRange(rect.size.width), 0), std::max<CGFloat>(inRange(rect.size.height), 0)}};
}
CGAffineTransform inRange(CGAffineTransform t) {
  return {inRange(t.a), inRange(t.b), inRange(t.c), inRange(t.d), inRange(t.tx), inRange(t.ty)};
}
}

CALayer::CALayer() = default;

CALayer::~CALayer() {
  // Sublayers and the mask may live on in other hands, and would be left pointing at a layer that
  // is gone.
  for (auto& layer : sublayers_) layer->superlayer_ = nullptr;
  if (mask_) mask_->masked_ = nullptr;
}

CGPoint CALayer::position() const { return look_.position; }
void CALayer::setPosition(CGPoint position) { place("position", look_.position, inRange(position)); }
CGRect CALayer::bounds() const { return look_.bounds; }
void CALayer::setBounds(CGRect bounds) {
  bounds = inRange(bounds);
  // Has to be found out before place overwrites the old bounds.
  const bool isResized = bounds.size != look_.bounds.size;
  place("bounds", look_.bounds, bounds);
  // Moved bounds need a repaint only, but a new size calls for a new version. Inside a Moment the
  // size is just the one on screen for now, so the version stays.
  if (isResized && !isInMoment_) setNeedsDisplay();
}
CGRect CALayer::modelBounds() const { return modelBounds_.value_or(look_.bounds); }
CGPoint CALayer::anchorPoint() const { return look_.anchorPoint; }
void CALayer::setAnchorPoint(CGPoint point) { place(look_.anchorPoint, inRange(point)); }
CATransform3D CALayer::transform() const { return look_.transform; }
void CALayer::setTransform(CATransform3D transform) { place("transform", look_.transform, inRange(transform)); }

CGRect CALayer::frame() const {
  auto [size, anchor] = std::pair(look_.bounds.size, look_.anchorPoint);
  // The box lies around the anchor point as zero, since that is the point the transform turns
  // about. Size 100 by 50, anchor (0.5, 0.5) and position (200, 100) give a box at (-50, -25) and
  // a frame at (150, 75).
  CGRect box(-size.width * anchor.x, -size.height * anchor.y, size.width, size.height);
  if (look_.transform != CATransform3D()) box = look_.transform.apply(box);
  CGPoint origin{box.origin.x + look_.position.x, box.origin.y + look_.position.y};
  // Gives back the origin as it was set if the computed one differs by rounding alone, so a frame
  // that is read and set again changes nothing. For an origin of 100 the tolerance is about 1e-10;
  // once the position has really moved, the computed one counts.
  auto restore = [](CGFloat computed, CGFloat given) {
    constexpr CGFloat roundingError = 1e-12;
    return std::abs(computed - given) <= roundingError * (1 + std::abs(given)) ? given : computed;
  };
  return {{restore(origin.x, frameOrigin_.x), restore(origin.y, frameOrigin_.y)}, box.size};
}

void CALayer::setFrame(CGRect frame) {
  frame = inRange(frame);
  auto size = frame.size;
  // The frame is the size after the transform, so the bounds are found by going back through it:
  // at scale 2 a frame 100 wide needs bounds 50 wide. If the transform can't be inverted, the size
  // is taken as given.
  if (auto inverse = look_.transform.inverted(); inverse && look_.transform != CATransform3D())
    size = inverse->apply(CGRect({}, size)).size;
  auto anchor = look_.anchorPoint;
  // The same box as in frame(), but with the new size, so the position below puts its corner at
  // the origin asked for.
  CGRect box(-size.width * anchor.x, -size.height * anchor.y, size.width, size.height);
  if (look_.transform != CATransform3D()) box = look_.transform.apply(box);
  frameOrigin_ = frame.origin;
  // Through the setters, so a frame set in an animation block animates as bounds and position.
  setBounds({look_.bounds.origin, size});
  setPosition({frame.origin.x - box.origin.x, frame.origin.y - box.origin.y});
}

CGFloat CALayer::zPosition() const { return look_.zPosition; }
void CALayer::setZPosition(CGFloat position) { place(look_.zPosition, inRange(position)); }
CGFloat CALayer::opacity() const { return look_.opacity; }
void CALayer::setOpacity(CGFloat opacity) {
  // An opacity that isn't a number ends up as 0.
  place("opacity", look_.opacity, std::clamp<CGFloat>(inRange(opacity), 0, 1));
}
bool CALayer::isHidden() const { return look_.isHidden; }
void CALayer::setHidden(bool isHidden) { place(look_.isHidden, isHidden); }
Ref<UIColor> CALayer::backgroundColor() const { return look_.backgroundColor; }
void CALayer::setBackgroundColor(Ref<UIColor> color) {
  change("backgroundColor", look_.backgroundColor, std::move(color));
}
CGFloat CALayer::cornerRadius() const { return look_.cornerRadius; }
void CALayer::setCornerRadius(CGFloat radius) { change("cornerRadius", look_.cornerRadius, inRange(radius)); }
CGCornerCurve CALayer::cornerCurve() const { return look_.cornerCurve; }
void CALayer::setCornerCurve(CGCornerCurve curve) { change(look_.cornerCurve, curve); }
CACornerMask CALayer::maskedCorners() const { return look_.maskedCorners; }
void CALayer::setMaskedCorners(CACornerMask corners) { change(look_.maskedCorners, corners); }
bool CALayer::masksToBounds() const { return look_.masksToBounds; }
void CALayer::setMasksToBounds(bool masks) { change(look_.masksToBounds, masks); }
CGFloat CALayer::borderWidth() const { return look_.borderWidth; }
void CALayer::setBorderWidth(CGFloat width) { change(look_.borderWidth, inRange(width)); }
Ref<UIColor> CALayer::borderColor() const { return look_.borderColor; }
void CALayer::setBorderColor(Ref<UIColor> color) { change(look_.borderColor, std::move(color)); }
// With no colour stored, the shadow reads as black, also by key path.
Ref<UIColor> CALayer::shadowColor() const { return look_.shadowColor ? look_.shadowColor : UIColor::black(); }
void CALayer::setShadowColor(Ref<UIColor> color) { change(look_.shadowColor, std::move(color)); }
CGFloat CALayer::shadowRadius() const { return look_.shadowRadius; }
void CALayer::setShadowRadius(CGFloat radius) { change(look_.shadowRadius, inRange(radius)); }
CGSize CALayer::shadowOffset() const { return look_.shadowOffset; }
void CALayer::setShadowOffset(CGSize offset) {
  change(look_.shadowOffset, CGSize{inRange(offset.width), inRange(offset.height)});
}
CGFloat CALayer::shadowOpacity() const { return look_.shadowOpacity; }
void CALayer::setShadowOpacity(CGFloat opacity) { change(look_.shadowOpacity, inRange(opacity)); }
std::optional<CGPath> CALayer::shadowPath() const { return look_.shadowPath; }
void CALayer::setShadowPath(std::optional<CGPath> path) { change(look_.shadowPath, std::move(path)); }
std::optional<CAFilter> CALayer::compositingFilter() const { return look_.compositingFilter; }
void CALayer::setCompositingFilter(std::optional<CAFilter> filter) { change(look_.compositingFilter, filter); }
bool CALayer::allowsGroupBlending() const { return look_.allowsGroupBlending; }
void CALayer::setAllowsGroupBlending(bool allows) { change(look_.allowsGroupBlending, allows); }
CGFloat CALayer::contentsScale() const { return look_.contentsScale; }
void CALayer::setContentsScale(CGFloat scale) { look_.contentsScale = scale; }
bool CALayer::allowsEdgeAntialiasing() const { return look_.allowsEdgeAntialiasing; }
void CALayer::setAllowsEdgeAntialiasing(bool allows) { look_.allowsEdgeAntialiasing = allows; }
Ref<CALayer> CALayer::mask() const { return mask_; }
void CALayer::setMask(Ref<CALayer> mask) {
  // A mask that is this layer or lies above it would close a circle, and walks up the tree would
  // never end.
  if (mask == mask_ || (mask && isBelow(*mask))) return;
  if (mask_) mask_->masked_ = nullptr;
  if (mask) mask->masked_ = this;
  change(mask_, std::move(mask));
}

bool CALayer::isBelow(const CALayer& layer) const {
  // The way up leads from a mask to the layer it masks, so everything inside a mask counts as
  // below that layer too.
  for (auto* each = this; each; each = each->above())
    if (each == &layer) return true;
  return false;
}

void CALayer::addSublayer(Ref<CALayer> layer) {
  if (!layer || isBelow(*layer)) return;
  // Taken out of its old place first, so it is never listed twice. For a layer that is already
  // here this amounts to a move to the front.
  layer->removeFromSuperlayer();
  layer->superlayer_ = this;
  sublayers_.push_back(std::move(layer));
  setNeedsPaint();
}

void CALayer::insertSublayerBelow(Ref<CALayer> layer, const CALayer& sibling) {
  if (!layer || isBelow(*layer) || layer.get() == &sibling) return;
  addSublayer(std::move(layer));
  // Looked up after the adding, which may have moved the elements.
  auto place = std::find_if(sublayers_.begin(), sublayers_.end(), [&](auto& each) { return each.get() == &sibling; });
  // The new layer is last and is turned into place: with X below B, A B C X becomes A X B C. If
  // the sibling isn't in this layer, the new one stays in front.
  if (place != sublayers_.end()) std::rotate(place, sublayers_.end() - 1, sublayers_.end());
}

void CALayer::removeFromSuperlayer() {
  auto* superlayer = std::exchange(superlayer_, nullptr);
  if (!superlayer) return;
  auto& siblings = superlayer->sublayers_;
  auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& each) { return each.get() == this; });
  setNeedsPaint();
  // Held until the method returns, so that the layer can't be destroyed in the middle of the
  // erase.
  auto self = std::move(*place);  // may be the last to hold it
  siblings.erase(place);
}

std::vector<Ref<CALayer>> CALayer::sublayers() const { return sublayers_; }
Ref<CALayer> CALayer::superlayer() const { return superlayer_ ? weak(superlayer_).lock() : nullptr; }
Ref<UIView> CALayer::view() const { return view_ ? weak(view_).lock() : nullptr; }
void CALayer::setView(UIView* view) { view_ = view; }

namespace {
CGFloat depthOf(const Ref<CALayer>& layer) { return layer->zPosition(); }
}

std::vector<Ref<CALayer>> CALayer::sublayersByDepth() const {
  auto sublayers = sublayers_;
  // Stable, so layers of equal depth keep the order of adding: depths 0, 5, 0 give the first, the
  // third, then the second.
  if (!std::ranges::is_sorted(sublayers, {}, depthOf)) std::ranges::stable_sort(sublayers, {}, depthOf);
  return sublayers;
}

void CALayer::visitSublayersByDepth(const std::function<void(CALayer&)>& visit) const {
  if (std::ranges::is_sorted(sublayers_, {}, depthOf)) {  // as nearly always: then none is held for it
    for (const auto& layer : sublayers_) visit(*layer);
  } else {
    for (const auto& layer : sublayersByDepth()) visit(*layer);
  }
}

// Moves the anchor point to zero, applies the transform there and moves the result to the
// position. With bounds of 100 by 50 at zero, a centred anchor and position (200, 100), the point
// (0, 0) goes to (-50, -25) and on to (150, 75). Subtracting the origin of the bounds is what
// scrolls: raise it by 30 and the contents move up by 30.
CGAffineTransform CALayer::transformToSuperlayer() const {
  const auto& [bounds, anchor, position] = std::tie(look_.bounds, look_.anchorPoint, look_.position);
  return CGAffineTransform::translation(-bounds.minX() - anchor.x * bounds.width(),
                                        -bounds.minY() - anchor.y * bounds.height())
      .concatenating(look_.transform)
      .concatenating(CGAffineTransform::translation(position.x, position.y));
}

// Clipping to the bounds would cut the shadow off, so such a layer casts none.
bool CALayer::castsShadow() const { return look_.shadowOpacity > 0 && !look_.masksToBounds; }
bool CALayer::castsShadowOfContents() const {
  // A shadow path, or a background that isn't fully transparent, gives the shadow an outline;
  // without either it has to follow what is drawn.
  return castsShadow() && !shadowPath() && !(look_.backgroundColor && look_.backgroundColor->cgColor().alpha > 0);
}

void CALayer::willPaint(CGContext&) {}
bool CALayer::showsWhatLiesBehind() const { return false; }
void CALayer::draw(CGContext&) {
  if (auto owner = view()) owner->draw(bounds());
}
CGRect CALayer::drawnArea() const { return view_ ? view_->drawnArea() : bounds(); }
void CALayer::setNeedsDisplay() {
  // The version marks the look as different; asking for a repaint alone wouldn't.
  version_ = newVersion();
  setNeedsPaint();
}
void CALayer::setNeedsPaint() { UIApplication::setNeedsPaint(); }
std::uint64_t CALayer::newVersion() {
  // One counter for all layers, so numbers differ between layers as well as over time. The first
  // is 1.
  static std::uint64_t last = 0;
  return ++last;
}

// Key paths.

namespace {
// Numbers, flags and enums all travel as double, so true is 1; other types go into the variant as
// they are.
template <class T> CAValue toValue(const T& value) {
  if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    return static_cast<double>(value);
  } else {
    return value;
  }
}
// An empty optional becomes the empty value, which FromValue turns back into an empty optional.
template <class T> CAValue toValue(const std::optional<T>& value) { return value ? toValue(*value) : CAValue(); }

// A value of the wrong type doesn't fail but becomes the type's default: 0, false, an empty
// rectangle or no colour.
template <class T> struct FromValue {
  static T convert(const CAValue& value) {
    if constexpr (std::is_same_v<T, bool>) {
      auto* number = std::get_if<double>(&value);
      return number && *number != 0;
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
      auto* number = std::get_if<double>(&value);
      return number ? static_cast<T>(*number) : T{};
    } else {
      auto* found = std::get_if<T>(&value);
      return found ? *found : T{};
    }
  }
};
template <class T> struct FromValue<std::optional<T>> {
  static std::optional<T> convert(const CAValue& value) {
    // Only the empty value clears an optional property. One of the wrong type sets it, to the
    // default of its type.
    return std::holds_alternative<std::monostate>(value) ? std::nullopt : std::optional(FromValue<T>::convert(value));
  }
};

// Plain function pointers, so the functions put in here can't capture anything.
struct Property {
  CAValue (*get)(const CALayer&);
  void (*set)(CALayer&, const CAValue&);
};
// Makes the pair from two members of CALayer. The getter's result, without const and reference,
// decides what the setter's value is converted to. Virtual getters such as shadowPath still reach
// the override of a subclass.
template <auto getter, auto setter> Property property() {
  using Value = std::decay_t<std::invoke_result_t<decltype(getter), const CALayer&>>;
  return {[](const CALayer& layer) { return toValue((layer.*getter)()); },
          [](CALayer& layer, const CAValue& value) { (layer.*setter)(FromValue<Value>::convert(value)); }};
}

// Between -π and π, so a turn of 3π/2 reads as -π/2. An even positive scale cancels out.
CGFloat rotation(const CALayer& layer) { return std::atan2(layer.transform().b, layer.transform().a); }

const std::map<std::string, Property, std::less<>>& properties() {
  // Built at first use and never destroyed, so it can still be used while the program shuts down.
  static auto& all = *new std::map<std::string, Property, std::less<>>{
      {"frame", property<&CALayer::frame, &CALayer::setFrame>()},
      {"bounds", property<&CALayer::bounds, &CALayer::setBounds>()},
      {"position", property<&CALayer::position, &CALayer::setPosition>()},
      {"anchorPoint", property<&CALayer::anchorPoint, &CALayer::setAnchorPoint>()},
      {"transform", property<&CALayer::transform, &CALayer::setTransform>()},
      {"zPosition", property<&CALayer::zPosition, &CALayer::setZPosition>()},
      {"opacity", property<&CALayer::opacity, &CALayer::setOpacity>()},
      {"hidden", property<&CALayer::isHidden, &CALayer::setHidden>()},
      {"backgroundColor", property<&CALayer::backgroundColor, &CALayer::setBackgroundColor>()},
      {"cornerRadius", property<&CALayer::cornerRadius, &CALayer::setCornerRadius>()},
      {"cornerCurve", property<&CALayer::cornerCurve, &CALayer::setCornerCurve>()},
      {"maskedCorners", property<&CALayer::maskedCorners, &CALayer::setMaskedCorners>()},
      {"masksToBounds", property<&CALayer::masksToBounds, &CALayer::setMasksToBounds>()},
      {"borderWidth", property<&CALayer::borderWidth, &CALayer::setBorderWidth>()},
      {"borderColor", property<&CALayer::borderColor, &CALayer::setBorderColor>()},
      {"shadowColor", property<&CALayer::shadowColor, &CALayer::setShadowColor>()},
      {"shadowRadius", property<&CALayer::shadowRadius, &CALayer::setShadowRadius>()},
      {"shadowOffset", property<&CALayer::shadowOffset, &CALayer::setShadowOffset>()},
      {"shadowOpacity", property<&CALayer::shadowOpacity, &CALayer::setShadowOpacity>()},
      {"shadowPath", property<&CALayer::shadowPath, &CALayer::setShadowPath>()},
      {"compositingFilter", property<&CALayer::compositingFilter, &CALayer::setCompositingFilter>()},
      {"allowsGroupBlending", property<&CALayer::allowsGroupBlending, &CALayer::setAllowsGroupBlending>()},
      {"contentsScale", property<&CALayer::contentsScale, &CALayer::setContentsScale>()},
      {"allowsEdgeAntialiasing", property<&CALayer::allowsEdgeAntialiasing, &CALayer::setAllowsEdgeAntialiasing>()},
      {"bounds.size",
       {[](const CALayer& layer) { return toValue(layer.bounds().size); },
        [](CALayer& layer, const CAValue& value) {
          // Keys for parts of the bounds write the whole rectangle with the rest unchanged, so in
          // an animation block the change goes by the key "bounds".
          layer.setBounds({layer.bounds().origin, FromValue<CGSize>::convert(value)});
        }}},
      {"bounds.size.width",
       {[](const CALayer& layer) { return toValue(layer.bounds().width()); },
        [](CALayer& layer, const CAValue& value) {
          layer.setBounds({layer.bounds().origin, {FromValue<CGFloat>::convert(value), layer.bounds().height()}});
        }}},
      {"bounds.size.height",
       {[](const CALayer& layer) { return toValue(layer.bounds().height()); },
        [](CALayer& layer, const CAValue& value) {
          layer.setBounds({layer.bounds().origin, {layer.bounds().width(), FromValue<CGFloat>::convert(value)}});
        }}},
      {"transform.rotation.z",
       {[](const CALayer& layer) { return toValue(rotation(layer)); },
        [](CALayer& layer, const CAValue& value) {
          // Adds just the missing turn instead of replacing the transform, which would lose its
          // scale and translation: from 30° to 90° it turns by 60°.
          auto turn = CATransform3D::rotation(FromValue<CGFloat>::convert(value) - rotation(layer));
          // The turn comes first and the present transform after it, so the translation isn't
          // turned along.
          layer.setTransform(turn.concatenating(layer.transform()));
        }}},
  };
  return all;
}
const Property* propertyAt(const std::string& keyPath) {
  // The short name stands for the turn about z.
  auto found = properties().find(keyPath == "transform.rotation" ? "transform.rotation.z" : keyPath);
  return found == properties().end() ? nullptr : &found->second;
}
}

CAValue CALayer::value(const std::string& forKeyPath) const {
  auto* property = propertyAt(forKeyPath);
  // An unknown key path answers the empty value, the same as a property that is unset.
  return property ? property->get(*this) : CAValue();
}

void CALayer::setValue(const CAValue& value, const std::string& forKey) {
  // Unknown keys are ignored. For a known one the usual setter runs, with its range, repaint and
  // animation; an empty value resets a plain number to 0, not to its initial value, so opacity
  // becomes 0.
  if (auto* property = propertyAt(forKey)) property->set(*this, value);
}

}
