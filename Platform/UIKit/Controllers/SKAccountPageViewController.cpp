/*
 * Sets up the account page: hands its title and the optional URL to StorePageViewController and
 * puts a Done button on the right, whose action dismisses the page with animation.
 */
#include "Platform/UIKit/Controllers/SKAccountPageViewController.h"

#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"

namespace CorvinaKit {

void SKAccountPageViewController::init(std::optional<URL> url) {
  StorePageViewController::init(systemText("Account"), std::move(url));
  navigationItem()->setRightBarButtonItem(
      make<UIBarButtonItem>(UIBarButtonSystemItem::done, TargetAction(this, &SKAccountPageViewController::close)));
}
void SKAccountPageViewController::close() { dismiss(true); }

}
