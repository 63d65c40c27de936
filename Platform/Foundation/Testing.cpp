#include "Platform/Foundation/Testing.h"

#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"

void resetFoundation() {
  NSUserDefaults::resetAll();
  RunLoop::main().reset();
}
