#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIViewController;

namespace CorvinaStoreUI {

class DownloadsCVCLibraryActionControllerBridge;
class NowPlayingIndicatorInlineProtocol;

class LibraryViewControllerProviderProtocol {  // the host's screens of the library; null: it has none
 public:
  virtual ~LibraryViewControllerProviderProtocol() = default;
  virtual Ref<UIViewController> showSettingsViewController(const std::string&) { return nullptr; }
  virtual Ref<UIViewController> prototypeUpNextSettingsViewController() { return nullptr; }
  virtual Ref<UIViewController> notificationSettingsViewController(
      const std::optional<std::string>& /* podcastUuidToEmphasize */) {
    return nullptr;
  }
  virtual Ref<UIViewController> stationSettingsViewController(const std::string&) { return nullptr; }
  virtual Ref<UIViewController> downloadingEpisodesViewController(Ref<DownloadsCVCLibraryActionControllerBridge>) {
    return nullptr;
  }
  virtual Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() { return nullptr; }
};

}
