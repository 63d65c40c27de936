// A view controller that writes down what it is told.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

// The overrides log instead of calling the base class, so a test sees exactly what a container
// tells its children.
class LoggedController : public UIViewController {
 public:
  // The name is set before the base class starts up, so that whatever is logged from then on
  // carries it.
  void init(std::string name) {
    name_ = std::move(name);
    UIViewController::init();
  }
  // One list serves all controllers, which is what makes the order between two of them visible.
  static std::vector<std::string>& calls() {  // "A will appear", with a star if animated
    static std::vector<std::string> calls;
    return calls;
  }
  const std::string& name() const { return name_; }

  void viewDidLoad() override { log("loaded"); }
  void viewWillAppear(bool animated) override { log("will appear", animated); }
  void viewDidAppear(bool animated) override { log("did appear", animated); }
  void viewWillDisappear(bool animated) override { log("will disappear", animated); }
  void viewDidDisappear(bool animated) override { log("did disappear", animated); }
  void willMove(Ref<UIViewController> parent) override { log(parent ? "will move in" : "will move out"); }
  void didMove(Ref<UIViewController> parent) override { log(parent ? "did move in" : "did move out"); }

 private:
  // For "New" and an animated "will appear" this adds "New will appear*".
  void log(const std::string& what, bool animated = false) const {
    calls().push_back(name_ + " " + what + (animated ? "*" : ""));
  }
  std::string name_;
};

// Leaves the list empty, so the next check sees only calls made since this one.
inline std::vector<std::string> takeCalls() { return std::exchange(LoggedController::calls(), {}); }

}
