#include "AppFamily/Services/WLPrivacyLinkController.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"

namespace Services {

Ref<WLPrivacyLinkController> WLPrivacyLinkController::link(const std::string& bundleIdentifier) {
  return bundleIdentifier.empty() ? nullptr : make<WLPrivacyLinkController>();
}

bool WLPrivacyLinkController::displayLargeIcon() const { return displayLargeIcon_; }

void WLPrivacyLinkController::setDisplayLargeIcon(bool isLarge) {
  displayLargeIcon_ = isLarge;
  if (isViewLoaded()) updateIcon();
}

void WLPrivacyLinkController::viewDidLoad() {
  UIViewController::viewDidLoad();
  icon_ = make<UIImageView>();
  updateIcon();
  const auto text = make<UILabel>();
  text->setText(Bundle::main()->localizedString("PRIVACY_LINK_TITLE", "See how your data is managed"));
  text->setFont(Fonts::caption1());
  text->setAdjustsFontForContentSizeCategory(true);
  text->setTextColor(UIColor::tintColor());
  text->setTextAlignment(NSTextAlignment::center);
  text->setNumberOfLines(0);
  const auto column = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center, 8);
  addArrangedSubviews(*column, {icon_, text});
  constrainFullSizeSubview(*view(), column);
}

void WLPrivacyLinkController::updateIcon() {
  icon_->setImage(UIImage::systemNamed("person.circle.fill", {.pointSize = displayLargeIcon_ ? 40 : 24}));
}

}
