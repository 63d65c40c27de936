// For tests that use the whole app, each time in another kind of window.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Host/Names.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"

namespace Host {

class AppOnDeviceTest : public testing::TestWithParam<std::pair<std::string, CorvinaFoundation::Device>> {
 protected:
  AppOnDeviceTest() {
    CorvinaStoreUI::resetSystem();
    // The device has to be current before the app is made, so that the app starts up on it.
    GetParam().second.becomeCurrent();
    app = make<App>(Bundle::main()->folder());
    wait(2);
  }
  ~AppOnDeviceTest() override {
    app->close();
    // Closing gets a second of the run loop before the reference here goes.
    wait(1);
    app = nullptr;
    CorvinaStoreUI::resetSystem();
    // The current device outlasts the fixture, so the phone is put back for later tests.
    CorvinaFoundation::Device::phone().becomeCurrent();
  }
  // Keeps the main run loop going meanwhile, where sleeping would hold it up.
  static void wait(double seconds) { RunLoop::main().run(seconds); }

  Ref<App> app;
};

}
