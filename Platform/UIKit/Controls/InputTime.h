// When somebody pressed, moved or turned what is being read now: a machine that is late reads it much later.
#pragma once

#include <optional>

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

}
