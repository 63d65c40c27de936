#pragma once

#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/CaptionGenerator.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// An episode that a search found: above its title a line with what the listener has done with it, and a caption.
struct EyebrowSearchResultView {
  EyebrowSearchResultView(const Ref<BaseObjectGraph>& objectGraph, const Ref<LegacyEpisodeLockup>& model);
  Vellum::View body() const;

 private:
  std::string accessibilityLabel() const;

  Vellum::ObservedObject<EpisodeCaptionGenerator> captionGenerator_;  // a new one for each episode that a row shows
  Ref<LegacyEpisodeLockup> model_;
  Vellum::ObservedObject<EpisodeStateMachine<EpisodeBookmarkState>> bookmarkStateMachine_;  // may be null, both
  Vellum::ObservedObject<EpisodeStateMachine<EpisodeDownloadState>> downloadStateMachine_;
};

// The same with what is said in the episode; the words that were searched for stand out.
struct TranscriptSearchResultView {
  Ref<BaseObjectGraph> objectGraph{};
  Vellum::ObservedObject<EpisodeCaptionGenerator> captionGenerator{};
  Ref<LegacyEpisodeLockup> model{};
  Vellum::View body() const;
};

}
