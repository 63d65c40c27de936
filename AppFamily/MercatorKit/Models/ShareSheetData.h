// What a share sheet offers to hand on.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit::MercatorKit {

class ModelReader;

struct ShareItem {
  struct Link {
    URL url{};
    std::optional<URL> shortUrl{};
  };
  std::variant<std::string, Link> value{};
};
struct ShareSheetData {
  Any context{};  // only handed on
  std::vector<ShareItem> items{};
};
bool readValue(ModelReader& in, ShareSheetData& value);

}
