// The store in a window. An app makes it once, and opens it as often as somebody asks for it.
#pragma once

#include <AppFamily/Desktop/Window.h>
#include <AppFamily/MercatorKit/Base/Support.h>
#include <AppFamily/MercatorKit/Store/StoreServices.h>
#include <CorvinaStoreUI/App/AppBootstrap.h>
#include <Platform/Foundation/LSApplicationWorkspace.h>
#include <Platform/UIKit/UIWindow.h>

#include "Catalogue.h"
#include "Library.h"
#include "Player.h"

namespace Podcasts {

class Store {
 public:
  Store(const Device& device, std::string server) {
    while (server.ends_with('/')) server.pop_back();
    desktop_ = make<Desktop::Window>(device);
    const auto library = make<Library>();
    player_ = make<Player>(server, library);
    StoreDataProviderFactory::setMaker([=](const auto&) { return make<Catalogue>(server, library); });
    app_ = make<AppBootstrap>(AppBootstrap::Services{
        .libraryDataProvider = library, .episodeController = player_, .bookmarksController = library});
    window_ = app_->makeWindow();
    window_->makeKeyAndVisible();
    openPagesOf(server);
    departure_ = ACAccountStore::departures().sink([player = player_](const auto&) { player->pause(); });
    account_ = ACAccountStore::changes().sink([=](const auto&) {
      library->episodePlayStateController()->refreshStates();  // nobody sees what the one before has heard
    });
  }
  void open() {  // until it is closed
    desktop_->run();
    player_->pause();  // nobody could stop it
  }
  const Ref<UIWindow>& window() const { return window_; }

 private:
  // In a browser, where https://catalogue.example doesn't exist.
  static void openPagesOf(const std::string& server) {
    auto& workspace = LSApplicationWorkspace::defaultWorkspace();
    workspace.setHandler([=, open = workspace.handler()](OpenRequest request) {
      const auto store = "https://" + storeWebHost;
      if (request.target.starts_with(store + "/")) request.target.replace(0, store.size(), server);
      return open(request);
    });
  }

  Ref<Desktop::Window> desktop_;
  Ref<Player> player_;
  Ref<AppBootstrap> app_;
  Ref<UIWindow> window_;
  Combine::AnyCancellable account_, departure_;
};

}
