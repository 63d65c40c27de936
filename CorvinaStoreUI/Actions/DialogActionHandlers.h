// Runs the actions that speak to the listener: alerts, sheets, toasts, a question, a sign-in.
#pragma once

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit::CorvinaStoreUI {

void run(const Ref<SheetAction>& action, const ActionContext& context);
void run(const Ref<AlertAction>& action, const ActionContext& context);
void run(const Ref<TextFieldAction>& action, const ActionContext& context);
void run(const Ref<LoadingAction>& action, const ActionContext& context);

}
