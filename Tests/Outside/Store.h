// The store in a window. An app makes it once, and opens it as often as somebody asks for it.
#pragma once

#include <AppFamily/Desktop/Window.h>
#include <AppFamily/MercatorKit/Store/StoreDataProviderFactory.h>
#include <CorvinaStoreUI/App/AppBootstrap.h>
#include <Platform/Foundation/LSApplicationWorkspace.h>
#include <Platform/UIKit/UIWindow.h>

#include <QDir>
#include <QStandardPaths>

#include "Catalogue.h"
#include "Library.h"
#include "Player.h"

namespace Podcasts {

// Who is signed in, and what they follow. Nobody else can read it.
inline void keepSettingsIn(const std::string& file) {
  const auto folder = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
  QDir().mkpath(folder);
  NSUserDefaults::standard()->keepIn(folder.toStdString() + "/" + file);
}

class Store {
 public:
  Store(const Device& device, std::string server) {
    if (!server.ends_with('/')) server += '/';
    desktop_ = make<Desktop::Window>(device);
    const auto library = make<Library>();
    player_ = make<Player>(server, library);
    StoreDataProviderFactory::setMaker([=](const auto&) { return make<Catalogue>(server, library); });
    app_ = make<AppBootstrap>(AppBootstrap::Services{
        .libraryDataProvider = library, .episodeController = player_, .bookmarksController = library});
    window_ = app_->makeWindow();
    window_->makeKeyAndVisible();
    // The desktop's browser doesn't know https://catalogue.example.
    auto& workspace = LSApplicationWorkspace::defaultWorkspace();
    workspace.setHandler([=, open = workspace.handler()](const OpenRequest& request) {
      return open({request.kind, addressOn(server, request.target)});
    });
  }
  void open() {  // until it is closed
    desktop_->run();
    player_->pause();  // nobody could stop it
  }
  const Ref<UIWindow>& window() const { return window_; }

 private:
  Ref<Desktop::Window> desktop_;
  Ref<Player> player_;
  Ref<AppBootstrap> app_;
  Ref<UIWindow> window_;
};

}
