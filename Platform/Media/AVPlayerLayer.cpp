/*
 * Shows the current picture of a player in a layer. The layer subscribes to whether the player has
 * a picture and asks to be redrawn when it hears of a new one; draw() then fetches the picture for
 * the item's position at that moment. Both subscriptions belong to the present player and are
 * dropped before another is taken on.
 */
#include "Platform/Media/AVPlayerLayer.h"

#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit {

void AVPlayerLayer::init() {
  CALayer::init();
  isReadyForDisplay_ = make<Combine::CurrentValueSubject<bool>>(false);
}

void AVPlayerLayer::setPlayer(Ref<AVPlayer> player) {
  if (player == player_) return;
  player_ = std::move(player);
  readiness_ = {};
  times_ = {};
  if (!player_) return setReadyForDisplay(false);
  // Subscribing delivers the present value at once, so a player that already has a picture makes
  // the layer ready right here.
  readiness_ = player_->hasPicture()->sink(weakly(this, &AVPlayerLayer::setReadyForDisplay));
  times_ = player_->addPictureObserver(weakly(this, &AVPlayerLayer::setNeedsDisplay));
}

void AVPlayerLayer::setReadyForDisplay(bool isReady) {
  if (isReady == isReadyForDisplay_->value()) return;
  // Needed in both directions: when readiness ends, the old picture has to be painted over.
  setNeedsDisplay();
  isReadyForDisplay_->send(isReady);
}

void AVPlayerLayer::draw(CGContext& context) {
  CALayer::draw(context);
  const auto item = player_ && isReadyForDisplay_->value() ? player_->currentItem() : nullptr;
  const auto size = item ? item->presentationSize() : CGSize();
  if (!(size.width > 0 && size.height > 0)) return;
  // On whole pixels a picture of that size is copied, in place of being drawn anew.
  const CGFloat scale = UIScreen::main()->scale();
  const auto area = aspectRect(size, bounds(), videoGravity_ == VideoGravity::resizeAspectFill);
  const auto onPixels = [&](CGFloat length) { return roundedToScale(length, scale); };
  const CGRect place(onPixels(area.minX()), onPixels(area.minY()), onPixels(area.width()), onPixels(area.height()));
  // The place is in points, but the item wants pixels: 100 points at a scale of 2 ask for 200.
  const auto picture = item->picture({place.width() * scale, place.height() * scale});
  if (!picture) return;
  // The picture's draw() is given no context, so this one has to be current while it runs.
  const CurrentContext current(context);
  // With resizeAspectFill the picture can be larger than the layer, and what sticks out is cut
  // off.
  context.clip(bounds());
  picture->draw(place);
}

}
