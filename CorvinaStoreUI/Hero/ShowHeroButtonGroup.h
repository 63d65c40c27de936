// The buttons of a show's hero: one plays, the other follows the show and then opens its menu.
#pragma once

#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
class EpisodeOffer;
class ShowHero;
class ShowOffer;
}

namespace CorvinaStoreUI {

struct ShowHeroButtonGroup {
  Ref<ShowHero> model{};
  Vellum::ObservedObject<ShowStateMachine> stateMachine{};
  Vellum::Environment<ObjectGraphKey> objectGraph{};
  Vellum::View body() const;

 private:
  Ref<Action> playAction(bool isFollowed) const;  // null: there is nothing to play
  Vellum::View playButton(bool isFollowed) const, followOrMenuButton(bool isFollowed) const;
};

Ref<ShowOffer> offerToFollow(const ShowHero& show);
std::string playButtonTitle(const EpisodeOffer& offer);  // "Trailer", "Latest Episode", "S2, E1"

}

}
