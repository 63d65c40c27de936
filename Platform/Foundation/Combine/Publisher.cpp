/*
 * Moves values, as bare addresses, from publishers to receivers and builds new streams out of
 * existing ones. A derived stream holds its source; when someone subscribes, it wraps the
 * receiver's functions and subscribes the wrapped pair to that source. A value then runs down
 * through the wrappers within the sender's call, unless onMain or debounced holds it for a later
 * turn. Streams that join sources or send later put a Subscription in front of the receiver, whose
 * flag drops what comes after a cancellation or completion. Broadcast keeps a list of
 * subscriptions and shortens it only when nobody walks it.
 */
#include "Platform/Foundation/Combine/Publisher.h"

#include <algorithm>
#include <array>

#include "Platform/Foundation/DispatchQueue.h"

namespace CorvinaKit::Combine {

Publisher::~Publisher() = default;

Source::Source() = default;
Source::Source(std::unique_ptr<Publisher> publisher) : publisher_(std::move(publisher)) {}
Source::Source(const Source&) = default;
Source::Source(Source&&) noexcept = default;
Source& Source::operator=(const Source&) = default;
Source& Source::operator=(Source&&) noexcept = default;
Source::~Source() = default;

void Subscription::receive(const void* value) {
  if (!isActive_) return;
  // The count keeps receiver_ in place while its function runs: a cancel from inside only clears
  // the flag, and the leave below then frees the receiver.
  ++running_;
  receiver_.value(value);
  leave();
}

void Subscription::complete(const Completion& completion) {
  // Clearing the flag before the call makes a second completion, or a value sent from within the
  // handler, do nothing.
  if (!std::exchange(isActive_, false)) return;
  ++running_;
  if (receiver_.completion) receiver_.completion(completion);
  leave();
}

void Subscription::cancel() {
  isActive_ = false;
  // Frees the receiver right here if nothing runs. From within a handler the count goes from 1 to
  // 2 and back to 1, and the outer call frees it.
  ++running_;
  leave();
}

void Subscription::leave() {
  if (--running_ > 0 || isActive_) return;
  // receiver_ is emptied before its contents are destroyed, so no member may be used after this
  // line.
  const auto freed = std::exchange(receiver_, {});  // the last owner of this may be in there
}

Broadcast::Broadcast() = default;
Broadcast::~Broadcast() = default;

AnyCancellable Broadcast::subscribe(Receiver receiver) {
  const auto subscription = std::make_shared<Subscription>(std::move(receiver));
  if (isFinished_) {
    subscription->complete(completion_);
    return {};
  }
  subscriptions_.push_back(subscription);
  greet(*subscription);
  // Holding self keeps the broadcast alive for the handle. A subscription that is already over
  // isn't counted in ended_ again.
  return AnyCancellable([this, self = shared_from_this(), subscription] {
    if (!subscription->isActive()) return;
    subscription->cancel();
    ++ended_;
    sweep();
  });
}

// Calls those who are there now, as long as `call` answers true.
template <class Call> void Broadcast::callEach(const Call& call) {
  // A handler may drop the last outside reference to this broadcast, so self holds it until sweep
  // is through.
  const auto self = shared_from_this();
  ++calling_;
  // The count is taken beforehand, so those who subscribe during the walk aren't called. The index
  // stays good when push_back moves the list, and calling_ keeps sweep from shortening it.
  for (std::size_t i = 0, count = subscriptions_.size(); i < count && call(*subscriptions_[i]);) ++i;
  --calling_;
  sweep();
}

void Broadcast::send(const void* value) {
  callEach([&](Subscription& subscription) {
    subscription.receive(value);
    return true;
  });
}

void Broadcast::send(const void* value, std::uint64_t round) {
  callEach([&](Subscription& subscription) {
    // Asked before each receiver: if a handler begins round 5 while 4 goes out, those not reached
    // yet never get 4.
    if (!isNewest(round)) return false;
    subscription.receive(value);
    return true;
  });
}

void Broadcast::finish(Ref<Error> failure) {
  if (std::exchange(isFinished_, true)) return;
  completion_.failure = std::move(failure);
  callEach([&](Subscription& subscription) {
    subscription.complete(completion_);
    ++ended_;
    return true;
  });
}

// Waits until half of the list is cancelled, so that ending many subscriptions takes no longer than making them.
void Broadcast::sweep() {
  // With 10 in the list and 4 ended, 8 < 10 waits; the fifth makes 10 and the list is cleaned.
  if (calling_ > 0 || ended_ == 0 || ended_ * 2 < subscriptions_.size()) return;
  std::erase_if(subscriptions_, [](const auto& subscription) { return !subscription->isActive(); });
  ended_ = 0;
}

namespace {

class FunctionPublisher : public Publisher {
 public:
  explicit FunctionPublisher(std::function<AnyCancellable(Receiver)> subscribe) : subscribe_(std::move(subscribe)) {}
  AnyCancellable subscribe(Receiver receiver) override { return subscribe_(std::move(receiver)); }

 private:
  std::function<AnyCancellable(Receiver)> subscribe_;
};

}

Source publisher(std::function<AnyCancellable(Receiver)> subscribe) {
  return Source(std::make_unique<FunctionPublisher>(std::move(subscribe)));
}

Source guarded(Connect connect) {
  return publisher([connect = std::move(connect)](Receiver receiver) {
    const auto subscriber = std::make_shared<Subscription>(std::move(receiver));
    return AnyCancellable([subscriber, sources = connect(subscriber)]() mutable {
      // Cancelled first, so that whatever arrives while the sources are let go is dropped.
      subscriber->cancel();
      sources.clear();
    });
  });
}

Source failing(Ref<Error> error) {
  return publisher([error = std::move(error)](const Receiver& receiver) {
    if (receiver.completion) receiver.completion({error});
    return AnyCancellable();
  });
}

Source transformed(Source source, Step step) {
  return publisher([source = std::move(source), step = std::move(step)](Receiver receiver) {
    auto value = [step, next = std::move(receiver.value)](const void* value) { step(value, next); };
    return source->subscribe({std::move(value), std::move(receiver.completion)});
  });
}

Source withoutDuplicates(Source source, Copy copy, AreEqual areEqual) {
  return publisher([=](Receiver receiver) {
    // What came last is remembered for this subscriber alone, and as a copy, since the address
    // need not outlast the call: 1, 1, 2, 1 passes on 1, 2, 1.
    auto value = [=, next = std::move(receiver.value),
                  last = std::shared_ptr<const void>()](const void* value) mutable {
      if (last && areEqual(last.get(), value)) return;
      last = copy(value);
      next(value);
    };
    return source->subscribe({std::move(value), std::move(receiver.completion)});
  });
}

Source withoutFirst(Source source, int count) {
  return publisher([=](Receiver receiver) {
    auto value = [next = std::move(receiver.value), left = count](const void* value) mutable {
      if (left > 0) {
        --left;
      } else {
        next(value);
      }
    };
    return source->subscribe({std::move(value), std::move(receiver.completion)});
  });
}

Source combined(Source first, Copy copyFirst, Source second, Copy copySecond, SendPair sendPair) {
  struct State {
    std::array<std::shared_ptr<const void>, 2> latest{};
    int open = 2;
  };
  return guarded([=](const std::shared_ptr<Subscription>& subscriber) {
    const auto state = std::make_shared<State>();
    const auto side = [&](const Source& source, Copy copy, int index) {
      return source->subscribe({[=](const void* value) {
                                  state->latest[index] = copy(value);
                                  // Copies of both pointers keep the pair alive if sending it
                                  // leads to a new value that replaces one in latest.
                                  const auto [a, b] = state->latest;
                                  if (a && b) sendPair(a.get(), b.get(), *subscriber);
                                },
                                [=](const Completion& completion) {
                                  // One failure ends the whole at once, while a plain finish waits
                                  // for the other side: open goes 2, 1, 0.
                                  if (completion.failure || --state->open == 0) subscriber->complete(completion);
                                }});
    };
    return std::vector{side(first, copyFirst, 0), side(second, copySecond, 1)};
  });
}

Source merged(Source first, Source second) {
  return guarded([=](const std::shared_ptr<Subscription>& subscriber) {
    const auto open = std::make_shared<int>(2);
    const auto side = [&](const Source& source) {
      return source->subscribe({[=](const void* value) { subscriber->receive(value); },
                                [=](const Completion& completion) {
                                  if (completion.failure || --*open == 0) subscriber->complete(completion);
                                }});
    };
    return std::vector{side(first), side(second)};
  });
}

Source onMain(Source source, Copy copy) {
  return guarded([=](const std::shared_ptr<Subscription>& subscriber) {
    return std::vector{source->subscribe({[=](const void* value) {
                                            // Copied now, as the address may be gone by the turn
                                            // that delivers it. After a cancellation in between,
                                            // receive drops the value.
                                            DispatchQueue::main().async([subscriber, value = copy(value)] {
                                              subscriber->receive(value.get());
                                            });
                                          },
                                          [=](const Completion& completion) {
                                            DispatchQueue::main().async([=] { subscriber->complete(completion); });
                                          }})};
  });
}

Source debounced(Source source, Copy copy, TimeInterval quiet) {
  return guarded([=](const std::shared_ptr<Subscription>& subscriber) {
    const auto newest = std::make_shared<std::uint64_t>(0);
    return std::vector{
        source->subscribe({[=](const void* value) {
                             // Each value raises newest and remembers its number: if 1, 2 and 3
                             // come in quick succession, only number 3 still matches when its
                             // delay is over.
                             DispatchQueue::main().asyncAfter(quiet, [=, value = copy(value), number = ++*newest] {
                               if (number == *newest) subscriber->receive(value.get());
                             });
                           },
                           [=](const Completion& completion) {  // behind the last value
                             DispatchQueue::main().asyncAfter(quiet, [=] { subscriber->complete(completion); });
                           }})};
  });
}

}
