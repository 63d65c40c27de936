// The host's own screens of the library. Null stands for a screen that it doesn't have.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class DownloadsCVCLibraryActionControllerBridge;
class NowPlayingIndicatorInlineProtocol;

// A host overrides the methods for the screens it has and inherits null for the others, so a
// caller must check the result before it presents it.
class LibraryViewControllerProviderProtocol {
 public:
  // Virtual, so that a host's provider can be destroyed through a pointer to this class.
  virtual ~LibraryViewControllerProviderProtocol() = default;
  virtual Ref<UIViewController> showSettingsViewController(const std::string&) { return nullptr; }
  virtual Ref<UIViewController> prototypeUpNextSettingsViewController() { return nullptr; }
  // The argument is nullopt when no show is to stand out in the list.
  virtual Ref<UIViewController> notificationSettingsViewController(
      const std::optional<std::string>& /* podcastUuidToEmphasize */) {
    return nullptr;
  }
  virtual Ref<UIViewController> stationSettingsViewController(const std::string&) { return nullptr; }
  virtual Ref<UIViewController> downloadingEpisodesViewController(Ref<DownloadsCVCLibraryActionControllerBridge>) {
    return nullptr;
  }
  // Null here means that pages do without the indicator.
  virtual Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() { return nullptr; }
};

}

}
