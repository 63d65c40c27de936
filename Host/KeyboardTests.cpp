// What people reach who have only the keyboard.
#include <gmock/gmock.h>

#include <functional>
#include <set>

#include "Host/Testing.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

using CorvinaFoundation::Device;
using Names = std::set<std::string>;

void forEach(const std::vector<AccessibleElement>& elements, const std::function<void(const AccessibleElement&)>& use) {
  for (auto& each : elements) {
    use(each);
    forEach(each.inner, use);
  }
}

class KeyboardTest : public AppOnDeviceTest {
 protected:
  static void press(const KeyPress& key) {
    InputDispatcher::shared().keyPressed(key);
    wait(0.15);
  }
  static Ref<UIAccessible> focus() { return KeyboardFocus::shared().element(); }
  static Ref<UIScrollView> list() {
    const auto lists = focus() ? AccessibleElement{.source = focus()}.lists() : std::vector<Ref<UIScrollView>>();
    return lists.empty() ? nullptr : lists.front();
  }

  bool note() {  // what has the focus, and what there is; false: it was there before
    bool isNew = false;
    forEach(accessibleElements(), [&](auto& each) {
      if (each.isPressable) there.insert(each.name);
      if (each.source == focus()) isNew = reached.insert(each.name).second;
    });
    return isNew;
  }
  void goThroughList() {  // column by column
    for (const auto around = list(); around;) {
      const auto top = focus();
      for (auto last = top; press({Key::down}), list() == around && focus() != last; last = focus()) note();
      KeyboardFocus::shared().set(top);
      press({Key::right});
      if (list() != around || !note()) return KeyboardFocus::shared().set(top);
    }
  }
  void goThroughPage() {
    constexpr int most = 200;
    for (int stops = 0, known = 0; stops < most && known < 5; ++stops) {
      press({Key::tab});
      const bool isNew = note();
      known = isNew ? 0 : known + 1;
      if (isNew) goThroughList();
      findUnnamed(*app->window());
    }
  }

  // What takes taps but is no element, nor speaks an element for it.
  void findUnnamed(const UIView& window) {
    std::vector<AccessibleElement> all;
    forEach(accessibleElements(), [&](auto& each) {
      if (each.isPressable) all.push_back(each);
    });
    const std::function<void(const UIView&)> look = [&](const UIView& view) {
      if (!isShown(view)) return;
      const auto isItsElement = [&](auto& each) {
        const auto own = each.view();
        return own.get() == &view || view.contains(*own) || (own->contains(view) && !each.actions().empty());
      };
      if (takesTaps(view) && std::ranges::none_of(all, isItsElement)) unnamed.insert(view.description());
      for (auto& subview : view.subviews()) look(*subview);
    };
    look(window);
  }
  static bool takesTaps(const UIView& view) {
    const auto* control = dynamic_cast<const UIControl*>(&view);
    const auto place = view.convertToScreen(view.bounds());
    if (!view.isUserInteractionEnabled() || place.width() < 4 ||
        !UIScreen::main()->bounds().contains(CGPoint{place.midX(), place.midY()}))
      return false;
    if (control) return control->isEnabled() && control->hasActions(UIControl::Event::touchUpInside);
    return std::ranges::any_of(view.gestureRecognizers(),
                               [](auto& each) { return each->isEnabled() && as<UITapGestureRecognizer>(each); });
  }

  Names there, reached, unnamed;
};

Names without(const Names& some, const Names& others) {
  Names rest;
  std::ranges::set_difference(some, others, std::inserter(rest, rest.end()));
  return rest;
}

}

TEST_P(KeyboardTest, reachesWhatCanBeTappedOnEachPage) {
  for (const std::string page :
       {"listen", "browse", "charts", "library", "search", "videos", "account", "show/soup-weather",
        "episode/soup-weather-1", "channel/lantern", "room/slow-evenings", "genre/history"}) {
    const auto address = "https://catalogue.example/" + page;
    there = reached = unnamed = {};
    if (page.find('/') != std::string::npos || !app->open(page)) app->open(*URL::parse(address));
    wait(3);
    goThroughPage();
    EXPECT_THAT(without(there, reached), testing::IsEmpty()) << page;
    EXPECT_THAT(unnamed, testing::IsEmpty()) << page;
  }
}

INSTANTIATE_TEST_SUITE_P(, KeyboardTest,
                         testing::Values(std::pair{"tablet", Device::tablet()}, std::pair{"mac", Device::mac()}),
                         [](const auto& device) { return device.param.first; });

}
