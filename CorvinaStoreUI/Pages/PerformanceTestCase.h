// What a speed test does, and where in the app.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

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

  // From the texts that the harness was started with. None without a tab, unless there are no options at all.
  static std::optional<PerformanceTestCase> from(const std::string& name, const JSON& options);
};

}
