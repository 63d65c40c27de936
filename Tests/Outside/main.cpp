// An app on the library: `outside phone|tablet|mac SERVER` opens a window, and with the name of a file behind it writes
// a picture of its page Browse instead.
#include <AppFamily/Desktop/Picture.h>
#include <AppFamily/Desktop/Window.h>
#include <AppFamily/MercatorKit/Actions/ActionRunner.h>
#include <AppFamily/MercatorKit/Actions/NavigationActions.h>
#include <AppFamily/MercatorKit/Store/StoreServices.h>
#include <CorvinaStoreUI/App/AppBootstrap.h>
#include <Platform/Foundation/Bundle.h>
#include <Platform/UIKit/Controllers/UIViewController.h>
#include <Platform/UIKit/UIWindow.h>

#include <cstdio>

#include "Catalogue.h"
#include "Library.h"
#include "Player.h"

int main(int count, char** arguments) {
  const std::map<std::string, Device> devices{
      {"phone", Device::phone()}, {"tablet", Device::tablet()}, {"mac", Device::mac()}};
  if (count < 3 || !devices.contains(arguments[1])) return std::puts("outside phone|tablet|mac SERVER [PICTURE]"), 1;
  const auto device = devices.at(arguments[1]);
  const std::string server = arguments[2];

  Bundle::setMain(make<Bundle>(Bundle::Files{{"Info.json", R"({"localized": {"CFBundleDisplayName": "Outside"}})"}}));
  NSUserDefaults::standard()->keepIn("outside.json");
  const auto desktop = make<Desktop::Window>(device);
  const auto library = make<Library>();
  const auto player = make<Player>(server, library);
  StoreDataProviderFactory::setMaker([=](const auto&) { return make<Catalogue>(server, library); });
  const auto app = make<AppBootstrap>(AppBootstrap::Services{
      .libraryDataProvider = library, .episodeController = player, .bookmarksController = library});
  const auto window = app->makeWindow();
  window->makeKeyAndVisible();
  if (count > 3) {
    const auto browse = make<TabChangeAction>(NavigationTab(NavigationTab::Kind::browse));
    runAction(browse, {}, *window->rootViewController()->view());
    return Desktop::writePicture(arguments[3], device) ? 0 : 1;
  }
  desktop->run();
}
