// Goes through the whole app at random, while its form and the library change and change back. In the end each tab
// looks as that of a fresh app, pixel for pixel: a page that comes back has kept nothing that has ended.
//   CompareApp SEED STEPS [phone|tablet|mac]
#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <random>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using namespace CorvinaStoreUI;
using Tab = NavigationTab::Kind;

// One life of the app, from a reset system to a reset system. What it sets is shared by the whole
// process, so two visits must not overlap.
class Visit {
 public:
  // The device has to be current before the app is made, so that the app starts in that form.
  explicit Visit(Device device) : device_(device) {
    resetSystem();
    device_.becomeCurrent();
    app_ = make<Host::App>(Bundle::main()->folder());
    app_->library()->setOn(true, "upNext.saved");  // so that what is saved changes the lists
    wait(1);
  }
  // The app is closed and let go before the system below it is reset.
  ~Visit() {
    app_->close();
    app_ = nullptr;
    resetSystem();
  }

  // One random action out of eight numbers: changing the tab and going back have two each, the
  // others one.
  void step(std::mt19937_64& random) {
    const auto number = [&](int below) { return int(random() % unsigned(below)); };
    // It returns a copy, so a temporary list such as that of tabKinds() may be passed. The list
    // must not be empty, as the remainder by zero is undefined.
    const auto oneOf = [&](const auto& list) { return list[std::size_t(number(int(list.size())))]; };
    const std::vector<const char*> pages = {"show/soup-weather", "charts/comedy", "gallery", "room/slow-evenings"};
    const std::vector<std::string> episodes = {"tidewrack-1", "moss-mostly-2"};
    const auto stack = tabs()->selectedNavigationController();
    switch (number(8)) {
      case 0:
      case 1:
        open(oneOf(tabKinds()));
        break;
      case 2:
        app_->open(URL::parse(std::string("https://catalogue.example/") + oneOf(pages)).value());
        break;
      case 3:
      case 4:
        if (stack) stack->popViewController(number(2));
        break;
      // Only where there is a page to go back to: the wheel is turned sideways over the right part
      // of the page.
      case 5:
        if (stack && stack->viewControllers().size() > 1)
          InputDispatcher::shared().wheelTurned({device_.size.width * 0.7, 300}, {0, 500});
        break;
      case 6:
        changeForm(number(4), number(3));
        break;
      case 7: {
        const auto episode = oneOf(episodes);
        // The set tells which way to turn the bookmark: an episode picked for the first time is
        // inserted and saved, picked again it is taken off and erased.
        const bool isNew = saved_.insert(episode).second;
        app_->library()->setBookmarked(episode, isNew);
        if (!isNew) saved_.erase(episode);
      }
    }
    // Half of the steps leave just 0.05 seconds, so the next one may come while the last is still
    // under way.
    wait(number(2) ? 0.05 : 1);
  }

  // Takes off the bookmarks that are still set and returns to the first form. It belongs after the
  // last step, since saved_ isn't emptied here.
  void changeBack() {
    for (const auto& episode : saved_) app_->library()->setBookmarked(episode, false);
    changeForm(-1, 0);
    wait(1);
  }

  // Paints each tab at its root page, after time for it to settle. The canvas has the size of
  // device_, so the form must be the first one again by now.
  std::map<Tab, Ref<CGImage>> looks() {
    std::map<Tab, Ref<CGImage>> looks;
    for (const auto tab : tabKinds()) {
      open(tab);
      wait(1);
      tabs()->selectedNavigationController()->popToRootViewController(false);
      wait(3);
      const auto context = make<CGContext>(device_.size, 1, true);
      UIScreen::main()->paint(*context);
      looks[tab] = context->image();
    }
    return looks;
  }

 private:
  static void wait(double seconds) { RunLoop::main().run(seconds); }
  // Asked anew each time, from the window down, so that a step works with the controllers that are
  // there now.
  Ref<TabbedInterfaceController> tabs() const {
    return as<ParentFlowController>(nearestFlowController(*app_->window()->rootViewController()))
        ->tabManager()
        ->tabbedController();
  }
  // Just the tabs that have a navigation controller at present, without stations.
  std::vector<Tab> tabKinds() const {
    std::vector<Tab> kinds;
    for (const auto kind : allCases<Tab>())
      if (kind != Tab::station && tabs()->navigationControllerFor(kind)) kinds.push_back(kind);
    return kinds;
  }
  void open(Tab tab) { app_->open(caseName(tab)); }

  void changeForm(int kind, int choice) {  // a negative one: back to the first
    // Each change starts from a copy of the first device, so sizes, dark and right to left don't
    // add up: dark after a turn is dark in the first size. The text size isn't part of the device
    // and stays until it is set again.
    auto device = device_;
    auto& textSize = UIContentSizeCategoryPreference::system();
    if (kind < 0) textSize.setPreferredContentSizeCategory(UIContentSizeCategory::large);
    if (kind == 0) device.size = std::vector<CGSize>{{390, 844}, {844, 390}, {1180, 820}}[std::size_t(choice)];
    if (kind == 1) device.style = UIUserInterfaceStyle::dark;
    if (kind == 2) device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
    if (kind == 3)
      textSize.setPreferredContentSizeCategory(choice ? UIContentSizeCategory::extraExtraExtraLarge
                                                      : UIContentSizeCategory::small);
    device.becomeCurrent();
  }

  Device device_;
  Ref<Host::App> app_;
  std::set<std::string> saved_;  // episodes
};

// Both pictures side by side at half their size, what was seen on the left: two of 390x844 make
// one of 390x422.
void leaveForTheEyes(const std::string& name, const Ref<CGImage>& seen, const Ref<CGImage>& expected) {
  const CGSize size{seen->width() / 2.0, seen->height() / 2.0};
  Painting(
      name, {2 * size.width, size.height},
      [&](CGContext&) {
        make<UIImage>(seen, 1.0)->draw({{}, size});
        make<UIImage>(expected, 1.0)->draw({{size.width, 0}, size});
      },
      true);
}

// To eyes: artwork that was fetched for another size has other pixels, but is as bright nearly everywhere.
bool looksTheSame(const CGImage& one, const CGImage& other) {
  // Two white pixels on black shift the mean of a block of 16 by 31, which is still faint; three
  // shift it by 47 and make a speck.
  constexpr int block = 4, faint = 40, mostSpecks = 1;  // at an edge in the artwork; a letter has more
  if (one.width() != other.width() || one.height() != other.height()) return false;
  const int width = one.width(), height = one.height();
  // The mean of one colour channel over a block; shift picks the byte of each packed pixel. The
  // caller passes 0, 8 and 16, so the top byte isn't looked at.
  const auto brightness = [&](std::span<const std::uint32_t> pixels, int left, int top, int shift) {
    int sum = 0;
    for (int y = top; y < top + block; ++y)
      for (int x = left; x < left + block; ++x) sum += int(pixels[std::size_t(y * width + x)] >> shift & 255);
    return sum / (block * block);
  };
  const auto pixels = one.pixels(), others = other.pixels();
  // The quick way out, and the usual one if no artwork differs.
  if (std::ranges::equal(pixels, others)) return true;
  int specks = 0;
  // Blocks lie side by side and only whole ones count, so that no read leaves the picture.
  for (int y = 0; y + block <= height; y += block)
    for (int x = 0; x + block <= width; x += block)
      specks += std::ranges::any_of(std::array{0, 8, 16}, [&](int shift) {
        return std::abs(brightness(pixels, x, y, shift) - brightness(others, x, y, shift)) > faint;
      });
  return specks <= mostSpecks;
}

}

int main(int argc, char** argv) {
  std::filesystem::current_path(std::filesystem::canonical("/proc/self/exe").parent_path());  // for its pictures
  // The same seed and number of steps give the same walk again, which is why a failure prints the
  // seed.
  const auto seed = argc > 1 ? std::strtoull(argv[1], nullptr, 10) : 1;
  const auto steps = argc > 2 ? std::atoi(argv[2]) : 60;
  const std::string name = argc > 3 ? argv[3] : "phone";
  const auto device = name == "mac" ? Device::mac() : name == "tablet" ? Device::tablet() : Device::phone();

  std::mt19937_64 random(seed);
  // The function ends the first visit, and with it its app, before the fresh one below begins.
  const auto seen = [&] {
    Visit visit(device);
    for (int i = 0; i < steps; ++i) visit.step(random);
    visit.changeBack();
    return visit.looks();
  }();
  const auto expected = Visit(device).looks();

  // Starts at 1 if the numbers of tabs differ, so a tab that only the first visit had is a failure
  // too, though the loop goes through the expected ones alone.
  int differences = seen.size() != expected.size();
  for (const auto& [tab, picture] : expected) {
    const auto found = seen.find(tab);
    if (found != seen.end() && looksTheSame(*found->second, *picture)) continue;
    std::fprintf(stderr, "%s %llu: %s isn't as it was\n", name.c_str(), seed, caseName(tab).c_str());
    if (found != seen.end()) leaveForTheEyes("came back " + name + " " + caseName(tab), found->second, picture);
    ++differences;
  }
  return differences ? EXIT_FAILURE : EXIT_SUCCESS;
}
