#include "Host/Controllers.h"

#include <gtest/gtest.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {

static Ref<UISwitch> switchIn(const Ref<UIView>& view) {
  if (const auto found = as<UISwitch>(view)) return found;
  for (const auto& each : view->subviews())
    if (const auto found = switchIn(each)) return found;
  return nullptr;
}

TEST(ControllersTest, settingsAreKeptByTheirSwitches) {
  CorvinaStoreUI::resetSystem();
  const auto window = make<UIWindow>();
  window->setRootViewController(
      make<SettingsViewController>("Downloads", std::vector<SettingRow>{{"Only over Wi-Fi", "downloads.wifi"}}));
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  const auto toggle = switchIn(window);
  ASSERT_TRUE(toggle);
  InputDispatcher::shared().tap(toggle.get());
  EXPECT_TRUE(NSUserDefaults::standard()->boolForKey("downloads.wifi"));
  window->setHidden(true);
}

}
