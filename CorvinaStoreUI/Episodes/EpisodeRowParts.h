// What the rows that show one episode have in common.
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
class PlayControlsPresenter;

Ref<LegacyCachingArtworkView> makeEpisodeArtworkView(const Ref<BaseObjectGraph>& asPartOf);
UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop);  // whole pictures stand on the bottom
Ref<PlayControlsPresenter> makePlayControlsPresenter(const Ref<BaseObjectGraph>& asPartOf);

}
