// Shows recorded metrics events: a list of them, the fields of each, and what lies within these.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class MXEventDebugControllerGenerator {
 public:
  explicit MXEventDebugControllerGenerator(const std::vector<JSON>& metrics);
  const Ref<UIViewController>& viewController() const { return viewController_; }  // wants to stand in a stack

 private:
  Ref<UIViewController> viewController_;
};

}

}
