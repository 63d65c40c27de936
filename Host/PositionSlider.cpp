/*
 * Shows the position in the episode and moves it by tap, drag or assistive input. Every way ends
 * in setShare(), which turns a share of the length into a skip of the player; the bar itself isn't
 * moved here. Position and length are read from the player's current item each time, so nothing is
 * done when there is none.
 */
#include "Host/PositionSlider.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace Host {

// 3725 seconds are 1 hour, 62 % 60 = 2 minutes and 5 seconds: "1:02:05". Fractions are cut off,
// and negative values count as 0.
static std::string clockText(double seconds) {  // "2:05", "1:02:05"
  const auto whole = std::int64_t(std::max(0., seconds)), hours = whole / 3600, minutes = whole / 60 % 60;
  const auto start = hours > 0 ? digitsText(hours) + ":" + digitsText(minutes, 2) : digitsText(minutes);
  return start + ":" + digitsText(whole % 60, 2);
}

std::string PositionSlider::timeText(const PlayingItem& item) {
  const auto length = item.episode.knownDuration();
  return clockText(item.position) + (length > 0 ? " / " + clockText(length) : "");
}

void PositionSlider::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  UIProgressView::init();
  // goToFinger() measures from the left edge, so the bar must fill from there in every language.
  setSemanticContentAttribute(SemanticContentAttribute::forceLeftToRight);
  setHitTestInsets({-20, 0, -20, 0});
  setAccessibilityLabel(localizedString("PLAYER_POSITION"));
  addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &PositionSlider::goToFinger)));
  addGestureRecognizer(make<UIPanGestureRecognizer>(TargetAction(this, &PositionSlider::followFinger)));
}

// skip() takes a distance, not a place: half of 1800 seconds is 900, which from 600 is a skip of
// 300. Without a known length a share means nothing.
void PositionSlider::setShare(double share) {
  const auto& item = player_->item()->value();
  if (item && item->episode.knownDuration() > 0) player_->skip(share * item->episode.duration - item->position);
}
void PositionSlider::goToFinger(UIGestureRecognizer* finger) {
  setShare(std::clamp(finger->location(this).x / bounds().width(), 0.0, 1.0));
}
void PositionSlider::followFinger(UIPanGestureRecognizer* finger) {
  const auto& item = player_->item()->value();
  const auto playing = item ? item->episode.uuid : "";
  // If the episode changes under a resting finger, the drag is ignored from then on, so it doesn't
  // move the next one.
  if (finger->state() == UIGestureRecognizer::State::began) moved_ = playing;
  if (moved_ == playing) goToFinger(finger);  // else it was held at the end
}
bool PositionSlider::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  const auto* pan = dynamic_cast<UIPanGestureRecognizer*>(&recognizer);
  // A recognizer that isn't a pan counts as (0, 0) and so may always begin.
  const auto [x, y] = pan ? pan->velocity(nullptr) : CGPoint();
  return std::abs(x) >= std::abs(y);  // whoever pulls down means the player
}

std::optional<std::string> PositionSlider::accessibilityValue() const {
  const auto& item = player_->item()->value();
  return item ? std::optional(timeText(*item)) : std::nullopt;
}

}
