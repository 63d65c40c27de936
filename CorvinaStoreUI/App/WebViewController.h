// Shows a page of the web or of the store account, whichever the URL stands for.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

inline const std::string ZTShouldCheckShowWelcomeNotification = "ZTShouldCheckShowWelcomeNotification";

class WebViewController : public UIViewController {
 public:
  void init(std::optional<URL> url);  // none: the store account
  const std::optional<URL>& url() const { return url_; }
  void viewWillDisappear(bool animated) override;

 private:
  void display(int urlType, const std::optional<URL>& url);

  std::optional<URL> url_;
};

}
