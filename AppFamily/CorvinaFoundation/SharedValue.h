#pragma once

#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaFoundation {

void addResetHandler(Block handler);
void resetSharedValues();  // for resetFamily()

// A value that the process shares and that host or tests may set. resetFamily() gives it its first value again.
// static auto& level = sharedValue(CapacityLevel::enough);
template <class T> T& sharedValue(T initial = {}) {
  auto& value = *new T(initial);
  addResetHandler([&value, initial = std::move(initial)] { value = initial; });
  return value;
}

}
