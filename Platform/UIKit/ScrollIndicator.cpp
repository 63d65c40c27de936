/*
 * Derives the bar's frame from the scroll view's bounds, insets and content height, and fades the
 * bar out after a pause. follow() also keeps the top of the track and the content points per point
 * of the bar's way, from which distanceFromTop() turns a bar position back into a scroll distance,
 * so follow() has to come first.
 */
#include "Platform/UIKit/ScrollIndicator.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

void ScrollIndicator::init() {
  constexpr CGFloat inFrontOfAll = 1e6;
  setZPosition(inFrontOfAll);
  setBackgroundColor(UIColor::dynamic(UIColor::white(0, 0.35), UIColor::white(1, 0.45)));
  setOpacity(0);
}

void ScrollIndicator::follow(const UIScrollView& scrollView) {
  constexpr CGFloat margin = 3, least = 36;
  const CGFloat thickness = isUnderPointer_ ? 7 : 3;
  const auto seen = scrollView.bounds();
  const auto inset = scrollView.adjustedContentInset();
  const auto track = seen.inset(inset).insetBy(0, margin);
  const auto length = inset.top + scrollView.contentSize().height + inset.bottom;
  // Past this line the content is longer than what is seen, so the divisions by length and by
  // length - seen.height() are never by zero.
  if (track.height() < least || length <= seen.height()) return setHidden(true);
  const auto place = (seen.minY() + inset.top) / (length - seen.height());
  // With 600 points seen of 2400 and no insets, the track is 594 high and the bar 148.5; at offset
  // 900 place is 0.5, which puts the bar halfway.
  const auto height = std::max(least, track.height() * seen.height() / length);
  const auto top = track.minY() + std::clamp<CGFloat>(place, 0, 1) * (track.height() - height);
  trackTop_ = track.minY();
  // A track of exactly 36 is filled by the bar, which then has no way to go, so 0 replaces a
  // division by zero.
  contentPerPoint_ = track.height() > height ? (length - seen.height()) / (track.height() - height) : 0;
  const auto x = scrollView.isRightToLeft() ? seen.minX() + margin : seen.maxX() - margin - thickness;
  UIView::performWithoutAnimation([&] {
    setHidden(false);
    setCornerRadius(thickness / 2);
    setFrame({x, top, thickness, height});
  });
}

void ScrollIndicator::appear() {
  constexpr double pause = 0.8;
  UIView::performWithoutAnimation([this] { setOpacity(1); });
  RunLoop::main().perform(weakly(this,
                                 [appearance = ++appearances_](ScrollIndicator& self) {
                                   if (self.appearances_ == appearance) self.disappear();
                                 }),
                          pause);
}
void ScrollIndicator::disappear() {
  constexpr double duration = 0.25;
  // The pause may end while the pointer is still there; when it leaves, setUnderPointer() calls
  // appear() and a new pause starts.
  if (isUnderPointer_) return;
  UIView::animate(duration, [this] { setOpacity(0); });
}

void ScrollIndicator::setUnderPointer(bool isUnderPointer) {
  if (std::exchange(isUnderPointer_, isUnderPointer) != isUnderPointer) appear();
}
bool ScrollIndicator::isVisible() const { return !isHidden() && opacity() > 0; }
CGFloat ScrollIndicator::distanceFromTop(CGFloat barTop) const { return (barTop - trackTop_) * contentPerPoint_; }

}
