#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace MercatorKit {
class LegacyLockup;
}

namespace CorvinaStoreUI {

struct ContextMenuPreview {  // what is shown large above a context menu
  enum class Kind { episode, largeLockup, largeLockupCircle } kind = Kind::episode;
  Ref<LegacyLockup> lockup{};  // for an episode a LegacyEpisodeLockup
};

}
