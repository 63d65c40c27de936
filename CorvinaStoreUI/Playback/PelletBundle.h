// A file with layers: one tree of them, and single objects by name, such as layers that carry animations.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class CALayer;
class URL;

namespace CorvinaStoreUI {

struct PelletBundle {
  class UnexpectedFormat : public Error {};  // it is an archive, but of something else
  std::map<std::string, Any> publishedObjects{};
  Ref<CALayer> rootLayer{};
  static Result<PelletBundle> load(const URL& url);
  static Result<PelletBundle> read(std::string_view text);
};

}

}
