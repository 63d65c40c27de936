// The artwork of the rows that show one episode.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaUI {
struct ArtworkCrop;
}
namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class LegacyCachingArtworkView;

Ref<LegacyCachingArtworkView> makeEpisodeArtworkView(const Ref<BaseObjectGraph>& asPartOf);
UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop);  // whole pictures stand on the bottom

}
