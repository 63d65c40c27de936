// The caption of an episode for declarative views, which follows the play state.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class CaptionGenerator : public Object, public Combine::ObservableObject {
 public:
  // Without a graph the caption doesn't follow the play state.
  void init(const Ref<LegacyEpisodeLockup>& episode, const Ref<BaseObjectGraph>& objectGraph);
  const std::optional<std::string>& caption() const { return caption_.get(); }
  bool played() const { return played_.get(); }

 protected:
  void follow(const Ref<LegacyEpisodeLockup>& episode, EyebrowBuilder::Options options,
              const Ref<BaseObjectGraph>& objectGraph);

 private:
  Combine::Published<std::optional<std::string>> caption_{this, std::nullopt};
  Combine::Published<bool> played_{this, false};
};

class EpisodeCaptionGenerator : public CaptionGenerator {  // of an episode that a search found
 public:
  void init(const Ref<BaseObjectGraph>& objectGraph, const Ref<LegacyEpisodeLockup>& episode);
};

}

}
