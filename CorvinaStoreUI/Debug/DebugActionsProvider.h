// Test cases of the host, which the debug settings offer.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

struct DebugActionTestCategory {
  std::string identifier{};  // they are grouped and sorted by it
  std::string title{};
};
class DebugActionTestCaseProtocol {
 public:
  virtual ~DebugActionTestCaseProtocol() = default;
  virtual DebugActionTestCategory category() const = 0;
  virtual std::string title() const = 0;
  virtual void run() = 0;
};
class DebugActionsProvider {
 public:
  virtual ~DebugActionsProvider() = default;
  virtual std::vector<Ref<DebugActionTestCaseProtocol>> debugTestCases() = 0;
};

}
