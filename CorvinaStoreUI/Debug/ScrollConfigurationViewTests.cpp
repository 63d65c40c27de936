/*
 * Drags the sliders of the form as a finger would and compares the user defaults afterwards. The
 * sliders are addressed by their position in the view tree: the four properties with a start and
 * an end take 0 to 7, the two thresholds 8 and 9.
 */
#include "CorvinaStoreUI/Debug/ScrollConfigurationView.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const std::string scrollConfigurationKey = "standardConfigBaseKey";

class ScrollConfigurationViewTest : public testing::Test {
 protected:
  ScrollConfigurationViewTest() { resetSystem(); }
  // Walks the tree depth first, so the sliders come in the order of the subviews. Any UIControl
  // counts as one, and another kind of control in the form would shift the positions.
  static void collectSliders(const UIView& view, std::vector<Ref<UIControl>>& sliders) {
    for (const auto& subview : view.subviews()) {
      if (const auto slider = as<UIControl>(subview)) sliders.push_back(slider);
      collectSliders(*subview, sliders);
    }
  }
  void drag(std::size_t slider, double to) {
    std::vector<Ref<UIControl>> sliders;
    collectSliders(*host->view, sliders);
    ASSERT_EQ(sliders.size(), 10u);
    const auto& control = sliders[slider];
    constexpr CGFloat knob = 28;
    // The centre of the knob travels the width less one knob. For 0.4 on a control 328 wide the
    // drag goes from 14 to 14 + 0.4 * 300 = 134.
    const auto way = control->bounds().width() - knob;
    InputDispatcher::shared().drag(control.get(), {knob / 2, knob / 2}, {knob / 2 + to * way, knob / 2}, 1);
    host->layOut();
  }
  void show() {
    host.reset();
    host.emplace(ScrollConfigurationView{scrollConfigurationKey}, CGSize{390, 1400});
  }
  static void expect(const JSON& stored) {
    // A missing dictionary becomes null, which has size 0. Comparing the sizes first also catches
    // keys that nobody expected.
    const auto found = NSUserDefaults::standard()->dictionary(scrollConfigurationKey).value_or(nullptr);
    ASSERT_EQ(found.size(), stored.size()) << found;
    for (const auto& [key, value] : stored.items()) EXPECT_NEAR(found[key].number(), value.number(), 1e-9) << key;
  }
  std::optional<Vellum::TestHost> host;
};

TEST_F(ScrollConfigurationViewTest, theEndStaysBehindTheStart) {
  show();
  drag(1, 0.4);
  expect({{"navigationTitleOpacityEnd", 0.4}});
  drag(0, 0.6);
  expect({{"navigationTitleOpacityStart", 0.6}, {"navigationTitleOpacityEnd", 0.6}});
  // The end is pulled to 0.2 but stops at the start, so 0.6 is stored again.
  drag(1, 0.2);
  expect({{"navigationTitleOpacityStart", 0.6}, {"navigationTitleOpacityEnd", 0.6}});
  drag(8, 1);
  expect(
      {{"navigationTitleOpacityStart", 0.6}, {"navigationTitleOpacityEnd", 0.6}, {"statusBarModeThresholdStart", 1}});
  // A new host has to take its values from the user defaults.
  show();
  EXPECT_THAT(host->texts(), testing::HasSubstr("Start: 0.600000|End: 0.600000"));
}

TEST_F(ScrollConfigurationViewTest, damagedSettingsCountAsNone) {
  NSUserDefaults::standard()->set(scrollConfigurationKey, {{"tintColorStart", 0.5}, {"tintColorEnd", "far"}});
  show();
  // The valid 0.5 is dropped together with the text beside it.
  EXPECT_THAT(host->texts(), testing::Not(testing::HasSubstr("0.5000")));
  drag(9, 0.3);
  expect({{"buttonModeThresholdStart", 0.3}});
}

}
}
