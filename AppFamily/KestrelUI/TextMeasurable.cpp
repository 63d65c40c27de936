/*
 * Measures text by laying it out in a temporary label, so the numbers agree with what a label
 * shows, and mirrors rectangles for right-to-left layouts.
 */
#include "AppFamily/KestrelUI/TextMeasurable.h"

#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::KestrelUI {

KUMeasurements measure(const AttributedString& text, Ref<UIFont> font, CGSize fitting, int numberOfLines,
                       const UITraitCollection& traits) {
  KUMeasurements result;
  // The label is made inside the block, where the given traits, laid over the current ones, are in
  // force.
  UITraitCollection::performAsCurrent(UITraitCollection::current().applying(traits), [&] {
    const auto label = make<UILabel>();
    label->setFont(std::move(font));
    label->setNumberOfLines(numberOfLines);
    label->setAttributedText(make<NSAttributedString>(text));
    const auto size = label->sizeThatFits(fitting);
    // The baselines are read next and belong to a label of this size.
    label->setBounds({{}, size});
    result = {size.width, size.height, label->firstBaselineFromTop(), label->lastBaselineFromBottom()};
  });
  return result;
}

CGRect withLayoutDirection(CGRect rect, UIUserInterfaceLayoutDirection direction, CGRect relativeTo) {
  // Swaps the gaps on both sides: in a page from 20 to 120, a rect from 30 to 50 moves to 20 + 120
  // - 50 = 90 and keeps its width.
  if (direction == UIUserInterfaceLayoutDirection::rightToLeft)
    rect.origin.x = relativeTo.minX() + relativeTo.maxX() - rect.maxX();
  return rect;
}

}
