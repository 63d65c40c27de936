// Where the library may show what belongs to no page, such as the alert of a failed diagnosis.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class RootViewControllerProvider {  // the host's
 public:
  virtual ~RootViewControllerProvider() = default;
  virtual Ref<UIViewController> rootViewController() = 0;  // may be null
};
Weak<RootViewControllerProvider>& keyWindowProvider();  // empty until the host sets it

}

}
