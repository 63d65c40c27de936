#include "Host/PositionSlider.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace Host {

static std::string clockText(double seconds) {
  const auto whole = std::int64_t(std::max(0., seconds));
  const auto twoDigits = [](std::int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return std::to_string(whole / 60) + ":" + twoDigits(whole % 60);
}

std::string PositionSlider::timeText(const PlayingItem& item) {
  return clockText(item.position) + " / " + clockText(item.episode.duration);
}

void PositionSlider::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  UIProgressView::init();
  setSemanticContentAttribute(SemanticContentAttribute::forceLeftToRight);
  setHitTestInsets({-20, 0, -20, 0});
  setAccessibilityLabel("Position");
  const TargetAction follow(this, &PositionSlider::followFinger);
  addGestureRecognizer(make<UITapGestureRecognizer>(follow));
  addGestureRecognizer(make<UIPanGestureRecognizer>(follow));
}

void PositionSlider::setShare(double share) {
  if (const auto& item = player_->item()->value()) player_->skip(share * item->episode.duration - item->position);
}
void PositionSlider::followFinger(UIGestureRecognizer* finger) {
  setShare(std::clamp(finger->location(this).x / bounds().width(), 0.0, 1.0));
}

std::optional<std::string> PositionSlider::accessibilityValue() const {
  const auto& item = player_->item()->value();
  return item ? std::optional(timeText(*item)) : std::nullopt;
}

}
