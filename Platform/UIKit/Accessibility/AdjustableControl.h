// A control that the arrow keys move along a scale while it has the keyboard's focus.
#pragma once

class AdjustableControl {
 public:
  virtual ~AdjustableControl() = default;
  virtual void adjust(int steps) = 0;
};
