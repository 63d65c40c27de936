#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace MercatorKit {
class PageExtension;
}

namespace CorvinaStoreUI {

// What shows an extension of a page, and lives as long as that does: for a search, its field.
Ref<Object> makeExtensionHelper(const Ref<PageExtension>& extension, UIViewController& page);

}

}
