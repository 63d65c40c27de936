/*
 * Logs a page together with its origin, and works out what surrounds a view by asking the nearest
 * providers around it.
 */
#include "AppFamily/CorvinaUI/InteractionContext.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaUI {

void InteractionContext::Page::log(const std::string& preamble, Origin origin) const {
  Loggers::navigation().info("%{public}s %{public}s (%{public}s)", preamble, name,
                             origin == Origin::store ? "store" : "library");
}

InteractionContext interactionContext(UIView& of) {
  InteractionContext context;
  // The two searches are independent: a row can supply the view while the controller around it
  // supplies page and origin. Whatever finds no provider keeps its default.
  if (const auto provider = nearest<InteractionContextViewProviding>(of))
    context.view = provider->interactionContextView();
  if (const auto provider = nearest<InteractionContextPageProviding>(of)) {
    context.page = provider->interactionContextPage();
    context.origin = provider->interactionContextOrigin();
  }
  return context;
}

}
