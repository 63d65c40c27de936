/*
 * Gives page headers a background that reaches up under the bars, with a colour, an optional
 * picture and a light or dark style to match. Applying a header sets the style and colour first
 * and then asks for the picture, which comes back later through setImage. Scrolling stores where
 * the background begins, and the next layout places it there. Layout also notices when the picture
 * is needed in another size.
 */
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Headers/UberBackgroundView.h"
#include "CorvinaStoreUI/Headers/UberEpisodeBackgroundView.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// White comes out with a brightness of 0.95, black with 0.13.
Ref<UIColor> uberColor(const UberBackgroundProtocol& header) {  // neither black nor white, so that texts stand out
  const auto color = header.backgroundColor();
  return color ? clampedBrightness(color, 0.13, 0.95) : headerFallbackColor();
}

UIUserInterfaceStyle uberInterfaceStyle(const UberBackgroundProtocol& header) {
  switch (header.interfaceStyle()) {
    case HeaderModel::InterfaceStyle::light:
      return UIUserInterfaceStyle::light;
    case HeaderModel::InterfaceStyle::dark:
      return UIUserInterfaceStyle::dark;
    case HeaderModel::InterfaceStyle::derived:
      break;
  }
  // Judged by the clamped colour, since that is what the texts stand on. Without a colour the
  // style stays unspecified, which lets the picture decide.
  return header.backgroundColor() ? suggestedInterfaceStyle(uberColor(header)) : UIUserInterfaceStyle::unspecified;
}

// While refreshing, the inset at the top also holds the refresh control, which must not count as
// part of the bars or the background would shift.
CGFloat heightOfBars(UIScrollView& above) {
  const auto refreshControl = above.refreshControl();
  const bool isRefreshing = refreshControl && refreshControl->isRefreshing();
  return above.systemContentInset().top - (isRefreshing ? UIRefreshControl::height : 0);
}

}

void UberCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  setBackgroundColor(UIColor::clear());
  fadeOutView_ = make<UIView>();
  fadeOutView_->setBackgroundColor(UIColor::systemBackground());
  fadeOutView_->setAlpha(0);
  // The view covers the whole cell, so it would otherwise take the touches meant for the buttons
  // below it.
  fadeOutView_->setUserInteractionEnabled(false);
  uberBackgroundView_ = makeBackgroundView();
  // Styles without a background stop here. fadeOutView_ exists by then, so setting its alpha
  // works, though it isn't in the cell.
  if (!uberBackgroundView_) return;
  uberBackgroundView_->setAccessibilityIgnoresInvertColors(true);
  insertSubviewAt(uberBackgroundView_, 0);
  addFillingSubview(*this, fadeOutView_);
}

UberStyle UberCollectionViewCell::uberStyle() const { return UberStyle::standard; }

Ref<UberBackgroundViewProtocol> UberCollectionViewCell::makeBackgroundView() const {
  const auto style = uberStyle();
  if (style == UberStyle::horizontal || style == UberStyle::adaptive) return nullptr;
  if (style == UberStyle::episode) return make<UberEpisodeBackgroundView>();
  return make<UberBackgroundView>(style, CGRect());
}

// Clearing the request identifier disowns a picture still on its way. Dropping the current one
// also makes the next count as the first, so it may fade in again.
void UberCollectionViewCell::setBackground(Ref<UIColor> color) {
  backgroundArtwork_.reset();
  setRequestIdentifier(std::nullopt);
  setImage(nullptr);
  if (uberBackgroundView_) uberBackgroundView_->setBackgroundColor(std::move(color));
}

void UberCollectionViewCell::setImage(Ref<UIImage> image) {
  // Has to be read before image_ is replaced.
  const bool isFirst = !image_;
  image_ = std::move(image);
  if (uberBackgroundView_) uberBackgroundView_->setImage(image_, isFirst && animateBackground());
  // A picture without pixels has no average colour and leaves the style as it is.
  const auto pixels = takesStyleFromImage_ && image_ ? image_->cgImage() : nullptr;
  if (pixels) applyInterfaceStyle(suggestedInterfaceStyle(UIColor::fixed(pixels->averageColor())));
}

void UberCollectionViewCell::setInterfaceStyle(UIUserInterfaceStyle style) {
  // Remembered because the picture usually comes later; a definite style keeps it from having a
  // say.
  takesStyleFromImage_ = style == UIUserInterfaceStyle::unspecified;
  applyInterfaceStyle(style);
}

void UberCollectionViewCell::applyInterfaceStyle(UIUserInterfaceStyle style) {
  contentView()->setOverrideUserInterfaceStyle(style);
  if (uberBackgroundView_) uberBackgroundView_->setOverrideUserInterfaceStyle(style);  // texts stand on its colour
}

// The order matters: the style has to be settled before a picture can arrive, and setBackground
// would throw away a request made before it.
void UberCollectionViewCell::applyBackground(const UberBackgroundProtocol& from, ArtworkLoader& artworkLoader) {
  setInterfaceStyle(uberInterfaceStyle(from));
  setBackground(uberColor(from));
  if (const auto artwork = from.backgroundArtwork()) loadBackground(*artwork, strong(&artworkLoader));
}

// Without a background view this reads the artwork, so that must be set before the call.
CGSize UberCollectionViewCell::backgroundSize() const {
  return uberBackgroundView_ ? uberBackgroundView_->preferredArtworkSize() : backgroundArtwork_->size();
}

void UberCollectionViewCell::loadBackground(const ArtworkModel& artwork, const Ref<ArtworkLoader>& artworkLoader) {
  backgroundArtwork_ = artwork;
  backgroundLoader_ = artworkLoader;
  fetchBackground();
}

void UberCollectionViewCell::fetchBackground() {
  // Noted when asking, not when the picture arrives, so layouts in between don't ask for the same
  // size again.
  fetchedSize_ = backgroundSize();
  backgroundLoader_->fetchArtwork(backgroundArtwork_->config(fetchedSize_, ContentMode::scaleAspectFill),
                                  MCRResourceLoadReason::onScreen, true, strong(this), true);
}

void UberCollectionViewCell::fetchBackgroundOfNewSize() {
  constexpr double untilWindowRests = 0.2;
  if (!backgroundArtwork_ || backgroundSize() == fetchedSize_) return;
  const auto fetch = [size = backgroundSize()](UberCollectionViewCell& self) {
    // While a window is being resized, each layout may leave such a block. One whose size is out
    // of date does nothing, and of several with the same size the first fetches and the rest find
    // it in fetchedSize_.
    if (self.backgroundArtwork_ && self.backgroundSize() == size && size != self.fetchedSize_) self.fetchBackground();
  };
  DispatchQueue::main().asyncAfter(untilWindowRests, weakly(this, fetch));
}

void UberCollectionViewCell::offsetChanged(UIScrollView& inContainer) {
  const auto bars = heightOfBars(inContainer), scrolled = inContainer.contentOffset().y;
  // With bars of 47, at rest the content offset is -47 and so is this. Scrolled up it stays -47,
  // and the background moves along with the cell; pulled down by 50 it becomes -97, and the
  // background begins higher.
  yOffset_ = std::min(scrolled, -bars);
  if (uberBackgroundView_) {
    const auto height = bounds().height(), heightAtRest = height + bars;
    uberBackgroundView_->setOffset(bars + scrolled);
    // For a cell 112 high under bars of 47, pulled down by 50, this is (112 + 97) / 159, about
    // 1.31. Before the cell has a height the divisor may be 0, hence the 1.
    uberBackgroundView_->setZoomFactor(heightAtRest > 0 ? (height - yOffset_) / heightAtRest : 1);
  }
  setNeedsLayout();
}

CGFloat UberCollectionViewCell::fadeOut() const { return uberBackgroundView_ ? uberBackgroundView_->fadeOut() : 0; }
void UberCollectionViewCell::setFadeOut(CGFloat fadeOut) {
  if (uberBackgroundView_) bringSubviewToFront(*fadeOutView_);
  fadeOutView_->setAlpha(fadeOut);
}

UICollectionViewLayoutAttributes UberCollectionViewCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  // Pending layout is finished first, so the cell isn't measured from stale frames.
  layoutIfNeeded();
  return UICollectionViewCell::preferredLayoutAttributesFitting(attributes);
}

void UberCollectionViewCell::layoutSubviews() {
  // Comes first because uberHeight reads the frame of the content view, which this call lays out.
  UICollectionViewCell::layoutSubviews();
  if (!uberBackgroundView_) return;
  fetchBackgroundOfNewSize();
  const auto height = uberHeight();
  // What is gained above is added to the height, so the lower edge stays at the content's:
  // beginning at -47, a height of 112 becomes 159.
  uberBackgroundView_->setFrame({bounds().minX(), yOffset_, bounds().width(), std::max(height, height - yOffset_)});
}

}
