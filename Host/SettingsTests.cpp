/*
 * Presses the switch and the rest of a row in a window, and checks that both ways change the
 * setting and report it once.
 */
#include "Host/Settings.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {

TEST(SettingsTest, changeByTheirSwitchAndByTheirRow) {
  CorvinaStoreUI::resetSystem();
  std::vector<std::string> changes;
  std::vector<Setting> settings;
  for (const std::string title : {"One", "Two"})
    settings.push_back(
        {title, title == "Two", [&changes, title](bool isOn) { changes.push_back(title + (isOn ? " on" : " off")); }});
  const auto window = make<UIWindow>();
  window->setRootViewController(make<SettingsViewController>("Settings", settings));
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  // The second row is 44 below the first, and the larger x lies on the switch.
  constexpr CGFloat firstRow = 70, secondRow = 114, besideTheSwitch = 100, onTheSwitch = 345;
  for (const auto& place :
       std::vector<CGPoint>{{onTheSwitch, firstRow}, {besideTheSwitch, firstRow}, {besideTheSwitch, secondRow}}) {
    InputDispatcher::shared().pressed(place);
    InputDispatcher::shared().released(place);
    RunLoop::main().run(1);
  }
  // One starts off, so its switch turns it on and its row turns it off again; Two starts on and
  // goes off.
  EXPECT_THAT(changes, testing::ElementsAre("One on", "One off", "Two off"));
  window->setHidden(true);
}

}
