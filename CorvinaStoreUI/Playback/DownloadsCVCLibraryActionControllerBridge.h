// Lets the host's list of downloads run actions of the library.
#pragma once

#include <string>
#include <utility>

#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

// Passes each request straight on to the library's action controller and returns nothing, so a
// caller learns of no outcome here. The controller must be set through init before any other call,
// as the methods go through it directly.
class DownloadsCVCLibraryActionControllerBridge : public Object {
 public:
  void init(Ref<LibraryActionControllerProtocol> libraryActionController) {
    libraryActionController_ = std::move(libraryActionController);
  }
  void cancelDownload(std::string episodeUuid) { libraryActionController_->cancelDownload(std::move(episodeUuid)); }
  void cancelAllDownloads(bool userInitiated) { libraryActionController_->cancelAllDownloads(userInitiated); }
  void resumeOrPauseEpisodeDownload(const std::string& uuid) { libraryActionController_->resumeOrPauseDownload(uuid); }

 private:
  Ref<LibraryActionControllerProtocol> libraryActionController_;
};

}
