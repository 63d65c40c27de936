/*
 * Presents destinations over the root view controller. In show, a screen that awaits
 * acknowledgement postpones the request, a presented controller that can be reused ends it, and
 * other presented controllers are either dismissed first or covered. Only then is the page made,
 * put into a stack or a redirecting wrapper where it needs one, styled and presented. The shared
 * instance is set together with the shared AppServices, which are built from it. What is presented
 * also closes when a cleanup handler runs or an account departs.
 */
#include "CorvinaStoreUI/Navigation/RootFlowController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Navigation/DismissingFlowController.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/FlowRedirectionWrapperViewController.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Context = FlowPresentationContext;

// Returns a reference to the one shared slot, so that setShared can assign through it and shared
// reads the same place.
Ref<RootFlowController>& sharedController() {
  static auto& controller = sharedValue(Ref<RootFlowController>());
  return controller;
}

// Opens above what is there already, which stays.
bool opensOnTop(const FlowDestination& destination, const FlowPresentationHints& hints) {
  return std::holds_alternative<FlowDestination::ViewController>(destination.value) ||
         hints.context == Context::presentSheetOverNowPlaying;
}

// Untouched default hints count as modal. A ready-made view controller shown with them therefore
// waits behind a screen to acknowledge, although it would open on top.
bool isModal(const FlowPresentationHints& hints) {
  return hints == FlowPresentationHints() || hints.context == Context::presentModal ||
         hints.context == Context::presentModalCard || hints.context == Context::presentModalFormSheet;
}

bool needsStack(const Ref<UIViewController>& controller, const FlowDestination& destination) {
  // UIKit doesn't allow a navigation controller inside another one.
  if (as<UINavigationController>(controller)) return false;
  using D = FlowDestination;
  // The kinds named here are presented bare. Any other falls to the generic lambda at the end, so
  // a newly added kind gets a stack unless it is listed.
  return match(
      destination.value, [](const D::Video&) { return false; }, [](const D::ViewController&) { return false; },
      [](const D::WriteReview&) { return false; }, [](const D::Upsell&) { return false; },
      [](const D::SingleSubscriptionConfirmation&) { return false; },
      [](const D::MultipleSubscriptionConfirmation&) { return false; }, [](const D::Migration&) { return false; },
      [](const auto&) { return true; });
}

// Not the same set as isModal: the page sheet is included here and presentModalCard isn't, so
// neither test can stand in for the other.
bool redirectsActions(const Ref<UIViewController>& controller, const FlowPresentationHints& hints) {
  return as<PrefersActionRedirection>(controller) &&
         (hints.context == Context::presentModal || hints.context == Context::presentModalFormSheet ||
          hints.context == Context::presentModalPageSheet);
}

Ref<UIViewController> redirected(const Ref<UIViewController>& controller, const FlowPresentationHints& hints) {
  // The sender receives the redirected actions only if it is a responder; otherwise the app's root
  // view controller stands in.
  const auto responder = hints.sender.as<UIResponder>();
  return make<FlowRedirectionWrapperViewController>(controller, responder ? responder : appRootViewController());
}

// Once a page is wrapped, the stack is what gets presented, so a popover would lose the anchor
// that was set on the page. Without a popover on either side there is nothing to copy.
void copyAnchor(UIViewController& from, UIViewController& to) {
  const auto source = from.popoverPresentationController(), copy = to.popoverPresentationController();
  if (!source || !copy) return;
  copy->setBarButtonItem(source->barButtonItem());
  copy->setSourceRect(source->sourceRect());
  copy->setSourceView(source->sourceView());
  copy->setPermittedArrowDirections(source->permittedArrowDirections());
}

}

Ref<RootFlowController> RootFlowController::shared() { return sharedController(); }
void RootFlowController::setShared(Ref<RootFlowController> controller) {
  // The services are read from the controller, so this has to happen before it is moved into the
  // shared slot. Null clears both.
  AppServices::setShared(controller ? std::optional(AppServices{
                                          controller->storeDataProvider(), controller->libraryDataProvider(),
                                          controller->episodeController(), controller->libraryViewControllerProvider()})
                                    : std::nullopt);
  sharedController() = std::move(controller);
}

void RootFlowController::init(const Ref<UIViewController>& rootViewController, Ref<BaseObjectGraph> graph) {
  BaseFlowController::init(rootViewController, std::move(graph));
  // The handler holds this controller weakly, so being registered doesn't keep it alive.
  storefrontChangeObserver_ =
      MCRRebootstrapCoordinator::sharedCoordinator().registerCleanupHandler(weakly(this, [](RootFlowController& self) {
        const auto root = self.rootViewController();
        if (root && root->presentedViewController()) root->dismiss(false);
      }));
  // Received on the main thread because the handler dismisses view controllers, which UIKit allows
  // only there.
  departureSubscription_ =
      ACAccountStore::departures().receiveOnMain().sink(weakly(this, &RootFlowController::listenerDidLeave));
}

// Only the account's page may stay, unless it lies over what the last listener was doing.
void RootFlowController::listenerDidLeave() {
  const auto root = rootViewController();
  const auto lowest = root ? root->presentedViewController() : nullptr;
  const FlowDestination account{FlowDestination::Account()};
  // Looks at the lowest sheet only. If the account page lies over another sheet, lowest is that
  // other sheet and dismissing from the root closes both; an account page with something over it
  // goes as well.
  const bool isAccount = account.isShownBy(lowest) && !lowest->presentedViewController();
  if (lowest && !isAccount) root->dismiss(false);
}

Ref<UIViewController> RootFlowController::rootViewController() const { return as<UIViewController>(target()); }

void RootFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                              const Referrer& referrer) {
  const auto root = rootViewController();
  // The root is checked first because shouldDeferShow uses it without a check of its own.
  if (!root || shouldDeferShow(destination, hints, referrer)) return;
  auto presenter = root;
  if (const auto presented = root->presentedViewController()) {
    const auto reusable = as<ReusableFlowViewController>(presented);
    if (reusable && reusable->canReuse(destination)) return;
    // What doesn't open on top needs a free root. The request is repeated from the completion and
    // passes all the checks again, as something else may have been presented meanwhile; the strong
    // reference keeps this controller alive until then.
    if (!opensOnTop(destination, hints))
      return root->dismiss(true, [=, self = strong(this)] { self->show(destination, hints, referrer); });
    while (const auto above = presenter->presentedViewController()) presenter = above;
    // The presenter is now the topmost controller, since UIKit refuses to present from one that
    // already presents another.
    const bool isAccount = std::holds_alternative<FlowDestination::Account>(destination.value);
    if (isAccount && destination.isShownBy(presenter)) return;  // two requests may need it at once
  }

  auto controller = viewControllerFor(destination, {});
  if (!controller) return;
  // Only this copy gets the context worked out for the destination and the traits. The checks
  // above read the hints as they were passed.
  auto look = hints;
  look.context = hints.contextFor(destination, root->traitCollection());
  if (needsStack(controller, destination)) {
    controller = wrappedInNavigationController(controller, look);
  } else if (redirectsActions(controller, look)) {
    controller = redirected(controller, look);
  }
  // Comes after the wrapping, because the style has to be on the outermost controller, the one
  // that is presented.
  applyPresentationStyle(*controller, look);
  presenter->present(controller, hints.animate != FlowAnimationBehavior::never);
}

bool RootFlowController::shouldDeferShow(const FlowDestination& destination, const FlowPresentationHints& hints,
                                         const Referrer& referrer) {
  const auto presented = rootViewController()->presentedViewController();
  const auto screen = presented ? screenToAcknowledge(presented) : nullptr;
  // Only what opens on top without being modal may go over the screen; other requests wait.
  if (!screen || (opensOnTop(destination, hints) && !isModal(hints))) return false;
  MCRLog("deferring show " + destination.description() + " because of ACK requiring VC " + presented->description(),
         LogType::info);
  // Each waiting request captures its own number. If requests 1 and 2 both wait, latestDeferral_
  // is 2 when the screen is acknowledged: request 1 finds that it is no longer the latest and does
  // nothing, and request 2 is shown.
  screen->deferUntilAcknowledged(weakly(this, [=, deferral = ++latestDeferral_](RootFlowController& self) {
    if (self.latestDeferral_ == deferral) self.show(destination, hints, referrer);
  }));
  return true;
}

Ref<FlowNavigationController> RootFlowController::wrappedInNavigationController(const Ref<UIViewController>& page,
                                                                                const FlowPresentationHints& hints) {
  const auto stack = makeFlowNavigationController(dependencyGraph());
  if (hints.context == Context::presentCard)
    stack->setFlowController(make<DismissingFlowController>(*this, stack, hints.sender.as<UIResponder>()));
  stack->navigationBar()->setPrefersLargeTitles(false);
  addDoneButtonIfNeeded(*page, *stack);
  stack->setViewControllers({page});
  // The style has to be set before the anchor is copied, because UIKit offers a
  // popoverPresentationController only to a controller whose style is popover.
  stack->setModalPresentationStyle(page->modalPresentationStyle());
  copyAnchor(*page, *stack);
  return stack;
}

// There are no tabs at this level: the tab and the flags are ignored, and the actions run inside
// the root.
void RootFlowController::change(const NavigationTab&, const Actions& execute, bool, bool, bool) {
  if (const auto root = rootViewController()) runInside(root, execute);
}

void RootFlowController::dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) {
  const auto root = rootViewController();
  // Takes only what the root itself presented; a sheet that lies over another sheet is left alone.
  // A page inside a presented stack qualifies too, since UIKit reports the presenter of its
  // container. Whatever lies above goes with it.
  if (root && controller->presentingViewController() == root) root->dismiss(animate != FlowAnimationBehavior::never);
}

}
