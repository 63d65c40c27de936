#include "CorvinaStoreUI/Primitives/MXLogCategoryDefaultLogger.h"

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {

const Logger& MXLogCategoryDefaultLogger() {
  static const auto& logger = *new Logger(Bundle::main()->bundleIdentifier(), "CorvinaUI");
  return logger;
}

}
