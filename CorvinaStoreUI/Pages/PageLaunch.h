#pragma once

#include <string>
#include <vector>

#include "AppFamily/CorvinaUI/ExtendedLaunchController.h"
#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

// Tells those who measure the launch of the app when a page that it shows has its content.
class PageLaunch : public Object {
 public:
  void init(Ref<ModernPagePresenter> presenter, Block didLoad);
  void pageWillAppear(const std::string& name);

 private:
  void statusDidChange(const ExtendedLaunchStatus& status);

  Ref<ModernPagePresenter> presenter_;
  Block didLoad_;
  std::vector<Ref<LoadingHandle>> handles_;  // unfinished
  Combine::AnyCancellable status_;
};

}
