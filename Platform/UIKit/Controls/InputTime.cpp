#include "Platform/UIKit/Controls/InputTime.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

static std::optional<double> timeOfInput;

double inputTime() { return timeOfInput.value_or(RunLoop::main().now()); }

ReadingInput::ReadingInput(std::optional<double> time) : before_(std::exchange(timeOfInput, time)) {}
ReadingInput::~ReadingInput() { timeOfInput = before_; }

}
