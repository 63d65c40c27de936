/*
 * Gives a text button its look once, in init, and fits its header layout again whenever the traits
 * change. The action and the spinner come from the superclasses.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButtonLayout.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

void RoundHeaderButton::init(CGRect frame) {
  UIButton::init(frame);
  setButtonType(ButtonType::system);  // its title fades while it is pressed
  setUsesBoundsForBaselineGuide(true);
  layOutHeaderButton(*this);
  setBackgroundColor(UIColor::tertiarySystemFill());
  // Keeps the tint colour from being greyed while something is presented over the button.
  setTintAdjustmentMode(TintAdjustmentMode::normal);
  setCornerRadius(8);
  setTitleColor(Theme::appTintColor(), State::normal);
  setTintColor(Theme::appTintColor());
  titleLabel()->setFont(Fonts::bodyEmph());
  // The font follows the text size by itself; the header layout doesn't, and is updated in
  // traitCollectionDidChange.
  titleLabel()->setAdjustsFontForContentSizeCategory(true);
}

void RoundHeaderButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  IntermediateTextButton::traitCollectionDidChange(previous);
  updateHeaderButtonLayout(*this, previous);
}

}
