/*
 * Covers each side margin with a strip of the shelf's background, faded by a gradient mask, and
 * puts the paging buttons on top. A change of margins or background asks for layout;
 * layoutSubviews then places strips and masks, after keepToShelf has trimmed their height to the
 * shelf's surroundings. The buttons show according to a hover recognizer that sits on the
 * superview and is replaced whenever the control moves to another one.
 */
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/GestureRecognizerHandler.h"
#include "CorvinaStoreUI/Primitives/UnpreventableHoverGestureRecognizer.h"
#include "CorvinaStoreUI/Shelves/PageButtonsControl.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundFillView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

using Background = ModernShelf::Background;

namespace {

// Opaque from the edge of the page on, and fading out over the last points before the content.
Gradient marginFade(CGFloat margin, bool isLeft) {
  constexpr CGFloat longestFade = 15;
  // As a share of the width: a margin of 40 is solid for 25 / 40 = 0.625 and fades over the other
  // 15 points, while one of 10 fades all along. The right side mirrors this, with its stop at
  // 0.375. A margin of zero must not reach the division.
  const auto solid = margin > 0 ? std::max(margin - longestFade, 0.0) / margin : 0.0;
  const auto opaque = UIColor::white(), clear = UIColor::clear();
  return {.colors = isLeft ? std::vector{opaque, opaque, clear} : std::vector{clear, opaque, opaque},
          .locations = {{0, isLeft ? solid : 1 - solid, 1}},
          .startPoint = {0, 0},
          .endPoint = {1, 0}};
}

}

void ShelfPageControl::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  const auto addFill = [this](Ref<GradientView>& mask) {
    const auto fill = make<ShelfBackgroundFillView>();
    // The member passed in keeps the mask, since layoutSubviews has to reshape it with each new
    // margin.
    fill->setMask(mask = make<GradientView>());
    addSubview(fill);
    return fill;
  };
  leftBackground_ = addFill(leftBackgroundMask_);
  rightBackground_ = addFill(rightBackgroundMask_);
  // Added after both fills, so that the buttons lie above them.
  pageControls_ = make<PageButtonsControl>(bounds());
  pageControls_->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  pageControls_->setAlpha(0);
  addSubview(pageControls_);
  setEdgesPreservingSuperviewLayoutMargins(UIRectEdge::left | UIRectEdge::right);  // which are the page's
  // Stands after the buttons have been made, because a change of margins leads to
  // updateButtonInsets, which uses them.
  setLayoutMargins({});
}

void ShelfPageControl::setShelfBackground(std::optional<Background> background) {
  shelfBackground_ = std::move(background);
  // Without a background the fills get a default one, but shelfBackground_ itself stays empty.
  const auto shown = shelfBackground_.value_or(Background());
  for (const auto& fill : {leftBackground_, rightBackground_}) {
    fill->setBackground(shown);
    if (shown.kind == Background::Kind::featuredGradient) fill->setBackgroundColor(UIColor::systemBackground());
  }
  // The kind of background also changes the area that the strips cover.
  setNeedsLayout();
}

void ShelfPageControl::setVerticalButtonInsets(UIEdgeInsets insets) {
  verticalButtonInsets_ = insets;
  updateButtonInsets();
}

void ShelfPageControl::updateButtonInsets() {
  const auto margins = layoutMargins();
  // The sides follow the margins, top and bottom the caller, so a change of either comes through
  // here.
  pageControls_->setButtonInsets(
      {verticalButtonInsets_.top, margins.left, verticalButtonInsets_.bottom, margins.right});
}

void ShelfPageControl::layoutMarginsDidChange() {
  UICollectionReusableView::layoutMarginsDidChange();
  updateButtonInsets();
  setNeedsLayout();
}

void ShelfPageControl::layoutSubviews() {
  UICollectionReusableView::layoutSubviews();
  const auto margins = layoutMargins();
  const bool hasGradient = shelfBackground_ && shelfBackground_->kind == Background::Kind::featuredGradient;
  const CGFloat rise = hasGradient ? 8 : 0;
  // For a height of 120 this runs from -40 to 160. With a gradient it runs from -56 to 160: the
  // rise is added at both ends and then shifts the whole upwards.
  auto band = bounds().insetBy(0, -40 - rise).offsetBy(0, -rise);  // with room for the shadows of the artwork
  const auto ownBackground = keepToShelf(band);
  // The fill takes the full height of the shelf's background, so that its gradient has the same
  // colour at the same height, and the mask then cuts it down to the band.
  auto painted = hasGradient ? ownBackground.value_or(band) : band;  // the margins go on with the same gradient
  if (hasGradient)  // artwork at the top of the shelf may have been moved to the pixel above
    for (auto* area : {&band, &painted}) *area = area->inset({-1, 0, 0, 0});
  const auto place = [&](UIView& fill, GradientView& mask, CGFloat x, CGFloat margin, bool isLeft) {
    fill.setFrame({x, painted.minY(), margin, painted.height()});
    // A mask is placed in the coordinates of its fill: with the fill starting at -30 and the band
    // at -10, it starts at 20.
    mask.setFrame({0, band.minY() - painted.minY(), margin, band.height()});
    mask.setGradient(marginFade(margin, isLeft));
  };
  place(*leftBackground_, *leftBackgroundMask_, bounds().minX(), margins.left, true);
  place(*rightBackground_, *rightBackgroundMask_, bounds().width() - margins.right, margins.right, false);
}

// Shortens the band so that it neither leaves the shelf's own background nor runs onto that of a
// neighbour. On a superview that is not a collection view the band stays as it is.
std::optional<CGRect> ShelfPageControl::keepToShelf(CGRect& band) const {
  std::optional<CGRect> own;
  const auto page = as<UICollectionView>(superview());
  if (!page) return own;
  auto top = band.minY(), bottom = band.maxY();
  // The layout is asked in the page's coordinates, and the frames it gives are converted back
  // before they are compared.
  for (const auto& each : page->collectionViewLayout()->layoutAttributesForElements(convertTo(band, page.get()))) {
    if (each.representedElementCategory != UICollectionViewLayoutAttributes::Category::decorationView) continue;
    const auto background = convertFrom(each.frame, page.get());
    if (each.indexPath.section() == layoutAttributes().indexPath.section()) {
      own = background;
      top = std::max(top, background.minY());
      bottom = std::min(bottom, background.maxY());
    } else if (background.midY() < bounds().midY()) {
      top = std::max(top, background.maxY());
    } else {
      bottom = std::min(bottom, background.minY());
    }
  }
  band = {band.minX(), top, band.width(), bottom - top};
  return own;
}

bool ShelfPageControl::pointInside(CGPoint point, UIEvent* event) const {
  // With side margins of 40 on a width of 500, points from x 40 up to 460 are refused and go to
  // the lockups below.
  return !bounds().inset(layoutMargins()).contains(point) && UICollectionReusableView::pointInside(point, event);
}

void ShelfPageControl::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  pageControls_->setAlpha(isHovering ? 1 : 0);
}

void ShelfPageControl::prepareForReuse() {
  UICollectionReusableView::prepareForReuse();
  // The next shelf to use this control must not start with its buttons showing.
  setHovering(false);
}

// What lies between the margins takes no touches, so the pointer is watched from the page.
void ShelfPageControl::didMoveToSuperview() {
  UICollectionReusableView::didMoveToSuperview();
  // Runs on removal as well, when there is no new superview. The old page must not keep the
  // recognizer, and as no more events come from it, hovering is ended by hand.
  if (hoverRecognizer_) {
    if (const auto page = hoverRecognizer_->view()) page->removeGestureRecognizer(hoverRecognizer_);
    hoverRecognizer_ = nullptr;
    setHovering(false);
  }
  const auto page = superview();
  if (!page || !Platform::current().supportsPointer) return;
  hoverRecognizer_ = make<UnpreventableHoverGestureRecognizer>();
  addHandler(*hoverRecognizer_, weakly(this, [](ShelfPageControl& control, UIGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const bool isInPage = recognizer.state() == State::began || recognizer.state() == State::changed;
    // In any other state, such as ended, the pointer counts as outside. The namespace picks the
    // free function over the member of the same name.
    CorvinaStoreUI::setHovering(control, isInPage && control.bounds().contains(recognizer.location(&control)), true);
  }));
  page->addGestureRecognizer(hoverRecognizer_);
}

}
