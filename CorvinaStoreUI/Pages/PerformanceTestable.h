// Speed tests that the host's harness runs on what is on screen.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

class UIScrollView;

namespace CorvinaStoreUI {

struct ScrollTest {
  int iterations = 0, length = 0, delta = 0;
  bool operator==(const ScrollTest&) const = default;
};
struct ResizeTest {
  std::optional<CGSize> minContentSize{}, maxContentSize{};
  bool operator==(const ResizeTest&) const = default;
};
struct NowPlayingTest {
  bool operator==(const NowPlayingTest&) const = default;
};

struct PerformanceTestCase {
  using TestType = std::variant<ScrollTest, ResizeTest, NowPlayingTest>;
  std::string name{};
  TestType type{};
  std::optional<bool> shouldUseLumen{};
  NavigationTab tab{};
  bool popToRoot = false;
  std::optional<FlowDestination> flowDestination{};  // shown first
  FlowPresentationContext presentation = FlowPresentationContext::infer;
  std::optional<std::string> searchTerm{};
  bool editing = false;
};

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
