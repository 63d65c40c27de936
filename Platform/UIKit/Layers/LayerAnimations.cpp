/*
 * Puts animated values on top of a layer's model values and takes them off again. Keyed animations
 * and the distances left by view animations gather in a LayerAnimations that a layer gets on first
 * use, and a static list of such layers tells whether another frame is needed. To show a point in
 * time, a Moment writes the animated values into the layer itself, and its destructor puts the
 * model's back. Whatever reads the layer in between sees what is on screen.
 */
#include "Platform/UIKit/Layers/LayerAnimations.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>
#include <utility>

#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Layers/AnimatedValue.h"
#include "Platform/UIKit/Layers/AnimationBlock.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
// Repeat counts from here on count as going on for ever: completion blocks don't wait for them,
// and their motion is endless rather than passing.
constexpr double endless = 1e9;

// What slides would look soft between two pixels, and has to be painted anew in each frame.
CAValue awayInWholePixels(const CAValue& place, const CAValue& model, const UIView& view) {
  // Rounds the way still to go and not the place itself, so the layer keeps the pixel fraction of
  // its end. With two pixels to a point, an end of 10.25 and a place of 13.4 are 3.15 apart, which
  // becomes 3 and gives 13.25.
  const auto away = [&](CGFloat from, CGFloat to) { return from + roundToViewScale(to - from, view); };
  if (const auto* point = std::get_if<CGPoint>(&place), *end = std::get_if<CGPoint>(&model); point && end)
    return CGPoint{away(end->x, point->x), away(end->y, point->y)};
  const auto *moved = std::get_if<CATransform3D>(&place), *end = std::get_if<CATransform3D>(&model);
  const auto isTurnedAlike = [](const CATransform3D& a, const CATransform3D& b) {
    return std::tie(a.a, a.b, a.c, a.d) == std::tie(b.a, b.b, b.c, b.d);
  };
  // Only a shift is rounded. If the scale or turn differs from the model's, the value stays as it
  // is.
  if (!moved || !end || !isTurnedAlike(*moved, *end)) return place;
  return CATransform3D{moved->a, moved->b, moved->c, moved->d, away(end->tx, moved->tx), away(end->ty, moved->ty)};
}

// The references are weak, so being listed doesn't keep a layer alive.
std::vector<Weak<CALayer>>& animatingLayers() {
  static auto& layers = *new std::vector<Weak<CALayer>>;
  return layers;
}

// Gives nothing where the model's value should show: before the begin, unless the fill mode is
// both, and after the end, unless the animation stays and fills.
std::optional<CAValue> valueAt(const LayerAnimations::Keyed& keyed, double time, const CAValue& model) {
  auto& animation = *keyed.animation;
  using FillMode = CAAnimation::FillMode;
  double elapsed = time - keyed.begin, rounds = animation.repeatCount() > 0 ? animation.repeatCount() : 1;
  if (elapsed < 0 && animation.fillMode() != FillMode::both) return std::nullopt;
  if (time < keyed.end()) {
    // With rounds of 1 second, 2.5 seconds are round 2, counted from 0, and 0.5 into it.
    double round = keyed.duration > 0 ? std::floor(std::max(elapsed, 0.0) / keyed.duration) : 0;
    return animation.valueAt(std::max(elapsed, 0.0) - round * keyed.duration, static_cast<int>(round), model);
  }
  if (animation.isRemovedOnCompletion() || animation.fillMode() == FillMode::removed) return std::nullopt;
  // The end belongs to the last round, not to the start of another: 3 rounds end in round 2 at its
  // full duration, and 2.5 rounds end in round 2 at half of it.
  double last = std::ceil(rounds) - 1;
  return animation.valueAt((rounds - last) * keyed.duration, static_cast<int>(last), model);
}
}

double LayerAnimations::Keyed::end() const {
  return begin + duration * (animation->repeatCount() > 0 ? animation->repeatCount() : 1);
}

bool LayerAnimations::isEmpty() const { return keyed.empty() && distances.empty() && !fade && !visibleUntil; }

// Taking the greater motion relies on the order none, endless, passing in the enum.
LayerAnimations::Motion LayerAnimations::motionAt(double time) const {
  auto motion = distances.empty() && !fade && !visibleUntil ? Motion::none : Motion::passing;
  for (const auto& each : keyed)
    if (each.end() > time)
      motion = std::max(motion, each.animation->repeatCount() < endless ? Motion::passing : Motion::endless);
  return motion;
}

void LayerAnimations::dropEnded(double time, bool isInWindow) {
  if (isInWindow)
    std::erase_if(keyed, [&](auto& each) { return each.animation->isRemovedOnCompletion() && each.end() <= time; });
  std::erase_if(distances, [&](auto& each) { return each.block->remainingAt(time) == 0; });
  if (fade && fade->block->remainingAt(time) == 0) fade.reset();
  if (visibleUntil && visibleUntil->remainingAt(time) == 0) visibleUntil.reset();
}

LayerAnimations::Motion LayerAnimations::visibleMotionAt(double time) {
  auto motion = Motion::none;
  std::erase_if(animatingLayers(), [&](auto& each) {
    auto layer = each.lock();
    if (!layer || !layer->animations_) return true;
    auto& animations = *layer->animations_;
    // Asked before the ended ones are dropped, so that a distance or fade that has just run out
    // still brings a last frame.
    if (motion != Motion::passing && layer->isVisible()) motion = std::max(motion, animations.motionAt(time));
    auto count = animations.keyed.size();
    animations.dropEnded(time, layer->isInWindow());
    if (animations.keyed.size() != count) motion = Motion::passing;  // to the model's values
    if (!animations.isEmpty()) return false;
    layer->animations_.reset();
    return true;
  });
  return motion;
}

void LayerAnimations::reset() {
  for (auto& each : std::exchange(animatingLayers(), {}))
    if (auto layer = each.lock()) layer->animations_.reset();
}

// Adding and removing

LayerAnimations& CALayer::animations() {
  // The layer joins the list when its animations come into being; a layer without any is taken off
  // it by visibleMotionAt().
  if (!animations_) {
    animations_ = std::make_unique<LayerAnimations>();
    animatingLayers().push_back(weak(this));
  }
  dropEndedAnimations();
  setNeedsPaint();
  return *animations_;
}

void CALayer::dropEndedAnimations() const {
  if (animations_) animations_->dropEnded(CACurrentMediaTime(), isInWindow());
}

bool CALayer::isVisible() const {
  for (auto* layer = this;; layer = layer->above()) {
    // One hidden layer on the way up hides this one, unless a running animation keeps that layer
    // showing.
    if (layer->isHidden() && !(layer->animations_ && layer->animations_->visibleUntil)) return false;
    if (!layer->above()) return layer->isInWindow();
  }
}
bool CALayer::isInWindow() const {
  auto* top = this;
  while (top->above()) top = top->above();
  auto owner = top->view();
  return owner && owner->window();
}

void CALayer::add(Ref<CAAnimation> animation, const std::string& forKey) {
  if (!animation) return;
  // The layer runs a copy, so later changes to the caller's animation have no effect here.
  LayerAnimations::Keyed keyed{forKey, animation->copy(), animation->beginTime()};
  if (animation->beginTimeMode() == CAAnimation::BeginTimeMode::relative) keyed.begin += CACurrentMediaTime();
  // Written this way round, the test also catches a duration that isn't a number.
  if (!(animation->duration() > 0)) keyed.animation->setDuration(CATransaction::animationDuration());
  keyed.duration = keyed.animation->duration();
  if (animation->repeatCount() < endless) CATransaction::willAnimateUntil(keyed.end());
  std::erase_if(animations().keyed, [&](auto& each) { return each.key == forKey; });
  animations().keyed.push_back(std::move(keyed));
}

Ref<CAAnimation> CALayer::animation(const std::string& forKey) const {
  if (!animations_) return nullptr;
  dropEndedAnimations();
  for (auto& each : animations_->keyed)
    if (each.key == forKey) return each.animation;
  return nullptr;
}

std::vector<std::string> CALayer::animationKeys() const {
  std::vector<std::string> keys;
  if (!animations_) return keys;
  dropEndedAnimations();
  for (auto& each : animations_->keyed) keys.push_back(each.key);
  return keys;
}

void CALayer::removeAnimation(const std::string& forKey) {
  if (!animations_) return;
  std::erase_if(animations_->keyed, [&](auto& each) { return each.key == forKey; });
  setNeedsDisplay();
}

void CALayer::removeAllAnimations() {
  if (!animations_) return;
  // What has already ended goes first, so only blocks with something still running here count as
  // interrupted.
  dropEndedAnimations();
  for (auto& each : animations_->distances) each.block->wasInterrupted = true;
  if (animations_->fade) animations_->fade->block->wasInterrupted = true;
  animations_.reset();
  setNeedsDisplay();
}

// View animations

bool CALayer::isAnimating() { return AnimationBlock::current() != nullptr; }

void CALayer::animateChange(const std::string& key, const CAValue& from, const CAValue& to) {
  auto owner = view();
  auto block = AnimationBlock::current();
  if (!owner || !block || !owner->shouldAnimateProperty(key)) return;
  // Noted even before the distance is kept, so the block knows which views were resized under this
  // option.
  if (block->options & UIViewAnimationOptions::layoutSubviews && key == "bounds") block->resized.push_back(owner);
  LayerAnimations::Distance distance{key, from, to, block};
  if (std::holds_alternative<Ref<UIColor>>(from)) {
    owner->performAsCurrent([&] {
      distance.from = mixed(from, to, 0);
      distance.to = mixed(from, to, 1);
    });
  }
  // Distances are added and don't replace each other: a change made during another starts from
  // what is on screen, without a jump.
  animations().distances.push_back(std::move(distance));
  CATransaction::willAnimateUntil(block->end());
}

void CALayer::stayVisibleWhileAnimating() {
  if (auto block = AnimationBlock::current()) animations().visibleUntil = block;
}

// What is on screen

CALayer::Moment::Moment(CALayer& layer, double time) : layer_(layer) {
  // A Moment inside another on the same layer finds the animated values already written. It reads
  // the fade and the motion but must not write or restore anything.
  isOutermost_ = !std::exchange(layer.isInMoment_, true);
  if (!layer.animations_) return;
  auto& animations = *layer.animations_;
  if (animations.fade) {
    oldLook = animations.fade->oldLook;
    oldLookOpacity = animations.fade->block->remainingAt(time);
  }
  isAnimating = animations.motionAt(time) != LayerAnimations::Motion::none;
  if (!isOutermost_) return;
  for (auto& keyed : animations.keyed) {
    auto keyPath = keyed.animation->animatedKeyPath();
    if (keyPath.empty()) continue;
    // Goes in the order of adding, and each animation starts from a value that already holds the
    // ones before it.
    if (auto value = valueAt(keyed, time, layer.value(keyPath))) show(keyPath, *value);
  }
  std::map<std::string, CAValue> sums;
  for (auto& [key, from, to, block] : animations.distances)
    if (auto remaining = block->remainingAt(time)) {
      // Take a model opacity of 0.5, a change from 0 to 1 with 0.25 remaining and one from 1 to
      // 0.5 with 0.8 remaining. The sum is 0.5 - 0.25 + 0.4 = 0.65.
      auto& sum = sums.try_emplace(key, layer.value(key)).first->second;
      sum = moved(sum, to, from, remaining);
    }
  // Has to come before the sums are written, because layer.value() must still give the place
  // without the distances. A layer whose bounds move too isn't rounded.
  if (const auto owner = layer.view(); owner && !sums.contains("bounds"))
    for (const std::string key : {"position", "transform"})
      if (const auto sum = sums.find(key); sum != sums.end())
        sum->second = awayInWholePixels(sum->second, layer.value(key), *owner);
  for (auto& [key, value] : sums) show(key, value);
  if (animations.visibleUntil && animations.visibleUntil->remainingAt(time) > 0) show("hidden", CAValue(0.0));
  const auto isOpacity = [](const auto& each) { return each.first == "opacity" || each.first == "hidden"; };
  const auto isPlace = [](const auto& each) { return each.first == "transform" || each.first == "position"; };
  // Both flags go by the properties saved in model_, so they can be told only after everything has
  // been shown.
  isFading = !oldLook && !model_.empty() && std::ranges::all_of(model_, isOpacity);
  isMoving = !oldLook && !model_.empty() && std::ranges::all_of(model_, isPlace);
}

void CALayer::Moment::show(const std::string& keyPath, const CAValue& value) {
  // Saves the whole property behind a key path, such as transform for transform.rotation.z, and
  // only at the first write. A second save would take an animated value for the model's.
  auto property = keyPath.substr(0, keyPath.find('.'));
  if (std::none_of(model_.begin(), model_.end(), [&](auto& each) { return each.first == property; })) {
    model_.emplace_back(property, layer_.value(property));
    if (property == "bounds") layer_.modelBounds_ = layer_.bounds();
  }
  layer_.setValue(withinRange(value), keyPath);
}

CALayer::Moment::~Moment() {
  if (!isOutermost_) return;
  // The values go back while the layer still counts as being in a Moment; the mark is cleared
  // last.
  for (auto& [property, value] : model_) layer_.setValue(value, property);
  layer_.modelBounds_.reset();
  layer_.isInMoment_ = false;
}

Ref<CALayer> CALayer::presentation() const {
  if (!isInWindow()) return nullptr;
  auto copy = make<CALayer>();
  // The look and the origin have to be copied before the Moment ends, as the layer then has its
  // model values back. That restoring is what allows the const_cast.
  auto take = [&] {
    Moment moment(const_cast<CALayer&>(*this), CACurrentMediaTime());
    copy->look_ = look_;
    copy->frameOrigin_ = frameOrigin_;
  };
  if (auto owner = view()) {
    owner->performAsCurrent(take);
  } else {
    take();
  }
  return copy;
}

}
