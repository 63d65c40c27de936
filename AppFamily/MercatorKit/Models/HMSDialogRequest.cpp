/*
 * Shows a dialog request as an icon beside its title, its message and a button for each action,
 * and tells the delegate what the user does. The request has to be set by init() before the view
 * loads, since viewDidLoad() builds everything from it. A click sends an event and then the
 * selection; only the first appearance sends an event.
 */
#include "AppFamily/MercatorKit/Models/HMSDialogRequest.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::MercatorKit {

// Returns a copy of the first match, so of two actions with the same identifier the later is never
// found.
std::optional<HMSDialogRequest::Action> HMSDialogRequest::locateAction(const std::string& withIdentifier) const {
  const auto found = std::find_if(actions_.begin(), actions_.end(),
                                  [&](const Action& action) { return action.identifier == withIdentifier; });
  return found == actions_.end() ? std::nullopt : std::optional(*found);
}

void HMSUIMessageViewController::init(Ref<HMSDialogRequest> request) {
  UIViewController::init();
  request_ = std::move(request);
}

void HMSUIMessageViewController::setImageTintColor(Ref<UIColor> color) {
  imageTintColor_ = std::move(color);
  // Before the view loads there is no icon; viewDidLoad() then applies the stored colour.
  if (icon_) icon_->setTintColor(imageTintColor_);
}

static Ref<UILabel> wrappingLabel(std::string text, Ref<UIFont> font, Ref<UIColor> color) {
  const auto label = make<UILabel>();
  // Has to come before the move below, which leaves text unspecified. A hidden label takes no room
  // in the stack.
  label->setHidden(text.empty());
  label->setText(std::move(text));
  label->setFont(std::move(font));
  label->setAdjustsFontForContentSizeCategory(true);
  label->setTextColor(std::move(color));
  label->setNumberOfLines(0);
  return label;
}

void HMSUIMessageViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  constexpr CGFloat spacing = 8, iconSide = 24;
  const bool isTip = request_->style() == HMSDialogRequest::Style::bubbleTip;
  icon_ = make<UIImageView>(UIImage::systemNamed(isTip ? "star" : "bookmark"));
  icon_->setTintColor(imageTintColor_);
  NSLayoutConstraint::activate(sizeConstraints(*icon_, {iconSide, iconSide}));

  const auto texts = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::leading, spacing / 2);
  addArrangedSubviews(*texts, {wrappingLabel(request_->title(), Fonts::subheadEmph(), UIColor::label()),
                               wrappingLabel(request_->message(), Fonts::subhead(), UIColor::secondaryLabel())});
  for (const auto& action : request_->actions()) {
    // The button holds this closure and the controller's view holds the button, so a strong
    // reference back would keep all of them alive. The identifier is copied for use after the
    // loop.
    const auto select = weakly(this, [identifier = action.identifier](HMSUIMessageViewController& controller) {
      const auto delegate = controller.delegate();
      if (!delegate) return;
      delegate->enqueueEvent(controller, {{"eventType", "click"}, {"targetId", identifier}}, std::nullopt);
      delegate->didSelectAction(controller, controller.request_, identifier);
    });
    auto configuration = UIButtonConfiguration::plain();
    configuration.title = action.title;
    // Lines the button's title up with the labels above it.
    configuration.contentInsets.leading = 0;
    texts->addArrangedSubview(make<UIButton>(configuration, make<UIAction>("", [select](UIAction&) { select(); })));
  }
  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::top, spacing);
  addArrangedSubviews(*row, {icon_, texts});
  addConstrainedSubviews(*view(), {row});
  NSLayoutConstraint::activate(layoutMarginsSubviewConstraints(*view(), row, {}, UIRectEdge::all));
}

void HMSUIMessageViewController::viewDidAppear(bool animated) {
  UIViewController::viewDidAppear(animated);
  const auto delegate = hasAppeared_ ? nullptr : this->delegate();
  // Set even without a delegate, so one that arrives later hears nothing of a first appearance
  // that has passed.
  hasAppeared_ = true;
  if (delegate) delegate->enqueueEvent(*this, {{"eventType", "dialog"}}, std::nullopt);
}

}
