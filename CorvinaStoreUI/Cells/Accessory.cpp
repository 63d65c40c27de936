/*
 * Turns the description of a trailing accessory into a view and tells how much room an image
 * accessory needs. makeView chooses by kind and builds a new view on each call, so the caller
 * should keep the result. The text is handed on only for the kinds that show words.
 */
#include "CorvinaStoreUI/Cells/Accessory.h"

#include "CorvinaStoreUI/Cells/DisclosureView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/SearchButton.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Ref<HeaderButton> makeButton(const std::optional<std::string>& title) {
  const auto button = make<HeaderButton>();
  // Touches count up to 10 points outside the button on each side, so one of 40 by 20 points
  // reacts within 60 by 40.
  button->setTouchOutsideMargin({10, 10, 10, 10});
  button->setTitle(title, UIControl::State::normal);
  return button;
}

Ref<UIView> makeChevron() {
  // A template image is drawn in the tint colour, which is set below; its own colours do not show.
  const auto image = frameworkImage("Chevron")->withRenderingMode(UIImageRenderingMode::alwaysTemplate);
  const auto view = make<UIImageView>(image->flippedForRightToLeftLayoutDirection());
  view->setTintColor(UIColor::rgb(0.8209842, 0.82152504, 0.83747905));
  return view;
}

}

Ref<UIView> Accessory::makeView() const {
  switch (kind) {
    case Kind::seeAll:
      return makeButton(text);
    // Differs from seeAll only in its font.
    case Kind::button: {
      const auto button = makeButton(text);
      button->setFontUseCase(IdiomSpecificFontUseCase::headerButton());
      return button;
    }
    case Kind::text: {
      const auto label = makeAccessoryLabel(text);
      label->setTranslatesAutoresizingMaskIntoConstraints(false);
      // A high hugging priority keeps the label as wide as its text, so neighbours with a lower
      // one take the spare width.
      label->setContentHuggingPriority(750, UIAxis::horizontal);
      return label;
    }
    case Kind::textDisclosure:
      return make<DisclosureView>(text);
    case Kind::accountButton:
      return make<UIView>();
    case Kind::searchButton:
      return UIButton::buttonWithType<SearchButton>(UIButton::ButtonType::system);
    case Kind::disclosureIndicator:
      return makeDisclosureIndicator();
    case Kind::chevron:
      break;
  }
  return makeChevron();
}

CGSize Accessory::imageSize() const {
  if (kind == Kind::disclosureIndicator) return disclosureIndicatorImage()->size();
  if (kind != Kind::chevron) return {};
  const auto image = UIImage::systemNamed("chevron.right");
  // A symbol that cannot be found counts as zero size.
  return image ? image->size() : CGSize();
}

}
