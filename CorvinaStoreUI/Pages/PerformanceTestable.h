// Speed tests that the host's harness runs on what is on screen.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIScrollView;

namespace CorvinaStoreUI {

struct PerformanceTestCase;

class PerformanceTestRunner {  // the harness
 public:
  virtual ~PerformanceTestRunner() = default;
  virtual void fail(const PerformanceTestCase& testCase, const std::string& message) = 0;
};
class PerformanceTestable {
 public:
  virtual ~PerformanceTestable() = default;
  virtual void perform(const PerformanceTestCase& testCase, const Ref<PerformanceTestRunner>& runner) = 0;
};

void performTest(const Ref<UIScrollView>& view, const PerformanceTestCase& testCase, PerformanceTestRunner& runner);

}

}
