// The app: it makes what the system asks for, starts it, and opens a page.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "CorvinaStoreUI/App/AppBootstrap.h"
#include "CorvinaStoreUI/Controls/Presentation/KeyWindowProvider.h"
#include "Host/EpisodeSound.h"
#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Host/Settings.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit {
class UIGestureRecognizer;

namespace MercatorKit {
class UpsellInformation;
}
}

namespace Host {

class PlayerOffer;
class SampleCatalogue;

class App : public UIResponder,  // the application's delegate
            public AppBootstrapDelegate,
            public UIWindowProviding,
            public RootViewControllerProvider {
 public:
  void init(const std::filesystem::path& resources, const std::string& libraryFile = ":memory:");
  bool open(const std::string& page);  // a tab, "videos", or a name of the flow pages; false: there is none
  void open(const URL& url);
  void welcomeNewListener();  // with a sheet that comes back at each start until it has been acknowledged
  std::vector<UIKeyCommand> keyCommands() override;  // Control with F searches
  Ref<UIWindow> window() override { return window_; }
  Ref<UIViewController> rootViewController() override;  // what is on top: it can present something
  const Ref<SamplePlayer>& player() const { return player_; }
  const Ref<SampleLibrary>& library() const { return library_; }
  void closeLibrary();  // before the program ends: all of it stands in its one file then
  void close();  // what it shows goes; for tests

  void didCreateArtworkLoader(const Ref<ArtworkLoader>&) override {}
  void didCreateRootFlowController(const Ref<RootFlowController>&) override {}
  void didCreateRootActionRunner(const Ref<RootActionRunner>& runner) override { actionRunner_ = runner; }
  bool shouldPreparePerformanceTesting() override { return false; }
  void preparePerformanceTesting(const QPTViewControllerProxy&) override {}
  void didFinishLoadingViewControllers() override {}

 private:
  void perform(Ref<Action> action);
  Ref<UIViewController> videosPage() const;
  void tell(const char* text);
  void search();  // in the sidebar's field, unless a sheet covers it
  void debugGestureChanged(UIGestureRecognizer* recognizer);
  void showDebugSettings();
  void openItsAddresses(const Ref<SampleCatalogue>& catalogue);
  bool openAsLink(const URL& url, const SampleCatalogue& from);  // false: it is a page of the web
  void presentPlayer(bool animated);
  void offerSubscription(const SampleEpisode& episode, Block whenBought);
  void waitForPurchase(const Ref<UpsellInformation>& offer, Block whenBought);
  void prepareForTabChange(bool animated, Block completion);

  std::filesystem::path resources_;
  Ref<Database> database_;
  Ref<SampleLibrary> library_;
  Ref<SamplePlayer> player_;
  Ref<EpisodeSound> sound_;
  Ref<SampleScreens> screens_;
  Ref<PlayerOffer> offer_;
  Combine::AnyCancellable subscriptionOffer_, purchase_;  // on their way
  Combine::AnyCancellable silence_;
  Ref<AppBootstrap> bootstrap_;
  Ref<RootActionRunner> actionRunner_;
  Ref<UIWindow> window_;
};

}
