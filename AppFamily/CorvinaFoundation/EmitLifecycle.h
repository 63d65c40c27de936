// Notes in the log when a stream is asked for, when it delivers and how it ends, so that slow ones can be found.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyPublisher.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/UUID.h"

namespace CorvinaKit::CorvinaFoundation {

class LoggerTrace {  // of one subscription; cancelled if it goes before it has ended
 public:
  LoggerTrace(const Logger& logger, std::string name);
  LoggerTrace(const LoggerTrace&) = delete;
  ~LoggerTrace();
  void delivered() const { note("delivered"); }
  void ended(const Combine::Completion& completion);

 private:
  void note(const std::string& event) const;

  const Logger& logger_;
  std::string name_;
  UUID identifier_ = UUID::random();
  TimeInterval start_;
  bool hasEnded_ = false;
};

template <class T>
Combine::AnyPublisher<T> emitLifecycle(Combine::AnyPublisher<T> publisher, const Logger& logger, std::string name) {
  if (!logger.isEnabled(LogType::info)) return publisher;
  return Combine::AnyPublisher<T>([publisher, &logger, name = std::move(name)](Combine::Subscriber<T> subscriber) {
    const auto trace = std::make_shared<LoggerTrace>(logger, name);
    return publisher.sink(
        [=](const Combine::Completion& completion) {
          trace->ended(completion);
          subscriber.receiveCompletion(completion);
        },
        [=](const T& value) {
          trace->delivered();
          subscriber.receiveValue(value);
        });
  });
}

}
