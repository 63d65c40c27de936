/*
 * Shows a sheet with room for content above a row of buttons, one for each action. Content is tied
 * to the margin guide, whose bottom has no fixed place, so the content's height decides the height
 * of the sheet. A pressed button leads to perform(), and setBusy() disables the primary buttons
 * while work is under way.
 */
#include "AppFamily/CorvinaUI/ModalSheet.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaUI {

static constexpr CGFloat margin = 20;

void ModalSheet::init(std::vector<Action> actions) {
  UIViewController::init();
  actions_ = std::move(actions);
  // Made before the view exists; viewDidLoad() puts it into the view.
  marginGuide_ = make<UILayoutGuide>();
  setModalPresentationStyle(UIModalPresentationStyle::formSheet);
}

Ref<UILayoutGuide> ModalSheet::marginGuide() {
  // The caller is about to constrain to the guide, which must belong to the view by then.
  loadViewIfNeeded();
  return marginGuide_;
}

void ModalSheet::viewDidLoad() {
  UIViewController::viewDidLoad();
  const auto buttons = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, 8);
  wheel_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  buttons->addArrangedSubview(wheel_);
  for (const auto& action : actions_) {
    auto configuration = UIButtonConfiguration::gray();
    configuration.title = action.title;
    if (action.type == Action::Type::primary) {
      configuration.baseBackgroundColor = UIColor::tintColor();
      configuration.baseForegroundColor = UIColor::white();
    }
    // The sheet's view holds the button, so the action refers to the sheet weakly, or the two
    // would keep each other alive.
    const auto button = make<UIButton>(
        configuration,
        make<UIAction>(action.title, weakly(this, [action](ModalSheet& sheet) { sheet.perform(action); })));
    if (action.type == Action::Type::primary) primaryButtons_.push_back(button);
    buttons->addArrangedSubview(button);
  }
  const auto root = view();
  root->setBackgroundColor(UIColor::systemBackground());
  addConstrainedSubviews(*root, {buttons});
  root->addLayoutGuide(marginGuide_);
  const auto safeArea = root->safeAreaLayoutGuide();
  // From top to bottom this adds up to 20 + content + 20 + buttons + 20. The buttons stand at the
  // trailing side and may not pass the leading margin.
  NSLayoutConstraint::activate({marginGuide_->topAnchor().constraintEqualTo(safeArea->topAnchor(), margin),
                                marginGuide_->leadingAnchor().constraintEqualTo(safeArea->leadingAnchor(), margin),
                                marginGuide_->trailingAnchor().constraintEqualTo(safeArea->trailingAnchor(), -margin),
                                buttons->topAnchor().constraintEqualTo(marginGuide_->bottomAnchor(), margin),
                                buttons->leadingAnchor().constraintGreaterThanOrEqualTo(marginGuide_->leadingAnchor()),
                                buttons->trailingAnchor().constraintEqualTo(marginGuide_->trailingAnchor()),
                                buttons->bottomAnchor().constraintEqualTo(safeArea->bottomAnchor(), -margin)});
}

// The wheel is made in viewDidLoad(), so the view must have loaded. Cancel buttons stay enabled,
// which leaves a way out of the sheet.
void ModalSheet::setBusy(bool isBusy) {
  isBusy ? wheel_->startAnimating() : wheel_->stopAnimating();
  for (const auto& button : primaryButtons_) button->setEnabled(!isBusy);
}

void ModalSheet::perform(const Action& action) {
  // Only cancel closes the sheet by itself; a handler is given the sheet and can act on it. An
  // action may have no handler.
  if (action.type == Action::Type::cancel) dismiss(true);
  if (action.handler) action.handler(*this);
}

void MacTextView::init(CGRect frame) {
  UITextView::init(frame);
  setTextContainerInset({5, 7, 5, 7});
  setCornerRadius(6);
  // One pixel of the display: half a point at scale 2.
  layer()->setBorderWidth(1 / safeDisplayScale(traitCollection()));
  layer()->setBorderColor(UIColor::separator());
}

}
