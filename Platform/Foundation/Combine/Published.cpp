#include "Platform/Foundation/Combine/Published.h"

namespace Combine {

void ObservableObjectPublisher::send() {
  if (const auto state = state_) state->send(nullptr);
}

AnyCancellable ObservableObjectPublisher::sink(Block willChange) const {
  if (!state_) state_ = std::make_shared<Broadcast>();
  return state_->subscribe({[willChange = std::move(willChange)](const void*) { willChange(); }});
}

}
