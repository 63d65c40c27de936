#pragma once

#include <optional>

#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

class ResetsSelectedTab {  // a controller that gives the tab back from which it was opened
 public:
  virtual ~ResetsSelectedTab() = default;
  virtual std::optional<int> previouslySelectedTab() const = 0;
  virtual void setPreviouslySelectedTab(std::optional<int> tab) = 0;
};

}
