/*
 * Draws a text and erases the end of its last visible line when the text doesn't fit. The layout
 * places a hidden marker over the part to fade; the marker's frame goes into state, and from it
 * the foreground style is painted as an image with a gradient cut out. The style doesn't affect
 * the layout, so setting that state doesn't move the marker again.
 */
#include "CorvinaStoreUI/Text/FadingText.h"

#include <algorithm>
#include <string>
#include <utility>

#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/WritingDirection.h"
#include "Platform/Vellum/Drawing/Image.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Layout/Layout.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

// Whether the text runs against the interface, as English does on a Hebrew phone: then its lines end where those of the
// interface begin.
bool runsBackwards(const AttributedString& text, UIUserInterfaceLayoutDirection interface) {
  // A text without a direction of its own counts as running with the interface.
  const auto direction = writingDirection(text.string());
  return direction != UIUserInterfaceLayoutDirection::unspecified && direction != interface;
}

// The text, then a marker that covers what is to fade.
struct FadingTextLayout {
  static constexpr CGFloat longestFade = 100;
  bool endsAtLeading = false;

  // Only the text counts for size and spacing; the marker takes no room.
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    return subviews[0].sizeThatFits(proposal);
  }
  ViewSpacing spacing(const LayoutSubviews& subviews) const { return subviews[0].spacing(); }
  void placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    auto &text = subviews[0], &marker = subviews[1];
    const auto fitted = text.sizeThatFits(proposal);
    text.place(bounds.origin, {fitted.width, fitted.height});
    // The same width without a height limit tells whether lines are missing. If none are, the
    // marker gets no size, which the foreground takes as no fade.
    if (text.sizeThatFits({proposal.width, {}}).height <= fitted.height) return marker.place({}, {0, 0});
    const auto lineHeight = text.sizeThatFits({{}, 0}).height;  // never more than a line, whatever breaks the text has
    const auto width = std::min(longestFade, fitted.width);
    marker.place(
        {bounds.minX() + (endsAtLeading ? 0 : fitted.width - width), bounds.minY() + fitted.height - lineHeight},
        {width, lineHeight});
  }
};

struct FadingTextForeground {
  CGSize textSize{};
  CGRect fadeOutFrame{};
  bool endsAtLeft = false;
  ShapeStyle foregroundStyle;

  View body(const View& content) const {
    // Also the case before the first layout has reported a frame.
    if (fadeOutFrame.size == CGSize{}) return content.foregroundStyle(foregroundStyle);
    return content.foregroundStyle(ImagePaint{Image(textSize, [*this](CGContext& context) { draw(context); })});
  }

 private:
  // The style has to be filled in before the blend mode changes. After that, drawing only removes:
  // where the gradient is clear the colour stays, where it is opaque the colour goes.
  void draw(CGContext& context) const {
    foregroundStyle.fill(context, CGPath::rect({{}, textSize}));
    CGGradient erasing{{UIColor::clear()->cgColor(), UIColor::white()->cgColor()}};
    if (endsAtLeft) std::ranges::reverse(erasing.colors);
    context.setBlendMode(CGBlendMode::destinationOut);
    // A linear gradient has no bounds across its axis, so without the clip it would erase parts of
    // the lines above too.
    context.clip(fadeOutFrame);
    context.drawLinearGradient(erasing, fadeOutFrame.origin, {fadeOutFrame.maxX(), fadeOutFrame.maxY()});
  }
};

AttributedString clipped(AttributedString text) {
  // Covers the full range, so that paragraphs after a line break are clipped as well.
  text.addAttribute(NSAttributedStringKey::paragraphStyle,
                    NSParagraphStyle{.lineBreakMode = NSLineBreakMode::byClipping}, text.fullRange());
  return text;
}

}

FadingText::FadingText(AttributedString text, ShapeStyle foregroundStyle)
    : attributedText_(clipped(std::move(text))), foregroundStyle_(std::move(foregroundStyle)) {}

View FadingText::body() const {
  const std::string coordinateSpace = "FadingText";
  const auto interface = layoutDirection_();
  const bool endsAtLeading = runsBackwards(attributedText_, interface);
  // Leading is the right side in a right-to-left interface, hence the comparison: English on a
  // Hebrew phone ends at leading, which is not left; Hebrew there ends at trailing, which is left.
  const bool endsAtLeft = endsAtLeading != (interface == UIUserInterfaceLayoutDirection::rightToLeft);
  // The coordinate space is named on the outside, so the marker's frame is relative to the whole
  // layout, as the image of the style needs it.
  return LayoutView(FadingTextLayout{endsAtLeading},
                    {Text(attributedText_)
                         .truncationMode(NSLineBreakMode::byTruncatingMiddle)
                         .modifier(FadingTextForeground{size_(), fadeOutFrame_(), endsAtLeft, foregroundStyle_}),
                     Rectangle().hidden().modifier(withFrame(CoordinateSpace::named(coordinateSpace),
                                                             [*this](CGRect frame) { fadeOutFrame_.set(frame); }))})
      .modifier(withSizing([*this](CGSize size) { size_.set(size); }))
      .coordinateSpace(coordinateSpace);
}

}
