/*
 * Draws a sign, either a progress bar or a checkmark, over the lower edge of an artwork. The base
 * overlay owns the sign and, in the legacy kinds, a blurred artwork view that shows only through a
 * mask of the sign's shape. Each subclass hands its sign to the base init, then works out a
 * rectangle in layoutSubviews and passes it to place, which moves sign and mask together. The bar
 * also follows the system's setting for reduced transparency.
 */
#include "CorvinaStoreUI/Artwork/PlaybackStatusOverlays.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Playback/EpisodePlayProgressView.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const ProgressBarSettings& settings() { return ProgressBarSettings::standard(); }

Ref<UIImage> checkmark() { return frameworkImage("ArtworkCheckmark"); }

}

void ArtworkPlaybackStatusOverlay::init(Ref<UIView> sign) {
  UIView::init();
  sign_ = std::move(sign);
  addSubview(sign_);
}

void ArtworkPlaybackStatusOverlay::init(Ref<UIView> sign, Ref<UIView> backgroundMask,
                                        Ref<LibraryDataProviderProtocol> dataProvider,
                                        Ref<ImageStoreProviderProtocol> imageStoreProvider) {
  // The sign has to be a subview already, because the blurred view is inserted below it at the
  // end.
  init(std::move(sign));
  backgroundMask_ = std::move(backgroundMask);
  blurredImageBackgroundView_ =
      make<LegacyCachingArtworkView>(std::move(dataProvider), std::move(imageStoreProvider), nullptr, 7);
  blurredImageBackgroundView_->setBackgroundColor(nullptr);  // without a picture there is nothing to see
  blurredImageBackgroundView_->setMask(backgroundMask_);
  insertSubviewBelow(blurredImageBackgroundView_, *sign_);
}

void ArtworkPlaybackStatusOverlay::setImageSource(CachingImageSource source) {
  if (blurredImageBackgroundView_) blurredImageBackgroundView_->setImageSource(std::move(source));
}

// One rectangle serves both sign and mask. A mask is placed in the coordinates of the view it
// masks, and that view fills the overlay, so the two systems agree as long as the bounds start at
// zero.
void ArtworkPlaybackStatusOverlay::place(CGRect sign) {
  sign_->setFrame(sign);
  if (!blurredImageBackgroundView_) return;
  backgroundMask_->setFrame(sign);
  blurredImageBackgroundView_->setFrame(bounds());
}

void ArtworkProgressBarOverlay::init() {
  // Must be set before followReduceTransparency, which colours the bar at once.
  progressView_ = settings().makeProgressView(false);
  ArtworkPlaybackStatusOverlay::init(progressView_);
  followReduceTransparency();
}

void LegacyArtworkProgressBarOverlay::init(Ref<LibraryDataProviderProtocol> dataProvider,
                                           Ref<ImageStoreProviderProtocol> imageStoreProvider) {
  progressView_ = settings().makeProgressView(false);
  // Two separate progress views: the first is the visible sign, the second serves only as the
  // mask.
  ArtworkPlaybackStatusOverlay::init(progressView_, settings().makeProgressView(true), std::move(dataProvider),
                                     std::move(imageStoreProvider));
  followReduceTransparency();
}

// The notification tells only of later changes, so the present state is applied here as well.
void ArtworkProgressBarOverlay::followReduceTransparency() {
  NotificationCenter::defaultCenter().addObserver(this, &ArtworkProgressBarOverlay::updateProgressViewOpacity,
                                                  UIAccessibilityReduceTransparencyStatusDidChangeNotification);
  updateProgressViewOpacity();
}

void ArtworkProgressBarOverlay::updateProgressViewOpacity() {
  // Starts from the colours in the settings each time, so the translucent ones return when the
  // user turns the setting off.
  const auto shown = [](const Ref<UIColor>& color) {
    return UIAccessibility::isReduceTransparencyEnabled() ? color->withAlphaComponent(1) : color;
  };
  progressView_->setTrackColor(shown(settings().backgroundColor));
  progressView_->setBorderColor(shown(settings().borderColor));
}

void ArtworkProgressBarOverlay::setProgress(float progress) {
  ArtworkPlaybackStatusOverlay::setProgress(progress);
  progressView_->setProgress(progress);
}

void ArtworkProgressBarOverlay::layoutSubviews() {
  ArtworkPlaybackStatusOverlay::layoutSubviews();
  const auto height = progressView_->barHeight();
  const auto inside = bounds().inset(settings().edgeInsets);
  // The bar sits on the lower inset edge. With bounds of 100 by 100, insets of 8 and a bar 4 high,
  // it gets x 8, y 88 and width 84. Bounds narrower than the insets give a width of zero, not a
  // negative one.
  const auto lay = [&] { place({inside.minX(), inside.maxY() - height, std::max(inside.width(), 0.0), height}); };
  // An all-zero frame means that the bar was never placed. If that happened inside an animation,
  // it would grow out of the corner; later moves may animate, except on the Mac.
  if (progressView_->frame() == CGRect() || isMac(traitCollection())) return UIView::performWithoutAnimation(lay);
  lay();
}

void ArtworkCheckmarkProgressOverlay::init() { ArtworkPlaybackStatusOverlay::init(make<UIImageView>(checkmark())); }

void LegacyArtworkCheckmarkProgressOverlay::init(Ref<LibraryDataProviderProtocol> dataProvider,
                                                 Ref<ImageStoreProviderProtocol> imageStoreProvider) {
  ArtworkPlaybackStatusOverlay::init(make<UIImageView>(checkmark()),
                                     make<UIImageView>(frameworkImage("ArtworkCheckmark-BackgroundMask")),
                                     std::move(dataProvider), std::move(imageStoreProvider));
}

// The checkmark keeps its image's size in the lower trailing corner: 24 by 24 in bounds of 100 by
// 100 gives x 76 and y 76, or x 0 from right to left. It never animates into place.
void ArtworkCheckmarkProgressOverlay::layoutSubviews() {
  ArtworkPlaybackStatusOverlay::layoutSubviews();
  const auto size = checkmark()->size();
  const auto x = isRightToLeft() ? bounds().minX() : bounds().maxX() - size.width;
  UIView::performWithoutAnimation([&] { place({{x, bounds().maxY() - size.height}, size}); });
}

}
