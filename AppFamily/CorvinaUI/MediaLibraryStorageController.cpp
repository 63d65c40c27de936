/*
 * Publishes whether to show the storage tip and lets it be dismissed; both use one key in the
 * settings, so ignoring sets the published value to false.
 */
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::CorvinaUI {

Combine::AnyPublisher<bool> MediaLibraryStorageController::shouldShowStorageTip() {
  return settingsUserDefaults()->boolPublisher(kZTShouldPromptStorageCleanupKey);
}

void MediaLibraryStorageController::ignoreStorageCleanupPrompt() {
  settingsUserDefaults()->set(kZTShouldPromptStorageCleanupKey, false);
}

}
