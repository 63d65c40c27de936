// An app on the library: `outside phone|tablet|mac SERVER` opens a window, and with the name of a file behind it writes
// a picture of its page Browse instead.
#include <AppFamily/Desktop/Picture.h>
#include <AppFamily/MercatorKit/Actions/ActionRunner.h>
#include <AppFamily/MercatorKit/Actions/NavigationActions.h>
#include <Platform/Foundation/Bundle.h>
#include <Platform/UIKit/Controllers/UIViewController.h>

#include <cstdio>

#include "Store.h"

using namespace Podcasts;

int main(int count, char** arguments) {
  const std::map<std::string, Device> devices{
      {"phone", Device::phone()}, {"tablet", Device::tablet()}, {"mac", Device::mac()}};
  if (count < 3 || !devices.contains(arguments[1])) return std::puts("outside phone|tablet|mac SERVER [PICTURE]"), 1;
  const auto device = devices.at(arguments[1]);

  Bundle::setMain(make<Bundle>(Bundle::Files{{"Info.json", R"({"localized": {"CFBundleDisplayName": "Outside"}})"}}));
  keepSettingsIn("outside.json");
  Store store(device, arguments[2]);
  if (count > 3) {
    const auto browse = make<TabChangeAction>(NavigationTab(NavigationTab::Kind::browse));
    runAction(browse, {}, *store.window()->rootViewController()->view());
    return Desktop::writePicture(arguments[3], device) ? 0 : 1;
  }
  store.open();
}
