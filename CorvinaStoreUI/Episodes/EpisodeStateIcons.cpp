/*
 * Draws the bookmark and download signs from the current value of their state machines. Each of
 * the two views wraps its machine in an animator and builds body() from the animator's value; an
 * empty View takes no room, so a sign exists only while there is something to tell.
 */
#include "CorvinaStoreUI/Episodes/EpisodeStateIcons.h"

#include "CorvinaStoreUI/Playback/DownloadProgressViewStyle.h"
#include "Platform/Vellum/Drawing/Image.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

namespace {

template <class State> Ref<ObservableObjectAnimator<State>> animatorOf(const Ref<EpisodeStateMachine<State>>& machine) {
  // Null stays null, and body() then draws nothing.
  if (!machine) return nullptr;
  return make<ObservableObjectAnimator<State>>(machine, &EpisodeStateMachine<State>::currentState);
}

// Close to 0 but not 0, because a scale of 0 cannot be inverted.
AnyTransition growing() { return AnyTransition::opacity().combined(AnyTransition::scale(0.00001)); }

}

EpisodeBookmarkStateView::EpisodeBookmarkStateView(const Ref<Machine>& machine) : animator(animatorOf(machine)) {}

View EpisodeBookmarkStateView::body() const {
  if (!animator() || animator()->value() != EpisodeBookmarkState::bookmarked) return {};
  return Image::systemName("bookmark.fill").transition(growing());
}

EpisodeDownloadStateView::EpisodeDownloadStateView(const Ref<Machine>& machine) : animator(animatorOf(machine)) {}

View EpisodeDownloadStateView::body() const {
  // Without a machine the default state stands in, which is neither downloading nor downloaded.
  const auto state = animator() ? animator()->value() : EpisodeDownloadState();
  if (!state.isDownloadingOrDownloaded()) return {};
  View ring;
  // Once the episode is downloaded, ring stays empty and the overlay adds nothing.
  if (const auto* downloading = std::get_if<EpisodeDownloadState::Downloading>(&state.value))
    ring = ProgressView(downloading->isIndeterminate ? std::nullopt : std::optional(downloading->fraction))
               .progressViewStyle(DownloadProgressViewStyle())
               .padding(1);
  return Image::systemName("arrow.down.circle.fill")  // gives the ring its place before it is seen itself
      .opacity(state.isDownloadedEpisode() ? 1 : 0)
      .overlay(ring)
      .transition(growing());
}

View EpisodeLibraryStateView::body() const {
  return Group({EpisodeBookmarkStateView(bookmarkStateMachine), EpisodeDownloadStateView(downloadStateMachine)});
}

}
