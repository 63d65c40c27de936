// The caption of an episode, with a checkmark once it was played.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/CaptionGenerator.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct EpisodeCaption {
  Vellum::ObservedObject<CaptionGenerator> captionGenerator;
  Vellum::View body() const;
};

}
