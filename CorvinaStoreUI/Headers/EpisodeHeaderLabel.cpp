#include "CorvinaStoreUI/Headers/EpisodeHeaderLabel.h"

#include <utility>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Artwork/ArtworkPlaybackStatus.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {

void EpisodeHeaderLabel::init(CGRect frame) {
  UILabel::init(frame);
  setTextColor(UIColor::secondaryLabel());
  setAdjustsFontForContentSizeCategory(true);
}

void EpisodeHeaderLabel::apply(Ref<EpisodeHeader> episodeHeader) {
  episodeHeader_ = std::move(episodeHeader);
  if (playbackStatusPresenter_) playbackStatusPresenter_->setView({});
  playbackStatusPresenter_ = playbackStatusPresenter(*episodeHeader_);
  if (!playbackStatusPresenter_) return show(episodeHeader_, nullptr);
  playbackStatusPresenter_->setView(weak<PlaybackStatusViewProtocol>(this));
}

void EpisodeHeaderLabel::playStateDidChange(const EpisodePlayState& state) { show(episodeHeader_, &state); }

}
