/*
 * Logs the life of one subscription: the constructor notes the start, and each note carries the
 * seconds passed since then on the main run loop's clock.
 */
#include "AppFamily/CorvinaFoundation/EmitLifecycle.h"

#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaFoundation {

LoggerTrace::LoggerTrace(const Logger& logger, std::string name)
    : logger_(logger), name_(std::move(name)), start_(RunLoop::main().now()) {
  note("started");
}

LoggerTrace::~LoggerTrace() {
  if (!hasEnded_) note("cancelled");
}

void LoggerTrace::ended(const Combine::Completion& completion) {
  // Set for failures too, so that the destructor doesn't add a cancellation to a stream that has
  // already ended.
  hasEnded_ = true;
  note(completion.failure ? "failed" : "finished");
}

void LoggerTrace::note(const std::string& event) const {
  logger_.info("%{public}s %{public}s %{public}s after %.3f s", name_, identifier_.uuidString(), event,
               RunLoop::main().now() - start_);
}

}
