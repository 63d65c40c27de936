// Helpers of tests.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Hosting/HostingView.h"

namespace CorvinaKit::Vellum {

struct TestHost {  // in a shown window
  explicit TestHost(View root, CGSize size = {200, 200}, UITraitCollection traits = {});
  ~TestHost();
  TestHost(const TestHost&) = delete;
  void layOut();
  void resize(CGSize size);
  void show(View root);  // another root view, laid out
  std::string texts() const;  // what is seen or read out, in drawing order: "one|two"
  std::vector<CGRect> frames() const;  // of those texts, in the host
  CGRect frame(const std::string& text) const;  // null when it isn't there

  Ref<UIWindow> window;
  Ref<HostingView> view;
};

CGSize sizeOf(const View& view, CGSize offer);  // as a host of its own answers

// A text whose size is easy to tell: 10 points a character, 20 a line.
struct Letters {
  std::string text{};
  Ref<UIView> makeUIView() const;
  void updateUIView(UIView& view) const;
  std::optional<CGSize> sizeThatFits(ProposedViewSize proposal, UIView& view) const;
};
View box(CGFloat width, CGFloat height);

}
