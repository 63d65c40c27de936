/*
 * Puts shared state back to a known start for a test: UIKit first, then a fallback bundle if none
 * is set, background caches, shared values and the device.
 */
#include "AppFamily/Testing.h"

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit {

void resetFamily() {
  resetUIKit();
  if (!Bundle::fallback()) Bundle::setFallback(make<Bundle>(INTERFACE_RESOURCES));  // the interface brings its own
  CorvinaFoundation::emptyBackgroundCaches();
  CorvinaFoundation::resetSharedValues();
  CorvinaFoundation::Device::phone().becomeCurrent();
}

}
