// A play button without words, for declarative views: by itself, or on a plate that covers its place.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlayButtonPresenter.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyLockup;
}

namespace CorvinaStoreUI {

struct CompactPlayButton {
  struct Overlay {
    CGFloat cornerRadius = 0;
    bool operator==(const Overlay&) const = default;
  };
  struct Standalone {
    bool operator==(const Standalone&) const = default;
  };
  using Style = std::variant<Overlay, Standalone>;
  CompactPlayButton(const Ref<LegacyLockup>& model, Style style, const Ref<BaseObjectGraph>& graph);
  Vellum::View body() const;

 private:
  bool isPlaying() const;
  Vellum::View symbol() const;
  std::string name() const;  // of what a tap does
  void tap() const;

  Vellum::Environment<NearestActionRunnerKey> nearestActionRunner_{};
  Style style_;
  Ref<Action> action_{};  // none: there is no button
  bool opensDocument_ = false;
  Vellum::ObservedObject<EpisodeStateMachine<EpisodePlayState>> playStateMachine_{};  // none: nothing can be followed
};

}

}
