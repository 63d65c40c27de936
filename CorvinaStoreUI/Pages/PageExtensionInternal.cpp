/*
 * Chooses the object that shows a page's extension by the extension's runtime type: a search gets
 * a helper tied to the page's navigation item, and any other kind stops the app.
 */
#include "CorvinaStoreUI/Pages/PageExtensionInternal.h"

#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "CorvinaStoreUI/Search/SearchExtensionHelper.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<Object> makeExtensionHelper(const Ref<PageExtension>& extension, UIViewController& page) {
  if (const auto search = as<SearchExtension>(extension))
    return make<SearchExtensionHelper>(search, *page.navigationItem());
  fatalError(extension->description() +
             " does not conform to PageExtensionInternal which it *must* do to work with ModernPageViewController");
}

}
