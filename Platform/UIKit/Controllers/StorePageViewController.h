// Stands in for a page that the store itself would show: a bar, and the address below it.
#pragma once

#include <optional>
#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

class UILabel;
class UINavigationBar;

class StorePageViewController : public UIViewController {
 public:
  void init(const std::string& title, std::optional<URL> url);
  void prepare(Block completion = {});  // the completion runs on the next turn
  void viewDidLoad() override;
  void viewWillLayoutSubviews() override;

 protected:
  virtual bool showsAddress() const { return true; }
  virtual void layOutContent(CGRect area);  // what the bar and the address leave free

 private:
  void addBar();
  std::optional<URL> url_{};
  Ref<UINavigationBar> bar_{};  // unless it stands in a stack, which has one
  Ref<UILabel> address_{};
};

}
