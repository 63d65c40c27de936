/*
 * Passes values to a single reader on the main queue, and keeps just the latest one that is
 * unread. Yielding and ending change the state under the mutex and queue a read, of which at most
 * one is pending. Handlers run after the lock is released, so they may call the stream again.
 */
#include "Platform/Foundation/AsyncStream.h"

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Task.h"

void AsyncStreamState::yield(Value value) {
  std::lock_guard lock(mutex_);
  if (isOver_) return;
  // The replaced value leaves in the parameter, which outlives the lock, so its destructor doesn't
  // run under the mutex.
  unread_.swap(value);
  queueRead();
}

void AsyncStreamState::finish() { end(true); }

void AsyncStreamState::cancel() { end(false); }

void AsyncStreamState::end(bool keepsUnread) {
  std::unique_lock lock(mutex_);
  // Finishing leaves the last value for the reader, while cancelling drops it.
  const Value dropped = keepsUnread ? nullptr : std::exchange(unread_, nullptr);
  if (!std::exchange(isOver_, true)) queueRead();  // which frees the reader on the main thread
  const Block handler = std::exchange(onTermination_, nullptr);
  lock.unlock();
  if (handler) handler();
}

void AsyncStreamState::setOnTermination(Block handler) {
  std::unique_lock lock(mutex_);
  if (!isOver_) {
    onTermination_.swap(handler);
  } else {
    lock.unlock();
    handler();
  }
}

Ref<Task> AsyncStreamState::forEach(std::function<void(const void*)> body) {
  std::lock_guard lock(mutex_);
  if (body_) fatalError("A stream has one reader");
  body_ = std::make_shared<const std::function<void(const void*)>>(std::move(body));
  if (unread_ || isOver_) queueRead();
  return make<Task>([self = shared_from_this()] { self->cancel(); });
}

bool AsyncStreamState::isRead() const {
  std::lock_guard lock(mutex_);
  return body_ != nullptr;
}

void AsyncStreamState::queueRead() {
  // The flag is set only if there is a reader; otherwise forEach queues the read later.
  if (!body_ || std::exchange(isReadQueued_, true)) return;
  DispatchQueue::main().async([self = shared_from_this()] { self->read(); });
}

void AsyncStreamState::read() {
  std::unique_lock lock(mutex_);
  isReadQueued_ = false;
  const Value value = std::exchange(unread_, nullptr);
  // Once the stream is over, the reader is moved out, and what it captured is released after this
  // last call.
  const auto body = isOver_ ? std::exchange(body_, nullptr) : body_;
  lock.unlock();
  if (value) (*body)(value.get());
}
