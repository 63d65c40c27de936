// What is shown large above a context menu.
#pragma once

#include <variant>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyEpisodeLockup;
class LegacyLockup;
}

namespace CorvinaStoreUI {

struct EpisodePreview {
  Ref<LegacyEpisodeLockup> lockup{};
};
struct LargeLockupPreview {
  Ref<LegacyLockup> lockup{};
  bool isCircle = false;
};
// Holds one of the two kinds. Made without arguments it is an EpisodePreview with a null lockup,
// as that is the variant's first alternative.
struct ContextMenuPreview {
  std::variant<EpisodePreview, LargeLockupPreview> value{};
};

}

}
