// Runs the actions that take the listener somewhere, or back.
#pragma once

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit::CorvinaStoreUI {

void run(const Ref<FlowAction>& action, const ActionContext& context);
void run(const Ref<PopoverAction>& action, const ActionContext& context);
void run(const Ref<TabChangeAction>& action, const ActionContext& context);
void run(const Ref<NavigateBackAction>& action, const ActionContext& context);
void run(const Ref<DismissAction>& action, const ActionContext& context);  // the sender is what goes
void run(const Ref<PresentNowPlayingAction>& action, const ActionContext& context);

}
