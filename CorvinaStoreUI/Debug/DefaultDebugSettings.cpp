// The rows that the debug settings begin with, and what those do that are tapped.
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "CorvinaStoreUI/Debug/DebugNotificationCenter.h"
#include "CorvinaStoreUI/Debug/DebugSettingsViewController.h"
#include "CorvinaStoreUI/Debug/ScrollConfigurationView.h"
#include "CorvinaStoreUI/Headers/UberScrollConfiguration.h"
#include "CorvinaStoreUI/Pages/InformationView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/Vellum/Hosting/HostingController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using DebugScreen = DebugSettingsViewController;
using CardLevel = DebugNotificationCenter::Level;
using EmptyState = InformationViewCoordinator::EmptyState;

// Does nothing when the screen stands in no navigation controller.
void pushDebugPage(DebugScreen& screen, const Ref<UIViewController>& page) {
  if (const auto stack = screen.navigationController()) stack->pushViewController(page, true);
}

// Posts four cards, at 0, 0.5, 1 and 1.5 seconds after the tap, to show how cards follow each
// other. Tapping the last one shows an alert.
void postSampleCards(DebugScreen& screen) {
  const auto post = [](CardLevel level, const char* message, Block tapAction = {}) {
    DebugNotificationCenter::shared()->post(level, message, std::move(tapAction));
  };
  // A card may be tapped when this screen has gone, so the alert goes through weakly and does not
  // capture a plain reference to the screen.
  const auto showAlert = weakly(&screen, [](DebugScreen& screen) {
    const auto alert =
        make<UIAlertController>("Debug Notification", "You tapped a test notification!", UIAlertControllerStyle::alert);
    alert->addAction(make<UIAlertAction>("OK", UIAlertActionStyle::default_));
    screen.present(alert, true);
  });
  auto& queue = DispatchQueue::main();
  post(CardLevel::info, "This is an informative message");
  // The delayed blocks run after this function has returned. They must capture by copy, as
  // references to post and showAlert would dangle by then.
  queue.asyncAfter(0.5, [=] { post(CardLevel::warning, "This is a follow up warning message"); });
  queue.asyncAfter(1, [=] { post(CardLevel::error, "This is a follow up error message"); });
  queue.asyncAfter(1.5, [=] {
    post(CardLevel::info, "This is a superfluous informative message follow up, tapping me shows an alert", [=] {
      showAlert();
      // The tapped card is the last of the samples, so it is the earlier ones that this clears
      // away.
      DebugNotificationCenter::shared()->popAllButNewest();
    });
  });
}

// Posts three cards at once, one for each level. Their tap action is empty, and untilTapped takes
// the place of the usual duration.
void postStickyCards(DebugScreen&) {
  // The first pair is spelled out so that the type of the list can be deduced; the others can then
  // be plain braces.
  for (const auto& [level, kind] :
       {std::pair{CardLevel::info, "informative"}, {CardLevel::warning, "warning"}, {CardLevel::error, "error"}})
    DebugNotificationCenter::shared()->post(level, "This is a sticky " + std::string(kind) + " message, tap to dismiss",
                                            {}, DebugNotificationCenter::untilTapped);
}

// Makes a row that opens the scroll form for one header style. The form is built anew at each tap
// and works on the entry under debugSettingsKey(style), the same one that resetScrollConfigs
// removes. Only the style is captured, so the row holds no view between taps.
DebugScreen::Action headerForm(std::string title, UberStyle style) {
  return {std::move(title), [style](DebugScreen& screen) {
            const auto form = make<Vellum::HostingController>(
                Vellum::View(ScrollConfigurationView{UberScrollConfiguration::debugSettingsKey(style)}));
            form->setTitle(UberScrollConfiguration::debugSetting(style));
            pushDebugPage(screen, form);
          }};
}
// Goes through all cases of UberStyle, so a new style is reset without a change here. Its row,
// however, has to be added by hand in makeDefaultSettings.
void resetScrollConfigs(DebugScreen&) {
  for (const auto style : allCases<UberStyle>())
    NSUserDefaults::standard()->remove(UberScrollConfiguration::debugSettingsKey(style));
}

// Only sets the flag in the settings store and touches no library size, so both "Increase" rows,
// which share this function, have the same effect. The "Storage tip visibility" row switches the
// same entry and turns on with it.
void showStorageTip(DebugScreen&) { settingsUserDefaults()->set(kZTShouldPromptStorageCleanupKey, true); }

// Makes a row that opens the page shown when there is nothing to list. State and search term are
// captured by copy because the action runs long after this function has returned. The term is left
// empty except for Empty Search, which passes "<TERM>" as a sample.
DebugScreen::Action emptyStateRow(std::string title, EmptyState state, std::optional<std::string> searchTerm = {}) {
  return {std::move(title), [=](DebugScreen& screen) {
            const auto information = make<InformationView>(InformationView::Style::error);
            information->apply(*make<InformationViewCoordinator>(state, nullptr, searchTerm));
            const auto page = make<OverlayViewController>(make<VerticallyCenteredView>(information));
            page->view()->setBackgroundColor(Theme::backgroundColor());  // it otherwise lies over one that has it
            pushDebugPage(screen, page);
          }};
}

// A raw string, so its line breaks appear in the footer as they stand here, and indenting the
// lines would indent the text. It quotes titles of rows in the same section; whoever renames those
// must change it too.
const char* const storageTipFooter =
    R"(To test storage tip visibility the following requirements must be met:
1. Global Automatic Download settings set to All New Episodes
2. Episode downloads from a single show exceed 150MB
3. App must complete ALL database write operations, i.e. downloads, removals, feed fetches

Begin by tapping "Increase MediaLibrary size to 15%"; this will simulate media library size increase and trigger the first storage tip.

To continue testing tip dismissal, tap "Increase MediaLibrary size by 15%" once the tip is dismissed to simulate further media library size growth and re-trigger the tip.

You can tap "Ignore storage tip" to ignore it from this debug sheet instead of directly from the tip balloon.)";

}

// Returns one section with two switches, or eight sections in debug and internal builds. The
// caller gets a list of its own and may add to it before it makes the screen.
std::vector<DebugSettingsViewController::Section> DebugSettingsViewController::makeDefaultSettings() {
  std::vector<Section> sections = {{"Settings",
                                    {BoolSetting{"Enable Debug Notifications", DefaultsKeys::debugNotificationsEnabled},
                                     BoolSetting{"Enable Debug Screen Gesture", DefaultsKeys::debugGestureEnabled}}}};
  // A release build, for instance, leaves here with Settings alone, so nothing below is offered
  // there.
  if (!MCRBuildTypeIsAnyOf({MCRBuildTypeDebug, MCRBuildTypeInternal})) return sections;
  // The order here is the order on the screen, and the tests compare it and find rows by these
  // titles. Values are given by position: the third of an Action is tintColor, while a BoolSetting
  // has defaultValue third and source fourth. To name a source, as the storage tip does, the
  // default must therefore be given as well.
  const std::vector<Section> ofDevelopers = {
      {"Demo",
       {BoolSetting{"Scroll Tabs to Top", DefaultsKeys::demoScrollTabsToTop},
        BoolSetting{"Demo Mode", DefaultsKeys::demoMode}}},
      {"Internal Tests",
       {Action{"Debug Notifications", postSampleCards}, Action{"Sticky Debug Notifications", postStickyCards},
        Action{"Simulate Storefront Change",
               [](DebugScreen&) { MCRRebootstrapCoordinator::sharedCoordinator().simulateStorefrontChange(); }}}},
      {"Debugging", {BoolSetting{"Show Button Touch Insets", DefaultsKeys::showButtonTouchInsets}}},
      {"Errors", {BoolSetting{"Network error on episode download", DefaultsKeys::debugNetworkErrorOnDownload}}},
      {"Header Scroll Configuration",
       {headerForm("Episode Header", UberStyle::episode), headerForm("Show Header", UberStyle::standard),
        headerForm("Room Header", UberStyle::room), Action{"Reset Scroll Configs", resetScrollConfigs, true}}},
      {"Storage Tip",
       {BoolSetting{"Storage tip visibility", kZTShouldPromptStorageCleanupKey, false, UserDefaultsSource::settings},
        Action{"Increase MediaLibrary size to 15%", showStorageTip, true},
        Action{"Increase MediaLibrary size by 15%", showStorageTip, true},
        Action{"Ignore storage tip", [](DebugScreen&) { MediaLibraryStorageController::ignoreStorageCleanupPrompt(); },
               true}},
       storageTipFooter},
      {"UI Debugging",
       {Action{"Loading", [](DebugScreen& screen) { pushDebugPage(screen, make<KULoadingViewController>()); }},
        emptyStateRow("Empty Library", EmptyState::library), emptyStateRow("Empty Bookmarks", EmptyState::bookmarks),
        emptyStateRow("Empty Unplayed Bookmarks", EmptyState::unplayedBookmarks),
        emptyStateRow("Empty Episodes", EmptyState::episodes),
        emptyStateRow("Empty Downloaded Episodes", EmptyState::downloaded),
        emptyStateRow("Empty Unplayed Downloaded Episodes", EmptyState::unplayedDownloaded),
        emptyStateRow("Empty Latest Episodes", EmptyState::latest),
        emptyStateRow("Empty Unplayed Latest Episodes", EmptyState::unplayedLatest),
        emptyStateRow("Empty Station", EmptyState::station),
        emptyStateRow("Empty Search", EmptyState::search, "<TERM>")}}};
  // Appended, so that Settings stays first in all builds; the keyboard test counts on its first
  // switch being reached right after the Done button.
  sections.insert(sections.end(), ofDevelopers.begin(), ofDevelopers.end());
  return sections;
}

}
