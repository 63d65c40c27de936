// Pictures of views: of whole windows and screens, and of a view as it looks now.
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layers/AnimationBlock.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CALayerPainter.h"
#include "Platform/UIKit/Layers/LayerAnimations.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UIWindow::paint(CGContext& context) { CALayerPainter(context, CACurrentMediaTime()).paint(*layer()); }

void UIScreen::paint(CGContext& context) {
  auto windows = UIApplication::shared()->windows();
  // Painted from the last to the first, so the first window in the list ends up on top.
  for (auto window = windows.rbegin(); window != windows.rend(); ++window) (*window)->paint(context);
}

namespace {

struct UpTo : CALayerPainter::Guide {  // paints what lies behind a layer
  explicit UpTo(const CALayer& layer) : end(layer) {}
  // Latches: the end layer and whatever is asked about after it are outside. This rests on the
  // painter asking in painting order, and makes a guide good for one painting.
  bool isOutside(const CALayer& layer) const override { return hasCome = hasCome || &layer == &end; }
  bool isCovered(const CALayer&) const override { return false; }
  CGFloat opacityOf(const CALayer& layer) const override { return layer.opacity(); }
  void didPaint(const CALayer&, CALayerPainter::Ink) override {}
  const CALayer& end;
  mutable bool hasCome = false;
};

// Gathers the transforms from the layer up to the root and paints the root through their inverse,
// so that what lies behind lands in the layer's own coordinates. Nothing is painted for a layer
// without a superlayer, or when the transforms can't be inverted, as with a scale of 0.
void paintWhatLiesBehind(CALayer& layer, CGContext& context) {
  auto root = strong(&layer);
  auto toScreen = root->transformToSuperlayer();
  while (const auto above = root->superlayer()) {
    root = above;
    toScreen = toScreen.concatenating(root->transformToSuperlayer());
  }
  const auto fromScreen = toScreen.inverted();
  if (root.get() == &layer || !fromScreen) return;
  UpTo guide(layer);
  CALayerPainter painter(context, CACurrentMediaTime());
  painter.setGuide(guide);
  context.saveGState();
  context.concatenate(*fromScreen);
  painter.paint(*root);
  context.restoreGState();
}

}

Ref<CGImage> CALayer::picture(const CGRect& of, CGFloat scale) {
  if (of.isEmpty()) return nullptr;
  auto context = make<CGContext>(of.size, scale);
  const auto isEffect = [](const CALayer& each) { return each.showsWhatLiesBehind(); };
  if (isEffect(*this) || CALayerPainter::holds(*this, isEffect)) {  // what lies behind isn't in the picture by itself
    context->saveGState();
    context->concatenate(CGAffineTransform::translation(-of.minX(), -of.minY()));
    paintWhatLiesBehind(*this, *context);
    context->restoreGState();
  }
  // Opened after what lies behind is painted, so effects find it beneath them while the picture
  // taken at the end holds just the layer's own painting.
  context->beginTransparencyLayer();
  Moment moment(*this, CACurrentMediaTime());
  auto mask = std::exchange(mask_, nullptr);
  auto look = look_;
  auto bounds = look.bounds;
  // Puts the corner of the wanted part at 0. For bounds of 100 by 100 with the anchor in the
  // middle and a part from x 40, the position is 50 - 40 = 10, so the layer begins at -40.
  look_.position = {bounds.minX() + bounds.width() * look.anchorPoint.x - of.minX(),
                    bounds.minY() + bounds.height() * look.anchorPoint.y - of.minY()};
  look_.transform = {};
  look_.opacity = 1;
  look_.isHidden = false;
  look_.compositingFilter.reset();
  CALayerPainter(*context, CACurrentMediaTime()).paint(*this);
  // The look and the mask were changed on the live layer for this one painting and must both go
  // back, or the view itself would stay opaque, unmasked and moved.
  look_ = std::move(look);
  mask_ = std::move(mask);
  return context->takeTransparencyLayer();
}

void CALayer::fadeWhileAnimating(Ref<CGImage> oldLook) {
  const auto during = AnimationBlock::current();
  if (!during || !isVisible()) return;
  // Takes the layer as it is at this moment, so the call has to come before the changes that are
  // to fade in.
  if (!oldLook) oldLook = picture(bounds(), UIScreen::main()->scale());
  if (oldLook) animations().fade = {std::move(oldLook), during};
}

Ref<UIView> UIView::snapshotView(bool afterScreenUpdates) {
  return resizableSnapshotView(bounds(), afterScreenUpdates, {});
}
Ref<UIView> UIView::resizableSnapshotView(CGRect from, bool afterScreenUpdates, UIEdgeInsets withCapInsets) {
  if (afterScreenUpdates) layoutIfNeeded();
  // A view whose traits hold no scale yet gets one pixel per point.
  auto scale = traitCollection().displayScale > 0 ? traitCollection().displayScale : 1;
  auto picture = layer()->picture(from, scale);
  if (!picture) return nullptr;
  auto image = make<UIImage>(picture, scale);
  return make<UIImageView>(withCapInsets == UIEdgeInsets() ? image : image->resizable(withCapInsets));
}

void UIView::transition(Ref<UIView> with, double duration, std::uint32_t options, Block changes,
                        Completion completion) {
  auto block = AnimationBlock::make(duration, 0, options);
  // The old look is caught inside the block, where there is a current animation for the fade to
  // follow, and before the changes. Unless animated content is allowed, these take effect at once
  // and just the fade between the two looks is seen.
  AnimationBlock::run(block, [&] {
    if (with) with->layer()->fadeWhileAnimating();
    if (!changes) return;
    if (options & UIViewAnimationOptions::allowAnimatedContent) {
      changes();
    } else {
      performWithoutAnimation(changes);
    }
  });
  AnimationBlock::complete(block, std::move(completion));
}

}
