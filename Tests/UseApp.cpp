// Uses the whole app as roughly as people do: taps, drags, keys, other sizes and appearances at random. Nothing may
// stop it, there is always a way back, and when it closes its pages go. The screen is painted as the window does it,
// only where it changes, and must look as if it were painted whole. Keys that come quickly lead where slow ones do.
//   UseApp SEED STEPS [phone|tablet|mac [FRAMES [SCALE]]]   one of so many frames is compared; 20. The scale is 2
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Screen/ScreenPainter.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using CorvinaFoundation::Device;

class Screen {
 public:
  Screen(std::uint64_t seed, int framesForOneComparison) : random_(seed), frames_(1, framesForOneComparison) {}

  void paint() {
    const auto screen = UIScreen::main();
    const auto size = screen->bounds().size;
    if (!painter_ || size_ != size || scale_ != screen->scale()) {
      painter_ = make<ScreenPainter>(size, screen->scale(), painter_);
      onDesktop_ = make<CGContext>(size, screen->scale(), true);
    }
    size_ = size;
    scale_ = screen->scale();
    const auto& picture = painter_->picture();
    for (const auto& place : painter_->paint()) onDesktop_->setPixels(place, *picture.pixels(place));
    if (frames_(random_) > 1) return;
    complain("a whole painting", differenceFromWhole(*painter_, "UseApp"));
    const auto handed = onDesktop_->image(), painted = picture.image();
    const auto pixels = handed->pixels(), others = painted->pixels();
    const auto first = std::ranges::mismatch(pixels, others).in1 - pixels.begin();
    if (first == std::ssize(pixels)) return;
    writePicture(*handed, "UseApp handed on");
    writePicture(*painted, "UseApp painted");
    complain("what the desktop was handed", "a pixel in row " + std::to_string(first / handed->width()));
  }
  void keep(const std::string& name) const { writePicture(*painter_->picture().image(), name); }

 private:
  static void complain(const char* other, const std::string& difference) {
    if (difference.empty()) return;
    std::fprintf(stderr, "The screen differs from %s by %s. See `pictures`.\n", other, difference.c_str());
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
  }

  std::mt19937_64 random_;
  std::uniform_int_distribution<int> frames_;
  Ref<ScreenPainter> painter_;
  Ref<CGContext> onDesktop_;  // what the window has handed on
  CGSize size_;
  CGFloat scale_ = 0;
};

// Frames come late now and then, as on a busy machine, unless somebody wants to know where it leads without.
class LateClock : public RunLoopClock {
 public:
  static inline bool isLate = true;
  explicit LateClock(std::uint64_t seed) : random_(seed) {}
  Time now() const override { return now_; }
  void wait(std::optional<Time> until) override {
    if (woken_.exchange(false) || !until || *until <= now()) return;
    const bool comesLate = isLate && std::uniform_int_distribution(1, 4)(random_) == 1;
    const std::chrono::milliseconds delay(comesLate ? std::uniform_int_distribution(5, 60)(random_) : 0);
    now_ = *until + delay;
  }
  void wake() override { woken_ = true; }
  bool isTurnedByHand() const override { return true; }

 private:
  std::mt19937_64 random_;
  std::atomic<Time> now_{Time{0}};
  std::atomic<bool> woken_{false};
};

class Listener {
 public:
  Listener(std::uint64_t seed, Device device, int framesForOneComparison)
      : random_(seed), device_(device), screen_(seed, framesForOneComparison) {
    CorvinaStoreUI::resetSystem();
    RunLoop::main().setClock(std::make_unique<LateClock>(seed));
    device_.becomeCurrent();
    UIApplication::shared()->setPaintHandler([this] { screen_.paint(); });
    app_ = make<Host::App>(Bundle::main()->folder());
    wait(1);
  }

  void step() {
    const auto kind = number(0, 99);
    const auto at = anywhere();
    if (kind < 46) {
      press(at);
      wait(number(0, 9) == 0 ? 0.8 : 0.05);
      input().released(at);
    } else if (kind < 61) {
      drag(at, anywhere());
    } else if (kind < 76) {
      input().wheelTurned(at, {double(number(-200, 200)), double(number(-900, 900))});
    } else if (kind < 81) {
      input().type(std::vector<std::string>{"moss", "a", " ", "ל", "👩‍🚀"}[std::size_t(number(0, 4))]);
    } else if (kind < 91) {
      pressKeys();
    } else if (kind < 93) {
      useElement();
    } else if (kind < 95) {
      input().pointerMoved(at);
    } else {
      change();
    }
    wait(std::vector<double>{0.02, 0.2, 1}[std::size_t(number(0, 2))]);
    rememberPages();
  }

  // By the buttons that say so, or beside what closes by that. Whoever loses their way would end here.
  bool findsTheWayBack() {
    const auto isAtAPage = [&] { return !app_->window()->rootViewController()->presentedViewController(); };
    for (int i = 0; i < 60; ++i) {
      wait(1);
      Ref<UIView> way;
      for (const auto& window : UIApplication::shared()->windows())  // in front may be a mark around what has the focus
        if (!way) way = button(*window);
      if (!way && isAtAPage()) break;
      way ? input().tap(way.get()) : input().tap(app_->window().get(), CGPoint{2, 2});
    }
    wait(1);
    return isAtAPage();
  }

  std::string whatLiesOverThePages() const {
    std::string all;
    auto next = app_->window()->rootViewController()->presentedViewController();
    for (; next; next = next->presentedViewController())
      all += (all.empty() ? "" : ", ") + next->description() + " with " +
             (next->children().empty() ? "no page" : next->children().back()->description());
    return all;
  }

  std::size_t pagesLeftAfterClosing() {
    app_->close();
    app_ = nullptr;
    CorvinaStoreUI::resetSystem();
    wait(1);
    return std::size_t(std::ranges::count_if(pages_, [](const auto& page) { return !page.expired(); }));
  }

 private:
  static InputDispatcher& input() { return InputDispatcher::shared(); }
  static void wait(double seconds) { RunLoop::main().run(seconds); }
  int number(int from, int to) { return std::uniform_int_distribution(from, to)(random_); }
  CGPoint anywhere() {
    return {double(number(0, int(device_.size.width))), double(number(0, int(device_.size.height)))};
  }

  void press(CGPoint at) {  // with a mouse on the Mac, else with a finger
    const bool isMac = device_.idiom == UIUserInterfaceIdiom::mac;
    input().pressed(at, PointerButton::primary, 0, isMac ? UITouchType::indirectPointer : UITouchType::direct);
  }
  void drag(CGPoint from, CGPoint to) {
    press(from);
    for (int i = 1; i <= 5; ++i) {
      wait(1 / 60.);
      input().pointerMoved({from.x + (to.x - from.x) * i / 5, from.y + (to.y - from.y) * i / 5});
    }
    if (number(0, 5) == 0) {
      input().cancelled();
    } else {
      input().released(to);
    }
  }

  struct Press {
    Key key;
    double pause;  // behind it
  };
  static void press(const std::vector<Press>& keys) {
    for (const auto& each : keys) {
      input().keyPressed({.key = each.key});
      wait(each.pause);
    }
  }
  std::vector<Press> someKeys(Key first, Key last) {
    std::vector<Press> keys(std::size_t(number(1, 8)));
    for (auto& each : keys) each = {Key(number(int(first), int(last))), number(0, 15) / 100.};
    return keys;
  }

  // Any of them, whatever a page does meanwhile. Where that leads, those that only move are compared.
  void pressKeys() {
    constexpr int trials = 2;
    input().pointerLeft();  // cards have more buttons below it
    press(someKeys(Key::enter, Key::menu));
    wait(2);
    if (!focus().source) press({{Key::tab, 2}});
    for (int i = 0; focus().source && i < trials; ++i) compareSpeeds(someKeys(Key::left, Key::tab));
    press(someKeys(Key::left, Key::tab));
  }

  // Quick keys lead where slow ones do, also while frames come late.
  void compareSpeeds(std::vector<Press> keys) {
    auto fault = faultOf(keys);
    if (fault.empty()) return;
    for (std::size_t i = 0; i < keys.size();) {  // only those that it takes
      auto fewer = keys;
      fewer.erase(fewer.begin() + std::ptrdiff_t(i));
      const auto other = faultOf(fewer);
      if (other.empty()) {
        ++i;
        continue;
      }
      keys.swap(fewer);
      fault = other;
    }
    static constexpr std::array names = {"Left", "Right", "Up", "Down", "Home", "End", "Page Up", "Page Down", "Tab"};
    std::fprintf(stderr, "From %s", nameOnScreen(focus().view()).c_str());
    for (const auto& each : keys)
      std::fprintf(stderr, ", %s (%g s)", names[std::size_t(each.key) - std::size_t(Key::left)], each.pause);
    std::fprintf(stderr, " leads %s. See `pictures`.\n", fault.c_str());
    screen_.keep("UseApp keys");
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
  }
  static std::string faultOf(const std::vector<Press>& keys) {
    const auto slowly = inACopy([&] { return placeAfter(keys, false); });
    const auto quickly = inACopy([&] { return placeAfter(keys, true); });
    const bool isOnPage = slowly != otherPage && quickly != otherPage;
    const bool isLost = slowly.empty() || slowly.find(outOfSight) != slowly.npos;
    return isOnPage && (isLost || !isSamePlace(slowly, quickly)) ? "slowly to " + slowly + " and quickly to " + quickly
                                                                 : "";
  }
  // Pages may end some points apart: it depends on the frames which of their rows are measured, and which are guessed.
  static bool isSamePlace(const std::string& one, const std::string& other) {
    constexpr CGFloat close = 15;
    const auto split = [](const std::string& answer) {
      const auto place = std::min(answer.find("{{"), answer.size());
      return std::pair(answer.substr(0, place), NSRectFromString(answer.substr(place)).origin);
    };
    const auto [name, place] = split(one);
    const auto [otherName, otherPlace] = split(other);
    return name == otherName && std::hypot(place.x - otherPlace.x, place.y - otherPlace.y) < close;
  }
  static std::string placeAfter(std::vector<Press> keys, bool isQuick) {
    constexpr double pause = 2;
    const auto page = focus().page();
    LateClock::isLate = isQuick;
    for (auto& each : keys)
      if (isQuick) wait(pause - each.pause);  // what plays gets as far as it does slowly
    for (auto& each : keys) {
      if (as<AdjustableControl>(focus().source)) return otherPage;  // it may bring what plays to its end
      const bool opensPage = AccessibleRow(focus().view()).takesSelectionAlong();  // for which people wait
      press({{each.key, isQuick && !opensPage ? each.pause : pause}});
    }
    wait(pause);
    const auto now = focus();
    if (page && !page->view()->window()) return otherPage;
    if (!now.source) return outOfSight;
    auto name = nameOnScreen(now.view());
    std::erase_if(name, [](char each) { return each >= '0' && each <= '9'; });  // of what plays, minutes are left
    return name + " at " + NSStringFromRect(now.placeNow()) + (isInSight(now) ? "" : outOfSight);
  }
  static constexpr const char *otherPage = "another page", *outOfSight = " out of sight";
  static constexpr unsigned longestWait = 60;

  // What the work answers in a copy of the process, which ends then. There nothing is painted, and nothing comes from
  // the store: Qt would wait for its threads, which aren't copied, to convert large pictures. One that waits for a
  // thread all the same is given up.
  static std::string inACopy(const auto& work) {
    std::array<int, 2> ends{};
    if (pipe(ends.data()) != 0) return "";
    std::fflush(nullptr);
    endSideWork();
    const auto copy = fork();
    if (copy == 0) {
      alarm(longestWait);
      UIApplication::shared()->setPaintHandler([] {});
      const auto store = MercatorKit::ClientConfiguration::current()->storeDataProvider();
      as<MercatorKit::FileStoreDataProvider>(store)->setDelay(1e6);
      const auto answer = work();
      std::_Exit(write(ends[1], answer.data(), answer.size()) < 0);
    }
    close(ends[1]);
    std::string answer(1000, ' ');
    answer.resize(std::size_t(std::max<ssize_t>(read(ends[0], answer.data(), answer.size()), 0)));
    close(ends[0]);
    int end = 0;
    waitpid(copy, &end, 0);
    return WIFSIGNALED(end) && WTERMSIG(end) == SIGALRM ? otherPage : answer;
  }

  static AccessibleElement focus() { return {.source = KeyboardFocus::shared().element()}; }
  static bool showsElements(const UIView& list) {
    return KeyboardStops().first([&](auto& each) { return list.contains(*each.view()) && each.isSeen(); }).has_value();
  }
  // Or nothing is there that could have the focus. Who types goes on with it, however the page is scrolled.
  static bool isInSight(const AccessibleElement& element) {
    const auto lists = element.lists();
    return element.isSeen() || isTypedInto(*element.view()) || (!lists.empty() && !showsElements(*lists.back()));
  }

  // As a screen reader does.
  void useElement() {
    const auto elements = accessibleElements();
    if (elements.empty()) return;
    auto element = elements[std::size_t(number(0, int(elements.size()) - 1))];
    if (!element.inner.empty() && number(0, 1)) element = element.inner.front();
    const auto actions = element.actions();
    if (!actions.empty() && number(0, 1)) {
      actions[std::size_t(number(0, int(actions.size()) - 1))].handler();
    } else if (number(0, 3) == 0) {
      element.openMenu();
    } else {
      element.press();
    }
  }

  void change() {
    const CGSize sizes[] = {{390, 844}, {844, 390}, {320, 568}, {700, 900}, {1180, 820}, {1500, 900}};
    switch (number(0, 3)) {
      case 0:
        device_.size = sizes[number(0, 5)];
        if (device_.idiom == UIUserInterfaceIdiom::mac)  // as its windows
          device_.size = {std::max(device_.size.width, 800.), std::max(device_.size.height, 480.)};
        break;
      case 2:
        return leaveAndReturn();
      case 1:
        device_.style = number(0, 1) ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light;
        break;
      default:
        device_.direction =
            number(0, 1) ? UIUserInterfaceLayoutDirection::rightToLeft : UIUserInterfaceLayoutDirection::leftToRight;
    }
    device_.becomeCurrent();
  }

  void leaveAndReturn() {
    using State = UIScene::ActivationState;
    if (number(0, 1)) press(anywhere());
    UIWindowScene::main()->setActivationState(State::background);
    wait(number(0, 1) ? 0.1 : 100);
    UIWindowScene::main()->setActivationState(State::foregroundActive);
  }

  void remember(const Ref<UIViewController>& controller) {
    const auto isKnown = [&](const auto& each) { return each.lock() == controller; };
    if (std::ranges::none_of(pages_, isKnown)) pages_.push_back(controller);
    for (const auto& child : controller->children()) remember(child);
    if (const auto presented = controller->presentedViewController()) remember(presented);
  }
  void rememberPages() { remember(app_->window()->rootViewController()); }

  // One that closes something or goes back, the topmost first.
  static Ref<UIView> button(const UIView& in) {
    const auto views = in.subviews();
    for (auto view = views.rbegin(); view != views.rend(); ++view) {
      if ((*view)->isHidden() || (*view)->alpha() < 0.1) continue;
      if (const auto found = button(**view)) return found;
      static const std::vector<std::string> words = {"Back", "Done", "Cancel", "Close", "OK", "Not Now", "Continue"};
      const auto label = (*view)->accessibilityLabel();
      const auto control = as<UIControl>(*view);
      if (control && control->isEnabled() && label && std::ranges::find(words, *label) != words.end()) return *view;
    }
    return nullptr;
  }

  std::mt19937_64 random_;
  Device device_;
  Screen screen_;
  Ref<Host::App> app_;
  std::vector<Weak<UIViewController>> pages_;
};

}

int main(int argc, char** argv) {
  const auto seed = argc > 1 ? std::strtoull(argv[1], nullptr, 10) : 1;
  const auto steps = argc > 2 ? std::atoi(argv[2]) : 200;
  const std::string name = argc > 3 ? argv[3] : "phone";
  const int frames = argc > 4 ? std::max(std::atoi(argv[4]), 1) : 20;
  auto device = name == "mac" ? Device::mac() : name == "tablet" ? Device::tablet() : Device::phone();
  if (argc > 5) device.scale = std::max(std::atof(argv[5]), 1.0);
  Listener listener(seed, device, frames);
  for (int i = 1; i <= steps; ++i) {
    listener.step();
    if (i % 100 == 0 || i == steps) {
      std::printf("%s %llu: %d steps\n", name.c_str(), static_cast<unsigned long long>(seed), i);
      std::fflush(stdout);
      if (!listener.findsTheWayBack()) {
        std::fprintf(stderr, "There is no way back from %s\n", listener.whatLiesOverThePages().c_str());
        return EXIT_FAILURE;
      }
    }
  }
  const auto left = listener.pagesLeftAfterClosing();
  if (left) return std::fprintf(stderr, "%zu pages are left\n", left), EXIT_FAILURE;
  return EXIT_SUCCESS;
}
