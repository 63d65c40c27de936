// The example app writes the library's names bare.
#pragma once

#include "AppFamily/Names.h"

namespace Host {
using namespace CorvinaStoreUI;
}
