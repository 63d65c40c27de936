// What lies over the pages: how it opens, how large it is, and when it may be closed.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIViewController;

namespace MercatorKit {
class UserAcknowledgementRequiring;
}

namespace CorvinaStoreUI {

struct FlowPresentationHints;

void applyPresentationStyle(UIViewController& controller, const FlowPresentationHints& hints);
void addDoneButtonIfNeeded(UIViewController& firstPage, UIViewController& sheet);  // not if it has its own way out

CGSize preferredModalSize(const UIViewController& controller);
void setPreferredModalSize(UIViewController& controller, CGSize size);  // resizes its sheet, too

// Null unless the user still has to confirm it, or the first page of its stack.
Ref<UserAcknowledgementRequiring> screenToAcknowledge(const Ref<UIViewController>& presented);
void dismissPresentedController(UIViewController& of, bool animated);  // but no such screen, nor the player

}

}
