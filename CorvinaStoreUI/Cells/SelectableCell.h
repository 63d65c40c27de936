// Adopted by views that are told by the cell around them whether it is selected.
#pragma once

#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

class SelectableCell {
 public:
  virtual ~SelectableCell() = default;
  bool isSelected() const { return isSelected_; }
  void setSelected(bool isSelected) { isSelected_ = isSelected; }

 private:
  bool isSelected_ = false;
};

}
