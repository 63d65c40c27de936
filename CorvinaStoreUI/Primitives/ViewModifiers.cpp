/*
 * Builds view functions that wrap content in a small layout, a measuring overlay or an opacity.
 * The two layouts handle one subview each: they answer a size proposal first and later place the
 * content in the bounds they were given. Frames travel the other way, from a reader in an overlay
 * up through a preference to the callback.
 */
#include "CorvinaStoreUI/Primitives/ViewModifiers.h"

#include <utility>

#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Layout/Layout.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

struct ShrinkFrame {
  CGFloat maxHeight = 0;
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    // The height in the proposal is ignored, and the content's answer isn't cut, so it may come
    // out higher than the maximum.
    return subviews.empty() ? CGSize{} : subviews.front().sizeThatFits({proposal.width, maxHeight});
  }
  void placeSubviews(CGRect bounds, ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    if (subviews.empty()) return;
    // Measures again with the same proposal instead of taking the size of the bounds, so the
    // content gets the height it asked for.
    const auto size = sizeThatFits(proposal, subviews);
    subviews.front().place(bounds.origin, {size.width, size.height});
  }
};

// Content that doesn't fit takes no room, and what has got no room isn't placed, so it fades out where it stood. The
// decision needs no memory: whoever places it may have asked for other sizes since.
struct HideIfNotEnoughRoomLayout {
  CGFloat pixelLength = 0;  // by which the content may be too high
  CGSize sizeThatFits(ProposedViewSize proposal, const LayoutSubviews& subviews) const {
    // Nothing to give means nothing to ask; an absent dimension is different and sets no limit
    // below.
    if (subviews.empty() || proposal.width == 0 || proposal.height == 0) return {};
    const auto size = subviews.front().sizeThatFits(proposal);  // texts leave out lines
    // With 20 offered and a pixel length of 0.5, a height of 20.4 still fits, but 20.6 gives zero.
    // The width gets no such allowance.
    const bool fits = (!proposal.width || size.width <= *proposal.width) &&
                      (!proposal.height || size.height <= *proposal.height + pixelLength);
    return fits ? size : CGSize{};
  }
  void placeSubviews(CGRect bounds, ProposedViewSize, const LayoutSubviews& subviews) const {
    if (!subviews.empty() && bounds.width() > 0 && bounds.height() > 0)
      subviews.front().place(bounds.origin, {bounds.width(), bounds.height()});
  }
};

// Reads the pixel length in the body, where the environment is known, and hands it to the layout
// as a plain number.
struct HideIfNotEnoughRoomModifier {
  Environment<PixelLengthKey> pixelLength{};
  View body(const View& content) const { return LayoutView(HideIfNotEnoughRoomLayout{pixelLength()}, {content}); }
};

struct SizerKey {
  using Value = CGRect;
  // Stands in where no view has set the preference.
  static Value defaultValue() { return {{0, 0}, {10, 10}}; }
  static void reduce(Value& value, const Value& next) { value = next; }  // the view's own: its overlay comes last
};

}

ViewFunction shrinkFrame(CGFloat maxHeight) {
  return [=](const View& content) { return LayoutView(ShrinkFrame{maxHeight}, {content}); };
}

ViewFunction hideIfNotEnoughRoom() {
  // A priority below the usual 0 lets the neighbours take their room first.
  return [](const View& content) { return content.modifier(HideIfNotEnoughRoomModifier{}).layoutPriority(-1); };
}

ViewFunction withFrame(CoordinateSpace coordinateSpace, std::function<void(CGRect)> callback) {
  return [coordinateSpace = std::move(coordinateSpace), callback = std::move(callback)](const View& content) {
    // An overlay is offered the size of the content and doesn't change its layout, so measuring
    // has no effect on what is measured. The clear colour is there to carry the preference.
    return content
        .overlay(GeometryReader([coordinateSpace](const GeometryProxy& geometry) {
          return Color::clear().preference<SizerKey>(geometry.frame(coordinateSpace));
        }))
        .onPreferenceChange<SizerKey>(callback);
  };
}

ViewFunction withSizing(std::function<void(CGSize)> callback) {
  // In its own space a view's origin stays put, so moving it without resizing gives no new value.
  return withFrame(CoordinateSpace::local(),
                   [callback = std::move(callback)](const CGRect& frame) { callback(frame.size); });
}

ViewFunction hidden(bool isHidden) {
  // The content keeps its room in the layout even when it can't be seen.
  return [=](const View& content) { return content.opacity(isHidden ? 0 : 1); };
}

Animation uikitDefault(double duration) { return Animation::timingCurve(0.25, 0.1, 0.25, 1, duration); }

}
