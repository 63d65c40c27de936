#pragma once

#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

class SelectableCell {  // a view that is told by the cell around it whether that is selected
 public:
  virtual ~SelectableCell() = default;
  bool isSelected() const { return isSelected_; }
  void setSelected(bool isSelected) { isSelected_ = isSelected; }

 private:
  bool isSelected_ = false;
};

}
