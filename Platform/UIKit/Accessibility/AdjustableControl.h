// A control that shows a place on a scale. The arrow keys and screen readers move it.
#pragma once

namespace CorvinaKit {

class AdjustableControl {
 public:
  virtual ~AdjustableControl() = default;
  virtual double share() const = 0;  // of the scale that lies before the place: 0…1
  virtual void setShare(double share) = 0;  // as by hand
  virtual double stepOfKeys() const { return 0.05; }
};

}
