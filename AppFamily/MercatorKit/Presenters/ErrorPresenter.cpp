#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace MercatorKit {

bool& MCRAirplaneModeInquiry::isOn() {
  static auto& value = sharedValue(false);
  return value;
}

bool& MCRCellularDataInquiry::isOff() {
  static auto& value = sharedValue(false);
  return value;
}

void ErrorPresenter::init(Ref<NetworkObserver> networkObserver, ReachabilityType reachabilityType,
                          MCRAirplaneModeInquiry, MCRCellularDataInquiry) {
  networkObserver_ = std::move(networkObserver);
  networkObserver_->setDelegate(weak<NetworkObserverDelegate>(this));
  reachabilityType_ = reachabilityType;
  update();
}

void ErrorPresenter::setError(Ref<Error> error) {
  error_ = std::move(error);
  update();
}

void ErrorPresenter::update() {
  std::string title;
  std::optional<std::string> message;
  std::optional<URL> settings;
  if (NetworkObserver::isReachable()) {
    title = reachabilityType_ == ReachabilityType::catalogue
                ? localizedString("ERROR_CATALOGUE_TITLE", {}, "Can’t Open This Page")
                : localizedString("ERROR_TITLE", {}, "Something Went Wrong");
    message = error_ ? error_->errorDescription() : std::nullopt;
    if (!message) message = localizedString("ERROR_MESSAGE", {}, "Please try again later.");
  } else if (MCRAirplaneModeInquiry::isOn()) {
    title = localizedString("ERROR_AIRPLANE_MODE_TITLE", {}, "Airplane Mode Is On");
    message = localizedString("ERROR_AIRPLANE_MODE_MESSAGE", {}, "Turn it off or use Wi-Fi to go on.");
    settings = URL::parse("settings:airplane-mode");
  } else if (MCRCellularDataInquiry::isOff()) {
    title = localizedString("ERROR_CELLULAR_DATA_TITLE", {}, "Cellular Data Is Off");
    message = localizedString("ERROR_CELLULAR_DATA_MESSAGE", {}, "Turn it on or use Wi-Fi to go on.");
    settings = URL::parse("settings:cellular-data");
  } else {
    title = localizedString("ERROR_OFFLINE_TITLE", {}, "You’re Offline");
    message = localizedString("ERROR_OFFLINE_MESSAGE", {}, "Your downloads are still in your library.");
  }
  title_ = std::move(title);
  message_ = std::move(message);
  settingsURL_ = std::move(settings);
  if (const auto view = view_.lock()) view->reload();
}

void ErrorPresenter::reachabilityDidChange(bool isReachable) {
  update();
  const auto view = isReachable && error_ ? view_.lock() : nullptr;
  if (view) view->internetDidBecomeReachable();
}

void InformationViewCoordinator::init(std::string title, std::string subtitle) {
  title_ = std::move(title);
  subtitle_ = std::move(subtitle);
}

namespace {
struct EmptyStateTexts {
  const char *key, *title, *subtitle, *image;
};
}

static EmptyStateTexts textsOf(InformationViewCoordinator::EmptyState state) {
  using enum InformationViewCoordinator::EmptyState;
  switch (state) {
    case library:
      return {"EMPTY_LIBRARY", "Your Library Is Empty", "Follow a show, and it appears here.", "stack"};
    case bookmarks:
      return {"EMPTY_SAVED", "No Saved Episodes", "Save an episode to find it again.", "bookmark"};
    case unplayedBookmarks:
      return {"EMPTY_SAVED_UNPLAYED", "No Unplayed Episodes", "You have heard all that you saved.", "bookmark"};
    case episodes:
      return {"EMPTY_EPISODES", "No Episodes", "There is nothing here yet.", "list"};
    case downloaded:
      return {"EMPTY_DOWNLOADED", "No Downloads", "Downloaded episodes play without a network.",
              "cloud.and.arrow.down"};
    case unplayedDownloaded:
      return {"EMPTY_DOWNLOADED_UNPLAYED", "No Unplayed Episodes", "You have heard all your downloads.",
              "cloud.and.arrow.down"};
    case latest:
      return {"EMPTY_LATEST", "No New Episodes", "New episodes of your shows appear here.", "clock"};
    case unplayedLatest:
      return {"EMPTY_LATEST_UNPLAYED", "No Unplayed Episodes", "You have heard all the latest.", "clock"};
    case station:
      return {"EMPTY_STATION", "This Station Is Empty", "Add shows in its settings.", "list"};
    case search:
      return {"EMPTY_SEARCH", "No Results", "Check the spelling or try another search.", "magnifyingglass"};
  }
  return {"EMPTY_EPISODES", "No Episodes", "There is nothing here yet.", "list"};
}

void InformationViewCoordinator::init(EmptyState emptyState,
                                      Ref<LibraryActionControllerProtocol> libraryActionController,
                                      std::optional<std::string> searchTerm) {
  const auto texts = textsOf(emptyState);
  init(localizedString(std::string(texts.key) + "_TITLE", {}, texts.title),
       localizedString(std::string(texts.key) + "_MESSAGE", {}, texts.subtitle));
  systemImageName_ = texts.image;
  if (searchTerm)
    title_ = localizedFormatted(localizedString("EMPTY_SEARCH_FOR", {}, "No Results for “%@”"), *searchTerm);
  if (emptyState == EmptyState::library) {
    const auto browse = weakly(this, [](InformationViewCoordinator& coordinator) {
      const auto& runner = coordinator.actionRunner_;
      if (runner)
        runner->perform(make<TabChangeAction>(NavigationTab::Kind::browse), {}, ActionRunner::Origin::interaction, {});
    });
    actions_ = {make<ClosureAction>(localizedString("BROWSE", {}, "Browse"), [browse](const Any&) { browse(); })};
  } else if (emptyState == EmptyState::latest && libraryActionController) {
    actions_ = {make<ClosureAction>(localizedString("REFRESH", {}, "Refresh"), [libraryActionController](const Any&) {
      libraryActionController->updateAllFeeds();
    })};
  }
}

}
