/*
 * Lays a spinner and a text on the platter, with a shadow under it, and keeps them in step with a
 * LoadingConfiguration that can be replaced through the view token. The configuration is stored
 * from init on and applied by showConfiguration as soon as there is a view, so an update counts
 * before the showing as well as during it. The base class does the fading, and setShown adds the
 * shadow and the dimmed window to it.
 */
#include "CorvinaStoreUI/Controls/Presentation/HUDLoadingController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr CGFloat minimumWidth = 180, sideMargin = 16, verticalMargin = 24;

void HUDLoadingController::init(LoadingConfiguration configuration) {
  configuration_ = std::move(configuration);
  // Made here and not in viewDidLoad, because the base class calls setShown from its own
  // viewDidLoad, and that already needs the shadow.
  shadowView_ = make<ShadowView>();
  indicator_ = make<UIActivityIndicatorView>();
  label_ = make<UILabel>();
  HUDController::init();
}

// The token gets a weak reference, so holding it does not keep the HUD alive.
LoadingAction::ViewToken HUDLoadingController::viewToken() { return LoadingAction::ViewToken(weak(this)); }

void HUDLoadingController::viewDidLoad() {
  HUDController::viewDidLoad();
  indicator_->startAnimating();
  label_->setAdjustsFontForContentSizeCategory(true);
  label_->setFont(Fonts::bodyEmph());
  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 10);
  addArrangedSubviews(*row, {indicator_, label_});

  const auto content = platter()->contentView();
  addConstrainedSubviews(*content, {row});
  shadowView_->setShadow(Shadow::medium());
  addConstrainedSubviews(*view(), {shadowView_, platter()});
  NSLayoutConstraint::activate(fullSizeSubviewConstraints(*platter(), shadowView_));
  // The wish for exactly 180 has a priority of only 50 and gives way to a wide row: a row of 200
  // with 16 on either side makes the platter 232 wide. Centred and held 16 from the leading edge,
  // the platter keeps that distance on the other side too.
  NSLayoutConstraint::activate({
      row->centerXAnchor().constraintEqualTo(content->centerXAnchor()),
      row->leadingAnchor().constraintGreaterThanOrEqualTo(content->leadingAnchor(), sideMargin),
      row->topAnchor().constraintEqualTo(content->topAnchor(), verticalMargin),
      row->bottomAnchor().constraintEqualTo(content->bottomAnchor(), -verticalMargin),
      platter()->widthAnchor().constraintGreaterThanOrEqualToConstant(minimumWidth),
      withPriority(platter()->widthAnchor().constraintEqualToConstant(minimumWidth), 50),  // no wider than it needs
      platter()->leadingAnchor().constraintGreaterThanOrEqualTo(view()->leadingAnchor(), sideMargin),
      platter()->centerXAnchor().constraintEqualTo(view()->centerXAnchor()),
      platter()->centerYAnchor().constraintEqualTo(view()->centerYAnchor()),
  });
  showConfiguration();
}

void HUDLoadingController::update(LoadingConfiguration configuration) {
  configuration_ = std::move(configuration);
  // Without a view nothing is announced and no delay starts.
  if (isViewLoaded()) showConfiguration();
}

void HUDLoadingController::showConfiguration() {
  // An update that changes only the delay or the spinner is not announced again.
  if (label_->text() != configuration_.text)
    UIAccessibility::post(UIAccessibility::Notification::announcement, configuration_.text);
  label_->setText(configuration_.text);
  indicator_->setHidden(!configuration_.showsSpinner);
  if (configuration_.dismissalDelay) hideAfter(*configuration_.dismissalDelay);
}

void HUDLoadingController::setShown(bool isShown) {
  HUDController::setShown(isShown);
  shadowView_->setAlpha(isShown ? 1 : 0);
  // There may be no window yet when viewDidLoad calls this. Inside a fade, the dimming comes and
  // goes along with the platter.
  if (const auto window = view()->window())
    window->setBackgroundColor(isShown ? UIColor::black()->withAlphaComponent(0.4) : UIColor::clear());
}

}
