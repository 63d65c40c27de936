// What cells do with the artwork of their items.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaUI {
struct ArtworkCrop;
struct ArtworkModel;
}
namespace KestrelEngine {
class ExpressibleByJSON;
}
namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ArtworkView;

Ref<ArtworkView> makeTileArtworkView();  // with the narrow corners and the hairline of cards
UIView::ContentMode tileContentMode(const ArtworkCrop& crop);  // whole pictures hang from the top
std::optional<ArtworkModel> artworkOfAction(const Ref<ExpressibleByJSON>& item);
// For cells that show other artwork than that of their item. The loader may be none.
void showArtwork(const ArtworkModel& artwork, CGSize size, UIView::ContentMode mode, const Ref<ArtworkView>& in,
                 const Ref<ArtworkLoader>& artworkLoader, bool checkCacheSynchronously = true);
void forgetArtwork(ArtworkView& view, const Ref<ArtworkLoader>& artworkLoader);

}
