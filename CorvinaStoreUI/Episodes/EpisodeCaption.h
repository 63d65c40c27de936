#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/CaptionGenerator.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaStoreUI {

struct EpisodeCaption {  // a checkmark once the episode was played, and its caption; nothing without both
  Vellum::ObservedObject<CaptionGenerator> captionGenerator;
  Vellum::View body() const;
};

}
