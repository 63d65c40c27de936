// What the system asks its host for: the containers with the mini player, the player itself, and the library's
// settings.
#pragma once

#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "Host/MiniPlayer.h"
#include "Platform/UIKit/Collections/UITableViewController.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {

using namespace CorvinaStoreUI;

// Mini player and tab bar meet here: the same class answers both base types, so code that knows
// only a MiniPlayerHostingViewController can still hand the player over.
class TabBarController : public FlowTabBarController, public MiniPlayerHostingViewController {
 public:
  CGFloat additionalBottomInset() const override;  // what the mini player covers
  Ref<UIInteraction> tearDown() override;
  void setUp(Ref<UIInteraction> interaction) override;
  void viewDidLayoutSubviews() override;

 private:
  // An interaction that setUp receives has the wider type UIInteraction and needs a cast before it
  // fits here.
  Ref<MiniPlayerInteraction> miniPlayer_;
};

class PageHost : public UIViewController, public HostingViewController, public MiniPlayerHostingViewController {
 public:
  // Starts as null, so callers have to allow for a host without content.
  Ref<UIViewController> contentViewController() const override { return content_; }
  void setContentViewController(Ref<UIViewController> controller) override;
  // Returns the type that setUp takes, so the result can go straight to the setUp of another host,
  // such as TabBarController.
  Ref<UIInteraction> tearDown() override;
  void setUp(Ref<UIInteraction> interaction) override;
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;

 private:
  void showContent();

  Ref<UIViewController> content_;
  Ref<MiniPlayerInteraction> miniPlayer_;
};

class NowPlayingViewController : public UIViewController, public NowPlayingScreen {
 public:
  void init(Ref<SamplePlayer> player);
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;

 private:
  void show(const std::optional<PlayingItem>& item);
  void showCover(const EpisodeStateIdentifier& of);
  void back(), forward(), close();

  Ref<SamplePlayer> player_;
  // Empty at first, and an empty optional equals no episode, so the first one compared with it
  // counts as new.
  std::optional<EpisodeStateIdentifier> coverOf_;
  Ref<UIImageView> artwork_;
  Ref<UILabel> title_, time_;
  Ref<UIProgressView> progress_;
  Ref<UIButton> playPause_, back_, forward_, close_;
  // Cancels when it is destroyed. Declared last, it goes first, before the views and the player
  // that its callback may use.
  Combine::AnyCancellable subscription_;
};

struct SettingRow {  // a switch that the app remembers
  // The key names a value in the standard user defaults: a tap on {"Only over Wi-Fi",
  // "downloads.wifi"} makes boolForKey("downloads.wifi") true.
  std::string title{}, key{};
};
class SettingsViewController : public UITableViewController {
 public:
  void init(std::string title, std::vector<SettingRow> rows);
  // The section is ignored, so each one would show the same rows. Without rows the count is 0 and
  // no cell is asked for.
  NSInteger numberOfRowsInSection(UITableView&, NSInteger) override { return NSInteger(rows_.size()); }
  Ref<UITableViewCell> cellForRowAt(UITableView& table, const IndexPath& indexPath) override;

 private:
  std::vector<SettingRow> rows_;
};

class SampleScreens : public Object, public LibraryViewControllerProviderProtocol {
 public:
  // Runs through make, before a screen is asked for; library_ is null until then. The library is
  // shared, not copied: a switch for show "a" changes the state that the caller reads from its own
  // reference.
  void init(Ref<SampleLibrary> library) { library_ = std::move(library); }
  Ref<UIViewController> showSettingsViewController(const std::string& uuid) override;
  Ref<UIViewController> prototypeUpNextSettingsViewController() override;
  Ref<UIViewController> notificationSettingsViewController(
      const std::optional<std::string>& podcastUuidToEmphasize) override;
  Ref<UIViewController> stationSettingsViewController(const std::string& uuid) override;
  Ref<UIViewController> downloadingEpisodesViewController(
      Ref<DownloadsCVCLibraryActionControllerBridge> actionControllerBridge) override;
  Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() override;

 private:
  Ref<SampleLibrary> library_;
};

}
