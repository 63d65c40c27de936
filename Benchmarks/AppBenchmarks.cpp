// What a listener waits for between two frames of the example app: layout, pictures that come in, and painting. Now and
// then the whole screen is painted as well, to compare the two.
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "Benchmarks/Times.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Screen/ScreenPainter.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using namespace MercatorKit;
using CorvinaFoundation::Device;
using Milliseconds = std::chrono::milliseconds;

// Runs the whole app on one device and collects the processor times of its frames. The paint
// handler links the app to the figures: whatever makes a frame paint adds to painted_, painting_,
// changes_ and frames_, and measure reads what one step has added. The constructor opens the page,
// measureFirst and measure collect, and report comes last and once, as it moves the times out.
class AppInUse {
 public:
  enum class Time { passes, isTurnedByHand };

  // The order matters: the device is current, and the clock and the paint handler are in place,
  // before the app is made, so its first layout and frames already go through them. With
  // isTurnedByHand the clock stays as resetSystem has left it. The three seconds at the end keep
  // loading the page out of the figures.
  AppInUse(const Device& device, const std::string& page, Time time = Time::passes)
      : device_(device), whole_(make<CGContext>(device.size, device.scale, true)) {
    CorvinaStoreUI::resetSystem();
    device.becomeCurrent();
    if (time == Time::passes) RunLoop::main().setClock(std::make_unique<PassingTime>());
    UIApplication::shared()->setPaintHandler([this] {
      const auto start = processorTime();
      // A painter is made for one size. paintedSize_ starts at zero and differs again after
      // resize, so the next frame makes a new painter, which is handed the old one.
      if (!painter_ || paintedSize_ != device_.size)
        painter_ = make<ScreenPainter>(device_.size, device_.scale, painter_);
      paintedSize_ = device_.size;
      changes_ += painter_->paint().size();
      painting_ += processorTime() - start;
      painted_ += painter_->paintedShare();
      ++frames_;
    });
    app_ = make<Host::App>(Bundle::main()->folder());
    app_->open(page);
    pass(3000);
  }
  ~AppInUse() {
    // The app is closed and released before the system it runs on is reset.
    app_->close();
    app_ = nullptr;
    CorvinaStoreUI::resetSystem();
  }

  Host::App& app() { return *app_; }
  int frames() const { return frames_; }
  void resize(CGSize size) {
    device_.size = size;
    device_.becomeCurrent();
  }
  void pass(int milliseconds) {
    // A clock turned by hand is moved on by the run loop, here by 3 seconds for 3000. Otherwise
    // real time has to go by, in 500 short sleeps with a turn after each; the work in the turns
    // comes on top, so the wait lasts somewhat longer than asked.
    if (RunLoop::main().isTurnedByHand()) return RunLoop::main().run(milliseconds / 1000.);
    constexpr int betweenTurns = 6;
    for (int passed = 0; passed < milliseconds; passed += betweenTurns) {
      std::this_thread::sleep_for(Milliseconds(betweenTurns));
      RunLoop::main().turn();
    }
  }

  // The first frame after a tap, with all that is made for it, counts apart.
  void measureFirst(const std::function<void()>& change) {
    // Unlike measure, this keeps a time even if nothing was painted. What the frame adds to the
    // sums is cleared by the next measure.
    const auto start = processorTime();
    change();
    RunLoop::main().run(1 / 60.);
    firsts_.push_back(processorTime() - start);
  }
  bool measure(const std::function<void()>& change) {  // false: nothing has moved
    // The handler adds to these over as many frames as the step paints, so they have to start from
    // zero.
    painted_ = painting_ = 0;
    changes_ = 0;
    const auto start = processorTime();
    change();
    RunLoop::main().isTurnedByHand() ? RunLoop::main().run(1 / 60.) : RunLoop::main().turn();
    const auto end = processorTime();
    // A step without changes leaves no time behind, so idle turns don't pull the figures down.
    // Callers also use the answer: to turn round at the end of a page, or to wait for the next
    // change.
    if (changes_ == 0) return false;
    steps_.push_back(end - start);
    paintings_.push_back(painting_);
    constexpr int stepsForAWhole = 8;  // with more of them the app would lose what it keeps for the next step
    // The step has been added already, so this holds for the 1st, 9th, 17th and so on. The end of
    // the step was taken before, which keeps the whole painting out of its time.
    if (steps_.size() % stepsForAWhole == 1) {
      UIScreen::main()->paint(*whole_);
      wholes_.push_back(processorTime() - end);
    }
    shares_ += painted_;
    return true;
  }

  void report(benchmark::State& state) {
    // Has to come before steps_ is moved away, as it needs their number. Two steps that painted
    // 0.25 and 0.75 of the screen give 50.
    state.counters["painted_percent"] = 100 * shares_ / double(steps_.size());
    reportTimes(state, "", std::move(steps_));
    reportTimes(state, "painting_", std::move(paintings_));
    reportTimes(state, "whole_", std::move(wholes_));
    // Stays empty unless measureFirst was called, as in changePages.
    if (!firsts_.empty()) reportTimes(state, "first_", std::move(firsts_));
  }

 private:
  // A copy, so that resize can change it without touching the caller's device.
  Device device_;
  Ref<CGContext> whole_;
  Ref<ScreenPainter> painter_;
  CGSize paintedSize_{};
  Ref<Host::App> app_;
  std::vector<double> steps_, paintings_, wholes_, firsts_;
  // painted_ and painting_ belong to the step being measured; shares_ adds up painted_ over the
  // steps that were kept.
  double painted_ = 0, painting_ = 0, shares_ = 0;
  std::size_t changes_ = 0;  // places on the screen, also those that are only moved or mixed
  // Counts from the first frame of the app and is not cleared by measure, so playForHours takes a
  // difference.
  int frames_ = 0;
};

// Down through a page and up again, or along one of its shelves, some points at a time.
void scrollThroughApp(benchmark::State& state, const Device& device, const std::string& page, bool isSideways) {
  AppInUse use(device, page);
  const auto [width, height] = device.size;
  double step = double(state.range(0));
  const CGPoint pointer{width * 0.6, height * 0.5};
  const auto scroll = [&] {
    InputDispatcher::shared().wheelTurned(pointer, isSideways ? CGPoint{step, 0} : CGPoint{0, step});
  };
  for (auto _ : state) {
    // Lies outside measure, so the pause is not part of a step's time.
    std::this_thread::sleep_for(Milliseconds(6));
    // At the end of the page or shelf the wheel changes nothing, and the next step goes the other
    // way. The step that found the end is not kept, so there can be fewer times than iterations.
    if (!use.measure(scroll)) step = -step;
  }
  use.report(state);
}
// The second argument is pasted in as the name of a function, so tablet becomes Device::tablet().
// Each use registers three runs, of 7, 20 and 40 points a step.
#define SCROLL(name, device, page, isSideways)                                               \
  BENCHMARK_CAPTURE(scrollThroughApp, name, Device::device(), std::string(page), isSideways) \
      ->Arg(7)                                                                               \
      ->Arg(20)                                                                              \
      ->Arg(40)                                                                              \
      ->Iterations(600)                                                                      \
      ->Unit(benchmark::kMillisecond)
SCROLL(tablet_browse, tablet, "browse", false);
SCROLL(tablet_listenNow, tablet, "listen", false);
SCROLL(tablet_latestEpisodes, tablet, "latestEpisodes", false);
SCROLL(tablet_shelf, tablet, "browse", true);
SCROLL(phone_browse, phone, "browse", false);
SCROLL(phone_listenNow, phone, "listen", false);
SCROLL(phone_shelf, phone, "browse", true);

// A page slides in and out again, a sheet comes up and goes down, a card fades in and out. Each frame is a sixtieth of
// a second after the last one, however long that took.
void changePages(benchmark::State& state, Device device, CGSize size, CGFloat scale, FlowPresentationContext context) {
  // Set before AppInUse is made, which takes its copy of the device and the size of its canvas
  // from here.
  device.size = size;
  device.scale = scale;
  AppInUse use(device, "browse", AppInUse::Time::isTurnedByHand);
  const auto window = use.app().window();
  const auto run = [&](const Ref<Action>& action) {
    // The action starts from the view that lies at this point now. It is looked up again for each
    // action because the pages change in between, and it has to exist, as the result is
    // dereferenced.
    runAction(action, {}, *window->hitTest({size.width * 0.6, size.height * 0.5}, nullptr));
  };
  // One frame counted as the first and 29 more make half a second of the change. The second after
  // that isn't measured; it lets the change come to rest before the next one starts.
  const auto follow = [&](const std::function<void()>& change) {
    constexpr int framesOfAChange = 30;
    use.measureFirst(change);
    for (int frame = 1; frame < framesOfAChange; ++frame) use.measure([] {});
    use.pass(1000);
  };
  const auto show = make<FlowAction>(FlowPage::page);
  show->setPageUrl(*URL::parse("https://catalogue.example/show/the-2340-sleeper"));
  show->setPresentationContext(context);
  for (auto _ : state) {
    follow([&] { run(show); });
    // A controller presented over the page is dismissed. Where there is none, as after a push, the
    // way out is to navigate back.
    const auto presented = window->rootViewController()->presentedViewController();
    follow([&] { presented ? presented->dismiss(true) : run(make<NavigateBackAction>()); });
  }
  use.report(state);
}
// Makes three benchmarks of one name, for example phone_slide, phone_sheet and phone_card. Four
// iterations, each there and back, give eight first frames.
#define CHANGE_PAGES(name, device, size, scale)                                                                     \
  BENCHMARK_CAPTURE(changePages, name##_slide, device, size, scale, FlowPresentationContext::push)                  \
      ->Iterations(4)                                                                                               \
      ->Unit(benchmark::kMillisecond);                                                                              \
  BENCHMARK_CAPTURE(changePages, name##_sheet, device, size, scale, FlowPresentationContext::presentModalPageSheet) \
      ->Iterations(4)                                                                                               \
      ->Unit(benchmark::kMillisecond);                                                                              \
  BENCHMARK_CAPTURE(changePages, name##_card, device, size, scale, FlowPresentationContext::presentCard)            \
      ->Iterations(4)                                                                                               \
      ->Unit(benchmark::kMillisecond)
CHANGE_PAGES(phone, Device::phone(), Device::phone().size, 3);
CHANGE_PAGES(tablet, Device::tablet(), Device::tablet().size, 2);
// The same kind of device with different numbers of pixels: 2560 x 1440 at scale 1, and below it
// 1920 x 1080 at scale 2, which makes 3840 x 2160.
CHANGE_PAGES(mac, Device::mac(), CGSize(2560, 1440), 1);
CHANGE_PAGES(mac4K, Device::mac(), CGSize(1920, 1080), 2);

// Somebody drags a corner of the window inward: each frame has a new size.
void resizeWindow(benchmark::State& state, CGSize size, CGFloat scale) {
  auto device = Device::mac();
  device.size = size;
  device.scale = scale;
  AppInUse use(device, "browse");
  for (auto _ : state) {
    std::this_thread::sleep_for(Milliseconds(6));
    // Over 80 iterations this takes off 560 x 320 points, so the smallest window, 1920 x 1080,
    // ends at 1360 x 760. Many more iterations would bring the size down to zero.
    size.width -= 7;
    size.height -= 4;
    use.measure([&] { use.resize(size); });
  }
  use.report(state);
}
#define RESIZE(name, size, scale) \
  BENCHMARK_CAPTURE(resizeWindow, name, size, scale)->Iterations(80)->Unit(benchmark::kMillisecond)
RESIZE(mac, CGSize(2560, 1440), 1);
RESIZE(mac4K, CGSize(1920, 1080), 2);
RESIZE(mac5K, CGSize(2560, 1440), 2);

// Nothing else moves: once a second the player shows another time.
void playEpisode(benchmark::State& state) {
  AppInUse use(Device::tablet(), "browse");
  use.app().player()->play(use.app().library()->episodeToPlay("a-desk-by-the-window")->uuid);
  use.pass(3000);
  // One iteration lasts until a turn has painted something, so ten iterations give ten steps. The
  // benchmark's own time includes the waiting; the reported step times do not.
  for (auto _ : state)
    while (!use.measure([] {})) std::this_thread::sleep_for(Milliseconds(6));
  use.report(state);
}
BENCHMARK(playEpisode)->Iterations(10)->Unit(benchmark::kMillisecond);

// Hours go by like this: an episode plays, its mark bounces on the page, and nobody does anything. With all threads.
void playForHours(benchmark::State& state, UIScene::ActivationState window) {
  constexpr double seconds = 5;
  AppInUse use(Device::mac(), "listen");
  use.app().player()->play(use.app().library()->episodeToPlay("ten-reluctant-minutes")->uuid);
  UIWindowScene::main()->setActivationState(window);
  use.pass(3000);
  // Taken after the three seconds above, so starting the app and the player is left out.
  // std::clock counts the processor time of the whole process, with its other threads.
  const auto start = std::clock();
  const auto framesBefore = use.frames();
  for (auto _ : state) RunLoop::main().run(seconds);
  const double passed = seconds * double(state.iterations());
  // Two iterations make 10 seconds; half a second of processor time in them gives 5. Several busy
  // threads can bring it above 100.
  state.counters["processor_percent"] = 100 * double(std::clock() - start) / CLOCKS_PER_SEC / passed;
  state.counters["frames_a_second"] = (use.frames() - framesBefore) / passed;
  // The scene is shared, so it is brought back to the foreground before the app is closed.
  UIWindowScene::main()->setActivationState(UIScene::ActivationState::foregroundActive);
}
BENCHMARK_CAPTURE(playForHours, mark, UIScene::ActivationState::foregroundActive)->Iterations(2);
BENCHMARK_CAPTURE(playForHours, minimised, UIScene::ActivationState::background)->Iterations(2);

}
