/*
 * Runs an action once when a subscription ends. Copies share one Subscription, so the action runs
 * at the first cancel through one of them, or when the last copy goes.
 */
#include "Platform/Foundation/Combine/AnyCancellable.h"

#include <utility>

namespace CorvinaKit::Combine {

struct AnyCancellable::Subscription {
  Block onCancel;

  ~Subscription() { cancel(); }
  void cancel() {
    // Emptied before the call, so a cancel from within the action finds nothing to run.
    if (const auto action = std::exchange(onCancel, nullptr)) action();
  }
};

AnyCancellable::AnyCancellable() = default;
AnyCancellable::AnyCancellable(const AnyCancellable&) = default;
AnyCancellable::AnyCancellable(AnyCancellable&&) noexcept = default;
AnyCancellable& AnyCancellable::operator=(const AnyCancellable&) = default;
AnyCancellable& AnyCancellable::operator=(AnyCancellable&&) noexcept = default;
AnyCancellable::~AnyCancellable() = default;

AnyCancellable::AnyCancellable(Block onCancel) : subscription_(new Subscription{std::move(onCancel)}) {}

void AnyCancellable::cancel() {
  // The local copy keeps the Subscription alive until its cancel returns.
  if (const auto subscription = subscription_) subscription->cancel();  // which may destroy this
}

// After a cancel this is false for all copies.
AnyCancellable::operator bool() const { return subscription_ && subscription_->onCancel; }

void AnyCancellable::store(std::vector<AnyCancellable>& list) const { list.push_back(*this); }

}
