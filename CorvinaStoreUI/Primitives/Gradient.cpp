/*
 * Holds the ready-made gradients, each built on first use, shared by all callers and never freed.
 */
#include "CorvinaStoreUI/Primitives/Gradient.h"

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

const Gradient& Gradient::topScrim() {
  static const auto& gradient = *new Gradient{{UIColor::white(0, 0.25), UIColor::white(0, 0)}};
  return gradient;
}

const Gradient& Gradient::uberBackground() {
  // One location for each colour: clear down to 0.46 of the height, then darker until 0.83, and
  // even from there to the end.
  static const auto& gradient = *new Gradient{
      .colors = {UIColor::clear(), UIColor::white(0, 0.07), UIColor::white(0, 0.14), UIColor::white(0, 0.14)},
      .locations = {{0.46, 0.64, 0.83, 1}}};
  return gradient;
}

const Gradient& Gradient::hoverOverlayA() {
  static const auto& gradient = *new Gradient{{UIColor::white(0.2, 0.08), UIColor::white(0.2, 0.3)}};
  return gradient;
}
const Gradient& Gradient::hoverOverlayB() { return hoverOverlayA(); }

// Lets code that returns or takes a reference to an optional gradient refer to an empty one.
const std::optional<Gradient>& Gradient::none() {
  static const auto& gradient = *new std::optional<Gradient>;
  return gradient;
}

}
