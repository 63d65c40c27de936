/*
 * Decides whether a URL can be shown and offers a plain page that opens it in the browser.
 * typeForURL asks a replaceable function and turns its Result into a promise, while the page shows
 * host and path above a button. The two don't call each other, so a caller checks the type itself.
 */
#include "AppFamily/Services/HMSURLParser.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::Services {

static Result<int> typeByScheme(const URL& url) {
  // Other schemes, such as ftp, are an error rather than another type.
  if (url.scheme() == "https" || url.scheme() == "http") return 0;
  return make<Error>("Only pages of the web can be shown");
}

// Returned by reference so that a host can assign its own rule, which then decides for all later
// calls.
std::function<Result<int>(const URL&)>& HMSURLParser::answer() {
  static auto& answer = sharedValue<std::function<Result<int>(const URL&)>>(typeByScheme);
  return answer;
}

Ref<Promise<int>> HMSURLParser::typeForURL(URL url) {
  // The promise is settled before it is returned; the rule itself is asked synchronously.
  const auto promise = make<Promise<int>>();
  if (const auto type = answer()(url)) {
    promise->resolve(type.value());
  } else {
    promise->reject(type.error());
  }
  return promise;
}

void HMSUIPageViewController::init(URL url) {
  UIViewController::init();
  url_ = std::move(url);
}

void HMSUIPageViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  const auto address = make<UILabel>();  // without the query, which may hold a token
  address->setText(url_.host().value_or("") + url_.path());
  address->setFont(Fonts::body());
  address->setAdjustsFontForContentSizeCategory(true);
  // Any number of lines, so a long address wraps instead of being cut.
  address->setNumberOfLines(0);
  address->setTextAlignment(NSTextAlignment::center);

  auto configuration = UIButtonConfiguration::gray();
  configuration.title = Bundle::main()->localizedString("OPEN_IN_BROWSER");
  configuration.titleLineBreakMode = NSLineBreakMode::byWordWrapping;
  // The action copies the full URL, query included, and so needs no reference to the controller.
  const auto open = make<UIButton>(configuration,
                                   make<UIAction>("", [url = url_](UIAction&) { UIApplication::shared()->open(url); }));

  const auto column = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center, 20);
  addArrangedSubviews(*column, {address, open});
  view()->setBackgroundColor(UIColor::systemBackground());
  addConstrainedSubviews(*view(), {column});
  const auto margins = view()->layoutMarginsGuide();
  // Tied to the margins at both sides, which gives the address a width to wrap at. Vertically it
  // is just centred, so its height follows the content.
  NSLayoutConstraint::activate({column->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                column->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
                                column->centerYAnchor().constraintEqualTo(margins->centerYAnchor())});
}

}
