/*
 * Gives access to one map of shows by string key, kept as a shared value.
 */
#include "AppFamily/CorvinaFoundation/ZTDB.h"

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::CorvinaFoundation {

std::map<std::string, ZTDB::Show>& ZTDB::shows() {
  static auto& shows = sharedValue<std::map<std::string, Show>>();
  return shows;
}

}
