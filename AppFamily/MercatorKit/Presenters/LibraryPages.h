// What the pages of the library have in common.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace MercatorKit {

constexpr auto libraryOrigin = InteractionContext::Origin::library;
std::optional<URL> libraryURL(const std::string& path);  // "library://<path>"
std::string escaped(const std::string& name);  // escaped so that it is one part of a path
std::optional<DeletableExtension<ModernShelf>> unfollowing(const BaseObjectGraph& graph);  // none without a library

}

}
