/*
 * Keeps an optional caption in a published property, so that observers of the object hear when it
 * changes, beside a subject of play states.
 */
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Object.h"

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class EpisodeCaptionGenerator : public Object, public Combine::ObservableObject {  // of an episode that a search found
 public:
  void init(const Ref<BaseObjectGraph>& objectGraph, const Ref<LegacyEpisodeLockup>& episode);
  const std::optional<std::string>& caption() const { return caption_.get(); }  // follows the play state

 private:
  // Published through this object, and nullopt at first, so readers must cope with having no
  // caption.
  Combine::Published<std::optional<std::string>> caption_{this, std::nullopt};
  Combine::Subject<EpisodePlayState> playState_{};
};

}
