// Shows whatever no container takes: sheets, cards and popovers over the whole interface.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class FlowNavigationController;

class PrefersActionRedirection {  // sends its actions to whoever asked for it
 public:
  virtual ~PrefersActionRedirection() = default;
};

class RootFlowController : public BaseFlowController {
 public:
  static Ref<RootFlowController> shared();  // null until the app has started
  static void setShared(Ref<RootFlowController> controller);
  void init(const Ref<UIViewController>& rootViewController, Ref<BaseObjectGraph> graph);  // held weakly

  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;
  void change(const NavigationTab& tab, const Actions& execute, bool popToRoot, bool preserveTransientView,
              bool userInitiated) override;
  void dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) override;

 private:
  Ref<UIViewController> rootViewController() const;
  bool shouldDeferShow(const FlowDestination& destination, const FlowPresentationHints& hints,
                       const Referrer& referrer);
  Ref<FlowNavigationController> wrappedInNavigationController(const Ref<UIViewController>& page,
                                                              const FlowPresentationHints& hints);
  void listenerDidLeave();

  Ref<Object> storefrontChangeObserver_;
  Combine::AnyCancellable departureSubscription_;
  int latestDeferral_ = 0;  // of several requests that wait, only the last is shown
};

}
