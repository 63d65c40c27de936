/*
 * Keeps a label's text in step with the play state of the episode last applied. Subclasses supply
 * show, which runs for each reported state, or once with null when there is nothing to follow.
 */
#include "CorvinaStoreUI/Headers/EpisodeHeaderLabel.h"

#include <utility>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeHeaderLabel::init(CGRect frame) {
  UILabel::init(frame);
  setTextColor(UIColor::secondaryLabel());
  setAdjustsFontForContentSizeCategory(true);
}

void EpisodeHeaderLabel::apply(Ref<EpisodeHeader> episodeHeader) {
  episodeHeader_ = std::move(episodeHeader);
  // The presenter gets a weak reference, since the label owns it and a strong one would form a
  // cycle. Assigning it also lets go of the one for the previous episode.
  playbackStatusPresenter_ = followPlayState(episodeStateIdentifier(*episodeHeader_), weak(this));
  if (!playbackStatusPresenter_) show(episodeHeader_, nullptr);
}

void EpisodeHeaderLabel::playStateDidChange(const EpisodePlayState& state) { show(episodeHeader_, &state); }

}
