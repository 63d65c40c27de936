/*
 * Shows a highlight's text as a small caption and offers to hide it. Hiding changes nothing here:
 * the menu item posts a notification with the text, and whoever keeps the highlights has to act on
 * it.
 */
#include "AppFamily/Services/MMAttributionView.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::Services {

void MMAttributionView::init(CGRect frame) {
  UIView::init(frame);
  label_ = make<UILabel>();
  label_->setFont(Fonts::caption1());
  label_->setTextColor(UIColor::secondaryLabel());
  label_->setAdjustsFontForContentSizeCategory(true);
  constrainFullSizeSubview(*this, label_);
}

void MMAttributionView::init(const Any& highlight) {
  UIView::init();
  // The label is made in the initializer with a frame, which must have run by now.
  label_->setText(highlight.as<std::string>());
}

void MMAttributionView::updateAlignment(bool isCompactWidth) {
  // Centred in a compact width, otherwise at the side where the language starts.
  label_->setTextAlignment(isCompactWidth ? NSTextAlignment::center : NSTextAlignment::natural);
}

std::vector<Ref<UIAction>> MMAttributionView::contextMenuItems() const {
  const auto text = label_->text().value_or("");
  // Without a text there is nothing to name in the notification, so no item is offered.
  if (text.empty()) return {};
  const auto hide = make<UIAction>(Bundle::main()->localizedString("HIDE_HIGHLIGHT"), [text](UIAction&) {
    NotificationCenter::defaultCenter().post(MMHighlightHiddenNotification, nullptr, {{"highlight", text}});
  });
  hide->setIdentifier(MMHideContextMenuIdentifier);
  return {hide};
}

}
