/*
 * Logs an error for an identifier that a snapshot leaves out, together with the reason.
 */
#include "Platform/UIKit/Collections/NSDiffableDataSourceSnapshot.h"

#include "Platform/Foundation/Logger.h"

namespace CorvinaKit {

void logSkippedIdentifier(const std::string& identifier, const std::string& reason) {
  Logger("UIKit", "Snapshots").error("%{public}@ is left out of a snapshot: %{public}@", identifier, reason);
}

}
