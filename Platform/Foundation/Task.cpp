#include "Platform/Foundation/Task.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

Ref<Task> Task::repeat(std::function<TimeInterval()> step) {
  const auto task = make<Task>(nullptr);
  task->step_ = std::move(step);
  RunLoop::main().perform(weakly(task.get(), &Task::takeStep));
  return task;
}

void Task::init(Block onCancel) { onCancel_ = std::move(onCancel); }

Task::~Task() { cancel(); }

void Task::takeStep() {
  auto step = std::exchange(step_, nullptr);  // which may cancel the task
  if (!step) return;
  const TimeInterval pause = step();
  if (isCancelled_) return;
  step_ = std::move(step);
  RunLoop::main().perform(weakly(this, &Task::takeStep), pause);
}

void Task::cancel() {
  isCancelled_ = true;
  const auto freed = std::exchange(step_, nullptr);
  if (const auto action = std::exchange(onCancel_, nullptr)) action();
}

}
