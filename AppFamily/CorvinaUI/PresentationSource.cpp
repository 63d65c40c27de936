/*
 * Remembers where a presentation starts and presents from there. Controller and view are held
 * weakly, so a source can be kept without keeping them alive; once the controller is gone,
 * present() does nothing.
 */
#include "AppFamily/CorvinaUI/PresentationSource.h"

#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaUI {

PresentationSource::PresentationSource(Ref<UIView> view)
    : PresentationSource(view ? nearest<UIViewController>(*view) : nullptr, view) {}

PresentationSource::PresentationSource(Ref<UIViewController> viewController, Ref<UIView> view,
                                       std::optional<CGPoint> location)
    : viewController_(viewController), view_(view), location_(location) {}

Ref<UIViewController> PresentationSource::viewController() const { return viewController_.lock(); }

Ref<UIView> PresentationSource::view() const { return view_.lock(); }

void PresentationSource::present(Ref<UIViewController> controller) const {
  const auto presenting = viewController();
  if (!presenting || !controller) return;
  // The popover needs its anchor before it is presented. A location becomes a rectangle of 1 by 1
  // at that point; without one, no rectangle is set.
  if (const auto popover = controller->popoverPresentationController()) {
    popover->setSourceView(view_);
    popover->setSourceRect(location_ ? std::optional(CGRect(*location_, {1, 1})) : std::nullopt);
  }
  presenting->present(controller, true);
}

}
