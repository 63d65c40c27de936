#include "AppFamily/MercatorKit/Presenters/LibraryPages.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

// The path goes in unchanged, so free text in it has to be escaped first.
std::optional<URL> libraryURL(const std::string& path) { return URL::parse("library://" + path); }
// A slash is encoded too: "a/b" becomes "a%2Fb".
std::string escaped(const std::string& name) { return percentEncoded(name, "-_."); }

std::optional<DeletableExtension<ModernShelf>> unfollowing(const BaseObjectGraph& graph) {
  const auto library = graph.optional<LibraryActionControllerProtocol>();
  if (!library) return std::nullopt;
  // Episodes are ruled out by the second cast, so only other lockups can be unfollowed.
  return DeletableExtension<ModernShelf>{
      .isDeletable = [](const auto& item,
                        const auto&) { return as<LegacyLockup>(item) && !as<LegacyEpisodeLockup>(item); },
      .deleteItem = [library](const auto& item, const auto&, const auto&) { library->unfollow(item->identifier()); }};
}

}
