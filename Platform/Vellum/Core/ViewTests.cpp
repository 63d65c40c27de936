/*
 * Checks how a hosted view tree keeps state, evaluates bodies and reports changes. A test shows
 * small views in a TestHost, changes something through a stored closure, an observed object or new
 * content, lays the host out and then compares the visible texts and the evaluation counts. The
 * counts and Counter::tap are shared by the whole program, so the fixture resets them around each
 * test.
 */
#include "Platform/Vellum/Core/View.h"

#include <gmock/gmock.h>

#include <map>
#include <variant>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

// The default width of 10 keeps the word "wide" out of a Counter until a test sets a width above
// 100.
struct CellSizeKey {
  using Value = CGSize;
  static Value defaultValue() { return {10, 10}; }
};
struct HighlightTrait {
  static constexpr const char* identifier = "highlight";
  static constexpr bool defaultValue = false;
};
// Instead of a default value this key has a way to read and to write a trait, so its value travels
// in the trait collection and can be set from the views' side or the toolkit's.
struct HighlightKey {
  using Value = bool;
  static Value read(const UITraitCollection& traits) { return traits.value<HighlightTrait>(); }
  static void write(UITraitCollection& traits, Value value) { traits.setValue<HighlightTrait>(value); }
};

std::map<std::string, int> evaluations;  // of bodies, by name

struct Still {
  View body() const {
    ++evaluations["Still"];
    return Letters{"still"};
  }
};

struct Counter {
  std::string title{};
  State<int> count{0};
  Environment<CellSizeKey> cellSize{};
  // Shared by all Counters: whichever was evaluated last owns the closure. A test that taps has to
  // know which one that was.
  static inline Block tap;
  View body() const {
    ++evaluations["Counter"];
    // Reads the count when it is called, not when it is made, so two calls of the same closure add
    // 2.
    tap = [*this] { count.set(count() + 1); };  // outlives this evaluation
    return VStack(
        HorizontalAlignment::leading, 4,
        {Letters{title}, Letters{std::to_string(count())}, cellSize().width > 100 ? View(Letters{"wide"}) : View()});
  }
};

class Machine : public Object, public Combine::ObservableObject {
 public:
  // Goes up in init and down in the destructor. Tests compare it with an earlier reading.
  static inline int living = 0;
  void init() { ++living; }
  ~Machine() override { --living; }
  bool isPlaying = false;
  void setPlaying(bool playing) {
    // Sent before the field changes: a listener that read isPlaying right away would still see the
    // old value.
    objectWillChange().send();
    isPlaying = playing;
  }
};

struct PlayImage {
  // The body dereferences this without a check, so a machine has to be given before the view is
  // evaluated.
  std::optional<ObservedObject<Machine>> machine{};
  View body() const {
    ++evaluations["PlayImage"];
    return Letters{(*machine)->isPlaying ? "pause" : "play"};
  }
};
struct Announcing {  // sets off the machine while it is evaluated
  Ref<Machine> machine;
  View body() const {
    ++evaluations["Announcing"];
    // Sets the value it already has. The announcement goes out all the same, and that is what the
    // tests need.
    machine->setPlaying(machine->isPlaying);
    return Letters{"row"};
  }
};
struct SelfAnnouncing {
  ObservedObject<Machine> machine;
  View body() const {
    ++evaluations["SelfAnnouncing"];
    machine->setPlaying(!machine->isPlaying);
    return Letters{"self"};
  }
};
struct Restless {  // watches what its child sets off
  ObservedObject<Machine> machine;
  View body() const {
    ++evaluations["Restless"];
    return VStack({Announcing{machine()}});
  }
};

class ViewTests : public testing::Test {
 protected:
  void SetUp() override {
    resetUIKit();
    evaluations.clear();
  }
  // The closure holds a copy of a view's fields, which would otherwise live on into the next test.
  void TearDown() override { Counter::tap = nullptr; }
};

// Two taps before one layout take the count from 0 to 2 but cost a single further evaluation,
// hence 2 in all. Showing the title "b" in the same place keeps the 2. The environment modifier
// then puts another kind of element there, so the count starts again at 0, and its width of 300
// brings out "wide".
TEST_F(ViewTests, stateBelongsToThePlaceInTheTree) {
  TestHost host(VStack({Counter{.title = "a"}, Still{}}));
  Counter::tap();
  Counter::tap();
  host.layOut();
  EXPECT_EQ(host.texts(), "a|2|still");
  EXPECT_EQ(evaluations["Counter"], 2);
  EXPECT_EQ(evaluations["Still"], 1);  // a change evaluates the view that owns it and no other

  host.show(VStack({Counter{.title = "b"}, Still{}}));
  EXPECT_EQ(host.texts(), "b|2|still");
  host.show(VStack({View(Counter{.title = "c"}).environment<CellSizeKey>({300, 100}), Still{}}));
  EXPECT_EQ(host.texts(), "c|0|wide|still");  // another kind of view: a new identity
  Counter::tap();
  host.layOut();
  EXPECT_EQ(host.texts(), "c|1|wide|still");  // evaluated by itself, in the same environment
}

// Both alternatives of the variant keep their state at the start of the same storage. When the
// other one is shown it has to begin with its own initial value, not with what was kept for a
// field of another type; the way back therefore gives 1 again.
TEST_F(ViewTests, fieldsOfAChoiceMayLieInOnePlace) {
  struct Number {
    State<int> value{1};
    View body() const { return Letters{std::to_string(value())}; }
  };
  struct Word {
    State<std::string> value{"one"};
    View body() const { return Letters{value()}; }
  };
  struct Choice {
    std::variant<Number, Word> shown{};
    View body() const {
      return match(shown, [](auto& view) { return view.body(); });
    }
  };
  TestHost host(Choice{Number{}});
  host.show(Choice{Word{}});
  EXPECT_EQ(host.texts(), "one");
  host.show(Choice{Number{}});
  EXPECT_EQ(host.texts(), "1");
}

// The rows are evaluated in order, so the tap belongs to "c", the last one. Its 1 has to follow it
// to the front, while the new row "d" starts at 0 between rows that were there before.
TEST_F(ViewTests, keyedRowsKeepTheirStateWhenTheyMove) {
  auto list = [](std::vector<std::string> ids) {
    return VStack({ForEach(
        ids, [](auto& id) { return id; }, [](auto& id) { return Counter{.title = id}; })});
  };
  TestHost host(list({"a", "b", "c"}));
  Counter::tap();
  host.show(list({"c", "b", "d", "a"}));
  EXPECT_EQ(host.texts(), "c|1|b|0|d|0|a|0");
  host.show(list({"c"}));
  EXPECT_EQ(host.texts(), "c|1");
}

// The action carries a copy of the Parent, yet setting `second` through it has to reach the
// Parent's place in the tree and not the Child's. After two rounds the Parent shows 2 and the
// Child's own count is still 0.
TEST_F(ViewTests, aClosureHandedToAChildChangesItsMakersState) {
  struct Child {
    State<int> own{0};
    Block action{};
    View body() const {
      Counter::tap = action;
      return Letters{"child" + std::to_string(own())};
    }
  };
  struct Parent {
    State<int> first{0}, second{0};
    View body() const {
      return VStack({Letters{std::to_string(second())}, Child{.action = [*this] { second.set(second() + 1); }}});
    }
  };
  TestHost host(Parent{});
  for (int i = 0; i < 2; ++i) {
    Counter::tap();
    host.layOut();
  }
  EXPECT_EQ(host.texts(), "2|child0");
}

// Among 51 views only the one watching the machine is evaluated again: Still stays at 50,
// PlayImage goes to 2.
TEST_F(ViewTests, anObservedObjectEvaluatesOnlyWhatWatchesIt) {
  auto machine = make<Machine>();
  {
    Children views(50, Still{});
    views.push_back(PlayImage{machine});
    TestHost host(VStack{views});
    EXPECT_EQ(evaluations["Still"], 50);
    machine->setPlaying(true);
    host.layOut();
    EXPECT_TRUE(host.texts().ends_with("|pause"));
    EXPECT_EQ(evaluations["Still"], 50);
    EXPECT_EQ(evaluations["PlayImage"], 2);

    host.show(VStack({PlayImage{machine}, SelfAnnouncing{machine}}));
    EXPECT_EQ(evaluations["SelfAnnouncing"], 1);  // what a body sets off itself doesn't repeat it
  }
  // Copied after the host has gone, so that any later evaluation would show up as a difference.
  // The use count of 1 then proves that the host gave back its references too.
  auto outside = evaluations;
  machine->setPlaying(false);  // nobody listens any more
  EXPECT_EQ(evaluations, outside);
  EXPECT_EQ(machine.use_count(), 1);

  LogCapture log;
  // Evaluating Restless makes an Announcing, whose body sets off the machine that Restless
  // watches, which calls for Restless again. The round has to break off after 8 evaluations with
  // one line in the log, and a further layout must not take it up again.
  TestHost restless(Restless{machine});
  EXPECT_EQ(evaluations["Restless"], 8);
  EXPECT_EQ(log.lines().size(), 1u);
  restless.layOut();
  EXPECT_EQ(evaluations["Restless"], 8);  // the rest waits for the next change
}

TEST_F(ViewTests, aStateObjectLastsAsLongAsItsPlace) {
  struct Artwork {
    StateObject<Machine> loader{[] { return make<Machine>(); }};
    View body() const { return Letters{loader->isPlaying ? "on" : "off"}; }
  };
  auto hero = [](bool isLarge) { return isLarge ? View(Artwork{}).id("large") : View(Artwork{}).id("small"); };
  TestHost host(hero(true));
  // Read after the first show, so it already counts the hosted machine. Going from "large" to
  // "small" makes one and releases one, which leaves the number as it was; showing nothing brings
  // it to one less.
  auto made = Machine::living;
  host.show(hero(true));
  EXPECT_EQ(Machine::living, made);
  host.show(hero(false));  // the same kind in another branch: a new one, the old one released
  EXPECT_EQ(Machine::living, made);
  host.show(View());
  EXPECT_EQ(Machine::living, made - 1);
}

// The first layout reports a size, which sets `measured` and brings a second evaluation with a
// padding of 4. The overlay sits inside the padding, so the reported size stays the same and no
// third evaluation follows. Still is passed through as content and is evaluated once. The final
// size of 58 by 28 is 50 by 20 with 4 added on every side.
TEST_F(ViewTests, aModifierThatMeasuresLeavesItsContentAlone) {
  struct SizeKey {
    using Value = CGSize;
    static Value defaultValue() { return {}; }
    static void reduce(Value& value, const Value& next) { value = next; }
  };
  struct Bordered {
    State<CGSize> measured{};
    View body(const View& content) const {
      ++evaluations["Bordered"];
      return content
          .overlay(GeometryReader(
              [](const GeometryProxy& geometry) { return Color::clear().preference<SizeKey>(geometry.size); }))
          .onPreferenceChange<SizeKey>([*this](const CGSize& size) { measured.set(size); })
          .padding(measured().width > 0 ? 4 : 0);
    }
  };
  TestHost host(View(Still{}).modifier(Bordered{}));
  host.layOut();
  EXPECT_EQ(evaluations["Bordered"], 2);
  EXPECT_EQ(evaluations["Still"], 1);
  EXPECT_EQ(host.view->sizeThatFits({200, 200}), (CGSize{58, 28}));
}

// One way, the environment value set on "toolkit" has to arrive in the trait collection of its
// accessibility element. The other way, a trait override on the host's view has to reach the
// environment field that reads it.
TEST_F(ViewTests, traitsReachViewsInBothDirections) {
  struct Highlighted {
    Environment<HighlightKey> isHighlighted{};
    View body() const {
      ++evaluations["Highlighted"];
      return Letters{isHighlighted() ? "on" : "off"};
    }
  };
  TestHost host(VStack({Highlighted{}, Still{}, View(Letters{"toolkit"}).environment<HighlightKey>(true)}));
  EXPECT_EQ(host.texts(), "off|still|toolkit");
  EXPECT_TRUE(accessibilityElements(*host.view).back()->traitCollection().value<HighlightTrait>());

  UITraitCollection highlighted;
  highlighted.setValue<HighlightTrait>(true);
  host.view->setTraitOverrides(highlighted);
  host.layOut();
  EXPECT_EQ(host.texts(), "on|still|toolkit");
  EXPECT_EQ(evaluations["Highlighted"], 2);
  EXPECT_EQ(evaluations["Still"], 1);  // only what reads the trait
}

TEST_F(ViewTests, aFieldKeepsItsOwnValueOfTheEnvironmentAlone) {
  struct ServiceKey {
    using Value = Ref<Machine>;
    static Value defaultValue() { return make<Machine>(); }
  };
  struct LimitKey {
    using Value = std::optional<int>;
    static Value defaultValue() { return 3; }
  };
  struct Reader {
    Environment<CellSizeKey> cellSize{};
    Environment<LimitKey> limit{};
    View body() const {
      // Never called in this test; it is there to hold a copy of the Reader's fields beyond the
      // life of the host.
      Counter::tap = [*this] { static_cast<void>(cellSize()); };
      return Letters{limit() ? std::to_string(*limit()) : "none"};
    }
  };
  EnvironmentValues values;
  EXPECT_NE(values.get<ServiceKey>(), values.get<ServiceKey>());  // the default is made at each read
  Weak<Machine> watched;
  {
    auto service = make<Machine>();
    watched = service;
    // The second Reader is given an empty optional as its value. That has to count as a value and
    // show "none", not fall back to the default of 3. The service is in the same environment but
    // read by neither Reader, so a field that kept the whole environment would keep it alive.
    TestHost host(VStack({Reader{}, View(Reader{}).environment<LimitKey>(std::nullopt)})
                      .environment<ServiceKey>(service)
                      .environment<CellSizeKey>({1, 1}));
    EXPECT_EQ(host.texts(), "3|none");
  }
  EXPECT_TRUE(watched.expired());  // though a closure with the view's fields is still held
}

// Dragging start from 0.25 to 2 runs the first callback, which lifts end from 1 to max(1, 2) = 2;
// that change runs the second one, which notes "1>2". Setting 2 again changes nothing, so the list
// stays at one entry. Nothing is noted for the first showing.
TEST_F(ViewTests, callbacksRunWhenTheLayoutStands) {
  std::vector<std::string> calls;
  struct Sliders {
    State<double> start{0.25}, end{1.0};
    std::vector<std::string>* calls = nullptr;
    std::function<void(double)>* drag = nullptr;
    View body() const {
      *drag = start.binding().set;
      return View(Letters{"s"})
          .onChange(start(), [*this](double, double) { end.set(std::max(end(), start())); })
          .onChange(end(), [*this](double old, double now) {
            calls->push_back(std::to_string(int(old)) + ">" + std::to_string(int(now)));
          });
    }
  };
  std::function<void(double)> drag;
  TestHost host(Sliders{.calls = &calls, .drag = &drag});
  EXPECT_THAT(calls, testing::IsEmpty());
  drag(2);
  host.layOut();
  EXPECT_THAT(calls, testing::ElementsAre("1>2"));
  drag(2);
  host.layOut();
  EXPECT_EQ(calls.size(), 1u);
}

TEST_F(ViewTests, viewsComeAndGoWithTheWindow) {
  std::vector<std::string> calls;
  auto view = [&](bool isThere) {
    return VStack(
        {Letters{"top"}, isThere ? View(Letters{"in"}).onAppear([&] { calls.push_back("came"); }).onDisappear([&] {
           calls.push_back("went");
         })
                                 : View()});
  };
  // Hands over the calls and leaves the list empty, so each expectation sees just what has
  // happened since the one before.
  auto log = [&] { return std::exchange(calls, {}); };
  TestHost host(view(true));
  EXPECT_THAT(log(), testing::ElementsAre("came"));
  host.resize({100, 100});
  EXPECT_THAT(log(), testing::IsEmpty());
  host.view->removeFromSuperview();
  EXPECT_THAT(log(), testing::ElementsAre("went"));
  host.view->setNeedsLayout();
  host.layOut();
  EXPECT_THAT(log(), testing::IsEmpty());  // laid out without a window
  // The tree still holds the view that went. Because new content without it is shown before the
  // next layout, it must not be reported as coming back.
  host.window->addSubview(host.view);
  host.show(view(false));  // a reused view gets its new content before anything appears
  EXPECT_THAT(log(), testing::IsEmpty());
  host.show(view(true));
  host.show(view(false));
  EXPECT_THAT(log(), testing::ElementsAre("came", "went"));
}

// The first subject's 1 is heard with factor 1. Once the second subject is shown, the 2 from the
// first is ignored and the 3 arrives as 30, with the new factor. The 4 comes after the host has
// gone and is not heard.
TEST_F(ViewTests, receivedValuesReachTheNewestAction) {
  auto first = make<Combine::PassthroughSubject<int>>(), second = make<Combine::PassthroughSubject<int>>();
  std::vector<int> heard;
  auto view = [&](Ref<Combine::PassthroughSubject<int>> source, int factor) {
    return View(Letters{"x"}).onReceive(*source, [&heard, factor](int value) { heard.push_back(value * factor); });
  };
  {
    TestHost host(view(first, 1));
    first->send(1);
    host.show(view(second, 10));
    first->send(2);
    second->send(3);
  }
  second->send(4);
  EXPECT_THAT(heard, testing::ElementsAre(1, 30));
}

TEST_F(ViewTests, nothingOutlivesItsHost) {
  // Both are declared outside the block so that they remain after the host and its tree have been
  // destroyed.
  Block action;
  Weak<Machine> watched;
  {
    struct Owner {
      StateObject<Machine> machine{[] { return make<Machine>(); }};
      State<int> count{0};
      Block* action = nullptr;
      Weak<Machine>* watched = nullptr;
      View body() const {
        *action = [count = count] { count.set(count() + 1); };
        *watched = machine();
        return Letters{std::to_string(count())};
      }
    };
    TestHost host(Owner{.action = &action, .watched = &watched});
    action();
  }
  EXPECT_TRUE(watched.expired());
  // No expectation follows: the call just has to return although the place of its state is gone.
  action();  // shown nowhere
}

}
}
