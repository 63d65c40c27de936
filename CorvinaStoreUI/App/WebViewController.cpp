/*
 * Embeds the page that fits a URL: the store account, a web page or a dynamic page. Without a URL,
 * init() shows the account at once; otherwise it asks HMSURLParser for the type, and display()
 * runs when the answer comes. Until then the controller has no child and shows just its
 * background.
 */
#include "CorvinaStoreUI/App/WebViewController.h"

#include "AppFamily/Services/HMSURLParser.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/SKAccountPageViewController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

enum URLType { web = 0, account = 1, dynamic = 2 };

// Gives an empty controller, not null, for a type outside the three, such as 5, and for a web or
// dynamic type without a URL. The account page alone takes a missing URL.
Ref<UIViewController> pageFor(int urlType, const std::optional<URL>& url) {
  if (urlType == account) return make<SKAccountPageViewController>(url);
  if (urlType == web && url) return make<HMSUIWebViewController>(*url);
  if (urlType == dynamic && url) return make<HMSUIDynamicViewController>(*url);
  return make<UIViewController>();
}

}

void WebViewController::init(std::optional<URL> url) {
  url_ = std::move(url);
  UIViewController::init();
  view()->setBackgroundColor(UIColor::systemBackground());
  if (!url_) {
    Logger().error("A page of the account has no address");
    return display(account, url_);
  }
  // The answer may come after the controller has gone, so the callback holds it weakly and carries
  // its own URL. A failed answer is logged and treated as account.
  HMSURLParser::typeForURL(*url_)->then([self = weak(this), url = url_](const Result<int>& type) {
    if (!type)
      Logger().error("Failed to resolve URL type for display, falling back to legacy. Error: %{public}@", type.error());
    if (const auto controller = self.lock()) controller->display(type ? type.value() : account, url);
  });
}

void WebViewController::display(int urlType, const std::optional<URL>& url) {
  const auto page = pageFor(urlType, url);
  setTitle(page->title());  // which a bar around both shows
  // UIKit asks containers for this order: addChild before the page's view goes in, didMove after
  // it.
  addChild(page);
  view()->addSubview(page->view());
  page->view()->setTranslatesAutoresizingMaskIntoConstraints(false);
  addConstraintsFillingSuperview(*page->view());
  page->didMove(strong(this));
}

void WebViewController::viewWillDisappear(bool animated) {
  UIViewController::viewWillDisappear(animated);
  NotificationCenter::defaultCenter().post(ZTShouldCheckShowWelcomeNotification);
}

}
