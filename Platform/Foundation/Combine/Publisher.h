// What streams do whatever the type of their values, which are only addresses here. AnyPublisher and the subjects add
// the types, so that little code is compiled again for each type.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class Error;

namespace Combine {

struct Completion {
  Ref<Error> failure{};  // null: finished
};

using ReceiveValue = std::function<void(const void*)>;
using ReceiveCompletion = std::function<void(const Completion&)>;

struct Receiver {
  ReceiveValue value{};
  ReceiveCompletion completion{};
};

class Publisher : public std::enable_shared_from_this<Publisher> {
 public:
  virtual ~Publisher();
  virtual AnyCancellable subscribe(Receiver receiver) = 0;
};

class Source {  // shares a publisher
 public:
  Source();
  explicit Source(std::unique_ptr<Publisher> publisher);
  Source(const Source&);
  Source(Source&&) noexcept;
  Source& operator=(const Source&);
  Source& operator=(Source&&) noexcept;
  ~Source();
  Publisher* get() const { return publisher_.get(); }
  Publisher* operator->() const { return get(); }

 private:
  std::shared_ptr<Publisher> publisher_;
};

// Calls a receiver until it is cancelled or complete, then frees it as soon as it isn't running. Whoever calls it
// keeps it alive meanwhile.
class Subscription {
 public:
  explicit Subscription(Receiver receiver) : receiver_(std::move(receiver)) {}
  bool isActive() const { return isActive_; }
  void receive(const void* value);
  void complete(const Completion& completion);
  void cancel();

 private:
  void leave();

  Receiver receiver_;
  int running_ = 0;
  bool isActive_ = true;
};

// The subscribers of a subject. Handlers may send, subscribe and cancel while they are called.
class Broadcast : public Publisher {
 public:
  Broadcast();
  ~Broadcast() override;
  AnyCancellable subscribe(Receiver receiver) override;
  void send(const void* value);  // an event: everyone gets it
  std::uint64_t beginRound() { return ++round_; }
  bool isNewest(std::uint64_t round) const { return round == round_ && !isFinished_; }
  // A state: who hasn't got it when a newer round begins gets only the newer one.
  void send(const void* value, std::uint64_t round);
  void finish(Ref<Error> failure);
  bool isFinished() const { return isFinished_; }

 protected:
  virtual void greet(Subscription&) {}  // sends the present value, if there is one

 private:
  template <class Call> void callEach(const Call& call);
  void sweep();

  std::vector<std::shared_ptr<Subscription>> subscriptions_;
  std::uint64_t round_ = 0;
  int calling_ = 0;
  std::size_t ended_ = 0;  // subscriptions in the list that are over
  bool isFinished_ = false;
  Completion completion_;
};

// For sources that send later or from several sides: nothing arrives after a cancellation or the first completion.
using Connect = std::function<std::vector<AnyCancellable>(const std::shared_ptr<Subscription>& subscriber)>;
using Copy = std::shared_ptr<const void> (*)(const void* value);
using AreEqual = bool (*)(const void* a, const void* b);
using Step = std::function<void(const void* value, const ReceiveValue& next)>;
using SendPair = void (*)(const void* first, const void* second, Subscription& subscriber);

Source publisher(std::function<AnyCancellable(Receiver)> subscribe);
Source guarded(Connect connect);
Source failing(Ref<Error> error);
Source transformed(Source source, Step step);
Source withoutDuplicates(Source source, Copy copy, AreEqual areEqual);
Source withoutFirst(Source source, int count);
Source combined(Source first, Copy copyFirst, Source second, Copy copySecond, SendPair sendPair);
Source merged(Source first, Source second);
Source onMain(Source source, Copy copy);
Source debounced(Source source, Copy copy, TimeInterval quiet);

}

}
