#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIViewController;

namespace CorvinaStoreUI {

class DownloadsCVCLibraryActionControllerBridge;
class NowPlayingIndicatorInlineProtocol;

class LibraryViewControllerProviderProtocol {  // the host's screens of the library
 public:
  virtual ~LibraryViewControllerProviderProtocol() = default;
  virtual Ref<UIViewController> showSettingsViewController(const std::string& uuid) = 0;
  virtual Ref<UIViewController> prototypeUpNextSettingsViewController() = 0;
  virtual Ref<UIViewController> notificationSettingsViewController(
      const std::optional<std::string>& podcastUuidToEmphasize) = 0;
  virtual Ref<UIViewController> stationSettingsViewController(const std::string& uuid) = 0;
  virtual Ref<UIViewController> downloadingEpisodesViewController(
      Ref<DownloadsCVCLibraryActionControllerBridge> actionControllerBridge) = 0;
  virtual Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() = 0;
};

}
