/*
 * Builds a small control, an icon above a link title, that opens an alert with a notice when it is
 * tapped. The factory looks the notice up in the main bundle under the given identifier and hands
 * out a controller if there is such a text; notice_ then holds it until showNotice puts it in the
 * alert. The size of the icon can be chosen before or after the view is loaded.
 */
#include "AppFamily/Services/WLPrivacyLinkController.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::Services {

static std::string linkTitle() { return Bundle::main()->localizedString("PRIVACY_LINK_TITLE"); }

Ref<WLPrivacyLinkController> WLPrivacyLinkController::link(const std::string& bundleIdentifier) {
  const auto notice = Bundle::main()->localizedString(bundleIdentifier);
  // A lookup that gives back its own key has found no text, so callers must be ready for null.
  if (notice == bundleIdentifier) return nullptr;
  const auto controller = make<WLPrivacyLinkController>();
  controller->notice_ = notice;
  return controller;
}

void WLPrivacyLinkController::setDisplayLargeIcon(bool isLarge) {
  displayLargeIcon_ = isLarge;
  // Before loadView there is no icon_ to change. The flag is kept, and loadView reads it through
  // its own call of updateIcon.
  if (isViewLoaded()) updateIcon();
}

void WLPrivacyLinkController::loadView() {
  const auto link = make<UIControl>();
  link->addTarget({this, &WLPrivacyLinkController::showNotice}, UIControl::Event::touchUpInside);
  link->setAccessibilityElement(true);
  link->setAccessibilityLabel(linkTitle());
  link->setAccessibilityTraits(UIAccessibilityTraits::button);
  setView(link);
  icon_ = make<UIImageView>();
  updateIcon();
  const auto text = make<UILabel>();
  text->setText(linkTitle());
  text->setFont(Fonts::caption1());
  text->setAdjustsFontForContentSizeCategory(true);
  text->setTextColor(UIColor::tintColor());
  text->setTextAlignment(NSTextAlignment::center);
  text->setNumberOfLines(0);
  const auto column = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center, 8);
  addArrangedSubviews(*column, {icon_, text});
  // Otherwise the column could take the touches on the icon and the text, and the control beneath,
  // which has the target, would miss them.
  column->setUserInteractionEnabled(false);
  constrainFullSizeSubview(*link, column);
}

void WLPrivacyLinkController::showNotice() {
  const auto alert = make<UIAlertController>(std::nullopt, notice_, UIAlertControllerStyle::alert);
  alert->addAction(make<UIAlertAction>(Bundle::main()->localizedString("ACTION_OK"), UIAlertActionStyle::cancel));
  present(alert, true);
}

void WLPrivacyLinkController::updateIcon() {
  icon_->setImage(UIImage::systemNamed("person.circle.fill", {.pointSize = displayLargeIcon_ ? 40 : 24}));
}

}
