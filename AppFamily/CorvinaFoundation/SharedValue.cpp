/*
 * Collects the blocks that sharedValue() registers and runs them in that order. None is ever
 * removed, so each reset runs them all again.
 */
#include "AppFamily/CorvinaFoundation/SharedValue.h"

#include <vector>

namespace CorvinaKit::CorvinaFoundation {

static std::vector<Block>& resetHandlers() {
  static auto& handlers = *new std::vector<Block>;
  return handlers;
}

void addResetHandler(Block handler) { resetHandlers().push_back(std::move(handler)); }

void resetSharedValues() {
  for (const auto& reset : resetHandlers()) reset();
}

}
