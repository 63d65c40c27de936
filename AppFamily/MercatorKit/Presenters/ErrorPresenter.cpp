/*
 * Turns the network state and an optional error into a title, a message and perhaps a settings
 * link, and supplies the texts for empty pages. In the error presenter, a new error and a change
 * of reachability both go through update(), which works out all three values again and then
 * reloads the view. The information coordinator picks a look by empty state, builds its texts from
 * that and adds a button for the states that have one.
 */
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"

namespace CorvinaKit::MercatorKit {

// Handing out a reference lets the same call read the flag or set it.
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
  // The observer gets only a weak reference back, so the two don't keep each other alive.
  networkObserver_->setDelegate(weak<NetworkObserverDelegate>(this));
  reachabilityType_ = reachabilityType;
  update();
}

void ErrorPresenter::setError(Ref<Error> error) {
  error_ = std::move(error);
  update();
}

// The cases are tried in order: with airplane mode on and cellular data off, only the airplane
// texts appear. Results are gathered in locals and stored together before the reload, so the view
// never reads a title from one pass with a message from another.
void ErrorPresenter::update() {
  std::string title;
  std::optional<std::string> message;
  std::optional<URL> settings;
  if (NetworkObserver::isReachable()) {
    title = reachabilityType_ == ReachabilityType::catalogue ? localizedString("ERROR_CATALOGUE_TITLE")
                                                             : localizedString("ERROR_TITLE");
    // The error is explained only while the network is reachable. Offline texts take its place
    // otherwise, but error_ is kept and shows again once the connection is back.
    message = error_ ? explanation(*error_) : localizedString("ERROR_MESSAGE");
  } else if (MCRAirplaneModeInquiry::isOn()) {
    title = localizedString("ERROR_AIRPLANE_MODE_TITLE");
    message = localizedString("ERROR_AIRPLANE_MODE_MESSAGE");
    settings = URL::parse("settings:airplane-mode");
  } else if (MCRCellularDataInquiry::isOff()) {
    title = localizedString("ERROR_CELLULAR_DATA_TITLE");
    message = localizedString("ERROR_CELLULAR_DATA_MESSAGE");
    settings = URL::parse("settings:cellular-data");
  } else {
    title = localizedString("ERROR_OFFLINE_TITLE");
    message = localizedString("ERROR_OFFLINE_MESSAGE");
  }
  title_ = std::move(title);
  message_ = std::move(message);
  // Empty outside the two settings cases, which clears a link left by an earlier pass.
  settingsURL_ = std::move(settings);
  if (const auto view = view_.lock()) view->reload();
}

void ErrorPresenter::reachabilityDidChange(bool isReachable) {
  update();
  // The texts change either way, but the view hears of the regained connection only if an error is
  // set.
  const auto view = isReachable && error_ ? view_.lock() : nullptr;
  if (view) view->internetDidBecomeReachable();
}

void InformationViewCoordinator::init(std::string title, std::string subtitle) {
  title_ = std::move(title);
  subtitle_ = std::move(subtitle);
}

namespace {
struct EmptyStateLook {
  // The key is a stem: "EMPTY_LIBRARY" leads to "EMPTY_LIBRARY_TITLE" and "EMPTY_LIBRARY_MESSAGE".
  const char *key, *image;
};
}

static EmptyStateLook lookOf(InformationViewCoordinator::EmptyState state) {
  using enum InformationViewCoordinator::EmptyState;
  switch (state) {
    case library:
      return {"EMPTY_LIBRARY", "stack"};
    case bookmarks:
      return {"EMPTY_SAVED", "bookmark"};
    case unplayedBookmarks:
      return {"EMPTY_SAVED_UNPLAYED", "bookmark"};
    case episodes:
      return {"EMPTY_EPISODES", "list"};
    case downloaded:
      return {"EMPTY_DOWNLOADED", "cloud.and.arrow.down"};
    case unplayedDownloaded:
      return {"EMPTY_DOWNLOADED_UNPLAYED", "cloud.and.arrow.down"};
    case latest:
      return {"EMPTY_LATEST", "clock"};
    case unplayedLatest:
      return {"EMPTY_LATEST_UNPLAYED", "clock"};
    case station:
      return {"EMPTY_STATION", "list"};
    case search:
      return {"EMPTY_SEARCH", "magnifyingglass"};
  }
  // Reached only by a value outside the enumerators above.
  return {"EMPTY_EPISODES", "list"};
}

void InformationViewCoordinator::init(EmptyState emptyState,
                                      Ref<LibraryActionControllerProtocol> libraryActionController,
                                      std::optional<std::string> searchTerm) {
  const auto look = lookOf(emptyState);
  init(localizedString(std::string(look.key) + "_TITLE"), localizedString(std::string(look.key) + "_MESSAGE"));
  systemImageName_ = look.image;
  // Replaces the title set just before and leaves the message; it must follow init(), which would
  // overwrite it.
  if (searchTerm) title_ = localizedFormatted(localizedString("EMPTY_SEARCH_FOR"), *searchTerm);
  if (emptyState == EmptyState::library) {
    // Weak, because the coordinator owns the action that holds this closure. The runner is looked
    // up when the button is pressed, so it may be set after init.
    const auto browse = weakly(this, [](InformationViewCoordinator& coordinator) {
      const auto& runner = coordinator.actionRunner_;
      if (runner)
        runner->perform(make<TabChangeAction>(NavigationTab::Kind::browse), {}, ActionRunner::Origin::interaction, {});
    });
    actions_ = {make<ClosureAction>(localizedString("BROWSE"), [browse](const Any&) { browse(); })};
  } else if (emptyState == EmptyState::latest && libraryActionController) {
    actions_ = {make<ClosureAction>(localizedString("REFRESH"), [libraryActionController](const Any&) {
      libraryActionController->updateAllFeeds();
    })};
  }
}

}
