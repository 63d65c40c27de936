// A file with a table of values, which several programs may change.
#pragma once

#include <map>
#include <string>

#include "Platform/Foundation/JSON.h"

namespace CorvinaKit {

// Each value replaces the one in the file, null removes it. All others stay, also those that have come since the file
// was last read. A crash leaves the old file or the new one; a damaged one is set aside.
Result<bool> changeTable(const std::string& file, const std::map<std::string, JSON>& changes);

}
