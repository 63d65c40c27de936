/*
 * Feeds the two published values of a caption generator, the caption and whether the episode was
 * played, from one subject that carries the play state. Both init methods just choose the options
 * for the caption and leave the wiring to follow().
 */
#include "CorvinaStoreUI/Episodes/CaptionGenerator.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"

namespace CorvinaKit::CorvinaStoreUI {

void CaptionGenerator::init(const Ref<LegacyEpisodeLockup>& episode, const Ref<BaseObjectGraph>& objectGraph) {
  follow(episode, {.context = episode->listContext().value_or(EyebrowBuilder::ListContext())}, objectGraph);
}

void EpisodeCaptionGenerator::init(const Ref<BaseObjectGraph>& objectGraph, const Ref<LegacyEpisodeLockup>& episode) {
  follow(episode, {.context = EyebrowBuilder::EpisodeSearchResult(), .showsSubscriptionBadge = true}, objectGraph);
}

// Without a graph or a state machine nothing is sent to the subject, and both values stay at what
// a default play state gives.
void CaptionGenerator::follow(const Ref<LegacyEpisodeLockup>& episode, EyebrowBuilder::Options options,
                              const Ref<BaseObjectGraph>& objectGraph) {
  const auto machine =  // none for an episode without identifier
      objectGraph ? stateMachineFor(*objectGraph->inject<EpisodeStateController<EpisodePlayState>>(), *episode)
                  : nullptr;
  const auto playState = make<Combine::CurrentValueSubject<EpisodePlayState>>(EpisodePlayState());
  if (machine)
    machine->addStateTransitionObserver(weak<Object>(this), [playState](EpisodeStateMachine<EpisodePlayState>& source) {
      playState->send(source.currentState());
    });
  options.uppercase = true;
  if (objectGraph) options.explicitSymbol = objectGraph->inject<StoreDataProvider>()->explicitSymbol();
  caption_.follow(make<EyebrowBuilder>(episode, std::move(options))->captionPublisher(*playState));
  // Repeated states with the same answer are filtered out, so observers hear of it when it flips.
  played_.follow(playState->map(&EpisodePlayState::isEpisodePlayed).removeDuplicates());
}

}
