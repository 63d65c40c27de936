/*
 * Gathers what is known of an episode and its row, and turns it into the visibility, the tint and
 * the tappability of three badges. Hovering, selection and changes in the bookmark or download
 * presenters all lead to update(), which derives everything again from the fields. init() has to
 * come before configure(), which asks the injected controller about the menu. The view is held
 * weakly, so without one the state is still kept and update() does nothing.
 */
#include "CorvinaStoreUI/Playback/EpisodeStateControlsPresenter.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/EpisodeStateControlsStackView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeStateControlsPresenter::init(EpisodeStateControlsLayoutType layoutType, Ref<BaseObjectGraph> graph) {
  layoutType_ = layoutType;
  graph_ = std::move(graph);
  episodeController_ = graph_->inject<EpisodeControllerProtocol>();
}

void EpisodeStateControlsPresenter::configure(Ref<LegacyEpisodeLockup> episode) {
  episode_ = std::move(episode);
  hasMenu_ = episodeController_->hasMenu(episode_);
  const auto identifier = episodeStateIdentifier(*episode_);
  // The identifier may hold something other than a string. Then uuid is null, and the download
  // presenter below is made from the whole episode instead; without any identifier there is no
  // bookmark presenter at all.
  const auto* uuid = identifier ? std::get_if<std::string>(&*identifier) : nullptr;
  bookmarkButtonPresenter_ = identifier ? make<BookmarkButtonPresenter>(*identifier, graph_) : nullptr;
  downloadButtonPresenter_ = make<DownloadButtonPresenter>(
      uuid ? DownloadButtonPresenter::Data(*uuid) : DownloadButtonPresenter::Data(episode_), graph_);
  if (const auto view = view_.lock()) {
    view->bookmarkBadge()->setBookmarkButtonPresenter(bookmarkButtonPresenter_);
    view->downloadBadge()->setPresenter(downloadButtonPresenter_);
  }
  update(false);
  // The delegates are set last: until then nothing the new presenters report can start an update,
  // and the new episode's badges appear without animation.
  if (bookmarkButtonPresenter_) bookmarkButtonPresenter_->setDelegate(weak(this));
  downloadButtonPresenter_->setDelegate(weak(this));
}

void EpisodeStateControlsPresenter::setHoveringOverSuperview(bool isHovering) {
  isHovering_ = isHovering;
  update(true);
}
void EpisodeStateControlsPresenter::setSuperviewSelected(bool isSelected) {
  isSelected_ = isSelected;
  update(true);
}

// A row both selected and hovered counts as selected, the same order as in updateTints().
EpisodeCellState EpisodeStateControlsPresenter::cellState() const {
  if (isSelected_) return EpisodeCellState::selected;
  return isHovering_ ? EpisodeCellState::hovering : EpisodeCellState::regular;
}

BadgeVisibility EpisodeStateControlsPresenter::visibility(bool isShown) const {
  if (isShown) return BadgeVisibility::visible;
  return layoutType_ == EpisodeStateControlsLayoutType::static_ ? BadgeVisibility::notVisible
                                                                : BadgeVisibility::notInLayout;
}

// The badges are tapped only under a pointer: a finger would hit them instead of the row.
void EpisodeStateControlsPresenter::update(bool animated) {
  using Kind = DownloadButtonState::Kind;
  const auto view = view_.lock();
  if (!view) return;
  // Before the first configure() there is no presenter, which counts as not downloaded.
  const auto download = downloadButtonPresenter_ ? downloadButtonPresenter_->state().kind : Kind::notDownloaded;
  view->bookmarkBadge()->setUserInteractionEnabled(isHovering_);
  view->downloadBadge()->setUserInteractionEnabled(isHovering_ && download != Kind::downloaded);  // then it is a sign
  updateTints(*view);
  // Without an episode the tints and the taps are set already, but the visibilities stay as they
  // were.
  if (!episode_) return;
  const bool canBookmark = bookmarkButtonPresenter_ != nullptr;
  const bool canDownload = episode_->episodeEntitlementState() != ZTEpisodeEntitlementState::notEntitled;
  // canBookmark is tested first, since the presenter is null without it. Hovering over an episode
  // without an identifier makes this true, yet the badge stays away because canBookmark is
  // required again below.
  const bool showsBookmark = isHovering_ || (canBookmark && bookmarkButtonPresenter_->isBookmarked());
  const bool showsDownload = isHovering_ || download != Kind::notDownloaded;
  view->setVisibility(visibility(canBookmark && showsBookmark), *view->bookmarkBadge(), animated);
  // Entitlement outweighs the download: an episode that is downloaded but not entitled shows no
  // download badge, even under a pointer.
  view->setVisibility(visibility(canDownload && showsDownload), *view->downloadBadge(), animated);
  view->setVisibility(visibility(hasMenu_), *view->moreButton(), animated);
}

void EpisodeStateControlsPresenter::updateTints(EpisodeStateControlsStackView& view) const {
  const auto color = isSelected_ ? UIColor::white() : isHovering_ ? Theme::appTintColor() : UIColor::systemGray2();
  view.bookmarkBadge()->setTintColor(color);
  view.moreButton()->setTintColor(color);
  view.downloadBadge()->setEpisodeCellState(cellState());
  view.downloadBadge()->setTintColor(color);
}

// Wiring reports a first state, which is shown at once, while later changes are animated. The
// state passed in is ignored here, because update() reads it from the presenters.
void EpisodeStateControlsPresenter::didWireView(BookmarkButtonPresenter&, EpisodeBookmarkState) { update(false); }
void EpisodeStateControlsPresenter::stateDidChange(BookmarkButtonPresenter&, EpisodeBookmarkState) { update(true); }
void EpisodeStateControlsPresenter::didWireView(DownloadButtonPresenter&, DownloadButtonState) { update(false); }
void EpisodeStateControlsPresenter::stateDidChange(DownloadButtonPresenter&, DownloadButtonState) { update(true); }

Ref<UIContextMenuConfiguration> EpisodeStateControlsPresenter::contextMenuConfiguration(
    const PresentationSource& presentationSource, const InteractionContext& interactionContext) {
  if (!episode_) return nullptr;
  return episodeController_->contextMenuConfiguration(episode_, {}, presentationSource, interactionContext);
}

}
