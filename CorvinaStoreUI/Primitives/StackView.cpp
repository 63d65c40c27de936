/*
 * Measures and places the visible subviews of a row or column by setting their frames. A layout
 * runs three passes, and each reads the frames that the one before has left: first sizes, then
 * positions along the axis, then the place across it. Measuring for a parent goes through the same
 * size limit but moves nothing. Hidden subviews take neither room nor spacing.
 */
#include "CorvinaStoreUI/Primitives/StackView.h"

#include <algorithm>

#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {

std::vector<Ref<UIView>> StackView::visibleSubviews() const {
  auto views = subviews();
  std::erase_if(views, [](const auto& view) { return view->isHidden(); });
  return views;
}

// Works from the current frames, so it is right only once the visible subviews have their sizes.
// With equal spacing, widths of 50, 70 and 80 in 300 leave 100 for two gaps, so 50 each. With
// nothing left over or a single view it falls back to the set spacing.
CGFloat StackView::effectiveSpacing() const {
  const auto views = visibleSubviews();
  auto left = along(bounds().size);
  for (const auto& view : views) left -= along(view->frame().size);
  const bool isSpread = distribution_ == Distribution::equalSpacing && left > 0 && views.size() > 1;
  return isSpread ? left / CGFloat(views.size() - 1) : spacing_;
}

CGSize StackView::sizeThatFits(CGSize size) const {
  // Has to come first, since fill would otherwise claim the offered breadth even for an empty
  // stack.
  if (subviews().empty()) return {};
  CGFloat length = 0, breadth = 0;
  bool isFirst = true;
  for (const auto& view : visibleSubviews()) {
    const auto fitting = fittingSize(*view, size);
    // A view without length, such as an empty label, brings no gap with it.
    if (!isFirst && along(fitting) > 0) length += spacing_;
    isFirst = false;
    length += along(fitting);
    // What hangs below the last baseline doesn't count: a height of 30 with 8 below the baseline
    // needs 22.
    breadth = std::max(breadth, across(fitting) - lengthBelow(*view));
  }
  if (alignment_ == Alignment::fill) breadth = across(size);
  return isVertical() ? CGSize{breadth, length} : CGSize{length, breadth};
}

CGSize StackView::fittingSize(const UIView& subview, CGSize size) const {
  auto fitting = subview.sizeThatFits(size);
  auto& breadth = isVertical() ? fitting.width : fitting.height;
  // The limit grows by the part that may hang out, so 30 with 8 below the baseline still fits into
  // 22. The length along the axis isn't limited here.
  breadth = std::min(breadth, across(size) + lengthBelow(subview));
  return fitting;
}

CGFloat StackView::lengthBelow(const UIView& subview) const {
  return alignment_ == Alignment::lastBaseline && !isVertical() ? subview.lastBaselineFromBottom() : 0;
}

void StackView::layoutSubviews() {
  UIView::layoutSubviews();
  sizeVisibleSubviews();
  positionVisibleSubviews();
  alignVisibleSubviews();
}

void StackView::sizeVisibleSubviews() {
  for (const auto& view : visibleSubviews()) view->setFrame({{}, fittingSize(*view, bounds().size)});
}

void StackView::positionVisibleSubviews() {
  const auto spacing = effectiveSpacing();
  const bool isMirrored = !isVertical() && isRightToLeft();
  CGFloat start = 0;
  for (const auto& view : visibleSubviews()) {
    const auto size = view->frame().size;
    // From right to left the row starts at the right edge: 300 - 0 - 50 puts the first view at
    // 250.
    const auto x = isMirrored ? bounds().maxX() - start - size.width : start;
    view->setFrame({isVertical() ? CGPoint{0, start} : CGPoint{x, 0}, size});
    start += along(size) + spacing;
  }
}

void StackView::alignVisibleSubviews() {
  const auto available = across(bounds().size);
  for (const auto& view : visibleSubviews()) {
    auto frame = view->frame();
    auto& place = isVertical() ? frame.origin.x : frame.origin.y;
    auto& breadth = isVertical() ? frame.size.width : frame.size.height;
    switch (alignment_) {
      case Alignment::fill:
        breadth = available;
        break;
      case Alignment::leading:
        place = 0;
        break;
      case Alignment::firstBaseline:
        printLine(".firstBaseline still needs to be implemented");
        break;
      case Alignment::center:
        place = (available - breadth) / 2;
        break;
      case Alignment::trailing:
        place = available - breadth;
        break;
      case Alignment::lastBaseline:
        // Moves the view down until its baseline meets the edge: 44 - 20 + 5 = 29. In a column it
        // keeps the 0 of the positioning pass.
        if (!isVertical()) place = available - breadth + lengthBelow(*view);
        break;
    }
    view->setFrame(frame);
  }
}

}
