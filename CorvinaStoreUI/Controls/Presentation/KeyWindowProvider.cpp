/*
 * Hands all callers the same weak reference, looked up through sharedValue on the first call.
 */
#include "CorvinaStoreUI/Controls/Presentation/KeyWindowProvider.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::CorvinaStoreUI {

Weak<RootViewControllerProvider>& keyWindowProvider() {
  static auto& provider = sharedValue<Weak<RootViewControllerProvider>>();
  return provider;
}

}
