// What all rows of search results share.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Shape.h"

namespace CorvinaKit {

namespace MercatorKit {
// A declaration is enough for the Ref below; the source includes the full type.
class LegacyLockup;
}

namespace CorvinaStoreUI {

inline constexpr CGSize searchResultArtworkSize{68, 68};

// The defaults make the usual square picture with corners of 5; a channel row overrides just the
// shape with a circle and keeps 68 by 68.
struct SearchResultArtwork {
  std::optional<ArtworkModel> artwork{};  // none: a placeholder
  CGSize imageSize = searchResultArtworkSize;
  Vellum::Shape shape = Vellum::RoundedRectangle(5);
  Vellum::View body() const;
};

struct SearchResultListChevronView {
  Vellum::View body() const;
};

struct SearchResultContextMenuButton {
  // Has to be set before a tap, since recordClick uses it without a check.
  Ref<LegacyLockup> model{};
  Vellum::Environment<ObjectGraphKey> graph{};
  Vellum::View body() const;

 private:
  void recordClick() const;
};

}

}
