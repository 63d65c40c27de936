/*
 * Shows the picture behind a header, in one of two ways. In the standard style a view of its own
 * sizes the picture by device and name, stretches it by the zoom factor and shifts it by the
 * scroll offset; in other styles a plain image view fills the background. Offset and zoom factor
 * are kept in the base class and passed on whenever they change or a new picture comes.
 */
#include "CorvinaStoreUI/Headers/UberBackgroundView.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Headers/LowPageHeader.h"
#include "CorvinaStoreUI/Primitives/Gradient.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat uberPictureParallax = 0.3, partWithName = 0.75;  // of a picture, from its top

// Goes by the width of the screen, not of the view, so a narrow view on a large screen still gets
// 540.
CGFloat uberPictureWidth() {
  switch (SizeClass(UIScreen::main()->bounds().width()).deviceCategory()) {
    case SizeClass::Category::compact:
      return 375;
    case SizeClass::Category::regular:
      return 480;
    case SizeClass::Category::fullBleed:
      break;
  }
  return 540;
}

}

// Infinity stands for no limit: the smaller of it and the view's width is then the view's width.
CGFloat lowestEndOfNameInPicture(const UITraitCollection& traits) {
  constexpr CGFloat toEndOfPlayButton = 68;
  if (!isLow(traits)) return std::numeric_limits<CGFloat>::infinity();
  return LowPageHeader::lowestEndOfPlayButton(UIScreen::main()->bounds().height()) - toEndOfPlayButton;
}

void UberBackgroundImageView::init(Ref<UIImage> image, bool holdsName) {
  holdsName_ = holdsName;
  backgroundImageView_ = make<UIImageView>(std::move(image));
  backgroundImageView_->setContentMode(ContentMode::scaleAspectFill);
  UIView::init();
  setClipsToBounds(true);
  addSubview(backgroundImageView_);
}

void UberBackgroundImageView::follow(CGFloat offset, CGFloat zoomFactor) {
  offset_ = offset;
  zoomFactor_ = zoomFactor;
  setNeedsLayout();
}

void UberBackgroundImageView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto size = bounds().size, picture = backgroundImageView_->image()->size();
  // A picture with a name is never wider than the view, or the name would be cut at the sides. The
  // name ends at three quarters of a square picture, so a limit of 240 allows a width of 320.
  // Without a name the picture may overhang: 540 in a view of 390 begins at -75.
  const auto width = holdsName_ ? std::min(size.width, lowestEndOfNameInPicture(traitCollection()) / partWithName)
                                : std::max(uberPictureWidth(), size.width);
  const bool isPortrait = picture.width > 0 && picture.width < picture.height;
  // A portrait picture keeps its proportions: 300 by 600 at a width of 390 becomes 780 high.
  // Others get a square and are cropped to fill it. An empty picture counts as not portrait, which
  // avoids dividing by zero.
  const auto height = isPortrait ? picture.height * width / picture.width : width;
  backgroundImageView_->setFrame({(size.width - width) / 2, 0, width, height * zoomFactor_});
  // An offset of 100 gives -30. Pulled down by 80 it would be 24, which is cut to 0, so then the
  // picture just stretches.
  backgroundImageView_->setContentRect({{0, std::min(uberPictureParallax * -offset_, 0.0)}, size}, size);
}

void UberBackgroundView::init(UberStyle style, CGRect frame) {
  style_ = style;
  UberBackgroundViewProtocol::init(frame, Gradient::uberBackground());
}

CGSize UberBackgroundView::preferredArtworkSize() const {
  const auto side = uberPictureWidth();
  return {side, side};
}

void UberBackgroundView::setImage(Ref<UIImage> image, bool animated) {
  // The old view goes even if no new picture follows, which leaves the plain background colour.
  if (backgroundImageView_) std::exchange(backgroundImageView_, nullptr)->removeFromSuperview();
  if (!image) return;
  backgroundImageView_ = makeImageView(image);
  showBelowGradients(backgroundImageView_);
  // A new view starts with offset 0 and zoom factor 1, so it has to catch up with a page that is
  // already scrolled.
  moveImage();
  if (!animated) return;
  performWithoutAnimation([this] { backgroundImageView_->setAlpha(0); });
  // Holds the view itself, not the member, which may have another picture by then.
  animate(0.25, [view = backgroundImageView_] { view->setAlpha(1); });
}

Ref<UIView> UberBackgroundView::makeImageView(const Ref<UIImage>& image) const {
  if (style_ == UberStyle::standard) return make<UberBackgroundImageView>(image, holdsName_);
  const auto view = make<UIImageView>(image);
  view->setContentMode(ContentMode::scaleAspectFill);
  return view;
}

void UberBackgroundView::setOffset(CGFloat offset) {
  UberBackgroundViewProtocol::setOffset(offset);
  moveImage();
}
void UberBackgroundView::setZoomFactor(CGFloat factor) {
  UberBackgroundViewProtocol::setZoomFactor(factor);
  moveImage();
}
void UberBackgroundView::moveImage() {
  // The cast gives null for the plain image view and before there is a picture; neither follows
  // the scrolling.
  if (const auto view = as<UberBackgroundImageView>(backgroundImageView_)) view->follow(offset(), zoomFactor());
}

}
