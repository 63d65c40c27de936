/*
 * Shows an image, placed by the content mode, or a chosen part of it stretched over the view.
 * shownImage() applies the symbol configuration, and sizes, baselines and drawing all start from
 * its result rather than from image_. placeOf() works out the image's rectangle for both draw()
 * and drawnArea(), so the area reported matches what is painted.
 */
#include "Platform/UIKit/UIImageView.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

void UIImageView::init(CGRect frame) {
  UIView::init(frame);
  setUserInteractionEnabled(false);
}
void UIImageView::init(Ref<UIImage> image) {
  init(CGRect({}, image ? image->size() : CGSize()));
  setImage(std::move(image));
}

Ref<UIImage> UIImageView::image() const { return image_; }
void UIImageView::setImage(Ref<UIImage> image) {
  if (image == image_) return;
  // Has to be read before the image is replaced. Layout is only disturbed if the size differs, so
  // swapping images of equal size costs just a redraw.
  auto old = intrinsicContentSize();
  image_ = std::move(image);
  setNeedsDisplay();
  if (intrinsicContentSize() != old) invalidateIntrinsicContentSize();
}

void UIImageView::setPreferredSymbolConfiguration(std::optional<UIImageSymbolConfiguration> configuration) {
  if (configuration == symbolConfiguration_) return;
  symbolConfiguration_ = std::move(configuration);
  setNeedsDisplay();
  // Done without comparing sizes, unlike in setImage().
  invalidateIntrinsicContentSize();
}
Ref<UIImage> UIImageView::shownImage() const {
  return image_ && symbolConfiguration_ ? image_->withConfiguration(*symbolConfiguration_) : image_;
}

CGSize UIImageView::intrinsicContentSize() const {
  auto image = shownImage();
  // Without an image the answer is UIView's own, whereas sizeThatFits() gives zero.
  return image ? image->size() : UIView::intrinsicContentSize();
}
CGSize UIImageView::sizeThatFits(CGSize) const {
  auto image = shownImage();
  return image ? image->size() : CGSize();
}

CGFloat UIImageView::lastBaselineFromBottom() const {
  auto image = shownImage();
  return image ? image->baselineOffsetFromBottom().value_or(0) : 0;
}
// An image has a single baseline, so the first is the last seen from the top: at height 24 and 5
// from the bottom, it is 19.
CGFloat UIImageView::firstBaselineFromTop() const { return bounds().height() - lastBaselineFromBottom(); }

CGRect UIImageView::placeOf(CGSize image) const {
  using enum ContentMode;
  auto mode = contentMode();
  auto box = bounds();
  // These modes fill the bounds, and so does an image without width or height, which has no aspect
  // ratio to keep.
  if (mode == scaleToFill || mode == redraw || image.width <= 0 || image.height <= 0) return box;
  if (mode == scaleAspectFit || mode == scaleAspectFill) return aspectRect(image, box, mode == scaleAspectFill);
  // A mode that names no side on an axis is centred there, so `top` is centred horizontally. An
  // image 20 wide in a box from 0 to 100 starts at 0, 80 or 40 for left, right or centre.
  bool isLeft = mode == left || mode == topLeft || mode == bottomLeft;
  bool isRight = mode == right || mode == topRight || mode == bottomRight;
  bool isTop = mode == top || mode == topLeft || mode == topRight;
  bool isBottom = mode == bottom || mode == bottomLeft || mode == bottomRight;
  auto x = isLeft ? box.minX() : isRight ? box.maxX() - image.width : box.midX() - image.width / 2;
  auto y = isTop ? box.minY() : isBottom ? box.maxY() - image.height : box.midY() - image.height / 2;
  return {{roundToViewScale(x, *this), roundToViewScale(y, *this)}, image};
}

void UIImageView::setContentRect(CGRect rect, CGSize forContentSize) {
  bool isSound = rect.width() > 0 && rect.height() > 0 && forContentSize.width > 0 && forContentSize.height > 0;
  auto [width, height] = forContentSize;
  // Stored as fractions of the content, so it holds for any size of image. The rectangle (50, 0,
  // 50, 100) of content 200 by 100 becomes (0.25, 0, 0.25, 1); an empty rectangle or size means
  // the whole image.
  contentRect_ = isSound
                     ? CGRect(rect.minX() / width, rect.minY() / height, rect.width() / width, rect.height() / height)
                     : CGRect(0, 0, 1, 1);
  setNeedsDisplay();
}

CGRect UIImageView::drawnArea() const {
  const bool staysInside = contentMode() == ContentMode::scaleToFill || contentMode() == ContentMode::scaleAspectFit;
  // With a chosen part draw() clips to the bounds. In the remaining modes a large image can reach
  // beyond them, so its place is added.
  if (staysInside || !image_ || contentRect_ != CGRect(0, 0, 1, 1)) return bounds();
  return bounds().united(placeOf(shownImage()->size()));
}

void UIImageView::draw(CGRect) {
  auto image = shownImage();
  if (!image) return;
  auto place = placeOf(image->size());
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  // Set before either way of drawing, as a template takes its colour from the tint.
  if (image->isTemplate()) context->setFillColor(tintColor()->cgColor());
  if (contentRect_ == CGRect(0, 0, 1, 1)) return image->draw(place);
  auto box = bounds();
  auto x = 1 / contentRect_.width(), y = 1 / contentRect_.height();
  context->saveGState();
  context->clip(box);
  // Enlarges and shifts the whole image so that the chosen part fills the box; the clip cuts off
  // the rest. With the part (0.25, 0, 0.25, 1) and an image filling a box 100 wide, it is drawn
  // from -100 at a width of 400, which puts its second quarter at 0 to 100.
  image->draw(CGRect(box.minX() + (place.minX() - box.minX() - contentRect_.minX() * box.width()) * x,
                     box.minY() + (place.minY() - box.minY() - contentRect_.minY() * box.height()) * y,
                     place.width() * x, place.height() * y));
  context->restoreGState();
}

}
