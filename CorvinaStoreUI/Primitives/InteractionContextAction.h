// How declarative views learn, at the moment of a tap, which page and origin it belongs to.
#pragma once

#include <functional>
#include <optional>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class InteractionContextAction : public Object {  // asks anew each time
 public:
  void init(std::function<std::optional<InteractionContext>()> block);
  std::optional<InteractionContext> context() const;

 private:
  std::function<std::optional<InteractionContext>()> block_;
};

struct InteractionContextKey {  // unset: knows none
  using Value = Ref<InteractionContextAction>;
  static Value defaultValue();
};

}
