#include "AppFamily/Testing.h"

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/UIKit/Testing.h"

void resetFamily() {
  resetUIKit();
  CorvinaFoundation::emptyBackgroundCaches();
  CorvinaFoundation::resetSharedValues();
  CorvinaFoundation::Device::phone().becomeCurrent();
}
