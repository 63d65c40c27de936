/*
 * Keeps a plain button with a trailing chevron in step with its state: selected, disabled, pressed
 * or under the pointer. updateConfiguration takes the present configuration, works out sizes and
 * colours afresh and sets it again, so nothing adds up from one call to the next. didHover just
 * records the pointer and calls it.
 */
#include "CorvinaStoreUI/Controls/FilterButton.h"

#include "AppFamily/CorvinaUI/Glyph.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/TextFonts.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

FilterButton::Configuration FilterButton::defaultConfiguration() {
  auto configuration = Configuration::plain();
  configuration.baseForegroundColor = UIColor::label();
  configuration.image = Glyph::HeaderButtons::chevron.image();
  configuration.imagePlacement = Configuration::ImagePlacement::trailing;
  configuration.imagePadding = 4;
  configuration.titleAlignment = Configuration::TitleAlignment::leading;
  configuration.background.cornerRadius = 6;
  return configuration;
}

void FilterButton::init(CGRect frame) {
  UIButton::init(frame);
  setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);  // that a bar has room for
  addGestureRecognizer(make<UIHoverGestureRecognizer>(TargetAction(this, &FilterButton::didHover)));
}

void FilterButton::didHover(UIHoverGestureRecognizer* recognizer) {
  using State = UIGestureRecognizer::State;
  const auto state = recognizer->state();
  // Any other state, such as ended or cancelled, counts as gone, so the shade goes with the
  // pointer.
  isHovering_ = state == State::began || state == State::changed;
  updateConfiguration();
}

void FilterButton::updateConfiguration() {
  auto configuration = this->configuration();
  if (!configuration) return;
  // Black in the light look and white otherwise, thin enough for what lies behind to show through.
  const auto shade = [&](double alpha) {
    return UIColor::white(traitCollection().userInterfaceStyle == UIUserInterfaceStyle::light ? 0 : 1, alpha);
  };
  // Selected but disabled doesn't count as on: such a button gets the usual text colour and a
  // clear background.
  const bool isOn = isSelected() && isEnabled();
  // Scaled by the same traits as the title, so that the chevron grows along with it.
  configuration->preferredSymbolConfigurationForImage = {
      .pointSize = UIFontMetrics().scaledValue(Glyph::HeaderButtons::headerButtonsPointSize, traitCollection())};
  if (const auto title = configuration->attributedTitle)
    configuration->attributedTitle = withTextSizeOf(traitCollection(), title);
  configuration->baseForegroundColor = isOn ? UIColor::white() : UIColor::label();
  // The first case that holds wins, so a button both pressed and hovered over gets 0.1, not 0.05,
  // and a disabled one shows neither.
  configuration->background.backgroundColor = isOn              ? Theme::appTintColor()
                                              : !isEnabled()    ? UIColor::clear()
                                              : isHighlighted() ? shade(0.1)
                                              : isHovering_     ? shade(0.05)
                                                                : UIColor::clear();
  setConfiguration(std::move(configuration));
}

}
