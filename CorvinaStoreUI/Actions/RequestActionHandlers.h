// Runs the actions that leave the app's pages: addresses, requests, other apps, the sign-in of another provider.
#pragma once

#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"

namespace CorvinaKit {

namespace MercatorKit {
class LibraryDataProviderProtocol;
}

namespace CorvinaStoreUI {

struct RootActionContext : ActionContext {
  Ref<LibraryDataProviderProtocol> library{};
};

void run(const Ref<ExternalUrlAction>& action, const ActionContext& context);
void run(const Ref<OpenExternalAppAction>& action, const ActionContext& context);
void run(const Ref<HttpAction>& action, const ActionContext& context);
void run(const Ref<HttpTemplateAction>& action, const ActionContext& context);
void run(const Ref<OAuthAction>& action, const RootActionContext& context);
void run(const Ref<ResumeOAuthAction>& action, const RootActionContext& context);

}

}
