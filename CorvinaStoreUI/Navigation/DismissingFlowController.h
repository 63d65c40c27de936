// The flow controller of a card: it never grows a stack of its own, but closes and lets the page beneath go there.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/ForwardingFlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class DismissingFlowController : public ForwardingFlowController {
 public:
  // The card, which owns this controller, and where the request for it came from.
  void init(const FlowController& presentedBy, Weak<UIViewController> viewController, Weak<UIResponder> sender);
  Ref<LibraryDataProviderProtocol> libraryDataProvider() const override { return libraryDataProvider_; }
  Ref<EpisodeControllerProtocol> episodeController() const override { return episodeController_; }
  Ref<UIViewController> viewControllerFor(const FlowDestination& destination, const Referrer& referrer) override;
  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;

 protected:
  Ref<FlowController> outerFlowController() const override;

 private:
  Ref<LibraryDataProviderProtocol> libraryDataProvider_;
  Ref<EpisodeControllerProtocol> episodeController_;
  Weak<UIViewController> viewController_;
  Weak<UIResponder> sender_;
};

}
