/*
 * Answers requests made inside a card by closing it and passing the destination to the flow
 * controller outside. Requests for a page alone are passed on at once and leave the card open,
 * while showing waits until it has closed. The card and the sender are held weakly, so either may
 * be gone when a request arrives.
 */
#include "CorvinaStoreUI/Navigation/DismissingFlowController.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

void DismissingFlowController::init(const FlowController& presentedBy, Weak<UIViewController> viewController,
                                    Weak<UIResponder> sender) {
  libraryDataProvider_ = presentedBy.libraryDataProvider();
  episodeController_ = presentedBy.episodeController();
  viewController_ = std::move(viewController);
  sender_ = std::move(sender);
}

// The sender goes first, as it sits where the card was asked for; the card's own next responder
// serves when the sender is gone.
Ref<FlowController> DismissingFlowController::outerFlowController() const {
  if (const auto sender = sender_.lock())
    if (auto flow = nearestFlowController(*sender)) return flow;
  const auto card = viewController_.lock();
  const auto next = card ? card->next() : nullptr;
  return next ? nearestFlowController(*next) : nullptr;
}

Ref<UIViewController> DismissingFlowController::viewControllerFor(const FlowDestination& destination,
                                                                  const Referrer& referrer) {
  if (const auto outer = outerFlowController()) return outer->viewControllerFor(destination, referrer);
  MCRLog("DismissingFlowController asked for view controller without parent flow controller, this is undefined",
         LogType::fault);
  return nullptr;
}

void DismissingFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                                    const Referrer& referrer) {
  const auto card = viewController_.lock();
  if (!card) return;
  const auto outer = outerFlowController();  // once the card has closed, there may be no way to it
  // Other contexts pass unchanged. Left as it is, replaceTopView would replace the page beneath
  // the card.
  auto hintsBeneath = hints;
  if (hints.context == FlowPresentationContext::replaceTopView)  // it was the card that made way
    hintsBeneath.context = FlowPresentationContext::push;
  // Captures by value, since the parameters are gone by the time the card has closed.
  card->dismiss(true, [=] {
    if (outer) outer->show(destination, hintsBeneath, referrer);
  });
}

}
