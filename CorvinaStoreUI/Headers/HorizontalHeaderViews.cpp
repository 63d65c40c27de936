/*
 * Builds the title, link and main button that the wide headers share, so that they look and shrink
 * alike. The makers return views without content; setLink fills a link and can be called again for
 * each model.
 */
#include "CorvinaStoreUI/Headers/HorizontalHeaderViews.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

static void shrinkToFit(UILabel& label) {  // in a narrow window
  label.setAdjustsFontSizeToFitWidth(true);
  // A font of 30 points may thus shrink to 18 before the text is cut off.
  label.setMinimumScaleFactor(0.6);
}

Ref<DynamicTypeLabel> makeHorizontalHeaderTitle() {
  using UseCase = IdiomSpecificFontUseCase;
  constexpr int mostLines = 4;  // in a narrow window; else it would be smaller than the link below it
  const auto title = make<DynamicTypeLabel>(FontUseCase(UseCase::largeTitleEmph(), UseCase::title1Emph()), mostLines);
  // The title never grows taller than its text, so spare height goes to other views.
  title->setContentHuggingPriority(1000, UIAxis::vertical);
  shrinkToFit(*title);
  title->setAccessibilityTraits(UIAccessibilityTraits::header);
  return title;
}

Ref<DynamicTypeButton> makeHorizontalHeaderLink() {
  using UseCase = IdiomSpecificFontUseCase;
  const auto link = make<DynamicTypeButton>(FontUseCase(UseCase::largeTitle(), UseCase::title1()));
  link->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  link->setContentHorizontalAlignment(UIControl::ContentHorizontalAlignment::leading);
  shrinkToFit(*link->titleLabel());
  return link;
}

void setLink(DynamicTypeButton& link, std::optional<std::string> title, const Ref<Action>& action) {
  constexpr auto normal = UIControl::State::normal;
  setAction(link, action, false);
  // Without an action the link stays visible as plain text in the secondary colour.
  link.setUserInteractionEnabled(action != nullptr);
  // Has to be decided before the next line, which moves the title away.
  link.setHidden(!title || title->empty());
  link.setTitle(std::move(title), normal);
  link.setTitleColor(action ? Theme::appTintColor() : UIColor::secondaryLabel(), normal);
}

Ref<IntermediateTextButton> makeHorizontalHeaderButton(MacButton::Symbol glyph) {
  if (isMac()) return make<MacButton>(MacButton::Style::standard, glyph, MacButton::Fill::keyColor);
  const auto button = make<RoundHeaderButton>();
  // The height is fixed, but the width of 200 can give way in a narrow header.
  NSLayoutConstraint::activate({button->heightAnchor().constraintEqualToConstant(48),
                                withPriority(button->widthAnchor().constraintGreaterThanOrEqualToConstant(200), 750)});
  return button;
}

}
