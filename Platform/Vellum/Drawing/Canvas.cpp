/*
 * Turns one pass over a node tree into changes of the UIKit view hierarchy. PictureStage::present
 * hands the root a Canvas; nodes add pictures with frames in host coordinates, and containers get
 * an inner Canvas for their content. The lists are only compared with the container's subviews in
 * finish(), so everything wanted has to be added before it: what is missing is dismissed, the rest
 * put in order, and newcomers are animated in. The stage is shared by the canvases and outlasts
 * them, since it remembers pictures whose departure is still running.
 */
#include "Platform/Vellum/Drawing/Canvas.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>
#include <utility>

#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"
#include "Platform/Vellum/Core/EnvironmentValues.h"
#include "Platform/Vellum/Core/Node.h"

namespace CorvinaKit::Vellum {

namespace {

// Its address is the key under which a picture keeps its transition; the value is not used.
const char transitionKey = 0;
struct KeptTransition : Object {  // how a picture goes that doesn't just fade
  AnyTransition transition;
};

CGAffineTransform scaled(const UIView& picture, const AnyTransition::Scale& scaling) {
  auto size = picture.bounds().size;
  // Keeps the factor above zero, so that the transform can still be inverted.
  auto factor = std::max(scaling.factor, 0.001);
  CGPoint fixed{(scaling.anchor.x - 0.5) * size.width, (scaling.anchor.y - 0.5) * size.height};
  // Scaling works around the centre, and the shift puts the anchor back where it was. For a 100 by
  // 40 picture with anchor (0, 0) and factor 0.5, the corner at (-50, -20) from the centre goes to
  // (-25, -10), and the shift of (-25, -10) returns it to (-50, -20).
  return CGAffineTransform::scale(factor, factor)
      .concatenating(CGAffineTransform::translation(fixed.x * (1 - factor), fixed.y * (1 - factor)))
      .concatenating(picture.transform());
}

// How it looks before it has come and when it has gone.
void applyOutside(UIView& picture, const AnyTransition& transition) {
  if (transition.fades()) picture.setAlpha(0);
  if (transition.scaling()) picture.setTransform(scaled(picture, *transition.scaling()));
}

CGRect toPixels(const CGRect& frame, CGFloat scale) {
  // Edges are rounded, not sizes, so two frames that share an edge still share it afterwards.
  // Values that aren't finite are passed through.
  auto edge = [&](CGFloat value) { return std::isfinite(value) ? roundedToScale(value, scale) : value; };
  CGPoint near{edge(frame.minX()), edge(frame.minY())};
  return {near.x, near.y, edge(frame.maxX()) - near.x, edge(frame.maxY()) - near.y};
}

// UIKit's frame is not meaningful under a transform, so a transformed picture is placed by its
// bounds and centre. The origin of the bounds is kept.
void putAt(UIView& picture, const CGRect& frame) {
  if (picture.transform() == CGAffineTransform{}) {
    if (picture.frame() != frame) picture.setFrame(frame);
    return;
  }
  CGRect bounds(picture.bounds().origin, frame.size);
  CGPoint center{frame.midX(), frame.midY()};
  if (picture.bounds() != bounds) picture.setBounds(bounds);
  if (picture.center() != center) picture.setCenter(center);
}

}

void perform(const std::optional<Animation>& animation, const Block& changes, Block completion) {
  // Without an animation the completion runs before this returns, so callers must be ready for it
  // at once as well as later.
  if (!animation || animation->duration <= 0) {
    UIView::performWithoutAnimation(changes);
    if (completion) completion();
    return;
  }
  auto animator = make<UIViewPropertyAnimator>(animation->duration,
                                               UICubicTimingParameters{animation->control1, animation->control2});
  animator->addAnimations(changes);
  if (completion)
    animator->addCompletion([completion = std::move(completion)](UIViewAnimatingPosition) { completion(); });
  animator->startAnimation();
}

void PictureStage::present(Node& root, UIView& host, const std::optional<Animation>& animation) {
  // The first round never animates, whatever it is given.
  bool isFirst = !std::exchange(hasPresented_, true);
  auto shown = isFirst ? std::nullopt : animation;
  auto paint = [&] {
    Canvas canvas(*this, host, host.bounds().origin, root.environment().get<DisplayScaleKey>(), shown);
    root.present(canvas);
    canvas.finish();
  };
  if (shown) {
    perform(shown, paint);
  } else {
    paint();  // frames still move in an animation around the host's layout
  }
}

bool PictureStage::isLeaving(const UIView& picture) const {
  return std::any_of(leaving_.begin(), leaving_.end(), [&](auto& each) { return each.picture.get() == &picture; });
}

void PictureStage::dismiss(const Ref<UIView>& picture, const std::optional<Animation>& animation) {
  if (!animation) return picture->removeFromSuperview();
  // The look is saved before the animation changes it, because takeBack restores these values.
  leaving_.push_back({picture, picture->alpha(), picture->transform(), picture->isUserInteractionEnabled()});
  // A picture without a kept transition just fades.
  auto kept = as<KeptTransition>(picture->associatedObject(&transitionKey));
  auto transition = kept ? kept->transition : AnyTransition::opacity();
  picture->setUserInteractionEnabled(false);
  perform(
      animation, [&] { applyOutside(*picture, transition); },
      weakly(this, [picture = Weak<UIView>(picture)](PictureStage& stage) {
        auto gone = picture.lock();
        // A picture that was taken back in the meantime is no longer in the list and stays where
        // it is.
        if (!gone || !stage.isLeaving(*gone)) return;
        gone->removeFromSuperview();
        // Restores the look even though the picture is gone from the screen, so that it can be
        // added again later.
        stage.takeBack(*gone);
      }));
}

void PictureStage::takeBack(const UIView& picture) {
  auto found =
      std::find_if(leaving_.begin(), leaving_.end(), [&](auto& each) { return each.picture.get() == &picture; });
  if (found == leaving_.end()) return;
  auto back = std::move(*found);
  leaving_.erase(found);
  back.picture->setAlpha(back.alpha);
  back.picture->setTransform(back.transform);
  back.picture->setUserInteractionEnabled(back.tookTouches);
}

Canvas::Canvas(PictureStage& stage, UIView& container, CGPoint origin, CGFloat scale,
               std::optional<Animation> animation)
    : stage_(stage),
      container_(container),
      origin_(origin),
      scale_(scale),
      animation_(animation),
      leavingAnimation_(animation) {}

void Canvas::add(const Ref<UIView>& picture, const CGRect& frame) {
  // Has to come before placing: putAt looks at the transform, which may still be that of the
  // departure.
  if (stage_.isLeaving(*picture)) stage_.takeBack(*picture);
  // Rounded in host coordinates first and shifted afterwards. The origin of an inner canvas is
  // rounded in the same way, so nesting adds no rounding of its own.
  auto place = toPixels(frame, scale_).offsetBy(-origin_.x, -origin_.y);
  pictures_.push_back(picture);
  if (picture->superview().get() == &container_) return putAt(*picture, place);
  // A newcomer is put in place at once, or it would be seen moving there from wherever it was
  // last.
  UIView::performWithoutAnimation([&] { putAt(*picture, place); });
  if (animation_) arrivals_.push_back({picture, transition_, animation_});
  Ref<KeptTransition> kept;
  if (transition_ != AnyTransition::opacity()) {
    kept = make<KeptTransition>();
    kept->transition = transition_;
  }
  // Also set when null, which clears the transition a reused picture had from an earlier arrival.
  picture->setAssociatedObject(&transitionKey, kept);
}

void Canvas::add(const Ref<UIView>& picture, const CGRect& frame, UIView& container, const Paint& content) {
  bool isNew = picture->superview().get() != &container_;
  add(picture, frame);
  if (!isNew) return fill(container, frame, content);
  auto outer = std::exchange(animation_, std::nullopt);  // it comes as a whole
  UIView::performWithoutAnimation([&] { fill(container, frame, content); });
  animation_ = outer;
}

void Canvas::fill(UIView& container, const CGRect& frame, const Paint& content) {
  Canvas inner(stage_, container, toPixels(frame, scale_).origin, scale_, animation_);
  content(inner);
  inner.finish();
}

void Canvas::animated(std::optional<Animation> animation, const Paint& content) {
  // Stays set after the content has been painted, because departures are only found in finish().
  if (animation) leavingAnimation_ = animation;
  auto outer = std::exchange(animation_, std::move(animation));
  perform(animation_, [&] { content(*this); });
  animation_ = std::move(outer);
}

void Canvas::coming(const AnyTransition& transition, const Paint& content) {
  auto outer = std::exchange(transition_, transition);
  content(*this);
  transition_ = outer;
}

void Canvas::addLayer(double zIndex, const Paint& content) {
  auto begin = pictures_.size();
  content(*this);
  // Notes positions in pictures_, not the pictures, so nothing may reorder that range before the
  // layers are sorted.
  layers_.push_back({zIndex, begin, pictures_.size()});
}

void Canvas::addInLayers(const Paint& content) {
  // Sets the outer layers aside, so nested calls sort just their own.
  auto outer = std::exchange(layers_, {});
  auto begin = pictures_.size();
  content(*this);
  auto layers = std::exchange(layers_, std::move(outer));
  auto isBelow = [](const Layer& left, const Layer& right) { return left.zIndex < right.zIndex; };
  if (std::is_sorted(layers.begin(), layers.end(), isBelow)) return;
  // Stable, so equal indexes keep their order: pictures a, b, c with indexes 1, 0, 1 become b, a,
  // c. The result is written back over the same range, which requires that the content adds its
  // pictures through addLayer.
  std::stable_sort(layers.begin(), layers.end(), isBelow);
  std::vector<Ref<UIView>> sorted;
  for (auto& layer : layers)
    for (auto i = layer.begin; i < layer.end; ++i) sorted.push_back(pictures_[i]);
  std::move(sorted.begin(), sorted.end(), pictures_.begin() + static_cast<std::ptrdiff_t>(begin));
}

void Canvas::finish() {
  // Comes first so that the newcomers are in the container when their animation starts.
  arrange();
  for (auto& [picture, transition, animation] : arrivals_) {
    auto alpha = picture->alpha();
    auto transform = picture->transform();
    UIView::performWithoutAnimation([&] { applyOutside(*picture, transition); });
    perform(animation, [&] {
      picture->setAlpha(alpha);
      picture->setTransform(transform);
    });
  }
}

void Canvas::arrange() {
  auto present = container_.subviews();
  if (present == pictures_) return;
  std::unordered_set<const UIView*> wanted;
  for (auto& picture : pictures_) wanted.insert(picture.get());
  for (auto& picture : present)
    if (!wanted.contains(picture.get()) && !stage_.isLeaving(*picture)) stage_.dismiss(picture, leavingAnimation_);

  // Read again, since a dismissal without animation removes its picture at once.
  present = container_.subviews();
  std::size_t index = 0;
  for (auto& picture : pictures_) {
    while (index < present.size() && stage_.isLeaving(*present[index])) ++index;  // stays below what comes
    if (index >= present.size() || present[index] != picture) {
      // The local list is changed in step with the container, so index stays right for both. With
      // a, b, c present and c, a, b wanted, moving c to the front is the single insertion; a and b
      // then match.
      container_.insertSubviewAt(picture, static_cast<int>(index));
      if (auto old = std::find(present.begin() + static_cast<std::ptrdiff_t>(index), present.end(), picture);
          old != present.end())
        present.erase(old);
      present.insert(present.begin() + static_cast<std::ptrdiff_t>(index), picture);
    }
    ++index;
  }
}

}
