// The smallest app on the library: `outside CATALOGUE` opens a window on a folder of documents, and with the name of a
// file behind it writes a picture of that window instead.
#include <AppFamily/Desktop/Picture.h>
#include <AppFamily/Desktop/Window.h>
#include <AppFamily/MercatorKit/Services/RecordingServices.h>
#include <AppFamily/MercatorKit/Store/FileStoreDataProvider.h>
#include <AppFamily/MercatorKit/Store/StoreServices.h>
#include <CorvinaStoreUI/App/AppBootstrap.h>
#include <Platform/UIKit/UIWindow.h>

using namespace CorvinaStoreUI;

int main(int count, char** arguments) {
  const auto desktop = make<Desktop::Window>(Device::tablet());
  StoreDataProviderFactory::setMaker([=](const auto&) { return make<FileStoreDataProvider>(arguments[1]); });
  const auto library = make<RecordingLibrary>();
  const auto player = make<RecordingEpisodeController>(library->episodePlayStateController());
  const auto app = make<AppBootstrap>(AppBootstrap::Services{
      .libraryDataProvider = library, .episodeController = player, .bookmarksController = library});
  const auto window = app->makeWindow();
  window->makeKeyAndVisible();
  if (count > 2) return Desktop::writePicture(arguments[2], Device::tablet()) ? 0 : 1;
  desktop->run();
}
