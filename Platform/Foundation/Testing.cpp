#include "Platform/Foundation/Testing.h"

#include "Platform/Foundation/AppDependencyManager.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/UUID.h"

namespace CorvinaKit {

void resetFoundation() {
  NSUserDefaults::resetAll();
  AppDependencyManager::shared().reset();
  LSApplicationWorkspace::defaultWorkspace().reset();
  FeatureFlags::reset();
  Locale::setCurrent({});
  Bundle::setMain(nullptr);
  RunLoop::main().reset();
}

bool runUntil(const std::function<bool()>& isSo) {
  constexpr int mostTurns = 6000;
  for (int turns = 0; !isSo() && turns < mostTurns; ++turns) RunLoop::main().run(0.01);
  return isSo();
}

}
