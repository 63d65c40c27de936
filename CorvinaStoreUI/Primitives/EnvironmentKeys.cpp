/*
 * Gives the fallbacks for views whose environment holds no object graph or action runner, and asks
 * for the runner through a stored handler.
 */
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"

namespace CorvinaKit::CorvinaStoreUI {

void NearestActionRunnerAction::init(std::function<Ref<ActionRunner>()> handler) { handler_ = std::move(handler); }
// Calls the handler unchecked, so init must have stored a non-empty one.
Ref<ActionRunner> NearestActionRunnerAction::runner() const { return handler_(); }

// Makes a new graph on each call, so two callers of the default share nothing.
Ref<BaseObjectGraph> ObjectGraphKey::defaultValue() { return make<BaseObjectGraph>(); }
Ref<NearestActionRunnerAction> NearestActionRunnerKey::defaultValue() {
  return make<NearestActionRunnerAction>([] { return nullptr; });
}

}
