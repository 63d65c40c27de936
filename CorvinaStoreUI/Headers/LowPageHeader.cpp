/*
 * Switches a header between its usual layout and one for low pages. The constructor prepares three
 * inactive constraints and remembers the usual top distance; fit then turns them on or off
 * together. headerDidLayOut reads that same active state after layout to decide whether the
 * artwork is large enough to show.
 */
#include "CorvinaStoreUI/Headers/LowPageHeader.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// There is always room for the strip of what plays, so that nothing moves when something begins to.
constexpr CGFloat navigationBar = 32, tabBar = 53, player = 44, abovePlayer = 6;
// This gives -26, so the artwork starts above the anchor it is otherwise placed below.
constexpr CGFloat top = 6 - navigationBar;
constexpr CGFloat largestSide = 100, smallestSide = 36, noArtwork = 20;  // texts stay below the bar's buttons

}

CGFloat LowPageHeader::lowestEndOfPlayButton(CGFloat pageHeight) {
  // A page 375 high gives 375 - 32 - 53 - 44 - 6 = 240.
  return pageHeight - navigationBar - tabBar - player - abovePlayer;
}

// usualTop_ is read from top_ once the parameter has been moved from, so top_ must stay declared
// before it, and the constraint must still hold its usual constant here.
LowPageHeader::LowPageHeader(UIView& header, Ref<NSLayoutConstraint> top, const Ref<UIView>& artwork,
                             UIView& playButton)
    : artwork_(artwork), top_(std::move(top)), usualTop_(top_->constant()) {
  // At 998.5 this beats the usual artwork size at 998, so the artwork shrinks before the button
  // leaves sight, yet required constraints still win.
  playButtonInSight_ =
      withPriority(playButton.bottomAnchor().constraintLessThanOrEqualTo(header.topAnchor()), usualSize + 0.5f);
  onLowPages_ = {playButtonInSight_, artwork->widthAnchor().constraintLessThanOrEqualToConstant(largestSide),
                 artwork->widthAnchor().constraintGreaterThanOrEqualToConstant(noArtwork)};
}

void LowPageHeader::fit(CGFloat pageHeight) {
  const bool isLow = pageHeight > 0;
  top_->setConstant(isLow ? top : usualTop_);
  // For a height of 0 the constant becomes -135, which has no effect once the loop below
  // deactivates the constraint.
  playButtonInSight_->setConstant(lowestEndOfPlayButton(pageHeight));
  for (const auto& constraint : onLowPages_) constraint->setActive(isLow);
}

void LowPageHeader::headerDidLayOut() const {
  const auto artwork = artwork_.lock();
  if (!artwork) return;
  const bool isLow = playButtonInSight_->isActive();
  // The width is only current after the superview has laid out, and the next line depends on it.
  if (isLow) artwork->superview()->layoutIfNeeded();
  // Alpha hides the picture without taking it out of the layout: at a width of 30 it vanishes but
  // keeps its place, at 36 it shows.
  artwork->setAlpha(isLow && artwork->bounds().width() < smallestSide ? 0 : 1);
}

}
