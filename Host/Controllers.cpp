/*
 * Builds the screens of the app: the two hosts of the mini player, the large player and the pages
 * of switches. A mini player passes from host to host: tearDown gives it up, setUp puts it on the
 * next, and the layout places it at the bottom. The large player follows the item of SamplePlayer;
 * its buttons act on that player, and the change comes back through show. The pages of settings
 * have one switch for each row and keep its state in the user defaults.
 */
#include "Host/Controllers.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Containers.h"
#include "CorvinaStoreUI/Playback/DownloadsCVCLibraryActionControllerBridge.h"
#include "Host/NowPlayingMark.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {
namespace {

// Takes the mini player off its host, for another one to take it over.
Ref<UIInteraction> release(Ref<MiniPlayerInteraction>& miniPlayer) {
  // The field is emptied before the view lets go, so a layout that comes of the removal finds no
  // mini player to place. The result is null if there was none.
  const auto released = std::exchange(miniPlayer, nullptr);
  if (released && released->view()) released->view()->removeInteraction(released);
  return released;
}

// A negative time counts as 0 and a fraction is cut off, not rounded: 65.9 gives 1:05, its seconds
// filled up to two digits.
std::string timeText(double seconds) {
  const auto whole = std::int64_t(std::max(0., seconds));
  const auto twoDigits = [](std::int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return std::to_string(whole / 60) + ":" + twoDigits(whole % 60);
}

}

CGFloat TabBarController::additionalBottomInset() const {
  // The strip above the tab bar that pages keep free. It is zero both while the mini player is
  // hidden and while this host has none.
  return miniPlayer_ && miniPlayer_->miniPlayer()->isShown() ? MiniPlayer::height : 0;
}
Ref<UIInteraction> TabBarController::tearDown() { return release(miniPlayer_); }
void TabBarController::setUp(Ref<UIInteraction> interaction) {
  // An interaction of another kind leaves the field null, and then nothing is added.
  miniPlayer_ = as<MiniPlayerInteraction>(interaction);
  if (miniPlayer_) view()->addInteraction(miniPlayer_);
}

void TabBarController::viewDidLayoutSubviews() {
  // The base goes first, since the place of the mini player is derived from the frame of the tab
  // bar.
  FlowTabBarController::viewDidLayoutSubviews();
  if (!miniPlayer_) return;
  const auto bar = tabBar()->frame();
  miniPlayer_->miniPlayer()->setFrame(
      {0, bar.minY() - MiniPlayer::height, view()->bounds().width(), MiniPlayer::height});
  // Repeated at each layout, so that a page added in the meantime does not cover the mini player.
  view()->bringSubviewToFront(*miniPlayer_->miniPlayer());
}

void PageHost::setContentViewController(Ref<UIViewController> controller) {
  if (controller == content_) return;
  // The new content is stored even before the view is loaded; viewDidLoad shows it then. Until
  // that moment the old one was never added, so there is nothing to remove.
  const auto old = std::exchange(content_, std::move(controller));
  if (!isViewLoaded()) return;
  ViewControllerContainment::remove(old);
  showContent();
}

void PageHost::showContent() {
  if (!content_) return;
  ViewControllerContainment::add(content_, *this);
  // The content goes to the back, or a page set later would lie over the mini player.
  view()->sendSubviewToBack(*content_->view());
}

void PageHost::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::systemBackground());
  showContent();
}

Ref<UIInteraction> PageHost::tearDown() { return release(miniPlayer_); }
void PageHost::setUp(Ref<UIInteraction> interaction) {
  miniPlayer_ = as<MiniPlayerInteraction>(interaction);
  if (miniPlayer_) view()->addInteraction(miniPlayer_);
}

void PageHost::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  const bool isPlaying = miniPlayer_ && miniPlayer_->miniPlayer()->isShown();
  const auto size = view()->bounds().size;
  // Here the mini player reaches down to the edge of the screen, so its frame includes the bottom
  // inset. The content gets only the bare height as an addition, because the inset of the screen
  // is part of its safe area already.
  const auto height = isPlaying ? MiniPlayer::height + view()->safeAreaInsets().bottom : 0;
  if (miniPlayer_) miniPlayer_->miniPlayer()->setFrame({0, size.height - height, size.width, height});
  if (content_) content_->setAdditionalSafeAreaInsets({0, 0, isPlaying ? MiniPlayer::height : 0, 0});
}

// The player.

void NowPlayingViewController::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  UIViewController::init();
}

void NowPlayingViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::systemBackground());
  const auto label = [&](UIFont::TextStyle style, const Ref<UIColor>& color) {
    const auto made = make<UILabel>();
    made->setFont(UIFont::preferredFont(style));
    made->setTextColor(color);
    made->setTextAlignment(NSTextAlignment::center);
    made->setNumberOfLines(2);
    view()->addSubview(made);
    return made;
  };
  artwork_ = make<UIImageView>();
  artwork_->setContentMode(UIView::ContentMode::scaleAspectFit);
  artwork_->setTintColor(UIColor::secondaryLabel());
  view()->addSubview(artwork_);
  title_ = label(UIFont::TextStyle::title2, UIColor::label());
  time_ = label(UIFont::TextStyle::footnote, UIColor::secondaryLabel());
  progress_ = make<UIProgressView>();
  view()->addSubview(progress_);
  back_ = playerButton("−15", "Back 15 seconds", {this, &NowPlayingViewController::back});
  // Goes straight to the player. The look of the button changes only when the new state of the
  // item comes back through show.
  playPause_ = playerButton("pause.fill", "Pause", {player_.get(), &SamplePlayer::togglePlaying});
  forward_ = playerButton("+30", "Skip 30 seconds", {this, &NowPlayingViewController::forward});
  close_ = playerButton("chevron.down", "Close", {this, &NowPlayingViewController::close});
  for (const auto& each : {back_, playPause_, forward_, close_}) view()->addSubview(each);
  // Stays last: show fills the labels, the bar and the button made above, so they have to exist
  // before the first item arrives.
  subscription_ = player_->item()->sink(weakly(this, &NowPlayingViewController::show));
}

void NowPlayingViewController::show(const std::optional<PlayingItem>& item) {
  // Without an item there is nothing to show, so the player closes itself when playing ends.
  if (!item) return close();
  title_->setText(item->title);
  showCover(item->episode);
  time_->setText(timeText(item->position) + " / " + timeText(item->duration));
  progress_->setProgress(float(item->position / item->duration));
  showPlayPause(*playPause_, item->isPaused);
}

void NowPlayingViewController::showCover(const EpisodeStateIdentifier& of) {
  // Stores the new episode and compares the old one in a single step. show runs for each change of
  // the item, and without this the cover would be emptied and loaded each time.
  if (std::exchange(coverOf_, of) == of) return;
  // The old cover goes at once, so it does not stand beside the new title while the next one
  // loads. For an episode the library does not know, the picture stays empty.
  artwork_->setImage(nullptr);
  const auto* known = player_->library()->episode(of);
  if (!known) return;
  player_->library()->imageStore()->asyncImage(
      known->showUuid, {600, 600}, weakly(this, [of](NowPlayingViewController& self, const Ref<UIImage>& cover) {
        // An answer can come after the episode has changed again; a cover that is no longer wanted
        // is dropped. The block holds the controller weakly, so a slow load does not keep it
        // alive.
        if (self.coverOf_ == of) self.artwork_->setImage(cover);
      }));
}

void NowPlayingViewController::viewDidLayoutSubviews() {
  UIViewController::viewDidLayoutSubviews();
  constexpr CGFloat margin = 24, side = 60;
  const auto size = view()->bounds().size;
  // Not below zero, as std::clamp further down needs an upper bound that is no less than its lower
  // one.
  const auto width = std::max<CGFloat>(0, size.width - 2 * margin);
  close_->setFrame({size.width / 2 - side / 2, 8, side, 44});
  const auto controls = size.height - margin - view()->safeAreaInsets().bottom - side;
  // 220 is 60 above the picture, 140 from the title down to the buttons and a gap of 20. At 390 by
  // 844 with a bottom inset of 34, controls is 726 and the picture would get 506, but the width
  // limits it to 342. Where controls is 220 or less the picture vanishes and the rest keeps its
  // place.
  const auto picture = std::clamp<CGFloat>(controls - 220, 0, width);
  artwork_->setFrame({(size.width - picture) / 2, 60, picture, picture});
  title_->setFrame({margin, controls - 140, width, 60});
  progress_->setFrame({margin, controls - 60, width, 4});
  time_->setFrame({margin, controls - 48, width, 20});
  const auto buttons = {back_, playPause_, forward_};
  // Half of three buttons and two gaps of 16 to the left of the middle. At a width of 390 they
  // start at 89, 165 and 241 and end at 301, which leaves 89 on both sides.
  auto x = size.width / 2 - 1.5 * side - 16;
  for (const auto& each : buttons) {
    each->setFrame({x, controls, side, side});
    x += side + 16;
  }
}

void NowPlayingViewController::back() { player_->skip(-15); }
void NowPlayingViewController::forward() { player_->skip(30); }
void NowPlayingViewController::close() {
  // show can call this while the player is not presented, and then there is nothing to dismiss.
  if (presentingViewController()) dismiss(true);
}

// Settings.

void SettingsViewController::init(std::string title, std::vector<SettingRow> rows) {
  rows_ = std::move(rows);
  UITableViewController::init(UITableView::Style::grouped);
  setTitle(std::move(title));
}

Ref<UITableViewCell> SettingsViewController::cellForRowAt(UITableView&, const IndexPath& indexPath) {
  const auto& [title, key, isOnAtFirst, didChange] = rows_[std::size_t(indexPath.item())];
  const auto cell = make<UITableViewCell>();
  cell->textLabel()->setText(title);
  const auto toggle = make<UISwitch>();
  const auto defaults = NSUserDefaults::standard();
  // An absent key has to be told from a stored false: the row's own default holds only until the
  // listener has used the switch once.
  toggle->setOn(defaults->object(key) ? defaults->boolForKey(key) : isOnAtFirst);
  toggle->setAccessibilityLabel(title);
  // The block takes copies of the key and the callback, because the names above refer into rows_
  // and the block runs much later.
  toggle->addAction(make<UIAction>("",
                                   [defaults, key = key, didChange = didChange](UIAction& action) {
                                     if (const auto changed = as<UISwitch>(action.sender()))
                                       defaults->set(key, changed->isOn());
                                     // Called after the value is stored, so that a callback which
                                     // reads the defaults finds the new state. Rows without one
                                     // leave it empty.
                                     if (didChange) didChange();
                                   }),
                    UIControl::Event::valueChanged);
  cell->setAccessoryView(toggle);
  return cell;
}

Ref<UIViewController> SampleScreens::showSettingsViewController(const std::string& uuid) {
  const auto show = library_->showDetail(uuid);
  // Holds the library itself and not this object, so the switch works however long the page stays
  // open. The row uses automaticDownloadsKey so that its key is made in one place.
  const auto downloadsDidChange = [library = library_, uuid] { library->automaticDownloadsDidChange(uuid); };
  return make<SettingsViewController>(
      show && show->title() ? *show->title() : "Show",
      std::vector<SettingRow>{{"Automatic Downloads", automaticDownloadsKey(uuid), true, downloadsDidChange},
                              {"Notifications", "notifications." + uuid},
                              {"Hide Played Episodes", "hidesPlayed." + uuid}});
}

Ref<UIViewController> SampleScreens::prototypeUpNextSettingsViewController() {
  return make<SettingsViewController>("Up Next", std::vector<SettingRow>{{"Include New Episodes", "upNext.new"},
                                                                         {"Include Saved Episodes", "upNext.saved"}});
}

Ref<UIViewController> SampleScreens::notificationSettingsViewController(const std::optional<std::string>&) {
  return make<SettingsViewController>("Notifications",
                                      std::vector<SettingRow>{{"New Episodes", "notifications.episodes"},
                                                              {"Recommendations", "notifications.recommendations"}});
}

Ref<UIViewController> SampleScreens::stationSettingsViewController(const std::string& uuid) {
  const auto stations = library_->stations()->value();
  const auto found = std::ranges::find_if(stations, [&](const auto& each) { return each->uuid() == uuid; });
  // The same word stands in for a station that is not found and for one without a title. The keys
  // are made from the uuid, so the page works in both cases.
  return make<SettingsViewController>(found == stations.end() ? "Station" : (*found)->title().value_or("Station"),
                                      std::vector<SettingRow>{{"Unplayed Only", "station.unplayed." + uuid},
                                                              {"Play Oldest First", "station.oldest." + uuid}});
}

Ref<UIViewController> SampleScreens::downloadingEpisodesViewController(
    Ref<DownloadsCVCLibraryActionControllerBridge> actionControllerBridge) {
  const auto controller =
      make<SettingsViewController>("Downloads", std::vector<SettingRow>{{"Only over Wi-Fi", "downloads.wifi"}});
  const auto cancel = make<UIBarButtonItem>("Cancel All");
  // The block owns the bridge, which therefore lives at least as long as the button that needs it.
  cancel->setPrimaryAction(make<UIAction>(
      "Cancel All", [actionControllerBridge](UIAction&) { actionControllerBridge->cancelAllDownloads(true); }));
  controller->navigationItem()->setLeftBarButtonItem(cancel);
  return controller;
}

Ref<NowPlayingIndicatorInlineProtocol> SampleScreens::makeInlineNowPlayingIndicator() { return make<NowPlayingMark>(); }

}
