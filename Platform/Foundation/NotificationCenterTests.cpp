/*
 * Tests who hears a notification, how user defaults convert and announce values, and how they
 * survive in a file. Observers write what they hear into one shared list, which the fixture
 * empties before each test. The file test runs the main run loop to let the pause before a write
 * go by, and opens the same file anew to see what was stored.
 */
#include "Platform/Foundation/NotificationCenter.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

struct Observer : Object {
  void init(std::string name) { this->name = std::move(name); }
  // Weak references to the observer have expired by now, so this works only because the center
  // compares addresses.
  ~Observer() override { NotificationCenter::defaultCenter().removeObserver(this); }
  void hear(const Notification& notification) { heard.push_back(name + " " + notification.name); }
  std::string name;
};

struct NotificationCenterTests : testing::Test {
  NotificationCenterTests() {
    resetFoundation();
    heard.clear();
  }
  NotificationCenter& center = NotificationCenter::defaultCenter();
};

TEST_F(NotificationCenterTests, callsWhoIsAliveAndStillObserves) {
  const auto a = make<Observer>("a"), b = make<Observer>("b"), sender = make<Observer>("sender");
  auto dead = make<Observer>("dead");
  center.addObserver(
      a.get(),
      [&](Observer& self, const Notification& notification) {
        // Changes the observers in the middle of a delivery: b is removed, a observes once more
        // for one sender, and dead loses its last owner. The post under way must reach none of
        // these afterwards, which leaves "a Changed" alone.
        self.hear(notification);
        center.removeObserver(b.get(), "Changed");
        center.addObserver(&self, &Observer::hear, "Changed", sender.get());
        dead = nullptr;
      },
      "Changed");
  center.addObserver(b.get(), &Observer::hear, "Changed");
  center.addObserver(dead.get(), &Observer::hear, "Changed");
  center.addObserver(b.get(), &Observer::hear, "Moved", sender.get());
  center.post("Changed");
  // Not heard, since b asked for posts from sender only.
  center.post("Moved", a);
  center.post("Moved", sender);
  EXPECT_THAT(heard, ElementsAre("a Changed", "b Moved"));

  heard.clear();
  const auto owned = make<Observer>("owned by its block");
  auto token = center.addObserver("Changed", [owned](const Notification& post) { owned->hear(post); });
  const Object* address = token.get();
  // The observation outlives the caller's token, so the next post is still heard.
  token = nullptr;
  // Takes away both observations of a, the general one and the one for sender. Otherwise the next
  // post, which comes from sender, would be heard by a too.
  center.removeObserver(a.get());
  center.post("Changed", sender);
  center.removeObserver(address);
  center.post("Changed");
  EXPECT_THAT(heard, ElementsAre("owned by its block Changed"));
  // Only the local reference is left, which shows that the center let go of the block and what it
  // captured.
  EXPECT_EQ(owned.use_count(), 1);
}

TEST_F(NotificationCenterTests, defaultsKeepTypesAndTellOfEveryWrite) {
  const auto standard = NSUserDefaults::standard(), shared = NSUserDefaults::suite("shared");
  std::vector<Ref<Object>> senders;
  const auto posts = center.publisher(NSUserDefaultsDidChangeNotification).sink([&](const Notification& post) {
    senders.push_back(post.object);
  });
  struct Case {
    JSON value;
    std::optional<std::string> string;
    std::optional<double> number;
    bool boolean;
  };
  // Each row gives the value, then what string, number and boolForKey make of it. Strings are not
  // offered as numbers, nor numbers as strings, yet "2.5" still counts as true.
  const std::vector<Case> cases{
      {"YES", "YES", {}, true}, {"2.5", "2.5", {}, true}, {"0", "0", {}, false},  {"on", "on", {}, false},
      {true, {}, 1, true},      {0, {}, 0, false},        {-0.5, {}, -0.5, true}, {JSON::array({1}), {}, {}, false},
  };
  std::vector<bool> booleans;
  const auto subscription = standard->boolPublisher("key").sink([&](bool value) { booleans.push_back(value); });
  // The publisher begins with the current value, which is false for a key that is not set.
  std::vector<bool> expected{false};
  for (const auto& [value, string, number, boolean] : cases) {
    standard->set("key", value);
    EXPECT_EQ(standard->object("key"), value);
    EXPECT_EQ(standard->string("key"), string) << value;
    EXPECT_EQ(standard->number("key"), number) << value;
    EXPECT_EQ(standard->boolForKey("key"), boolean) << value;
    expected.push_back(boolean);
  }
  EXPECT_EQ(booleans, expected);
  senders.clear();
  // Removing a key that was not there is still announced. Senders tell the two suites apart.
  shared->remove("key");
  standard->set("other", JSON{{"a", 1}});
  EXPECT_THAT(senders, ElementsAre(shared, standard));
  EXPECT_EQ(standard->dictionary("other"), (JSON{{"a", 1}}));
}

TEST_F(NotificationCenterTests, defaultsSurviveInAFile) {
  const auto folder = std::filesystem::path(testing::TempDir()) / "CorvinaDefaultsTests";
  std::filesystem::create_directories(folder);
  const auto file = folder / "defaults.json";
  std::filesystem::remove(file);
  const auto read = [&] {
    const auto defaults = make<NSUserDefaults>();
    defaults->keepIn(file);
    return defaults;
  };
  const auto first = read();
  // FF is not valid UTF-8. It comes back from the file as the replacement character EF BF BD,
  // while the accented letter survives.
  first->set("name", "caf\xC3\xA9 \xFF");
  for (const double volume : {0.1, 0.3, 0.5}) {  // as while a slider is dragged
    // Stays 0.1 seconds short of the pause, which each change restarts. After three rounds, 2.7
    // seconds have gone by without a write.
    RunLoop::main().run(0.9);
    EXPECT_FALSE(std::filesystem::exists(file));
    first->set("volume", volume);
  }
  // The pause ends exactly when this run does, and a block that is due at the very end still runs.
  RunLoop::main().run(1);
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600)) << "others may read it";
  EXPECT_EQ(read()->string("name"), "caf\xC3\xA9 \xEF\xBF\xBD");
  EXPECT_EQ(read()->number("volume"), 0.5);

  std::ofstream(file) << "{\"isOn\": true}";
  const auto late = make<NSUserDefaults>();
  std::vector<bool> seen;
  const auto subscription = late->boolPublisher("isOn").sink([&](bool value) { seen.push_back(value); });
  late->keepIn(file);
  // The subscription came before the file, so it first hears false for the missing key and then
  // true as keepIn loads the table.
  EXPECT_THAT(seen, ElementsAre(false, true));

  // Two windows of the app, whose settings lie behind a link.
  std::filesystem::rename(file, folder / "elsewhere.json");
  std::filesystem::create_symlink("elsewhere.json", file);
  // Both read the file before either writes. The second write must therefore merge its own changes
  // instead of storing its outdated table, which knows nothing of "one".
  const auto one = read(), other = read();
  // A half-written neighbour must neither disturb the next write nor be left behind.
  std::ofstream(folder / "elsewhere.json.new") << "{\"half";  // as after a crash
  one->set("one", 1);
  RunLoop::main().run(1);
  other->set("other", 2);
  other->remove("isOn");
  RunLoop::main().run(1);
  EXPECT_EQ(tableIn(file), (JSON{{"one", 1}, {"other", 2}}));
  // The write has to reach the target of the link and not put a plain file in the link's place.
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  EXPECT_FALSE(std::filesystem::exists(folder / "elsewhere.json.new"));

  const std::string damaged = "{\"name\": ";
  std::ofstream(file) << damaged;
  const auto afterDamage = read();
  // A file that cannot be parsed counts as empty. The next write replaces it and leaves the
  // damaged text beside the link's target.
  EXPECT_EQ(afterDamage->object("name"), std::nullopt);
  afterDamage->set("name", "new");
  RunLoop::main().run(1);
  EXPECT_EQ(read()->string("name"), "new");
  EXPECT_EQ(contentsOf(URL::file(folder / "elsewhere.json.damaged")).value(), damaged);

  const auto later = folder / "later";  // there is no room for it yet
  const auto patient = make<NSUserDefaults>();
  patient->keepIn(later / "defaults.json");
  patient->set("first", 1);
  // This write fails for want of a folder, but the change is kept and goes out together with the
  // second one.
  RunLoop::main().run(1);
  std::filesystem::create_directory(later);
  patient->set("second", 2);
  RunLoop::main().run(1);
  EXPECT_EQ(tableIn(later / "defaults.json"), (JSON{{"first", 1}, {"second", 2}}));
  std::filesystem::remove_all(folder);
}

}

}
