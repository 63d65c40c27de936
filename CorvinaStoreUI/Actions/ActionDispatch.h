// How a runner finds the work for an action: each kind has a function `run(action, context)`, in the header of its
// family.
#pragma once

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

class FlowActionRunner;

struct ActionContext {  // who runs an action, and where it came from
  Ref<FlowActionRunner> runner{};
  Any sender{};
  Ref<UIView> view{};
};

template <class Kind, class Context> bool runAs(const Ref<Action>& action, const Context& context) {
  const auto ofKind = as<Kind>(action);
  if (ofKind) run(ofKind, context);
  return ofKind != nullptr;
}

// The first kind that the action is one of, subclasses included, decides. Answers whether there was one.
template <class... Kinds, class Context> bool runAsFirstOf(const Ref<Action>& action, const Context& context) {
  return (runAs<Kinds>(action, context) || ...);
}

}

}
