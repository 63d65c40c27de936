/*
 * Keeps blocks that wait for a point in input time. The run loop performs them once due;
 * performWhatWasDue() gets ahead of it when a late event is read, and the loop's own call then
 * finds nothing left.
 */
#include "Platform/UIKit/Controls/InputTime.h"

#include <map>
#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

static std::optional<double> timeOfInput;
static auto& waitingInInputTime = *new std::multimap<double, Block>;

// A block leaves the map before it runs, so it may itself add others.
static void performDueBy(double time) {
  auto& waiting = waitingInInputTime;
  while (!waiting.empty() && waiting.begin()->first <= time) waiting.extract(waiting.begin()).mapped()();
}

double inputTime() { return timeOfInput.value_or(RunLoop::main().now()); }

ReadingInput::ReadingInput(std::optional<double> time) : before_(std::exchange(timeOfInput, time)) {}
ReadingInput::~ReadingInput() { timeOfInput = before_; }

void performInInputTime(Block block, double delay) {
  const auto due = inputTime() + delay;
  waitingInInputTime.emplace(due, std::move(block));
  RunLoop::main().perform([due] { performDueBy(due); }, due - RunLoop::main().now());
}

void performWhatWasDue() {
  if (timeOfInput) performDueBy(*timeOfInput);
}

void resetInputTime() { waitingInInputTime.clear(); }

}
