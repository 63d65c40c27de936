#include "CorvinaStoreUI/Primitives/InteractionContextAction.h"

#include <utility>

namespace CorvinaKit::CorvinaStoreUI {

void InteractionContextAction::init(std::function<std::optional<InteractionContext>()> block) {
  block_ = std::move(block);
}
std::optional<InteractionContext> InteractionContextAction::context() const { return block_(); }

Ref<InteractionContextAction> InteractionContextKey::defaultValue() {
  return make<InteractionContextAction>([] { return std::nullopt; });
}

}
