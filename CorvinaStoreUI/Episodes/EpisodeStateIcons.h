// Small signs that tell whether an episode is saved and downloaded. They come and go with its state; without a state
// machine there is none.
#pragma once

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/ObservableObjectAnimator.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct EpisodeBookmarkStateView {
  using Machine = EpisodeStateMachine<EpisodeBookmarkState>;
  explicit EpisodeBookmarkStateView(const Ref<Machine>& machine);
  Vellum::ObservedObject<ObservableObjectAnimator<EpisodeBookmarkState>> animator;
  Vellum::View body() const;
};

struct EpisodeDownloadStateView {
  using Machine = EpisodeStateMachine<EpisodeDownloadState>;
  explicit EpisodeDownloadStateView(const Ref<Machine>& machine);
  Vellum::ObservedObject<ObservableObjectAnimator<EpisodeDownloadState>> animator;
  Vellum::View body() const;
};

struct EpisodeLibraryStateView {  // both, in the stack of the caller
  Ref<EpisodeBookmarkStateView::Machine> bookmarkStateMachine{};
  Ref<EpisodeDownloadStateView::Machine> downloadStateMachine{};
  Vellum::View body() const;
};

}
