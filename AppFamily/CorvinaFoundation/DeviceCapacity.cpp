/*
 * Hands out one subject for the whole process, made on first use with enough and made anew after
 * resetSharedValues() has set it back to null.
 */
#include "AppFamily/CorvinaFoundation/DeviceCapacity.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::CorvinaFoundation {

using Level = Combine::CurrentValueSubject<CapacityLevel>;

const Combine::Subject<CapacityLevel>& deviceCapacityLevel() {
  static auto& level = sharedValue(Ref<Level>());
  if (!level) level = make<Level>(CapacityLevel::enough);
  return level;
}

}
