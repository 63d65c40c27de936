/*
 * Announces coming changes to subscribers, through a broadcast that is made with the first
 * subscription.
 */
#include "Platform/Foundation/Combine/Published.h"

namespace CorvinaKit::Combine {

void ObservableObjectPublisher::send() {
  // The local copy keeps the broadcast alive if a handler destroys the publisher; without
  // subscriptions so far, there is nothing to send.
  if (const Source state = state_; state.get()) static_cast<Broadcast&>(*state.get()).send(nullptr);
}

AnyCancellable ObservableObjectPublisher::sink(Block willChange) const {
  if (!state_.get()) state_ = Source(std::make_unique<Broadcast>());
  return state_->subscribe({[willChange = std::move(willChange)](const void*) { willChange(); }, {}});
}

PublishedState::PublishedState(ObservableObject* owner, std::unique_ptr<Publisher> value)
    : owner_(owner), value_(std::move(value)) {}
PublishedState::~PublishedState() = default;

}
