#include "AppFamily/Testing.h"

#include <vector>

#include "AppFamily/CorvinaFoundation/Cache.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaFoundation {

static std::vector<Block>& resetHandlers() {
  static auto& handlers = *new std::vector<Block>;
  return handlers;
}

void addResetHandler(Block handler) { resetHandlers().push_back(std::move(handler)); }

}

void resetFamily() {
  resetUIKit();
  CorvinaFoundation::emptyBackgroundCaches();
  for (const auto& reset : CorvinaFoundation::resetHandlers()) reset();
  CorvinaFoundation::Device::phone().becomeCurrent();
}
