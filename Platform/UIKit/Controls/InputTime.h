// When somebody pressed, moved or turned what is being read now: a machine that is late reads it much later.
#pragma once

#include <optional>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

double inputTime();  // on the run loop's clock

class ReadingInput {  // while it lives, what is read has happened at that time
 public:
  explicit ReadingInput(std::optional<double> time);  // none: at the moment of reading
  ~ReadingInput();
  ReadingInput(const ReadingInput&) = delete;

 private:
  std::optional<double> before_;  // one event may bring about another
};

// For gestures that a finger makes by waiting: after this time, and before a touch that begins or ends later.
void performInInputTime(Block block, double delay);

// For the InputDispatcher.
void performWhatWasDue();  // before the touch that is being read begins or ends
void resetInputTime();  // nothing waits

}
