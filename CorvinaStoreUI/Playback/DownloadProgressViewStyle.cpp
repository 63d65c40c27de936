/*
 * Draws progress as an arc over a full track, or as an open arc that keeps turning when there is
 * no progress to show. The body writes to its own state: a change of mode starts or stops the
 * turning, and the measured size sets the line width.
 */
#include "CorvinaStoreUI/Playback/DownloadProgressViewStyle.h"

#include <numbers>

#include "CorvinaStoreUI/Primitives/ViewModifiers.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Vellum/Core/Animation.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Layout/Stacks.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

View DownloadProgressViewStyle::makeBody(const ProgressViewStyleConfiguration& configuration) const {
  constexpr CGFloat turningPart = 0.85, idealSize = 20, widthPart = 0.18, turn = 2 * std::numbers::pi;
  const auto fraction = configuration.fractionCompleted.value_or(0);
  // An exact zero is treated like a missing fraction, so a download that has only just begun still
  // turns.
  const bool isIndeterminate = fraction == 0;
  const auto track =
      isIndeterminate ? View() : Circle().stroke(ShapeStyle::foreground(), CGStroke{.width = lineWidth()});
  // A circle's path begins at three o'clock, so the quarter turn back makes it begin at twelve.
  // The second rotation is the one that repeats.
  const auto arc = Circle()
                       .trim(0, isIndeterminate ? turningPart : fraction)
                       .stroke(Color::tint(), CGStroke{.cap = CGStroke::End::round, .width = lineWidth()})
                       .rotationEffect(-turn / 4)
                       .rotationEffect(isAnimating() ? turn : 0)
                       .animation(isAnimating() ? Animation::linear(1.5).repeatForever(false) : Animation::default_(),
                                  isAnimating());
  return ZStack({track, arc})
      .onChange(
          isIndeterminate, [self = *this](bool, bool now) { self.isAnimating.set(now); }, true)
      .padding(lineWidth() / 2)
      .frame({.idealWidth = idealSize, .idealHeight = idealSize})
      .modifier(withSizing([self = *this](CGSize size) {
        // Set without animation, so that the line doesn't grow visibly into its size. A width of
        // 20 gives 3.6 before rounding.
        withAnimation(std::nullopt, [&] { self.lineWidth.set(roundedToScale(size.width * widthPart, self.scale())); });
      }));
}

}
