// Uses the whole example app as a script says, with time under control: what a person would try by hand.
//   DriveApp [phone|tablet|mac] [--dark] [--rtl] [--large-text] [--size 390x844] < script
// Each line of the script is a command; `help` lists them. A NAME is what a screen reader finds there, or a part of it:
//   page browse
//   tap Science
//   picture science.png
#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <map>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Desktop/Picture.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Host/LibraryTables.h"
#include "Host/Options.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {

using namespace MercatorKit;
using CorvinaFoundation::Device;

void say(const std::string& text) { std::printf("%s\n", text.c_str()); }

// One line for an element, such as "Science" 20,100 350x44, pressable. The place is asked for now,
// and value and hint are left out when empty.
std::string description(const AccessibleElement& element) {
  const auto place = element.placeNow();
  std::ostringstream text;
  text << '"' << element.name << "\" " << place.origin.x << "," << place.origin.y << " " << place.size.width << "x"
       << place.size.height;
  if (!element.value().empty()) text << " value: " << element.value();
  if (!element.hint().empty()) text << " hint: " << element.hint();
  if (element.isPressable) text << ", pressable";
  if (!element.isSeen()) text << ", out of sight";
  for (const auto& action : element.actions()) text << ", action: " << action.name;
  return text.str();
}

// Inner elements follow their outer one, two blanks further in.
void list(const std::vector<AccessibleElement>& elements, const std::string& indentation = {}) {
  for (const auto& element : elements) {
    say(indentation + description(element));
    list(element.inner, indentation + "  ");
  }
}

// Depth first: an element comes before its inner ones, and those before its next neighbour. The
// first that fits is returned as a copy, so the list may go.
std::optional<AccessibleElement> find(const std::vector<AccessibleElement>& elements,
                                      const std::function<bool(const std::string& name)>& fits) {
  for (const auto& element : elements) {
    if (fits(element.name)) return element;
    if (const auto found = find(element.inner, fits)) return found;
  }
  return {};
}

// Reads one command after another and carries it out on a running app. Commands take their words
// from words_ in the order in which they ask for them, and let the run loop go on for a while, so
// that the next command meets the result.
class Script {
 public:
  // Text size, device, handlers and the date of the catalogue are set before the app is made, so
  // that its first pages already follow them.
  explicit Script(const Host::Options& options) : device_(options.device) {
    CorvinaStoreUI::resetSystem();
    if (options.hasLargeText) setTextSize(int(UIContentSizeCategory::extraExtraExtraLarge));
    device_.becomeCurrent();
    UIApplication::shared()->setPaintHandler([] {});  // or nothing would follow what moves
    // What the app hands to others is printed, so that a script's output shows it.
    LSApplicationWorkspace::defaultWorkspace().setHandler([](const OpenRequest& request) {
      say("opened elsewhere: " + request.target);
      return true;
    });
    Host::setDateOfCatalogue(tableIn(Bundle::main()->folder() + "/Library.json"));
    app_ = make<Host::App>(Bundle::main()->folder());
    wait(2);
    // The recorder joins after the first two seconds, so `events` doesn't tell of the launch. With
    // a recorder of another type it isn't added, and `events` stays silent.
    if (const auto all = as<CompoundMetricsRecorder>(ClientConfiguration::current()->metricsRecorder()))
      all->add(recorder_);
  }

  // A new stream for each line also forgets a failed read of the line before. Blank lines and
  // those that begin with # do nothing.
  void run(const std::string& line) {
    words_ = std::istringstream(line);
    std::string name;
    if (!(words_ >> name) || name.starts_with('#')) return;
    const auto command = commands_.find(name);
    if (command == commands_.end()) return say("There is no command " + name + ". `help` lists them.");
    command->second.run();
    // Output into a pipe is held back in blocks; whoever drives this from another program gets
    // each answer when its command is done.
    std::fflush(stdout);
  }

 private:
  struct Command {
    std::string use;  // what stands behind its name
    std::function<void()> run;
  };

  static InputDispatcher& input() { return InputDispatcher::shared(); }
  static void wait(double seconds) { RunLoop::main().run(seconds); }
  // A number out of range is brought to the nearest category, so `text 99` gives the last one.
  static void setTextSize(int size) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
        UIContentSizeCategory(std::clamp(size, 0, int(UIContentSizeCategory::accessibilityExtraExtraExtraLarge))));
  }
  // The commands for the store count on a provider of this type, as only it can delay, fail or
  // replace answers.
  static Ref<FileStoreDataProvider> store() {
    return as<FileStoreDataProvider>(ClientConfiguration::current()->storeDataProvider());
  }

  // What stands behind the command.
  std::string rest() {
    // Blanks before the text are dropped, those within it stay, so names may have several words.
    // It is empty if nothing is left.
    std::string text;
    std::getline(words_ >> std::ws, text);
    return text;
  }
  // After a word that is missing or no number, the stream stays failed, so the later numbers of
  // the line take their defaults too.
  double number(double otherwise = 0) {
    double value = 0;
    return words_ >> value ? value : otherwise;
  }
  // x is read in a statement of its own, before y, as the words come in that order.
  CGPoint point() {
    const auto x = number();
    return {x, number()};
  }
  // Text that can't be parsed becomes an empty URL.
  URL address() { return URL::parse(rest()).value_or(URL()); }
  std::uint32_t modifiers() {
    static const std::map<std::string, std::uint32_t> known = {{"shift", KeyModifiers::shift},
                                                               {"control", KeyModifiers::control},
                                                               {"alt", KeyModifiers::alternate},
                                                               {"command", KeyModifiers::command}};
    std::uint32_t all = 0;
    // Words that aren't modifiers are skipped; `shift command` sets both bits.
    for (std::string word; words_ >> word;)
      if (const auto found = known.find(word); found != known.end()) all |= found->second;
    return all;
  }

  // Finds an element by name, brings it into view and lets use work on it, with time to settle
  // before and after.
  void with(const std::string& name, const std::function<void(const AccessibleElement& element)>& use) {
    const auto elements = accessibleElements();
    // A whole name wins over a part, wherever it stands: `tap Science` takes the element "Science"
    // even if "Science Charts" comes earlier. Only without one does the first name that contains
    // the text count.
    auto element = find(elements, [&](const auto& each) { return each == name; });
    if (!element) element = find(elements, [&](const auto& each) { return each.find(name) != each.npos; });
    if (!element) return say("Nothing is called " + name);
    element->reveal();
    wait(0.5);
    use(*element);
    wait(1);
  }

  void takePicture() {
    if (const auto written = Desktop::writeScreen(rest(), device_); !written) say(written.error()->description());
  }

  // Asks for the place at the moment of use: after with has revealed an element, the one from
  // before could be out of date.
  static CGPoint middle(const AccessibleElement& element) {
    const auto place = element.placeNow();
    return {place.midX(), place.midY()};
  }
  UITouchType pointer() const {  // a mouse on the Mac, else a finger
    return device_.idiom == UIUserInterfaceIdiom::mac ? UITouchType::indirectPointer : UITouchType::direct;
  }
  // The run loop goes on between press and release, so timers run while the button is down; a
  // longer time makes it a hold.
  void click(CGPoint at, PointerButton button = PointerButton::primary, double seconds = 0.05) const {
    input().pressed(at, button, 0, pointer());
    wait(seconds);
    input().released(at);
  }
  void click(const std::string& name, PointerButton button = PointerButton::primary) {
    with(name, [&](const auto& element) { click(middle(element), button); });
  }
  // The middle is asked for twice, as the first click may have moved the element.
  void doubleClick(const std::string& name) {
    with(name, [this](const auto& element) {
      click(middle(element));
      wait(0.1);
      click(middle(element));
    });
  }
  void pointAt(const std::string& name) {
    with(name, [](const auto& element) { input().pointerMoved(middle(element)); });
  }
  // The point has to be read before the seconds, as they follow it in the line. Without seconds it
  // is a short tap.
  void hold() {
    const auto at = point();
    click(at, PointerButton::primary, number(0.05));
    wait(1);
  }
  // Two points and then the steps, 12 if none are given.
  void drag() {
    const auto from = point(), to = point();
    input().drag(app_->window().get(), from, to, int(number(12)), pointer());
    wait(1);
  }
  // `wheel 100 300 0 120 5` turns by 0,120 at 100,300 five times, a sixtieth of a second apart, as
  // frames would come. Without a number it turns once.
  void turnWheel() {
    const auto at = point(), way = point();
    for (auto times = number(1); times > 0; --times) {
      input().wheelTurned(at, way);
      wait(1 / 60.);
    }
  }

  // Named keys are sent as such, all else as text: `key tab shift` is the tab key with shift, `key
  // a command` the text a with command.
  void press() {
    std::string key;
    words_ >> key;
    static const std::map<std::string, Key> known = {
        {"enter", Key::enter},    {"escape", Key::escape}, {"backspace", Key::backspace},
        {"delete", Key::delete_}, {"left", Key::left},     {"right", Key::right},
        {"up", Key::up},          {"down", Key::down},     {"home", Key::home},
        {"end", Key::end},        {"pageUp", Key::pageUp}, {"pageDown", Key::pageDown},
        {"tab", Key::tab},        {"menu", Key::menu}};
    const auto found = known.find(key);
    // A blank can't be written as a word, so `space` stands for it. It isn't among the known keys
    // and thus goes out as text.
    if (key == "space") key = " ";
    const auto pressed = found == known.end() ? KeyPress{Key::text, key, modifiers()}  //
                                              : KeyPress{found->second, {}, modifiers()};
    if (!input().keyPressed(pressed)) say("Nobody used the key");
    wait(pause_);
  }
  // Sets the focus on the element's source directly, without a touch or a key.
  void focus(const std::string& name) {
    with(name, [](const auto& element) { KeyboardFocus::shared().set(element.source); });
  }
  // Unlike `tap`, this sends no touch: the source itself is pressed, whatever lies above its
  // middle.
  void pressAsReader(const std::string& name) {
    with(name, [](const auto& element) { KeyboardFocus::shared().press(element.source); });
  }
  // Tells three cases apart: the focused element is described, something has the focus that isn't
  // among the elements, or nothing has it.
  static void sayFocus() {
    const auto focus = KeyboardFocus::shared().element();
    // The function calls itself by name, so its type is written out. It returns a pointer into the
    // list it was given, which is why the elements below are kept in a variable until the
    // description is made.
    const std::function<const AccessibleElement*(const std::vector<AccessibleElement>&)> search =
        [&](const auto& elements) -> const AccessibleElement* {
      for (const auto& element : elements) {
        if (element.source == focus) return &element;
        if (const auto* found = search(element.inner)) return found;
      }
      return nullptr;
    };
    const auto elements = accessibleElements();
    const auto* element = focus ? search(elements) : nullptr;
    say(element ? "focus: " + description(*element) : focus ? "focus: nothing that is read" : "no focus");
  }
  // The first " of " divides the text: "Save of Best of Soup" means the action "Save" of "Best of
  // Soup". An action whose own name contains " of " can't be reached this way.
  void useAction(const std::string& text) {
    const auto middle = text.find(" of ");
    if (middle == text.npos) return say("It takes an action and a name: Save of Harbour Lights");
    with(text.substr(middle + 4), [&](const auto& element) {
      // Kept in a variable, since the iterator found below points into it.
      const auto actions = element.actions();
      const auto action = std::ranges::find(actions, text.substr(0, middle), &UIAccessibilityCustomAction::name);
      if (action == actions.end()) return say("It has no such action");
      KeyboardFocus::shared().perform(*action, element.source);
    });
  }

  // A change to device_ shows only once this has made it current; the wait leaves time for the new
  // layout.
  void useDevice() {
    device_.becomeCurrent();
    wait(1.5);
  }
  void resize() {
    const auto size = point();
    device_.size = {size.x, size.y};
    useDevice();
  }

  // Both are single words, so neither may contain blanks. A bad address and an unreadable file get
  // the same answer, a document that can't be parsed its own.
  void setDocument() {
    std::string address, file;
    words_ >> address >> file;
    const auto url = URL::parse(address);
    const auto text = contentsOf(URL::file(file));
    if (!url || !text) return say("It takes an address and a file");
    const auto document = parseDocument(text.value());
    document ? store()->setDocument(*url, document.value()) : say(document.error()->description());
  }
  // Goes on where the last call stopped: after three events were said and two more came, just
  // those two are printed.
  void sayEvents() {
    for (; eventsSaid_ < recorder_->events().size(); ++eventsSaid_) say(recorder_->events()[eventsSaid_].dump());
  }
  // The names come in alphabetical order, that of the map. Each use brings its own blank or colon,
  // as it is put right behind the name.
  void help() const {
    for (const auto& [name, command] : commands_) say(name + command.use);
  }

  // The form as the script has set it so far; commands change single parts, and the others stay.
  Device device_;
  Ref<Host::App> app_;
  // Also the time in which a key's effects can run before the next command.
  double pause_ = 0.4;  // after each key
  Ref<InMemoryMetricsRecorder> recorder_ = make<InMemoryMetricsRecorder>();
  std::size_t eventsSaid_ = 0;
  // Each command takes from it what it needs, and what it leaves is dropped with the next line.
  std::istringstream words_;  // of the line, as far as they aren't read

  using Style = UIUserInterfaceStyle;
  using Direction = UIUserInterfaceLayoutDirection;
  // What `help` prints and run looks up, so a new command needs only an entry here. The functions
  // hold `this`, so a Script has to stay where it was made. In those that read several words, the
  // order of reading is that of the line.
  const std::map<std::string, Command> commands_ = {
      // Places
      {"page", {" NAME: opens a tab or another page", [this] { app_->open(rest()) ? wait(3) : say("No such page"); }}},
      {"url", {" ADDRESS: opens it", [this] { app_->open(address()), wait(3); }}},
      // What one sees
      {"picture", {" FILE.png: of the screen as it is now", [this] { takePicture(); }}},
      {"elements", {": what a screen reader finds", [] { list(accessibleElements()); }}},
      {"events", {": what was reported since the last time", [this] { sayEvents(); }}},
      // Finger and mouse
      {"tap", {" NAME", [this] { click(rest()); }}},
      {"doubletap", {" NAME", [this] { doubleClick(rest()); }}},
      {"rightclick", {" NAME", [this] { click(rest(), PointerButton::secondary); }}},
      {"over", {" NAME: moves the pointer there", [this] { pointAt(rest()); }}},
      {"at", {" X Y [SECONDS]: taps, or holds", [this] { hold(); }}},
      {"down",
       {" X Y: begins a touch",
        [this] { input().pressed(point(), PointerButton::primary, 0, pointer()), wait(0.05); }}},
      {"move", {" X Y", [this] { input().pointerMoved(point()), wait(0.05); }}},
      {"up", {" X Y: ends it", [this] { input().released(point()), wait(0.05); }}},
      {"drag", {" X Y X Y [STEPS]", [this] { drag(); }}},
      {"wheel", {" X Y RIGHT DOWN [TIMES]", [this] { turnWheel(); }}},
      // Keys, and what a screen reader does
      {"type", {" TEXT", [this] { input().type(rest()), wait(0.3); }}},
      {"key", {" a|space|enter|tab|left|pageDown|menu|… [shift control alt command]", [this] { press(); }}},
      {"pause", {" SECONDS: after each key, from now on", [this] { pause_ = number(); }}},
      {"focus", {" NAME: gives it the focus", [this] { focus(rest()); }}},
      {"focused", {": what has the focus", [] { sayFocus(); }}},
      {"press", {" NAME: as screen readers do", [this] { pressAsReader(rest()); }}},
      {"action", {" ACTION of NAME", [this] { useAction(rest()); }}},
      // The device and what surrounds it
      {"run", {" SECONDS: lets time pass", [this] { wait(number()); }}},
      {"size", {" WIDTH HEIGHT: turns the device, or resizes the window", [this] { resize(); }}},
      {"scale", {" FACTOR: of the screen, such as 1.25", [this] { device_.scale = number(), useDevice(); }}},
      {"dark", {"", [this] { device_.style = Style::dark, useDevice(); }}},
      {"light", {"", [this] { device_.style = Style::light, useDevice(); }}},
      {"rtl", {": right to left", [this] { device_.direction = Direction::rightToLeft, useDevice(); }}},
      {"ltr", {": left to right", [this] { device_.direction = Direction::leftToRight, useDevice(); }}},
      {"text", {" 0…11: the size of texts", [this] { setTextSize(int(number())), wait(1); }}},
      {"network", {" on|off", [this] { NetworkObserver::setReachable(rest() == "on"), wait(0.5); }}},
      // The store
      {"delay", {" SECONDS: until each answer comes", [this] { store()->setDelay(number()); }}},
      {"fail", {" ADDRESS: can't be loaded", [this] { store()->setFailure(address(), make<Error>("Out of order")); }}},
      {"refuse", {" ADDRESS: asks for an account", [this] { store()->setFailure(address(), make<SignedOutError>()); }}},
      {"heal", {" ADDRESS: can be loaded again", [this] { store()->setFailure(address(), nullptr); }}},
      {"document", {" ADDRESS FILE.json: is answered from now on", [this] { setDocument(); }}},
      {"announce", {" ADDRESS: has changed", [this] { store()->announce(address()), wait(1); }}},
      {"help", {"", [this] { help(); }}},
  };
};

}

// Wrong options end it before an app is made. Otherwise it goes on to the end of the input; a
// command that fails says so and doesn't change the exit code.
int main(int argc, char** argv) {
  const auto options = Host::parseOptions(std::vector<std::string>(argv + 1, argv + argc));
  if (!options) return std::fprintf(stderr, "%s\n", options.error()->description().c_str()), EXIT_FAILURE;
  Script script(options.value());
  for (std::string line; std::getline(std::cin, line);) script.run(line);
  // _Exit neither flushes streams nor runs destructors, so what is still buffered has to be
  // written here.
  std::fflush(nullptr);
  std::_Exit(EXIT_SUCCESS);  // there is no order in which shared objects could go
}
