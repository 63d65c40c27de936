#include "Platform/Foundation/Testing.h"

#include "Platform/Foundation/RunLoop.h"

void resetFoundation() { RunLoop::main().reset(); }
