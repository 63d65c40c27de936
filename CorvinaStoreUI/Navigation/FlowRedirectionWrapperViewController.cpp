/*
 * Wraps one child controller so that actions from inside it run as if they came from another
 * responder. init() takes the child and that responder, viewDidLoad() puts the child inside, and
 * the preferred size goes to and from the child, so whoever presents the wrapper sees the child's
 * size.
 */
#include "CorvinaStoreUI/Navigation/FlowRedirectionWrapperViewController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Containers.h"

namespace CorvinaKit::CorvinaStoreUI {

void FlowRedirectionWrapperViewController::init(Ref<UIViewController> child, Weak<UIResponder> customNextResponder) {
  child_ = std::move(child);
  customNextResponder_ = std::move(customNextResponder);
  UIViewController::init();
}

Ref<ActionRunner> FlowRedirectionWrapperViewController::actionRunner() {
  // The responder is held weakly, so lock() gives null once it is gone, and the search then starts
  // from null.
  return nearestActionRunner(customNextResponder_.lock());
}

void FlowRedirectionWrapperViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  ViewControllerContainment::add(child_, *this);
}

CGSize FlowRedirectionWrapperViewController::preferredContentSize() const { return child_->preferredContentSize(); }
void FlowRedirectionWrapperViewController::setPreferredContentSize(CGSize size) {
  child_->setPreferredContentSize(size);
}

}
