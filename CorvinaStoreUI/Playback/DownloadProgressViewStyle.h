// A download as a ring, for declarative views. It turns while nobody knows how long it will take.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Vellum/Controls/ProgressView.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct DownloadProgressViewStyle {
  Vellum::State<CGFloat> lineWidth{3};  // until its size is known, of which it is a part
  Vellum::State<bool> isAnimating{false};
  Vellum::Environment<Vellum::DisplayScaleKey> scale{};
  Vellum::View makeBody(const Vellum::ProgressViewStyleConfiguration& configuration) const;
};

}
