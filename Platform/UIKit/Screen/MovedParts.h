// All parts that moved in a frame, from the lowest to the uppermost: what they hide, hold and leave.
#pragma once

#include <cstddef>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/MovedPart.h"

namespace CorvinaKit {

class MovedParts {
 public:
  using Frame = MovedPart::Layers MovedPart::*;  // whose layers are meant: &MovedPart::before, or &MovedPart::now
  explicit MovedParts(const std::vector<MovedPart>& parts) : parts_(parts) {}

  bool isEmpty() const { return parts_.empty(); }
  std::size_t size() const { return parts_.size(); }
  const MovedPart& operator[](std::size_t index) const { return parts_[index]; }
  auto begin() const { return parts_.begin(); }
  auto end() const { return parts_.end(); }

  std::size_t firstAbove(std::size_t layer, Frame frame) const;
  const MovedPart* holding(std::size_t layer, Frame frame) const;  // which moves the layer along, or none
  std::vector<CGRect> hiddenFrom(std::size_t index) const;  // by that part and those above
  std::vector<CGRect> seen(const CGRect& place, std::size_t firstAbove) const;  // what those leave of it
  std::vector<CGRect> beside(const CGRect& place) const;

 private:
  const std::vector<MovedPart>& parts_;
};

}
