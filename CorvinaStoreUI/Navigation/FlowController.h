// Shows destinations in one container, such as a stack of pages, and hands on what belongs to an outer one. Whoever
// wants to go somewhere asks the flow controller nearest to the tapped view.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "CorvinaStoreUI/Navigation/FlowPresentationHints.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIResponder;
class UIViewController;

namespace MercatorKit {
class EpisodeControllerProtocol;
class LibraryDataProviderProtocol;
}

namespace CorvinaStoreUI {

class FlowController {
 public:
  using Referrer = std::optional<std::string>;
  using Actions = std::vector<Ref<Action>>;
  virtual ~FlowController() = default;
  virtual Ref<LibraryDataProviderProtocol> libraryDataProvider() const = 0;
  virtual Ref<EpisodeControllerProtocol> episodeController() const = 0;
  // Null: declined and logged.
  virtual Ref<UIViewController> viewControllerFor(const FlowDestination& destination, const Referrer& referrer) = 0;
  virtual void show(const FlowDestination& destination, const FlowPresentationHints& hints,
                    const Referrer& referrer) = 0;
  virtual void change(const NavigationTab& tab, const Actions& execute, bool popToRoot, bool preserveTransientView,
                      bool userInitiated) = 0;
  virtual void dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) = 0;
  virtual void pop(FlowAnimationBehavior animate) = 0;
};

class FlowControllerProvider : public virtual ActionRunnerProvider {
 public:
  virtual Ref<FlowController> flowController() = 0;  // null: the next responder may have one
};
Ref<FlowController> nearestFlowController(UIResponder& responder);  // its own, the next responder's, else the root's

}

}
