// The store in a window. An app makes it once, and opens it as often as somebody asks for it.
#pragma once

#include <AppFamily/Desktop/Window.h>
#include <AppFamily/MercatorKit/Store/StoreServices.h>
#include <CorvinaStoreUI/App/AppBootstrap.h>
#include <Platform/UIKit/UIWindow.h>

#include "Catalogue.h"
#include "Library.h"
#include "Player.h"

namespace Podcasts {

class Store {
 public:
  Store(const Device& device, const std::string& server) {
    desktop_ = make<Desktop::Window>(device);
    const auto library = make<Library>();
    player_ = make<Player>(server, library);
    StoreDataProviderFactory::setMaker([=](const auto&) { return make<Catalogue>(server, library); });
    app_ = make<AppBootstrap>(AppBootstrap::Services{
        .libraryDataProvider = library, .episodeController = player_, .bookmarksController = library});
    window_ = app_->makeWindow();
    window_->makeKeyAndVisible();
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
