/*
 * Publishes the caption of an episode found by a search and renews it when the play state changes.
 * State transitions go into a subject, and the builder's publisher turns what the subject holds
 * into the caption.
 */
#include "CorvinaStoreUI/Episodes/EpisodeCaptionGenerator.h"

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"

namespace CorvinaStoreUI {

void EpisodeCaptionGenerator::init(const Ref<BaseObjectGraph>& objectGraph, const Ref<LegacyEpisodeLockup>& episode) {
  const auto controller = objectGraph->inject<EpisodeStateController<EpisodePlayState>>();
  const auto machine = stateMachineFor(*controller, *episode);  // none for an episode without identifier
  const auto state = machine ? machine->currentState() : EpisodePlayState();
  // The subject starts with the state of the moment, so the first caption is right before any
  // transition. It must exist before the observer that sends to it.
  playState_ = make<Combine::CurrentValueSubject<EpisodePlayState>>(state);
  if (machine)
    machine->addStateTransitionObserver(weak<Object>(this),
                                        weakly(this, [machine = weak(machine.get())](EpisodeCaptionGenerator& self) {
                                          if (const auto source = machine.lock())
                                            self.playState_->send(source->currentState());
                                        }));
  const auto builder = make<EyebrowBuilder>(
      episode, EyebrowBuilder::Options{.context = EyebrowBuilder::EpisodeSearchResult{state},
                                       .uppercase = true,
                                       .showsSubscriptionBadge = true,
                                       .explicitSymbol = objectGraph->inject<StoreDataProvider>()->explicitSymbol()});
  caption_.follow(builder->captionPublisher(*playState_));
}

}
