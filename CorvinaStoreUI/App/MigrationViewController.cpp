/*
 * Shows a spinner with a title and a message below it, and holds back a block until the sheet has
 * gone. deferUntilAcknowledged stores the block, and viewDidDisappear passes it to the main run
 * loop. The sheet is modal in its presentation, so the user can't swipe it away.
 */
#include "CorvinaStoreUI/App/MigrationViewController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaStoreUI {

void MigrationViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::systemBackground());
  setPreferredModalSize(*this, {540, 620});

  const auto title = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::migrationTitle(), 1);
  title->setText(localizedString("IMPORTING_LIBRARY_TITLE"));
  const auto message = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::migrationMessage(), 1);
  message->setText(localizedString("IMPORTING_LIBRARY_MESSAGE"));
  const auto spinner = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::large);
  spinner->startAnimating();

  addConstrainedSubviews(*view(), {message, title, spinner});
  // The spinner sits 30 above the centre to make room for the labels, which hang below it in a
  // chain: the title 26 under the spinner, the message 5 under the title.
  NSLayoutConstraint::activate({spinner->centerXAnchor().constraintEqualTo(view()->centerXAnchor()),
                                spinner->centerYAnchor().constraintEqualTo(view()->centerYAnchor(), -30),
                                title->topAnchor().constraintEqualTo(spinner->bottomAnchor(), 26),
                                message->topAnchor().constraintEqualTo(title->bottomAnchor(), 5)});
  const auto margins = view()->layoutMarginsGuide();
  for (const auto& label : {title, message}) {
    label->setTextColor(UIColor::secondaryLabel());
    label->setAdjustsFontSizeToFitWidth(true);  // in the largest text size
    label->setMinimumScaleFactor(0.3);
    // The labels are centred but may not pass the margins. This limit is what makes a long text
    // shrink, down to 30% of its size.
    NSLayoutConstraint::activate({label->centerXAnchor().constraintEqualTo(view()->centerXAnchor()),
                                  label->leadingAnchor().constraintGreaterThanOrEqualTo(margins->leadingAnchor()),
                                  label->trailingAnchor().constraintLessThanOrEqualTo(margins->trailingAnchor())});
  }
}

void MigrationViewController::viewDidDisappear(bool animated) {
  UIViewController::viewDidDisappear(animated);
  // Taking the block out means it runs once, even if the view disappears again. The run loop calls
  // it after this method has returned.
  if (auto block = std::exchange(deferredBlock_, {})) RunLoop::main().perform(std::move(block));
}

}
