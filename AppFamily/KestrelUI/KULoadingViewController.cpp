/*
 * Shows a centred spinner that stays invisible at first, so a load that ends quickly passes
 * without one.
 */
#include "AppFamily/KestrelUI/KULoadingViewController.h"

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::KestrelUI {

void KULoadingViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  const auto spinner = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  // Otherwise the autoresizing mask would add constraints of its own that clash with the centring
  // below.
  spinner->setTranslatesAutoresizingMaskIntoConstraints(false);
  spinner->startAnimating();
  view()->setBackgroundColor(UIColor::systemBackground());
  view()->addSubview(spinner);
  // Must follow addSubview: constraints between two views need a common ancestor.
  NSLayoutConstraint::activate({spinner->centerXAnchor().constraintEqualTo(view()->centerXAnchor()),
                                spinner->centerYAnchor().constraintEqualTo(view()->centerYAnchor())});

  constexpr double patience = 0.3, fadeDuration = 0.2;
  spinner->setAlpha(0);
  // The delayed block does not keep the spinner alive. If it is gone after 0.3 seconds, nothing
  // fades in.
  RunLoop::main().perform(
      weakly(spinner.get(),
             [](UIActivityIndicatorView& spinner) { UIView::animate(fadeDuration, [&] { spinner.setAlpha(1); }); }),
      patience);
}

}
