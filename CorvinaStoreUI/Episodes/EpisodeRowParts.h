// What the rows that show one episode have in common.
#pragma once

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class GradientView;
class PlayControlsPresenter;

template <class ArtworkView> Ref<ArtworkView> makeEpisodeArtworkView(const Ref<BaseObjectGraph>& asPartOf) {
  const auto view = make<ArtworkView>(asPartOf);
  view->setStyle(ArtworkStyle::roundedRect);
  view->setShadow(Shadow::artwork());
  return view;
}
Ref<Action> titleAction(const LegacyEpisodeLockup& of);  // opens the episode where a click beside the title does not
UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop);  // whole pictures stand on the bottom
CGSize ordinalSize(const DynamicTypeLabel& label);  // as wide as others with as many digits: titles line up
void fadeTexts(GradientView& below, CGFloat trailingWidth);  // so that what stands at the trailing edge can be read
Ref<PlayControlsPresenter> makePlayControlsPresenter(const Ref<BaseObjectGraph>& asPartOf);

}

}
